#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <filesystem>

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr const char* kSeparators = "/\\";

} // namespace

bool GorvanTool::isPath(const std::string& text) {
    return text.find_first_of(kSeparators) != std::string::npos;
}

std::string GorvanTool::getFileNameForPath(const std::string& path) {
    return path.substr(path.find_last_of(kSeparators) + 1);
}

std::string GorvanTool::getFileNameNoSuffix(const std::string& path) {
    return path.substr(0, path.rfind('.'));
}

std::string GorvanTool::getSuffix(const std::string& path) {
    return path.substr(path.rfind('.') + 1);
}

std::vector<std::string> GorvanTool::getFilePathVector(const std::string& folder) {
    std::error_code error;
    const fs::directory_iterator entries(folder, error);
    if (error)
        log::error("cannot open %s", folder.c_str());
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : entries)
        if (entry.is_regular_file(error))
            names.push_back(entry.path().filename());
    return names;
}

bool GorvanTool::loadZIP(const std::string& zipName, const std::string& password) {
    return loadZIP(FileUtils::getInstance()->getWritablePath() + zipName, zipName, password);
}

bool GorvanTool::loadZIP(const std::string& zipPath, const std::string& assetName, const std::string& password) {
    auto* files = FileUtils::getInstance();
    if (!files->fileExists(zipPath)) {
        const auto packaged = files->tryRead(assetName);
        if (!packaged || !files->writeFile(zipPath, asText(*packaged)))
            return false;
    }
    return unCompress(zipPath, password);
}

bool GorvanTool::unCompress(const std::string& zipPath, const std::string& password) {
    auto* files = FileUtils::getInstance();
    const std::string found = files->fullPath(zipPath);
    if (found.empty())
        return false;
    const fs::path archive = files->realPath(found);
    if (const auto failure = gorvan::archive::unpackFile(archive, archive.parent_path(), {.password = password})) {
        log::warn("Cannot unpack %s: %s", zipPath.c_str(), failure->c_str());
        return false;
    }
    files->removeFile(archive);
    return true;
}
