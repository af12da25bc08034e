#pragma once

#include "runtimes/store/MMKV.h"

#include <functional>
#include <set>

/// One save space: a key-value store, which works on any thread, and a folder of documents.
class DataSaveSpace {
public:
    using Key = const std::string&;
    using Texts = std::vector<std::string>;

    /// Throws std::invalid_argument for a name that no file could have.
    DataSaveSpace(const std::string& name, const std::string& cryptKey, bool sync);
    DataSaveSpace(const std::string& name, bool sync) : DataSaveSpace(name, {}, sync) {}
    DataSaveSpace(const DataSaveSpace&) = delete;

    // A read answers the fallback for an absent key, and says in `hasValue` whether it was there.
    bool getBoolForKey(Key key, bool fallback = false, bool* hasValue = nullptr) const;
    std::int32_t getIntegerForKey(Key key, std::int32_t fallback = 0, bool* hasValue = nullptr) const;
    std::int64_t getInt64ForKey(Key key, std::int64_t fallback = 0, bool* hasValue = nullptr) const;
    std::string getStringForKey(Key key, std::string fallback = {}, bool* hasValue = nullptr) const;
    Texts getVectorForKey(Key key, Texts fallback = {}, bool* hasValue = nullptr) const;

    bool setBoolForKey(Key key, bool value) { return _mmkv->set(key, value); }
    bool setIntegerForKey(Key key, std::int32_t value) { return _mmkv->set(key, value); }
    bool setInt64ForKey(Key key, std::int64_t value) { return _mmkv->set(key, value); }
    bool setStringForKey(Key key, const std::string& value) { return _mmkv->set(key, value); }
    bool setVectorForKey(Key key, const Texts& value) { return _mmkv->set(key, value); }

    MMKV* getMMKV() const { return _mmkv; }
    /// Also opens it again after a `close`.
    void openStore();

    /// The folder of the documents, ending in "/".
    std::string getFilesFolder() const;
    void addSearchPath(bool front) const;

    // For callers outside this repository.
    float getFloatForKey(Key key, float fallback = 0, bool* hasValue = nullptr) const;
    double getDoubleForKey(Key key, double fallback = 0, bool* hasValue = nullptr) const;
    /// Data is stored as base64, and the fallback is given so. Throws std::invalid_argument for what is not base64.
    std::string getDataForKey(Key key, std::string fallback = {}, bool* hasValue = nullptr) const;
    bool setFloatForKey(Key key, float value) { return _mmkv->set(key, value); }
    bool setDoubleForKey(Key key, double value) { return _mmkv->set(key, value); }
    bool setDataForKey(Key key, const char* text);
    bool backupMMKV() const;
    bool restoreMMKV();

    std::string getWritablePath() const { return getFilesFolder(); }
    bool persistFile(const std::string& name, const std::string& content);
    bool readFile(const std::string& name, std::string& content) const;
    // These two are always true: they work, and call back, on another thread.
    bool persistFile(const std::string& name, const std::string& content, std::function<void(bool)> callback);
    bool readFile(const std::string& name, std::function<void(const std::string&)> callback) const;
    /// False also when the range passes the file's end.
    bool readPartialFile(const std::string& name, std::string& content, std::size_t position, std::size_t length) const;
    /// Whether there was such a file. Throws when it cannot be removed.
    bool removeFile(const std::string& name);
    /// Those found when the space was opened, and those written through it since.
    std::set<std::string> listAllFiles() const { return _fileNames; }

private:
    void _initFileFolder();

    const std::string _spaceName;
    const std::string _cryptKey;
    const std::string _mmkvPath;
    const std::string _documentPath;
    MMKV* _mmkv = nullptr;
    std::set<std::string> _fileNames;
};
