/*
 * Lays out the save folders and moves data in and out of them. The path functions only build
 * strings from one root, which keeps the synced and the local group in sibling folders. The
 * archive functions turn a failure into an empty string or false, while `safeRename` throws.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

#include <filesystem>

using namespace engine;
namespace fs = std::filesystem;

namespace Utils {

std::string getRootDir() {
    return FileUtils::getInstance()->getNativeWritablePath() + "_game_data";
}

std::string getSyncDir() {
    return getRootDir() + "/sync";
}

std::string getLocalDir() {
    return getRootDir() + "/local";
}

std::string getSyncTempDir() {
    return getRootDir() + "/tempSync";
}

std::string getDropedDir() {
    return getRootDir() + "/droped";
}

std::string compress_folder_to_string(const std::string& folder, const std::set<std::string>& fileNames) {
    auto bytes = gorvan::archive::packFolder(folder, fileNames);
    // An archive without entries still has bytes of its own, so it is compared with a packed empty
    // list to count as nothing.
    return bytes && bytes != gorvan::archive::pack({}) ? std::move(*bytes) : std::string();
}

bool extract_zip_from_string(const std::string& bytes, const std::string& destination) {
    const auto failure = gorvan::archive::unpackBytes(bytes, destination);
    if (failure)
        log::error("Cannot unpack an archive into %s: %s", destination.c_str(), failure->c_str());
    return !failure;
}

bool stageArchive(const std::string& bytes, const std::string& folder) {
    const auto* files = FileUtils::getInstance();
    if (files->removeFolder(folder) && extract_zip_from_string(bytes, folder))
        return true;
    // What a broken archive has already written must not pass for a staged save.
    files->removeFolder(folder);
    return false;
}

} // namespace Utils

namespace {

std::string groupFolder(bool sync) {
    return sync ? Utils::getSyncDir() : Utils::getLocalDir();
}

} // namespace

std::string generateFinalSpaceName(const std::string& name, bool sync) {
    // A space "shop" gets the id "_sync_shop" or "_local_shop", so each group can have one of that
    // name.
    return (sync ? "_sync_" : "_local_") + name;
}

std::string generateMMKVFilePath(bool sync, const std::string& name) {
    return groupFolder(sync) + "/mmkv/" + name;
}

std::string generateDocumentFilePath(bool sync, const std::string& name) {
    return groupFolder(sync) + "/document/" + name;
}

void safeRename(const std::string& source, const std::string& target) try {
    fs::create_directories(fs::path(target).parent_path());
    // Throws for a folder with content, which therefore survives.
    fs::remove(target);
    fs::rename(source, target);
} catch (const fs::filesystem_error& error) {
    if (error.code() != std::errc::cross_device_link)
        throw;
    fs::copy_file(source, target, fs::copy_options::overwrite_existing);
    // Comes last, because a failed copy throws before it and so leaves the source in place.
    fs::remove(source);
}
