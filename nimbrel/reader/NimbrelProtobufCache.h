#pragma once

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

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
    /// Lets a file give way to the one that it hides, if there is a whole one.
    bool replaceNimbrelInfo(const std::string& name);
    /// Undoes one replacement.
    void restoreNimbrelInfo(const std::string& name);
    /// By name or full path; never reads a file.
    const NimbrelInfo::KivFile* getNimbrelInfoForKey(const std::string& key) const;
    // Neither may be called during a read.
    void removeNimbrelInfoForKey(const std::string& key);
    void removeAllNimbrelInfo() { _files.clear(); }

private:
    struct Entry {
        std::deque<std::string> untried; ///< Files of that name.
        /// A reader may be at work on one that no longer counts.
        std::vector<std::shared_ptr<const NimbrelInfo::KivFile>> versions;
        std::size_t valid = 0;

        const NimbrelInfo::KivFile* file() const { return versions[valid].get(); }
    };

    static bool readNext(Entry& entry);
    std::string cacheKeyOf(const std::string& key) const;

    std::unordered_map<std::string, Entry> _files;
};

} // namespace nimbrel
