#pragma once

#include "engine/base/Json.h"
#include "engine/base/Ref.h"
#include "engine/files/FileUtils.h"

/// Lets the app ship assets under other names or enciphered, as the file "bin/Data/mainData" lists them, without any
/// reader knowing. The key is the package name, so this only keeps casual eyes off. Any thread, once constructed.
class BigFile : public engine::Ref, public engine::PackedAssets {
public:
    /// The first call puts the layer beneath the engine's file utilities.
    static BigFile* getInstance();
    static inline BigFile* s_sharedBigFile = nullptr;
    static inline std::atomic<bool> inited = false;

    explicit BigFile(bool cacheEnabled);

    void setupConfFileRoot();
    void setupPackName() { _packageName = _getAndroidPackageName(); }
    static std::string _getAndroidPackageName();

    /// Rewrites a folder and file name that the configuration lists.
    void targetFileNameFromDirAndFile(std::string& folder, std::string& file) const;
    bool needDecode(const std::string& fullPath) const;
    /// Deciphers, and equally enciphers, in place.
    void rc4_crypt(std::span<std::uint8_t> bytes) const;

    // Deciphered files by their base names.
    std::optional<engine::Bytes> getDataFromCache(const std::string& path);
    void saveDataToCache(const std::string& path, const engine::Bytes& bytes);

    void rename(std::string& folder, std::string& file) override { targetFileNameFromDirAndFile(folder, file); }
    std::optional<engine::Bytes> cached(const std::string& fullPath) override { return getDataFromCache(fullPath); }
    void decode(const std::string& fullPath, engine::Bytes& contents) override;

    // For callers outside this repository.
    static std::string _getIOSAppId() { return {}; }
    void clearDataCache();

private:
    std::string _configPath;
    std::string _assetRoot;
    std::string _packageName;
    engine::Json _pathMap;
    engine::Json _decodeMap;
    const bool _cacheEnabled;
    std::mutex _cacheMutex;
    std::map<std::string, engine::Bytes> _cache;
};
