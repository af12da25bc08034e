#pragma once

#include "engine/base/Bytes.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <optional>
#include <string>

namespace engine {

/// A layer beneath the file layer that ships files under other names or enciphered. Called on any thread.
class PackedAssets {
public:
    virtual ~PackedAssets() = default;

    /// May rewrite a candidate before its existence is tested. The folder ends in "/".
    virtual void rename(std::string& folder, std::string& file) = 0;
    /// The contents to answer with instead of reading the file.
    virtual std::optional<Bytes> cached(const std::string& fullPath) = 0;
    /// Sees every file that was read whole, and may decipher it in place.
    virtual void decode(const std::string& fullPath, Bytes& contents) = 0;
};

/// Finds, reads and writes files; every call is thread-safe.
///
/// A *name* is looked for along the search paths. A *full path* is absolute or begins with "assets/", the packaged
/// root, and is accepted wherever a name is.
class FileUtils {
public:
    static constexpr std::string_view kPackagedRoot = "assets/";

    static FileUtils* getInstance();

    /// The folder that "assets/" stands for: by default the one of that name beside or above the program.
    void setPackageFolder(const std::string& folder);
    /// Not owned; null takes the layer out again.
    void setPackedAssets(PackedAssets* layer) { _packedAssets = layer; }

    /// Entries end in "/", relative ones lie under "assets/". Each call adds an entry, also an equal one.
    void addSearchPath(const std::string& path, bool front = false);
    /// Takes the first equal entry out, undoing one addSearchPath.
    void removeSearchPath(const std::string& path);
    std::vector<std::string> getSearchPaths() const;
    void setSearchPaths(const std::vector<std::string>& paths);

    /// The full path of the first file of that name; "" when there is none.
    std::string fullPath(const std::string& name) const;
    /// The same, and then those that it hides: what a damaged patch gives way to.
    std::vector<std::string> fullPaths(const std::string& name) const;
    /// Where a full path lies on disk, for libraries that open files themselves.
    std::string realPath(const std::string& fullPath) const;
    bool fileExists(const std::string& name) const;
    bool folderExists(const std::string& name) const;
    /// -1 for a missing file.
    std::int64_t fileSize(const std::string& name) const;

    /// Gives a file's search path with its name, and its contents to `parse`, which throws when they are damaged. Then
    /// the file that this one hides has its turn. The log names each damaged file. False when none is whole.
    using Parser = std::function<void(const std::string& path, const Bytes& contents)>;
    bool load(const std::string& name, const Parser& parse) const;
    /// Nothing when the file is missing or unreadable.
    std::optional<Bytes> tryRead(const std::string& name) const;
    /// Empty when the file is missing or unreadable.
    Bytes readBytes(const std::string& name) const;
    std::string readText(const std::string& name) const;

    /// Replaces the file in one step: it is whole at every moment, and untouched when the write fails.
    bool writeFile(const std::string& path, std::string_view contents) const;
    /// A new empty folder that goes with the process; its path has no final "/".
    std::string makeTemporaryFolder() const;
    /// With all parents; true also when it exists.
    bool createFolder(const std::string& path) const;
    bool removeFile(const std::string& path) const;
    /// With its content; true also when it is missing. The empty path and "/" are refused.
    bool removeFolder(const std::string& path) const;
    /// Replaces a file that is in the way.
    bool rename(const std::string& from, const std::string& to) const;
    /// The full paths of the entries, sorted; those of folders end in "/".
    std::vector<std::string> listFolder(const std::string& path) const;

    /// The app's own folder, ending in "/". Until the host names one it is a temporary one that goes with the process.
    std::string getNativeWritablePath() const;
    void setNativeWritablePath(const std::string& folder);
    /// Where saves go, and where those go that stay on this device: the native folder unless a hook answers.
    std::string getWritablePath() const;
    std::string getInsyncPath() const;
    using PathHook = std::function<std::string()>;
    void setWritablePathHooks(PathHook writable, PathHook insync);

private:
    FileUtils();

    std::string candidate(const std::string& searchPath, const std::string& name) const;
    std::string askHook(const PathHook& hook) const;

    mutable std::mutex _mutex;
    std::string _packageFolder;
    std::vector<std::string> _searchPaths;
    std::string _nativeWritablePath;
    PathHook _writableHook;
    PathHook _insyncHook;
    std::atomic<PackedAssets*> _packedAssets = nullptr;
};

/// The name with everything from the last "." of its file part replaced by `extension` (".ogg"), or with it appended.
std::string withExtension(const std::string& name, std::string_view extension);

} // namespace engine
