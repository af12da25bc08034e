#pragma once

#include <memory>
#include <string>
#include <unordered_map>

namespace NimbrelInfo {
class KivFile;
}

namespace nimbrel {

/// Keeps every scene file parsed, by its full path, so that a screen opened again costs no parsing.
class NimbrelProtobufCache {
public:
    static NimbrelProtobufCache* getInstance();

    /// Parses the file unless it is cached. Null, and nothing cached, when it is missing, empty or malformed.
    const NimbrelInfo::KivFile* addNimbrelInfo(const std::string& name);
    /// By name or full path; never reads a file.
    const NimbrelInfo::KivFile* getNimbrelInfoForKey(const std::string& key) const;
    // Neither may be called during a read.
    void removeNimbrelInfoForKey(const std::string& key);
    void removeAllNimbrelInfo() { _files.clear(); }

private:
    std::string cacheKeyOf(const std::string& key) const;

    std::unordered_map<std::string, std::shared_ptr<const NimbrelInfo::KivFile>> _files;
};

} // namespace nimbrel
