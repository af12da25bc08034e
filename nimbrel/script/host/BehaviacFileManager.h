#pragma once

#include "runtimes/tree/CFileManager.h"

namespace behaviac {

/// Lets the tree runtime read through the engine's search paths, and so from the package and from patches.
class BehaviacFileManager : public CFileManager {
public:
    std::vector<std::string> versionsOf(const std::string& path) override;
    /// Drops the first character: the "/" that the workspace makes of its empty folder.
    std::unique_ptr<IFile> FileOpen(const std::string& path) override;

    // For callers outside this repository.
    void FileClose(std::unique_ptr<IFile> /*file*/) {}
    /// These two take the path as it is.
    bool FileExists(const std::string& path) const;
    std::int64_t FileGetSize(const std::string& path) const;
};

} // namespace behaviac
