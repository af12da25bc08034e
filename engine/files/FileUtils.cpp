/*
 * Finds files by name, reads and writes them, and manages search paths and writable folders. A
 * plain name is looked for in each search path in order; a full path is absolute or starts with
 * kPackagedRoot, and realPath swaps that root for the package folder before the disk is touched. A
 * packed layer, where one is set, may rename, cache and decode what is read. _mutex guards the
 * folders, search paths and hooks, and no method calls another while holding it.
 */
#include "engine/files/FileUtils.h"

#include "engine/base/Log.h"

#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <memory>
#include <set>

namespace fs = std::filesystem;

namespace engine {
namespace {

struct FileCloser {
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<std::FILE, FileCloser>;

// Drops each slash that follows another: "a//b///c" becomes "a/b/c".
std::string withSingleSlashes(std::string path) {
    const auto doubled = [](char a, char b) { return a == '/' && b == '/'; };
    path.erase(std::unique(path.begin(), path.end(), doubled), path.end());
    return path;
}

// The result ends in exactly one slash, whether or not the path had one. An empty path becomes
// "/", which callers have to watch for.
std::string asFolder(const std::string& path) {
    return withSingleSlashes(path + '/');
}

bool isAbsolute(const std::string& path) {
    return path.starts_with('/');
}

bool isFullPath(const std::string& path) {
    return isAbsolute(path) || path.starts_with(FileUtils::kPackagedRoot);
}

std::string asSearchPath(const std::string& path) {
    // An empty path is kept empty and so stands for the packaged root; asFolder would make it the
    // root of the disk.
    const auto folder = path.empty() ? path : asFolder(path);
    return isFullPath(folder) ? folder : std::string(FileUtils::kPackagedRoot) + folder;
}

bool isFile(const std::string& realPath) {
    // With an error code a missing or unreadable path simply counts as no file, where the other
    // overload could throw.
    std::error_code error;
    return fs::is_regular_file(realPath, error);
}

bool isFolder(const std::string& realPath) {
    std::error_code error;
    return fs::is_directory(realPath, error);
}

std::string findPackageFolder() {
    std::error_code error;
    const auto programFolder = fs::read_symlink("/proc/self/exe", error).parent_path();
    const auto beside = programFolder / FileUtils::kPackagedRoot;
    const auto above = programFolder.parent_path() / FileUtils::kPackagedRoot;
    // The folder one level up is taken only when it exists and the one beside the program does
    // not.
    return !isFolder(beside) && isFolder(above) ? above : beside;
}

/// Made on first use and removed when the process ends.
const std::string& temporaryRoot() {
    // Never deleted, since the exit handler below still asks for it.
    static const auto* folder = [] {
        std::error_code error;
        std::string path = fs::temp_directory_path(error) / "bubble-XXXXXX";
        // mkdtemp replaces the X's in place, so path holds the real name afterwards.
        if (!mkdtemp(path.data()))
            log::error("Cannot create the folder %s: %s", path.c_str(), std::strerror(errno));
        const auto remove = [] { FileUtils::getInstance()->removeFolder(temporaryRoot()); };
        // Normal and quick exits run separate lists of handlers, so the removal is entered in
        // both.
        std::atexit(remove);
        std::at_quick_exit(remove);
        return new std::string(asFolder(path));
    }();
    return *folder;
}

std::optional<Bytes> readWhole(const std::string& realPath) {
    const File file(std::fopen(realPath.c_str(), "rbe"));
    if (!file || std::fseek(file.get(), 0, SEEK_END) != 0)
        return std::nullopt;
    Bytes contents(std::max(std::ftell(file.get()), 0L));
    std::rewind(file.get());
    // An empty file is a success with no bytes; fread would return 0 for it and look like a
    // failure.
    if (!contents.empty() && std::fread(contents.data(), contents.size(), 1, file.get()) != 1)
        return std::nullopt;
    return contents;
}

// True only once the contents have reached the disk. The order counts: fdatasync covers just what
// fflush has already handed to the system.
bool writeToDisk(const std::string& realPath, std::string_view contents) {
    const File file(std::fopen(realPath.c_str(), "wbe"));
    return file && (contents.empty() || std::fwrite(contents.data(), contents.size(), 1, file.get()) == 1) &&
           std::fflush(file.get()) == 0 && fdatasync(fileno(file.get())) == 0;
}

/// One of the files that a name may stand for.
struct Version {
    /// The search path with the name, from which its kind and neighbours can be told. The packed layer may have the
    /// file under another one.
    std::string name;
    std::string fullPath;
};

using Locate = std::function<std::string(const std::string& searchPath, const std::string& name)>;

/// The first is in charge and hides the others. A full path also finds them when its own file has moved since it was
/// looked up.
std::vector<Version> versionsOf(const FileUtils& files, const std::string& name, const Locate& locate) {
    std::vector<Version> versions;
    const auto add = [&](const std::string& versionName, const std::string& path) {
        if (!path.empty() && isFile(files.realPath(path)) &&
            std::ranges::count(versions, path, &Version::fullPath) == 0)
            versions.push_back({versionName, path});
    };
    const auto searchPaths = files.getSearchPaths();
    if (!isFullPath(name)) {
        for (const auto& searchPath : searchPaths)
            add(withSingleSlashes(searchPath + name), locate(searchPath, name));
        return versions;
    }
    // With search paths /a/ and /b/, the name /a/x.png gives itself and then /b/x.png. Only search
    // paths after the one that holds it are asked, so a hidden version does not bring up those
    // that hide it.
    add(name, files.fullPath(name));
    for (auto holder = searchPaths.begin(); holder != searchPaths.end(); ++holder) {
        if (!name.starts_with(*holder)) // One search path may lie within another.
            continue;
        const auto rest = name.substr(holder->size());
        for (auto later = holder + 1; later != searchPaths.end(); ++later)
            add(withSingleSlashes(*later + rest), locate(*later, rest));
    }
    return versions;
}

/// Writers of one path share its draft file, so they take turns; writers of different paths seldom have to.
std::mutex& turnFor(const std::string& path) {
    // Never destroyed, so that files can still be written while the process exits.
    static auto* turns = new std::array<std::mutex, 16>;
    return (*turns)[std::hash<std::string>()(path) % turns->size()];
}

} // namespace

FileUtils::FileUtils() : _packageFolder(findPackageFolder()), _searchPaths{std::string(kPackagedRoot)} {}

FileUtils* FileUtils::getInstance() {
    // Never destroyed, because the exit handler of temporaryRoot still uses it.
    static auto* instance = new FileUtils;
    return instance;
}

void FileUtils::setPackageFolder(const std::string& folder) {
    const std::lock_guard lock(_mutex);
    // Made absolute, so that a later change of the working directory does not move it.
    _packageFolder = asFolder(fs::absolute(folder));
}

void FileUtils::addSearchPath(const std::string& path, bool front) {
    const auto entry = asSearchPath(path);
    // Each absolute path starts with "/", so versionsOf would take all of them as lying within
    // this search path.
    if (entry == "/") {
        log::warn("The root folder cannot be a search path");
        return;
    }
    const std::lock_guard lock(_mutex);
    // Duplicates are not filtered out, and removeSearchPath takes away just the first match.
    _searchPaths.insert(front ? _searchPaths.begin() : _searchPaths.end(), entry);
}

void FileUtils::removeSearchPath(const std::string& path) {
    const std::lock_guard lock(_mutex);
    if (const auto found = std::ranges::find(_searchPaths, asSearchPath(path)); found != _searchPaths.end())
        _searchPaths.erase(found);
}

std::vector<std::string> FileUtils::getSearchPaths() const {
    const std::lock_guard lock(_mutex);
    return _searchPaths;
}

void FileUtils::setSearchPaths(const std::vector<std::string>& paths) {
    std::vector<std::string> entries;
    std::ranges::transform(paths, std::back_inserter(entries), asSearchPath);
    std::erase(entries, "/");
    // The list is finished before the lock is taken, so other threads see either the old one or
    // the new one.
    const std::lock_guard lock(_mutex);
    _searchPaths = std::move(entries);
}

// Nothing is remembered between look-ups: patches and ad folders come and go while the game runs.
std::string FileUtils::fullPath(const std::string& name) const {
    if (name.empty())
        return {};
    if (isFullPath(name)) {
        if (isFile(realPath(name)))
            return name;
        // Absolute paths end here; a packaged path that is not found goes on to the packed layer's
        // name for it, and then through the search paths like a plain name.
        if (isAbsolute(name))
            return {};
        if (auto path = candidate("", name); isFile(realPath(path)))
            return path;
    }
    for (const auto& searchPath : getSearchPaths()) {
        if (auto path = candidate(searchPath, name); isFile(realPath(path)))
            return path;
    }
    return {};
}

std::vector<std::string> FileUtils::fullPaths(const std::string& name) const {
    std::vector<std::string> paths;
    for (const auto& version : versionsOf(*this, name, std::bind_front(&FileUtils::candidate, this)))
        paths.push_back(version.fullPath);
    return paths;
}

std::string FileUtils::candidate(const std::string& searchPath, const std::string& name) const {
    const auto path = withSingleSlashes(searchPath + name);
    // Loaded once, so that the whole call works with the same layer.
    auto* packed = _packedAssets.load();
    if (!packed)
        return path;
    // Splits after the last slash: "a/b/c.png" gives "a/b/" and "c.png". Without a slash, npos + 1
    // wraps to 0 and the folder is empty.
    auto folder = path.substr(0, path.rfind('/') + 1);
    auto file = path.substr(folder.size());
    packed->rename(folder, file);
    return folder + file;
}

// Whatever does not start with the packaged root comes back unchanged, so an absolute result can
// be passed in again.
std::string FileUtils::realPath(const std::string& fullPath) const {
    if (!fullPath.starts_with(kPackagedRoot))
        return fullPath;
    const std::lock_guard lock(_mutex);
    return _packageFolder + fullPath.substr(kPackagedRoot.size());
}

bool FileUtils::fileExists(const std::string& name) const {
    return !fullPath(name).empty();
}

bool FileUtils::folderExists(const std::string& name) const {
    if (name.empty())
        return false;
    if (isFullPath(name))
        return isFolder(realPath(name));
    // Folders are looked for on the disk alone, without asking the packed layer for another name.
    return std::ranges::any_of(getSearchPaths(), [&](const auto& path) { return isFolder(realPath(path + name)); });
}

std::int64_t FileUtils::fileSize(const std::string& name) const {
    std::error_code error;
    // A name that is not found gives an empty path, for which file_size reports an error, so the
    // answer is -1.
    const auto size = fs::file_size(realPath(fullPath(name)), error);
    return error ? -1 : static_cast<std::int64_t>(size);
}

// Tries the versions of a file from the one in charge downwards until one is read and parsed. If a
// damaged patch makes parse throw, the next copy gets its turn. So parse may be called several
// times and must be able to start over after throwing.
bool FileUtils::load(const std::string& name, const Parser& parse) const {
    std::set<std::string> tried;
    const auto isNew = [&](const Version& version) { return !tried.contains(version.fullPath); };
    while (true) {
        // Looked for anew each time, since an update may move a file between the look and the reading.
        const auto versions = versionsOf(*this, name, std::bind_front(&FileUtils::candidate, this));
        const auto next = std::ranges::find_if(versions, isNew);
        if (next == versions.end())
            return false;
        // Noted before the reading, so that a version that fails is not picked again and the loop
        // comes to an end.
        tried.insert(next->fullPath);
        const auto contents = tryRead(next->fullPath);
        try {
            if (contents) {
                parse(next->name, *contents);
                return true;
            }
        } catch (const std::exception& damage) {
            log::error("Cannot read %s: %s", next->fullPath.c_str(), damage.what());
        }
    }
}

std::optional<Bytes> FileUtils::tryRead(const std::string& name) const {
    auto* packed = _packedAssets.load();
    // A file that an update moves between the look and the reading is looked for again.
    for (auto path = fullPath(name); !path.empty(); path = fullPath(name)) {
        // Cached contents are returned as they are; only bytes fresh from the disk go through
        // decode.
        if (auto cached = packed ? packed->cached(path) : std::nullopt)
            return cached;
        if (auto contents = readWhole(realPath(path))) {
            if (packed)
                packed->decode(path, *contents);
            return contents;
        }
        // Saved first, since the look at the disk may change errno. A file that is still there has
        // a real fault and ends the search; one that is gone is looked up again.
        if (const int reason = errno; isFile(realPath(path))) {
            log::error("Cannot read %s: %s", path.c_str(), std::strerror(reason));
            break;
        }
    }
    return std::nullopt;
}

// A missing or unreadable file looks like an empty one here; tryRead tells them apart.
Bytes FileUtils::readBytes(const std::string& name) const {
    return tryRead(name).value_or(Bytes());
}

std::string FileUtils::readText(const std::string& name) const {
    return std::string(asText(readBytes(name)));
}

bool FileUtils::writeFile(const std::string& path, std::string_view contents) const {
    if (path.empty())
        return false;
    const auto target = withSingleSlashes(realPath(path));
    // The draft lies beside its target because a rename works only within one file system. It
    // replaces the target in one step, so readers find the old contents or the new, and a failed
    // write leaves the old.
    const auto draft = target + ".draft";
    // Held over both writing and renaming, or another writer could change the draft in between.
    const std::lock_guard turn(turnFor(target));
    if (writeToDisk(draft, contents) && rename(draft, target))
        return true;
    removeFile(draft);
    return false;
}

// The folder lies within temporaryRoot and goes away with it at exit. Its path has no slash at the
// end.
std::string FileUtils::makeTemporaryFolder() const {
    auto folder = temporaryRoot() + "XXXXXX";
    if (!mkdtemp(folder.data()))
        log::error("Cannot create the folder %s: %s", folder.c_str(), std::strerror(errno));
    return folder;
}

bool FileUtils::createFolder(const std::string& path) const {
    std::error_code error;
    fs::create_directories(realPath(path), error);
    // Looks at the disk instead of using the result of create_directories, which is false for a
    // folder that already exists.
    return isFolder(realPath(path));
}

bool FileUtils::removeFile(const std::string& path) const {
    return unlink(realPath(path).c_str()) == 0;
}

bool FileUtils::removeFolder(const std::string& path) const {
    // Refuses the root of the disk and also an empty path, which asFolder turns into "/".
    if (asFolder(path) == "/")
        return false;
    std::error_code error;
    fs::remove_all(realPath(path), error);
    // A folder that was not there counts as removed, since remove_all sees no error in it.
    return !error;
}

bool FileUtils::rename(const std::string& from, const std::string& to) const {
    return std::rename(realPath(from).c_str(), realPath(to).c_str()) == 0;
}

std::vector<std::string> FileUtils::listFolder(const std::string& path) const {
    std::vector<std::string> entries;
    std::error_code error;
    // An error ends the loop, so a folder that cannot be opened gives an empty list. Entries begin
    // with the path as it was passed in, and folders end in a slash.
    for (fs::directory_iterator entry(realPath(path), error), end; !error && entry != end; entry.increment(error))
        entries.push_back(asFolder(path) + entry->path().filename().string() + (isFolder(entry->path()) ? "/" : ""));
    // The system lists a folder in no particular order.
    std::ranges::sort(entries);
    return entries;
}

std::string FileUtils::getNativeWritablePath() const {
    if (const std::lock_guard lock(_mutex); !_nativeWritablePath.empty())
        return _nativeWritablePath;
    // Made once for the process, when no folder has been set; one that is set later takes
    // precedence from then on.
    static const auto* temporary = new std::string(asFolder(makeTemporaryFolder()));
    return *temporary;
}

void FileUtils::setNativeWritablePath(const std::string& folder) {
    const auto path = asFolder(fs::absolute(folder));
    if (!createFolder(path))
        log::error("Cannot create the folder %s: nothing will be saved", path.c_str());
    const std::lock_guard lock(_mutex);
    _nativeWritablePath = path;
}

std::string FileUtils::getWritablePath() const {
    return askHook(_writableHook);
}

std::string FileUtils::getInsyncPath() const {
    return askHook(_insyncHook);
}

void FileUtils::setWritablePathHooks(PathHook writable, PathHook insync) {
    const std::lock_guard lock(_mutex);
    _writableHook = std::move(writable);
    _insyncHook = std::move(insync);
}

std::string FileUtils::askHook(const PathHook& hook) const {
    std::unique_lock lock(_mutex);
    // The parameter refers to a member that setWritablePathHooks may replace, so it is copied
    // under the lock and the copy is called.
    const auto ask = hook;
    lock.unlock(); // The hook uses this object.
    const auto answer = ask ? ask() : std::string();
    // No hook and an empty answer both lead to the native path.
    if (answer.empty())
        return getNativeWritablePath();
    createFolder(answer);
    return asFolder(answer);
}

std::string withExtension(const std::string& name, std::string_view extension) {
    // Searching for either character finds a dot only in the last part of the path: "a.b/c" has no
    // extension and gets one appended, while "x.tar.gz" loses just ".gz". The new extension has to
    // bring its own dot.
    const auto last = name.find_last_of("./");
    const bool hasExtension = last != name.npos && name[last] == '.';
    return name.substr(0, hasExtension ? last : name.npos).append(extension);
}

} // namespace engine
