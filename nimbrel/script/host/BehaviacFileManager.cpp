#include "nimbrel/script/host/BehaviacFileManager.h"

#include "engine/files/FileUtils.h"
#include "nimbrel/script/host/KivBehaviacFile.h"

using namespace engine;

namespace behaviac {

std::unique_ptr<IFile> BehaviacFileManager::FileOpen(const std::string& path) {
    const FileUtils* files = FileUtils::getInstance();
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
