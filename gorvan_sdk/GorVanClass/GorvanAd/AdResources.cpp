#include "gorvan_sdk/GorVanClass/GorvanAd/AdResources.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>
#include <optional>

using namespace engine;

namespace {

constexpr const char* kIconMark = "_adIcon";
constexpr const char* kLazyPictureMark = "kivAdPng";
/// Begins with a dot, as no ad's name may.
constexpr const char* kStagingFolder = ".unpacking/";
constexpr std::size_t kLongestName = 200;
const gorvan::archive::Rules kArchiveRules{.mostBytes = 32 << 20, .mostEntries = 500};

FileUtils& files() {
    return *FileUtils::getInstance();
}

std::string adsFolder() {
    return files().getInsyncPath() + "house_ads/";
}

std::optional<AdResources::Slot> slotOf(const std::string& file) {
    const std::string suffix = GorvanTool::getSuffix(file);
    if (file.find(kIconMark) != file.npos)
        return std::nullopt;
    if (suffix == "plist")
        return AdResources::kSheets;
    if (suffix == "jpg")
        return AdResources::kPhotos;
    if (suffix == "mp3")
        return AdResources::kSounds;
    if (suffix == "png" && file.find(kLazyPictureMark) == file.npos)
        return AdResources::kPictures;
    return std::nullopt;
}

} // namespace

AdResources::AdResources(const std::string& resource)
    : _archive(GorvanTool::getFileNameForPath(resource)),
      _name(GorvanTool::isPath(resource) ? GorvanTool::getFileNameNoSuffix(_archive) : resource) {}

bool AdResources::isValid() const {
    return gorvan::archive::staysInside(_archive) && !_archive.starts_with('.') && _archive.size() <= kLongestName;
}

std::string AdResources::folder() const {
    return adsFolder() + _name;
}

std::string AdResources::archivePath() const {
    return adsFolder() + _archive;
}

std::string AdResources::iconSheetPath() const {
    return folder() + '/' + _name + kIconMark + ".plist";
}

std::string AdResources::iconFilePath() const {
    return folder() + '/' + _name + kIconMark + ".sbxi";
}

bool AdResources::exists() const {
    return files().folderExists(folder());
}

bool AdResources::hasLayerFile() const {
    return files().fileExists(folder() + '/' + kLayerFile);
}

bool AdResources::hasIcon() const {
    return files().fileExists(iconFilePath()) && files().fileExists(iconSheetPath());
}

bool AdResources::isOpen() const {
    return std::ranges::count(files().getSearchPaths(), folder() + '/') > 0;
}

Json AdResources::list() const {
    std::map<Slot, Json::Array> names;
    for (const std::string& file : GorvanTool::getFilePathVector(folder()))
        if (const auto slot = slotOf(file))
            names[*slot].emplace_back(file);
    return Json::Array{folder(), names[kSheets], names[kPhotos], names[kSounds], names[kPictures]};
}

bool AdResources::unpack() const {
    const std::string staging = adsFolder() + kStagingFolder;
    files().removeFolder(staging);
    const auto failure = gorvan::archive::unpackFile(archivePath(), staging, kArchiveRules);
    if (failure)
        log::warn("Cannot unpack the house ad %s: %s", _archive.c_str(), failure->c_str());
    files().removeFile(archivePath());
    if (!failure && files().folderExists(staging + _name))
        files().rename(staging + _name, folder());
    files().removeFolder(staging);
    return !failure;
}

void AdResources::remove() const {
    files().removeFolder(folder());
}
