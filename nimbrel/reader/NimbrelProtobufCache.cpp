/*
 * Finds, parses and keeps scene files, with a list of versions for each full path. addNimbrelInfo
 * queues the candidate files of a name and readNext parses them one by one until one succeeds;
 * replaceNimbrelInfo and restoreNimbrelInfo then move the index `valid` along the versions parsed
 * so far. Older versions stay in the list, so going back needs no parsing.
 */
#include "nimbrel/reader/NimbrelProtobufCache.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "nimbrel/schema/nimbrel_info.pb.h"

#include <google/protobuf/arena.h>
#include <google/protobuf/stubs/logging.h>

using namespace engine;

namespace nimbrel {
namespace {

/// A file is thousands of tiny messages that live and die together, so they share an arena.
std::shared_ptr<const NimbrelInfo::KivFile> parse(const Bytes& bytes) {
    // A failure is logged with the name of the file.
    const google::protobuf::LogSilencer silencer;
    auto arena = std::make_shared<google::protobuf::Arena>();
    auto* file = google::protobuf::Arena::CreateMessage<NimbrelInfo::KivFile>(arena.get());
    // Zero bytes can be a well-formed protobuf message, so the parser alone would not turn an
    // empty file down.
    if (bytes.empty() || !file->ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
        return nullptr;
    // This shared pointer points at the message but owns the arena, so the last copy to go frees
    // both.
    return {std::move(arena), file};
}

} // namespace

NimbrelProtobufCache* NimbrelProtobufCache::getInstance() {
    static auto* instance = new NimbrelProtobufCache;
    return instance;
}

const NimbrelInfo::KivFile* NimbrelProtobufCache::addNimbrelInfo(const std::string& name) {
    const std::string path = FileUtils::getInstance()->fullPath(name);
    if (path.empty())
        return nullptr;
    if (const auto cached = _files.find(path); cached != _files.end())
        return cached->second.file();
    const auto candidates = FileUtils::getInstance()->fullPaths(path);
    Entry entry{{candidates.begin(), candidates.end()}};
    return readNext(entry) ? (_files[path] = std::move(entry)).file() : nullptr;
}

bool NimbrelProtobufCache::replaceNimbrelInfo(const std::string& name) {
    const auto cached = _files.find(cacheKeyOf(name));
    if (cached == _files.end())
        return false;
    Entry& entry = cached->second;
    // A version parsed before is used first. With one version and `valid` at 0, 1 < 1 fails and
    // readNext has to append a second; after a restore, 1 < 2 holds and nothing is read.
    const bool hasOther = entry.valid + 1 < entry.versions.size() || readNext(entry);
    entry.valid += hasOther;
    return hasOther;
}

void NimbrelProtobufCache::restoreNimbrelInfo(const std::string& name) {
    if (const auto cached = _files.find(cacheKeyOf(name)); cached != _files.end())
        --cached->second.valid;
}

// Takes each candidate off the queue before parsing it, so a bad file is logged once and not tried
// again.
bool NimbrelProtobufCache::readNext(Entry& entry) {
    while (!entry.untried.empty()) {
        const std::string path = std::move(entry.untried.front());
        entry.untried.pop_front();
        if (auto file = parse(FileUtils::getInstance()->readBytes(path))) {
            entry.versions.push_back(std::move(file));
            return true;
        }
        log::error("%s is empty or no scene file", path.c_str());
    }
    return false;
}

const NimbrelInfo::KivFile* NimbrelProtobufCache::getNimbrelInfoForKey(const std::string& key) const {
    const auto cached = _files.find(cacheKeyOf(key));
    return cached == _files.end() ? nullptr : cached->second.file();
}

void NimbrelProtobufCache::removeNimbrelInfoForKey(const std::string& key) {
    _files.erase(cacheKeyOf(key));
}

// A missing file gives an empty path, which matches no entry because addNimbrelInfo does not cache
// under one.
std::string NimbrelProtobufCache::cacheKeyOf(const std::string& key) const {
    return _files.contains(key) ? key : FileUtils::getInstance()->fullPath(key);
}

} // namespace nimbrel
