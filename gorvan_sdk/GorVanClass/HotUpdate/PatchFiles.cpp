#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"

#include "engine/base/Codecs.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/Instructions.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

#include <filesystem>
#include <fstream>
#include <iostream>

using namespace engine;
namespace fs = std::filesystem;

namespace QZHotUpdate {
namespace {

constexpr int kOk = 200;
constexpr int kPartialContent = 206;
constexpr int kRangeNotSatisfiable = 416;
constexpr std::int64_t kLargestDownload = 1 << 30;
constexpr std::size_t kLongestEntryName = 511;

bool fail(std::ostream& stream, const std::string& line) {
    stream << line + '\n' << std::flush;
    return false;
}

bool hasPath(const std::string& url) {
    constexpr std::string_view kAfterScheme = "://";
    return url.find('/', url.find(kAfterScheme) + kAfterScheme.size()) != url.npos;
}

/// What speaks against unpacking an entry of that name; null when nothing does.
const char* objectionTo(const std::string& entry, const std::string& destFolder) {
    if (entry.size() > kLongestEntryName)
        return "Could not read file info";
    const bool hasPlace =
        isSafeName(entry) && FileUtils::getInstance()->folderExists(destFolder + '/' + folderOf(entry));
    return hasPlace ? nullptr : "Could not open destination file";
}

/// Whether the folder is one of the paths, or has one below it.
bool holdsAnyOf(const std::set<std::string>& paths, const std::string& folder) {
    const auto below = paths.lower_bound(folder + '/');
    return paths.contains(folder) || (below != paths.end() && below->starts_with(folder + '/'));
}

/// Each file changes places in one step, so a search of first `from` and then `to` always finds it.
void merge(const fs::path& from, const fs::path& to, const std::set<std::string>& spared) {
    fs::create_directories(to);
    for (const fs::path& source : std::vector<fs::path>(fs::directory_iterator(from), {})) {
        const fs::path target = to / source.filename();
        if (fs::is_directory(source) && fs::is_directory(target)) {
            merge(source, target, spared);
            continue;
        }
        if (holdsAnyOf(spared, target)) {
            fail(std::cerr, "The folder " + target.string() + " keeps a file of its name away");
            continue;
        }
        if (fs::is_directory(source) || fs::is_directory(target))
            fs::remove_all(target);
        fs::rename(source, target);
    }
}

} // namespace

bool isSafeName(const std::string& name) {
    const std::string parts = '/' + name + '/';
    return gorvan::archive::staysInside(name) && parts.find("/./") == parts.npos && parts.find("//") == parts.npos;
}

bool isPatchName(const std::string& name) {
    const std::string place = '/' + name;
    return isSafeName(name) && !place.starts_with(kDataStateFile) && !place.starts_with(kLocalStateFile);
}

bool downloadFileUsingHttpLib(const std::string& url, const std::string& filePath, const std::string& range) {
    std::ofstream file(filePath, std::ios::binary | std::ios::app);
    if (!file)
        return fail(std::cerr, "Failed to open the file: " + filePath);

    HttpRequest request{.url = withScheme(url), .headers = {"Accept-Encoding: gzip, deflate"}};
    if (!range.empty())
        request.headers.push_back("Range: " + range);
    std::optional<int> refusal;
    const Exchange exchange{
        .sizeLimit = kLargestDownload,
        .begin =
            [&](const HttpResponse& head) {
                if (head.status != kOk && head.status != kPartialContent)
                    refusal = head.status;
                return !refusal;
            },
        .receive = [&](std::string_view piece, auto) { return file.write(piece.data(), std::ssize(piece)).good(); },
    };
    const bool arrived = hasPath(request.url) && exchange.run(request).succeeded;
    file.close();
    if (!file)
        return fail(std::cerr, "Failed to write the file: " + filePath);
    if (arrived || (!range.empty() && refusal == kRangeNotSatisfiable))
        return true;
    return fail(std::cerr, "HTTP error: " + (refusal ? std::to_string(*refusal) : "unknown"));
}

bool _checkMD5(const std::string& filePath, const std::string& expectedMd5) {
    std::ifstream file(filePath, std::ios::binary);
    return file && md5Hex(file) == expectedMd5;
}

bool unzipFile(const std::string& zipPath, const std::string& destFolder) {
    bool isOpen = false;
    const char* objection = nullptr;
    const auto allows = [&](const std::string& entry) {
        isOpen = true;
        objection = objectionTo(entry, destFolder);
        return !objection;
    };
    const auto failure = gorvan::archive::unpackFile(zipPath, destFolder, {.allows = allows});
    if (!failure)
        return true;
    if (!isOpen)
        return fail(std::cout, "Cannot open ZIP file!");
    return fail(std::cout, objection ? objection : "Error (" + *failure + ") has occurred while reading the file");
}

std::error_code copyWhole(const std::string& from, const std::string& to) {
    const std::string unfinished = to + ".copying";
    std::error_code error;
    fs::create_directories(fs::path(to).parent_path(), error);
    if (!error && fs::copy_file(from, unfinished, fs::copy_options::overwrite_existing, error))
        fs::rename(unfinished, to, error);
    if (error) {
        fail(std::cerr, "Error opening files!");
        std::error_code ignored;
        fs::remove(unfinished, ignored);
    }
    return error;
}

std::error_code moveFile(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::create_directories(fs::path(to).parent_path(), error);
    if (!error)
        fs::rename(from, to, error);
    return error;
}

bool moveTempFilesToPatch(const std::string& from, const std::string& to, const std::set<std::string>& spared) try {
    if (fs::exists(from)) {
        merge(from, to, spared);
        fs::remove_all(from);
    }
    return true;
} catch (const fs::filesystem_error& error) {
    return fail(std::cerr, std::string("文件移动失败: ") + error.what());
}

void removeAllBut(const std::set<std::string>& kept, const std::string& folder) {
    const auto* files = FileUtils::getInstance();
    if (kept.contains(folder))
        return;
    if (!holdsAnyOf(kept, folder)) {
        files->removeFolder(folder);
        return;
    }
    for (const std::string& entry : files->listFolder(folder))
        removeAllBut(kept, entry.substr(0, entry.find_last_not_of('/') + 1));
}

} // namespace QZHotUpdate
