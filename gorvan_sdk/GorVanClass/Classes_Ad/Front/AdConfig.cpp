#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"

#include "gorvan_sdk/GorVanClass/AdSource/AdSourceData.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Config/KivGoogleRemoteConfig.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace ad {
namespace {

const gorvan::Setting<int> kAlgorithm{"KivDypricingAlgoType", kAdStrategyRC};
/// 0 until it has been drawn.
const gorvan::Setting<int> kRunType{"KivDypricingAlgoRunType"};

/// In the order of `adsource::ChannelPlatform`.
constexpr std::array kChannelWords{"facebook",     "google", "push",   "unity",    "ironsource",
                                   "chartboost",   "vungle", "tapjoy", "applovin", "mintegral",
                                   "apple_search", "tiktok", "other",  "unknown"};

struct Choice {
    std::string mediation;
    std::string fileName;
    bool isDynamic = false;
};

/// Null when it is no JSON.
Json remoteValue(const std::string& key) {
    Json value;
    kivgoogle::KivGoogleRemoteConfig::getInstance()->getJson(key, value);
    return value;
}

std::optional<Choice> remoteChoice() {
    const Json entry = remoteValue("MediationType")[std::to_string(GorvanSdk::getInstance()->getAdTestValue())];
    if (!entry.contains("mediation") || !entry.contains("file_path") || !entry.contains("use_dy_pricing"))
        return std::nullopt;
    return Choice{entry["mediation"].asString(), entry["file_path"].asString(), entry["use_dy_pricing"].asBool()};
}

std::string adInitSection() {
    const auto* app = GorvanAppConfig::getInstance();
    const int group = GorvanSdk::getInstance()->getAdTestValue();
    const bool isInTest = app->getConfigBoolValue("ab_test", "open") && app->getAdTestGroup().contains(group);
    return isInTest ? "ab_test_" + std::to_string(group) : "ad_init";
}

std::string memoryKey() {
    constexpr int kNoAdsUpTo = 1500;
    constexpr int kLowMemoryUpTo = 2000;
    const int megabytes = GorvanPlatform::getTotalMemory();
    if (megabytes < 1 || megabytes > kLowMemoryUpTo)
        return "file_path";
    return megabytes <= kNoAdsUpTo ? "file_path_no_ads" : "file_path_low_memory";
}

std::string channelKey() {
    const adsource::AdSource* source = adsource::AdSourceData::getInstance()->getMaxPrioritySource();
    if (source->_fromType == adsource::Unset)
        return "file_path";
    return std::string("file_path_") + kChannelWords.at(source->getChannelPlatform());
}

Choice packagedChoice(const std::string& currentFile, bool isDynamic) {
    const auto* app = GorvanAppConfig::getInstance();
    const std::string section = adInitSection();
    std::string file = currentFile;
    // Each key that has a value wins over those before it.
    for (const std::string& key : {std::string("file_path"), memoryKey(), channelKey()})
        if (std::string value = app->getConfigStringValue(section, key); !value.empty())
            file = std::move(value);
    return {file, file, app->getConfigBoolValue(section, "use_dy_pricing", isDynamic)};
}

/// What the remote configuration will change at the next start, as "b_" before and "a_" after.
class RemoteChanges {
public:
    void add(const std::string& name, const Json& before, const Json& after) {
        _properties["b_" + name] = before;
        _properties["a_" + name] = after;
    }
    void addIfChanged(const std::string& name, const Json& before, const Json& after) {
        if (before != after)
            add(name, before, after);
    }
    void send() const {
        if (!_properties.empty())
            kivAnalytics::KivGoogleAnalytics::getInstance()->_onKivANACustomEvent("Remote_Updated", _properties);
    }

private:
    Json::Object _properties;
};

} // namespace

void AdConfig::initAdConfig() {
    const int draw = GorvanTool::getABTestRandomInt("Kiv_Ad_Admob_Bid_Special_Bind", 1, 100);
    _useSpecialBind |= GorvanAppConfig::getInstance()->getBindSpecialWaterfallRatio() >= draw;
    reloadAdConfig();
    kivgoogle::KivGoogleRemoteConfig::getInstance()->registeFetchCallBack(_fetchFinished);
}

void AdConfig::reloadAdConfig() {
    if (_isStaticForever)
        return;
    const std::optional<Choice> remote = remoteChoice();
    const Choice choice = remote ? *remote : packagedChoice(_adFileName, _isDynamic);
    _mediation = choice.mediation;
    _adFileName = choice.fileName;
    _isDynamic = choice.isDynamic;
    _loadAdStrategy();
}

