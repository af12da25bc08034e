#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <minizip/unzip.h>
// Needs the types of the header above.
#include <minizip/crypt.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr const char* kSeparators = "/\\";

using Chunk = std::array<char, 16 * 1024>;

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

/// An entry's deflate stream in a gzip frame, which is the form that the engine inflates.
Bytes asGzip(const Bytes& deflated, const unz_file_info& info) {
    Bytes framed{0x1F, 0x8B, Z_DEFLATED, 0, 0, 0, 0, 0, 0, 0};
    std::ranges::copy(deflated, std::back_inserter(framed));
    for (const uLong word : {info.crc, info.uncompressed_size})
        for (const int shift : {0, 8, 16, 24})
            framed.push_back(static_cast<std::uint8_t>(word >> shift));
    return framed;
}

/// The library is built without deciphering, so the entry is read raw and its cipher applied here.
bool copyLockedEntry(unzFile zip, const unz_file_info& info, const fs::path& target, const std::string& password) {
    constexpr int kCipherHeader = 12;
    if (unzOpenCurrentFile2(zip, nullptr, nullptr, /*raw=*/1) != UNZ_OK)
        return false;
    const std::vector<unsigned long> table(get_crc_table(), get_crc_table() + 256);
    unsigned long keys[3];
    init_keys(password.c_str(), keys, table.data());
    Bytes contents;
    Chunk chunk;
    for (int count; (count = unzReadCurrentFile(zip, chunk.data(), chunk.size())) > 0;)
        for (std::uint8_t byte : std::span(chunk.data(), count))
            contents.push_back(static_cast<std::uint8_t>(zdecode(keys, table.data(), byte)));
    if (unzCloseCurrentFile(zip) != UNZ_OK || contents.size() < kCipherHeader)
        return false;
    contents.erase(contents.begin(), contents.begin() + kCipherHeader);
    if (info.compression_method == Z_DEFLATED)
        contents = engine::inflate(asGzip(contents, info));
    return crc32_z(0, contents.data(), contents.size()) == info.crc &&
           FileUtils::getInstance()->writeFile(target, asText(contents));
}

bool copyEntry(unzFile zip, const fs::path& target, const std::string& password) {
    constexpr uLong kLockedFlag = 1;
    unz_file_info info;
    if (unzGetCurrentFileInfo(zip, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK)
        return false;
    if (info.flag & kLockedFlag)
        return copyLockedEntry(zip, info, target, password);
    if (unzOpenCurrentFile(zip) != UNZ_OK)
        return false;
    std::ofstream file(target, std::ios::binary);
    Chunk chunk;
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
