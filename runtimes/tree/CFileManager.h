#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace behaviac {

class IFile {
public:
    virtual ~IFile() = default;

    virtual bool Read(void* buffer, uint32_t length) = 0;
    virtual uint32_t GetSize() const = 0;
};

/// Through which the workspace reads tree files. The newest one is in charge for as long as it lives.
class CFileManager {
public:
    static CFileManager* GetInstance() { return _newest; }

    CFileManager() { _newest = this; }
    virtual ~CFileManager() {
        if (_newest == this)
            _newest = nullptr;
    }

    /// The file of that path, and then those that stand in for it when it is damaged.
    virtual std::vector<std::string> versionsOf(const std::string& path) { return {path}; }
    /// Null for a file that cannot be read.
    virtual std::unique_ptr<IFile> FileOpen(const std::string& path) = 0;

private:
    static inline CFileManager* _newest = nullptr;
};

} // namespace behaviac