void AdConfig::_loadAdStrategy() {
    // Whatever the algorithm: with this instance come the session number and the model version, which all reports
    // carry.
    const auto* files = StrategyConfigUtils::getInstance();
    _dyPricingAlgorithm = kAlgorithm.get();
    if (_dyPricingAlgorithm == kAdStrategyRC && !files->isAlgoRCAvailable())
        _dyPricingAlgorithm = kAdStrategyDC;
    kAlgorithm.set(_dyPricingAlgorithm);

    if (kRunType.get() == 0)
        kRunType.set(GorvanTool::randomInt(2, 3));
    _dyPricingAlgoRunType = kRunType.get();

    const char* algorithm = _dyPricingAlgorithm == kAdStrategyRC ? "rc" : "dc";
    _nowAdStrategyStr = _isDynamic ? format("dynamic_%s_%d", algorithm, _dyPricingAlgoRunType) : "static";
}

void AdConfig::_checkIsStaticForever() {
    _isStaticForever = GorvanTool::getABTestRandomInt("Kiv_Ad_Static_forever", 1, 20) == 1;
    if (!_isStaticForever)
        return;
    _isDynamic = false;
    _adFileName = "ad.json";
    _nowAdStrategyStr = "static_forever";
}

void AdConfig::_fetchFinished() {
    if (_isStaticForever)
        return;
    reportRemoteChoice();
    takeRemotePricing();
    if (!_isDownloading)
        finishRemoteUpdate();
}

void AdConfig::reportRemoteChoice() {
    const Choice remote = remoteChoice().value_or(Choice());
    RemoteChanges changes;
    if (!remote.mediation.empty())
        changes.addIfChanged("mediation", _mediation, remote.mediation);
    if (!remote.fileName.empty() && remote.fileName != _adFileName) {
        changes.add("filePath", _adFileName, remote.fileName);
        changes.add("isDynamic", _isDynamic, remote.isDynamic);
    }
    changes.send();
}

void AdConfig::takeRemotePricing() {
    const Json pricing = remoteValue("DyPricingConfig");
    const Json& own = pricing[std::to_string(GorvanSdk::getInstance()->getUserGroup())];
    if (own.contains("strategy"))
        kAlgorithm.set(own["strategy"].asString() == "dc" ? kAdStrategyDC : checkModel(pricing));
    if (own.contains("runType"))
        kRunType.set(own["runType"].asInt());
}

/// Whether the model that the pricing names can be had; a newer one is downloaded.
AdStrategyType AdConfig::checkModel(const Json& pricing) {
    auto* files = StrategyConfigUtils::getInstance();
    if (!pricing.contains("RCFiles"))
        return files->isAlgoRCAvailable() ? kAdStrategyRC : kAdStrategyDC;
    const Json& model = pricing["RCFiles"];
    if (!model.contains("url") || !model.contains("md5") || !model.contains("ver"))
        return kAdStrategyDC;

    const int version = model["ver"].asInt();
    const std::string& md5 = model["md5"].asString();
    if (version > StrategyConfigUtils::getModelCurVersion() && !files->isDownLoadConfigExisting(md5)) {
        if (model["url"].asString().empty() || md5.empty())
            return kAdStrategyDC;
        _isDownloading = true;
        files->startDownloadRCConfigFile(model["url"].asString(), md5,
                                         std::bind_front(configDownloadCompletedCallback, version));
    }
    return kAdStrategyRC;
}

void AdConfig::configDownloadCompletedCallback(int version, bool ok) {
    _isDownloading = false;
    kAlgorithm.set(ok ? kAdStrategyRC : kAdStrategyDC);
    if (ok)
        StrategyConfigUtils::setModelConfigVersion(version);
    finishRemoteUpdate();
}

void AdConfig::finishRemoteUpdate() {
    _sendUpdateEndEvent();
    AdUtils::shared()->remoteConfigUpdateCompleted();
}

void AdConfig::_sendUpdateEndEvent() {
    RemoteChanges changes;
    changes.addIfChanged("algo", _dyPricingAlgorithm, kAlgorithm.get());
    changes.addIfChanged("runtype", _dyPricingAlgoRunType, kRunType.get());
    changes.addIfChanged("model_ver", StrategyConfigUtils::getModelCurVersion(),
                         StrategyConfigUtils::getModelConfigVersion());
    changes.send();
}

void AdConfig::checkAdConfigPackageName(const std::string& package, const std::string& fileName) {
    const std::string own = GorvanPlatform::getPackageName();
    QZASSERT(package == own, "包名不匹配(" + fileName + ") 期待：" + own + " 得到：" + package, AssertLevel::Dialog);
}

void AdConfig::setDebugMode(bool on) {
    AdPlatformUtils::setDebugMode(on);
}

} // namespace ad
