/*
 * Translates between the workspace's paths, which begin with "/", and the engine's search paths.
 * versionsOf() puts a "/" before each full path it finds, and FileOpen() takes it off again, so
 * its results can be opened like other paths.
 */
#include "nimbrel/script/host/BehaviacFileManager.h"

#include "engine/files/FileUtils.h"
#include "nimbrel/script/host/KivBehaviacFile.h"

using namespace engine;

namespace behaviac {

// The path must not be empty, as substr(1) would throw. If nothing is found, the path itself comes
// back.
std::vector<std::string> BehaviacFileManager::versionsOf(const std::string& path) {
    std::vector<std::string> versions;
    for (const std::string& fullPath : FileUtils::getInstance()->fullPaths(path.substr(1)))
        versions.push_back('/' + fullPath);
    return versions.empty() ? std::vector{path} : versions;
}

std::unique_ptr<IFile> BehaviacFileManager::FileOpen(const std::string& path) {
    const FileUtils* files = FileUtils::getInstance();
    // An empty path skips substr and ends as null, like a file that cannot be read.
    const std::string fullPath = path.empty() ? "" : files->fullPath(path.substr(1));
    std::optional<Bytes> bytes = fullPath.empty() ? std::nullopt : files->tryRead(fullPath);
    return bytes ? std::make_unique<KivBehaviacFile>(std::move(*bytes)) : nullptr;
}

bool BehaviacFileManager::FileExists(const std::string& path) const {
    return FileUtils::getInstance()->fileExists(path);
}

std::int64_t BehaviacFileManager::FileGetSize(const std::string& path) const {
    return FileUtils::getInstance()->fileSize(path);
}

} // namespace behaviac
