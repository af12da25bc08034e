#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <minizip/unzip.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr const char* kSeparators = "/\\";

/// The current entry's name; empty when it is unreadable or would lead out of the folder that it is unpacked to.
fs::path safeEntryName(unzFile zip) {
    std::array<char, 1024> buffer{};
    unz_file_info info;
    if (unzGetCurrentFileInfo(zip, &info, buffer.data(), buffer.size(), nullptr, 0, nullptr, 0) != UNZ_OK ||
        info.size_filename >= buffer.size())
        return {};
    const fs::path name = buffer.data();
    return name.is_absolute() || std::ranges::count(name, fs::path("..")) > 0 ? fs::path() : name;
}

bool copyEntry(unzFile zip, const fs::path& target, const std::string& password) {
    if (unzOpenCurrentFilePassword(zip, password.empty() ? nullptr : password.c_str()) != UNZ_OK)
        return false;
    std::ofstream file(target, std::ios::binary);
    std::array<char, 16 * 1024> chunk;
    int count = 0;
    while (file && (count = unzReadCurrentFile(zip, chunk.data(), chunk.size())) > 0)
        file.write(chunk.data(), count);
    file.close();
    const bool checksumHolds = unzCloseCurrentFile(zip) == UNZ_OK;
    return file && count == 0 && checksumHolds;
}

bool extractEntry(unzFile zip, const fs::path& folder, const std::string& password) {
    const fs::path name = safeEntryName(zip);
    if (name.empty() || !FileUtils::getInstance()->createFolder((folder / name).parent_path()))
        return false;
    return !name.has_filename() || copyEntry(zip, folder / name, password);
}

bool extractAll(const fs::path& archive, const std::string& password) {
    const std::unique_ptr<void, int (*)(unzFile)> zip(unzOpen(archive.c_str()), unzClose);
    unz_global_info contents;
    if (!zip || unzGetGlobalInfo(zip.get(), &contents) != UNZ_OK)
        return false;
    for (uLong entry = 0; entry < contents.number_entry; ++entry) {
        if (entry > 0 && unzGoToNextFile(zip.get()) != UNZ_OK)
            return false;
        if (!extractEntry(zip.get(), archive.parent_path(), password))
            return false;
    }
    return true;
}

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
    if (found.empty() || !extractAll(files->realPath(found), password))
        return false;
    files->removeFile(files->realPath(found));
    return true;
}
