#pragma once

#include "runtimes/store/RecordFile.h"

#include <memory>
#include <mutex>
#include <vector>

/// A key-value store in one mapped file, `<folder>/<id>`. Every call works on any thread of this one process.
///
/// A value that was set survives a kill without a `sync`. The file may be copied at any moment (a neighbour ending in
/// ".tmp" comes and goes, and need not be), and its folder may be renamed. Never overwrite it in place while it is
/// open: `close` first, or restore it.
///
/// Whole numbers and bools read as each other, and so do floats and doubles; any other type reads as absent.
class MMKV {
public:
    enum class Sync { Async, Synchronous };

    /// The folder of the stores that are opened from now on without one of their own.
    static void initializeMMKV(const std::string& rootFolder);
    /// Creates missing folders. The same id and folder give the same store, which is never destroyed. With a crypt key
    /// the values are enciphered on disk. Null when the id is no plain file name, or no folder is known.
    static MMKV* mmkvWithID(const std::string& id, const std::string& folder = {}, const std::string& cryptKey = {});

    static bool backupOneToDirectory(const std::string& id, const std::string& targetFolder,
                                     const std::string& sourceFolder);
    /// Shows at once in an open store. Without a backup it is false and changes nothing.
    static bool restoreOneFromDirectory(const std::string& id, const std::string& sourceFolder,
                                        const std::string& targetFolder);

    bool getBool(std::string_view key, bool fallback = false, bool* present = nullptr) const;
    std::int32_t getInt32(std::string_view key, std::int32_t fallback = 0, bool* present = nullptr) const;
    std::uint32_t getUInt32(std::string_view key, std::uint32_t fallback = 0, bool* present = nullptr) const;
    std::int64_t getInt64(std::string_view key, std::int64_t fallback = 0, bool* present = nullptr) const;
    float getFloat(std::string_view key, float fallback = 0, bool* present = nullptr) const;
    double getDouble(std::string_view key, double fallback = 0, bool* present = nullptr) const;
    /// False, and the result untouched, when absent.
    bool getString(std::string_view key, std::string& result) const;
    bool getVector(std::string_view key, std::vector<std::string>& result) const;

    /// The key comes first. False when the store is closed, or (with a log line) when the disk is full.
    template <std::integral T>
    bool set(std::string_view key, T value) {
        return setNumber(key, Type::Integer, static_cast<std::int64_t>(value));
    }
    bool set(std::string_view key, double value) { return setNumber(key, Type::Real, value); }
    bool set(std::string_view key, std::string_view text) { return write(key, Type::Text, text); }
    bool set(std::string_view key, const std::vector<std::string>& texts);

    bool containsKey(std::string_view key) const;
    bool removeValueForKey(std::string_view key);

    /// Against a power cut.
    bool sync(Sync mode = Sync::Synchronous);
    /// The store is empty and takes nothing until `mmkvWithID` opens it again, from the folder as it is then.
    void close();

private:
    using Type = store::RecordFile::Type;

    MMKV(std::string id, std::string folder) : _id(std::move(id)), _folder(std::move(folder)) {}

    static MMKV* storeOf(const std::string& id, const std::string& folder);
    static bool copy(const std::string& id, const std::string& sourceFolder, const std::string& targetFolder);

    template <class Number>
    bool setNumber(std::string_view key, Type type, Number value) {
        return write(key, type, {reinterpret_cast<const char*>(&value), sizeof value});
    }
    template <class Number>
    Number getNumber(std::string_view key, Type type, Number fallback, bool* present) const;
    std::optional<std::string> read(std::string_view key, Type type) const;
    bool write(std::string_view key, Type type, std::string_view bytes);
    std::optional<std::string> snapshot() const;
    bool replaceWith(std::string_view contents);

    const std::string _id;
    const std::string _folder;
    mutable std::mutex _mutex;
    std::string _cryptKey;
    std::unique_ptr<store::RecordFile> _file; ///< Null while closed.
};
