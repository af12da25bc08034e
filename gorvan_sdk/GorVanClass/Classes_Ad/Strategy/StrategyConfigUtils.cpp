/*
 * Holds the pricing data that the algorithms read, and the session number and highest floors that
 * outlast a run. `initConfigFile` loads prices and parameters from the pricing folder, and the
 * getters then answer from memory, some falling back to a default pool or country. A new archive
 * goes through download, checksum, unpacking and a move into that folder; this alone does not
 * change what is in memory, so `initConfigFile` has to read the files again. The time between
 * `onPause` and `onResume` tells a new session from a short break.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"

#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/net/Downloader.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

#include <utility>

using engine::FileUtils;
using engine::Json;

namespace ad {
namespace {

const std::string kFolder = "dynamic_ad/";
const std::string kArchive = "rc_config.zip";
const std::string kRCFile = "config_rc.json";
const std::string kDefaultPool = "admob";
const std::string kUnknownPoolFault = "不存在平台，请检查配置文件";
constexpr int kSecondsBetweenSessions = 1800;
// 64 MiB, the limit for what one archive may unpack to.
constexpr std::uint64_t kMostUnpackedBytes = 64 << 20;

const gorvan::Setting<int> kSessionNumber{"ad_strategy_v5_session_num"};
const gorvan::PlatformValue<int> kModelVersion{"gorvan_model_version"};
const gorvan::Family<gorvan::PlatformValue<int>, std::string> kMaxFloor{"%sMaxOutputFloor"};

std::string downloadFolder() {
    return FileUtils::getInstance()->getWritablePath() + kFolder;
}

Json readPricingFile(const std::string& name) {
    const auto file = gorvan::readConfigFile(kFolder + name);
    QZASSERT(file.has_value(), "something is wrong, please check config");
    // Callers get an empty `Json` for a file that cannot be read.
    return file.value_or(Json());
}

const Json& entryOf(const Json& pools, const std::string& poolName, const std::string& fault) {
    QZASSERT(pools.contains(poolName), fault);
    // An unknown pool gets the entry of "admob". The result refers into `pools`, which must
    // outlive it.
    return pools[pools.contains(poolName) ? poolName : kDefaultPool];
}

} // namespace

StrategyConfigUtils::StrategyConfigUtils() {
    _sessionNum = kSessionNumber.get();
    // Creating the instance counts as a session; the raised number is not stored until `onPause`
    // or `onResume` does so.
    gorvan::increase(_sessionNum, 1);
    // Makes files in the writable folder, where downloads are unpacked, reachable by names
    // relative to it.
    FileUtils::getInstance()->addSearchPath(FileUtils::getInstance()->getWritablePath(), true);
    updateModelCurVersion();
    // Gives each listed format an entry, without which `updateMaxFloor` would refuse it.
    for (const AdShowType format : kAdShowTypes)
        _maxShowTypeOutputFloor[format] = kMaxFloor(getAdshowTypeString(format)).get();
}

StrategyConfigUtils::~StrategyConfigUtils() = default;

void StrategyConfigUtils::initConfigFile() {
    const Json pools = readPricingFile("config_channel_idx.json");
    for (const auto& [poolName, members] : pools.asObject()) {
        std::vector<float> prices;
        for (const auto& [name, price] : members.asObject())
            prices.push_back(price.asFloat());
        // Sorted so that an index means a rank: of prices 3, 0.5 and 1, index 0 is 0.5.
        std::ranges::sort(prices);
        _prices.emplace(poolName, std::move(prices));
    }

    const int algorithm = AdConfig::_dyPricingAlgorithm;
    // The RC algorithm gets both parameter files, the DC one only its own.
    if (algorithm == kAdStrategyDC || algorithm == kAdStrategyRC)
        _dcParameters = readPricingFile("config_dc.json");
    if (algorithm == kAdStrategyRC) {
        QZASSERT(_isFileExist(kRCFile), "没有配置文件!!");
        _rcParameters = readPricingFile(kRCFile);
    }
}

void StrategyConfigUtils::dropConfigCache() {
    // The price lists stay; the parameters are back only after another `initConfigFile`.
    _dcParameters = _rcParameters = Json();
}

std::string StrategyConfigUtils::getConfigPath(const std::string& name) {
    return FileUtils::getInstance()->fullPath(kFolder + name);
}

std::string StrategyConfigUtils::getModelFileName(AdShowType format, const std::string& poolName) {
    // `isAlgoRCAvailable` spells out names of this form, so both must change together.
    return "xgb_" + getAdshowTypeString(format) + "_" + poolName + ".txt";
}

bool StrategyConfigUtils::_isFileExist(const std::string& name) {
    return FileUtils::getInstance()->fileExists(kFolder + name);
}

bool StrategyConfigUtils::isAlgoRCAvailable() const {
    const std::string needed[] = {kRCFile, "xgb_banner_admob.txt", "xgb_inter_admob.txt", "xgb_inter_unity.txt",
                                  "xgb_inter_ironsource.txt"};
    return std::ranges::all_of(needed, _isFileExist);
}

const std::vector<float>& StrategyConfigUtils::getPriceVector(const std::string& poolName) const {
    // Outlives the call, so the returned reference holds even when the default pool has no prices.
    static const std::vector<float> none;
    const bool isKnown = _prices.contains(poolName);
    QZASSERT(isKnown, kUnknownPoolFault);
    const auto prices = _prices.find(isKnown ? poolName : kDefaultPool);
    return prices == _prices.end() ? none : prices->second;
}

float StrategyConfigUtils::getPrice(const std::string& poolName, int index) const {
    const auto prices = _prices.find(poolName);
    QZASSERT(prices != _prices.end(), kUnknownPoolFault);
    // Unlike in `getPriceVector`, an unknown pool is not replaced by the default one but gives 0.
    if (prices == _prices.end())
        return 0;
    const bool isLayer = index >= 0 && index < std::ssize(prices->second);
    QZASSERT(isLayer, "Idx超出范围！");
    return isLayer ? prices->second[static_cast<std::size_t>(index)] : 0;
}

Json StrategyConfigUtils::getAlgoDCParas(const std::string& poolName, AdShowType format) const {
    const std::string word = getAdshowTypeString(format);
    QZASSERT(_dcParameters.contains(word), "missing ad show type, please check config");
    return entryOf(_dcParameters[word], poolName, "missing platform, please check config");
}

StrategyConfigUtils::RCParameters StrategyConfigUtils::getAlgoRCParas(const std::string& poolName,
                                                                      AdShowType format) const {
    RCParameters parameters;
    const std::string word = getAdshowTypeString(format);
    QZASSERT(_rcParameters.contains(word), "没有广告类型！");
    if (!_rcParameters.contains(word))
        return parameters;

    const Json& countries = entryOf(_rcParameters[word], poolName, "没有此平台");
    const std::string country = AdWorthUtils::getInstance()->getUserCountry();
    // A country without an entry of its own uses "All".
    const Json& entry = countries[countries.contains(country) ? country : "All"];
    QZASSERT(entry["ecpm_unset"].isNumber(), "something is wrong, please check config");
    parameters.ecpmUnset = entry["ecpm_unset"].asFloat();
    // Optional values; where one is absent, that of a fresh `RCParameters` stays.
    if (entry.contains("ecpm_avg"))
        parameters.ecpmAvg = entry["ecpm_avg"].asFloat();
    if (entry.contains("country_index"))
        parameters.countryIndex = entry["country_index"].asInt();
    return parameters;
}

bool StrategyConfigUtils::isUserAllowATT() {
    return GorvanPlatform::isIOSUserAllowATT();
}

int StrategyConfigUtils::getModelConfigVersion() {
    // 0 stands for no downloaded version, so the one from the app config counts.
    if (const int downloaded = kModelVersion.get(); downloaded != 0)
        return downloaded;
    return static_cast<int>(GorvanAppConfig::getInstance()->getConfigLongValue("DyPricing", "model_ver"));
}

void StrategyConfigUtils::setModelConfigVersion(int version) {
    kModelVersion.set(version);
}

bool StrategyConfigUtils::isDownLoadConfigExisting(const std::string& md5) const {
    const std::string path = downloadFolder() + kArchive;
    // Also unpacks, so a true result means that the files have been put in place again, not just
    // that the archive is there.
    return _verifyFile(path, md5) && _unzipFile(path);
}

void StrategyConfigUtils::startDownloadRCConfigFile(const std::string& url, const std::string& md5,
                                                    std::function<void(bool)> done) {
    // Answers before returning; otherwise `done` is called from `finishDownload`.
    if (url.empty() || md5.empty()) {
        done(false);
        return;
    }
    _onDownloaded = std::move(done);
    _downloader = std::make_unique<engine::Downloader>();
    _downloader->onSuccess = [this](const engine::DownloadTask& task) { finishDownload(task, true); };
    _downloader->onError = [this](const engine::DownloadTask& task, auto...) { finishDownload(task, false); };

    FileUtils::getInstance()->createFolder(downloadFolder());
    // A name of its own leaves the archive from before untouched until the new one has passed its
    // check.
    const std::string name = "rc_config_" + std::to_string(engine::Clock::now()) + ".zip";
    // The checksum travels as the task's identifier, where `finishDownload` reads it back.
    _downloader->start({url, downloadFolder() + name, md5});
}

void StrategyConfigUtils::finishDownload(const engine::DownloadTask& task, bool arrived) {
    const auto* files = FileUtils::getInstance();
    const std::string archive = downloadFolder() + kArchive;
    // The order matters: the rename replaces the old archive, so it comes only after the checksum
    // matches.
    const bool isGenuine =
        arrived && _verifyFile(task.storagePath, task.identifier) && files->rename(task.storagePath, archive);
    if (!isGenuine)
        files->removeFile(task.storagePath);
    const bool isUnpacked = isGenuine && _unzipFile(archive);
    // Emptied before the call, so one download answers at most once.
    if (const auto done = std::exchange(_onDownloaded, nullptr))
        done(isUnpacked);
}

bool StrategyConfigUtils::_verifyFile(const std::string& path, const std::string& md5) {
    const auto bytes = FileUtils::getInstance()->tryRead(path);
    // A file that cannot be read does not match. The digests are compared as text, so the case of
    // letters counts.
    return bytes && engine::md5Hex(engine::asText(*bytes)) == md5;
}

bool StrategyConfigUtils::_unzipFile(const std::string& zipPath) {
    const auto* files = FileUtils::getInstance();
    // The files in use are replaced only after the last entry has come out whole.
    const std::string staging = downloadFolder() + "unpacking/";
    // Clears what an interrupted run may have left, which would otherwise be moved along with the
    // new files.
    files->removeFolder(staging);
    // Names without a slash end up directly in the staging folder, from which the move below takes
    // them by their last path part: "unpacking/config_rc.json" becomes "config_rc.json".
    const auto isAtTop = [](const std::string& name) { return name.find('/') == std::string::npos; };
    const auto failure =
        gorvan::archive::unpackFile(zipPath, staging, {.mostBytes = kMostUnpackedBytes, .allows = isAtTop});
    if (failure)
        engine::log::warn("The pricing files stay as they are: %s", failure->c_str());
    const bool isInPlace = !failure && std::ranges::all_of(files->listFolder(staging), [&](const std::string& path) {
        return files->rename(path, downloadFolder() + path.substr(path.rfind('/') + 1));
    });
    files->removeFolder(staging);
    return isInPlace;
}

int StrategyConfigUtils::getMaxFloor(AdShowType format) const {
    return _maxShowTypeOutputFloor.contains(format) ? _maxShowTypeOutputFloor.at(format) : 0;
}

void StrategyConfigUtils::updateMaxFloor(AdShowType format, int floor) {
    const auto held = _maxShowTypeOutputFloor.find(format);
    QZASSERT(held != _maxShowTypeOutputFloor.end(), "不存在的广告类型!");
    // The floor only rises: with 12 held, 9 changes nothing and 15 is kept and stored.
    if (held == _maxShowTypeOutputFloor.end() || held->second >= floor)
        return;
    held->second = floor;
    kMaxFloor(getAdshowTypeString(format)).set(floor);
}

void StrategyConfigUtils::onPause() {
    // Without the instance the number is still 0, which must not replace the stored one.
    getInstance();
    _lastPauseTimeStamp = gorvan::secondOfRun();
    kSessionNumber.set(_sessionNum);
}

void StrategyConfigUtils::onResume() {
    // A pause of 1799 seconds continues the session, one of 1800 starts a new one. Without a pause
    // before, nothing changes.
    if (!_lastPauseTimeStamp || gorvan::secondOfRun() - *_lastPauseTimeStamp < kSecondsBetweenSessions)
        return;
    _isNewSession = true;
    gorvan::increase(_sessionNum, 1);
    kSessionNumber.set(_sessionNum);
}

} // namespace ad
