#include "Classes/Tool/BigFile.h"

#include "engine/base/Device.h"

#include <array>
#include <numeric>

using namespace engine;

namespace {

constexpr const char* kConfigFile = "bin/Data/mainData";
constexpr std::string_view kPackage = FileUtils::kPackagedRoot;

std::string baseName(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

bool leavesPackage(const std::string& path) {
    return path.starts_with('/') || ("/" + path + "/").find("/../") != std::string::npos;
}

} // namespace

BigFile* BigFile::getInstance() {
    if (!inited) {
        s_sharedBigFile = new BigFile(false);
        inited = true;
        FileUtils::getInstance()->setPackedAssets(s_sharedBigFile);
    }
    return s_sharedBigFile;
}

BigFile::BigFile(bool cacheEnabled)
    : _configPath(FileUtils::getInstance()->fullPath(kConfigFile)), _cacheEnabled(cacheEnabled) {
    if (const std::size_t at = _configPath.find(kConfigFile); at != std::string::npos)
        _assetRoot = _configPath.substr(0, at);
    setupPackName();
    setupConfFileRoot();
}

std::string BigFile::_getAndroidPackageName() {
    return Device::current().packageName;
}

void BigFile::setupConfFileRoot() {
    if (_configPath.empty())
        return;
    Bytes bytes = FileUtils::getInstance()->readBytes(_configPath);
    rc4_crypt(bytes);
    const Json config = Json::parse(asText(bytes));
    _pathMap = config["path"];
    _decodeMap = config["decode"];
}

void BigFile::targetFileNameFromDirAndFile(std::string& folder, std::string& file) const {
    const std::string joined = folder + file;
    if (joined.size() < kPackage.size())
        return;
    const std::string key = joined.substr(kPackage.size());
    const std::string& packedName = _pathMap[key]["fileName"].asString();
    if (!_pathMap.contains(key) || leavesPackage(packedName))
        return;
    const std::string packed = std::string(kPackage) + packedName;
    file = baseName(packed);
    folder = packed.substr(0, packed.size() - file.size());
}

bool BigFile::needDecode(const std::string& fullPath) const {
    return fullPath.find(_assetRoot) != std::string::npos && !_decodeMap[fullPath.substr(_assetRoot.size())].isNull();
}

// RC4, but the packaged files depend on two differences: j carries on from the key schedule, and i starts at 0.
void BigFile::rc4_crypt(std::span<std::uint8_t> bytes) const {
    if (_packageName.empty())
        return;
    std::array<std::uint8_t, 256> state;
    std::iota(state.begin(), state.end(), 0);
    std::uint8_t j = 0;
    for (std::size_t i = 0; i < state.size(); ++i) {
        j += state[i] + static_cast<std::uint8_t>(_packageName[i % _packageName.size()]);
        std::swap(state[i], state[j]);
    }
    std::uint8_t i = 0;
    for (std::uint8_t& byte : bytes) {
        j += state[i];
        std::swap(state[i], state[j]);
        byte ^= state[static_cast<std::uint8_t>(state[i] + state[j])];
        ++i;
    }
}

void BigFile::decode(const std::string& fullPath, Bytes& contents) {
    if (!needDecode(fullPath))
        return;
    rc4_crypt(contents);
    saveDataToCache(fullPath, contents);
}

std::optional<Bytes> BigFile::getDataFromCache(const std::string& path) {
    if (!_cacheEnabled)
        return std::nullopt;
    const std::lock_guard lock(_cacheMutex);
    const auto entry = _cache.find(baseName(path));
    return entry == _cache.end() ? std::nullopt : std::optional(entry->second);
}

void BigFile::saveDataToCache(const std::string& path, const Bytes& bytes) {
    if (!_cacheEnabled)
        return;
    const std::lock_guard lock(_cacheMutex);
    _cache[baseName(path)] = bytes;
}

void BigFile::clearDataCache() {
    const std::lock_guard lock(_cacheMutex);
    _cache.clear();
}
