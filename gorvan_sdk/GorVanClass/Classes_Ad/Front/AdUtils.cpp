/*
 * Starts the ad system once consent allows it, and passes app events on to the front ends of the
 * three formats. initWithGDPRSkip checks the preconditions and leads, at once or after a wait, to
 * initAdUitls, which chooses the configuration and has readAdConfig hand each format its section.
 * _initStarted lets this begin once, while _initialized tells later events that the sections have
 * been read. Callers reach the object through shared(), and pause and return work as a pair
 * through the state kept in AdConditionGameResume.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsDisabledProxy.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsReader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/GorvanServerConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <algorithm>

using namespace engine;

namespace ad {
namespace {

constexpr const char* kMinConfigVersion = "10.0.0";
/// On the first launch, for the remote configuration and the pricing files to arrive.
constexpr float kFetchWait = 15;
constexpr float kResumeAdDelay = 0.3f;
/// Later than this, the player has moved on.
constexpr int kResumeAdPatience = 4;

const gorvan::Setting<bool> kAdSystemOn{"adutils_isase_2938", true};

const gorvan::NameTable<AdPreloaderType> kPreloaderTypes{
    {"serial", AdPreloaderType::Serial},
    {"parallel", AdPreloaderType::Parallel},
    {"parallel_and_auction_by_admob", AdPreloaderType::ParallelAndAuctionByAdmob},
    {"two_round", AdPreloaderType::TwoRound},
};

AdUtils* installed = nullptr;

const Json& required(const Json& object, const std::string& key, const std::string& complaint) {
    QZASSERT(object.contains(key), complaint, AssertLevel::Dialog);
    return object[key];
}

} // namespace

// An installed system goes before everything, even the off switch. Otherwise the flag is read at
// each call, so enabling or disabling takes effect at the next one, and a pointer kept by a caller
// may be out of date by then. The real object is created even when it is off, since the substitute
// is built around it.
AdUtils* AdUtils::shared() {
    if (installed)
        return installed;
    static auto* real = new AdUtils;
    if (real->_isAdSystemOn)
        return real;
    static auto* substitute = new AdUtilsDisabledProxy(*real);
    return substitute;
}

void AdUtils::install(AdUtils* adSystem) {
    installed = adSystem;
}

// Compares part by part as numbers: "10.1.0" passes a minimum of "10.0.0", while "9.9.0" fails,
// although as text "9" would come after "10". The minimum is brought to the version's length, so
// "10" passes "10.0.0" on its first part alone.
bool AdUtils::compareWithMinVersion(const std::string& version, const std::string& minimum) {
    const std::vector<std::string> parts = split1(version, ".");
    std::vector<std::string> least = split1(minimum, ".");
    least.resize(parts.size());
    return !std::ranges::lexicographical_compare(parts, least, {}, string2Int, string2Int);
}

AdUtils::AdUtils()
    : _videoUtils(makeRef<AdUtilsVideo>()), _interstitialUtils(makeRef<AdUtilsInterstitial>()),
      _bannerAdUtils(makeRef<AdUtilsBanner>()), _isAdSystemOn(kAdSystemOn.get()) {}

void AdUtils::passGDPRCheck() {
    _gdprPassed = true;
    if (_isAdSystemOn)
        init();
}

void AdUtils::initWithGDPRSkip(bool skip) {
    // A return here leaves _initStarted unset, so a call refused for lack of consent can be made
    // again later. Once past this line, further calls do nothing.
    if (_initStarted || !(skip || _gdprPassed) || !GorvanAppConfig::getInstance()->isUseAdSdk())
        return;
    _initStarted = true;
    if (GorvanFile::getInstance()->isFirstLaunchGame() && AdConfig::_isDynamic)
        _delayInit(kFetchWait);
    else
        initAdUitls();
}

void AdUtils::_delayInit(float seconds) {
    Scheduler::getInstance()->schedule(
        this, "adutils_wait_for_fetch", [this](float) { initAdUitls(); }, Timing::once(seconds));
}

void AdUtils::initAdUitls() {
    // These steps build on each other: the reload settles which file and pricing apply, and the
    // server configuration and the worth data are refreshed for that choice before the file is
    // read.
    AdConfig::reloadAdConfig();
    GorvanServerConfig::getInstance()->reloadConfig();
    AdWorthUtils::getInstance()->refreshOnAdStrategyChanged();
    const Json config = GorvanServerConfig::getInstance()->getJsonServerConfig();
    QZASSERT(compareWithMinVersion(config["version"].asString(), kMinConfigVersion),
             "ad.json 配置文件version低于最低版本号", AssertLevel::Dialog);
    QZASSERT(config.isObject(), "广告配置为空", AssertLevel::Dialog);

    if (AdConfig::_isDynamic)
        StrategyConfigUtils::getInstance()->initConfigFile();
    readAdConfig(config["ad"]);
    AdServerBidPreloader::getInstance()->startRequest();
    if (AdConfig::_isDynamic)
        StrategyConfigUtils::getInstance()->dropConfigCache();
    // Set last, so that a resume or a remote update does not take the system for ready before the
    // front ends have their sections.
    _initialized = true;
}

void AdUtils::readAdConfig(const Json& ad) {
    const auto section = [&](AdShowType format, const std::string& complaint) {
        return required(ad, AdUtilsReader::getAdTypeKeyString(format), complaint);
    };
    _initPlatformAppId(required(ad, "platform_ids", "没有platform配置"));
    // The global values come before the formats, because the banners are given the refresh
    // interval read there.
    _readGlobalConfig(required(ad, "global", "没有全局配置信息"));
    _bannerAdUtils->init(section(AdShowType::Banner, "没有Banner配置"), _bannerRefreshTime);
    _interstitialUtils->init(section(AdShowType::Interstitial, "没有插屏配置"));
    _videoUtils->init(section(AdShowType::Video, "没有奖励视频配置"));
}

void AdUtils::_initPlatformAppId(const Json& platforms) {
    for (const Json& entry : platforms.asArray()) {
        if (!entry.contains("p") || !entry.contains("aid"))
            continue;
        const int platform = entry["p"].asInt();
        const std::string& appId = entry["aid"].asString();
        if (entry.contains("extra"))
            AdPlatformUtils::initPlatformAdapters(platform, appId, entry["extra"].asString());
        else
            AdPlatformUtils::initPlatformAdapters(platform, appId);
        if (platform == kPlatformFacebook)
            AdConfig::_facebookAppId = appId;
    }
}

void AdUtils::_readGlobalConfig(const Json& global) {
    // A value that is not a number leaves the previous one in place; the same holds for the banner
    // interval.
    if (const Json& gap = required(global, "showGap", "没有插屏展示间隔配置"); gap.isNumber())
        _showGap = gap.asInt();
    if (const Json& interval = required(global, "bci", "没有banner刷新间隔配置"); interval.isNumber())
        _bannerRefreshTime = interval.asInt();
    _adAnyBlockGap = global["adAnyBlockGap"].asInt();
    if (global.contains("preload_type")) {
        const auto type = kPreloaderTypes.find(global["preload_type"].asString());
        QZASSERT(type.has_value(), "不存在的preload_type");
        _preloaderType = type.value_or(_preloaderType);
    }
    if (global.contains("second_round_platforms")) {
        // A configured list replaces the earlier one as a whole. Without the key, the earlier one
        // stays.
        _secondRoundPlatforms.clear();
        for (const Json& platform : global["second_round_platforms"].asArray())
            if (!platform.asString().empty())
                _secondRoundPlatforms.insert(platform.asString());
    }
}

void AdUtils::remoteConfigUpdateCompleted() {
    if (!_isAdSystemOn)
        return;
    if (!_initialized)
        return init();
    // Only a strictly newer model causes a reload: current 3 and configured 4 go on, 4 and 4 stop
    // below.
    const bool hasNewerModel = StrategyConfigUtils::getModelCurVersion() < StrategyConfigUtils::getModelConfigVersion();
    if (!AdConfig::_isDynamic || AdConfig::_dyPricingAlgorithm != kAdStrategyRC || !hasNewerModel)
        return;
    for (AdFrontEnd* frontEnd : frontEnds())
        frontEnd->reloadModel();
    StrategyConfigUtils::updateModelCurVersion();
}

void AdUtils::enableAdSystem(bool persist) {
    _isAdSystemOn = true;
    // Without persist the choice lasts for this run, because the constructor reads the stored
    // setting at the next start.
    if (persist)
        kAdSystemOn.set(true);
    init();
}

void AdUtils::disableAdSystem(bool persist) {
    _isAdSystemOn = false;
    if (persist)
        kAdSystemOn.set(false);
}

void AdUtils::onPause() {
    AdConditionGameResume::shared()->setOnPauseState(true);
    StrategyConfigUtils::onPause();
    event::AdWorthEventDataUtils::getInstance()->onPause();
    for (AdFrontEnd* frontEnd : frontEnds())
        frontEnd->onPause();
}

void AdUtils::onResume() {
    onEnterForeground();
    AdConditionGameResume::shared()->onResume();
}

void AdUtils::onEnterForeground() {
    _adShowing = _adShowingVideo = false;
    StrategyConfigUtils::onResume();
    auto* gate = AdConditionGameResume::shared();
    // Without a pause before it, a return ends here, so calling this twice tells the units once.
    if (!gate->getOnPauseState())
        return;
    gate->setOnPauseState(false);
    for (AdAdapter* unit : AdAdapterFactory::getInstance()->getAdapters())
        unit->onReturnToGame();
    event::AdWorthEventDataUtils::getInstance()->onResume();
    if (!_initialized || !gate->isResumeCanShow() || isFullScreenAdOpen())
        return;
    const auto greet = [this, returned = gorvan::secondOfRun()](float) {
        // A return at second 100 still shows the ad at 104 but not at 105. Whether one is open is
        // asked again, since that can change during the delay. shared() is used instead of this,
        // so that a system switched off meanwhile is answered by the substitute.
        if (gorvan::secondOfRun() - returned <= kResumeAdPatience && !isFullScreenAdOpen())
            shared()->getInterstitialUtils()->show(_onResumePage, AdUtilsInterstitial::ResultCallback());
    };
    Scheduler::getInstance()->schedule(this, "ad_game_onResume", greet, Timing::once(kResumeAdDelay));
}

bool AdUtils::getAdShowing() const {
    // The flag is cleared on every return to the foreground, so the units are asked as well for an
    // ad that is still open.
    return _adShowing || AdAdapterFactory::getInstance()->isAdOpen(AdShowType::Interstitial);
}

bool AdUtils::getAdShowingVideo() const {
    return _adShowingVideo || AdAdapterFactory::getInstance()->isAdOpen(AdShowType::Video);
}

void AdUtils::preloadAllAdWithPageCheckFalse() {
    for (AdFrontEnd* frontEnd : frontEnds())
        frontEnd->preloadAllAdWithPageCheckFalse();
}

void AdUtils::setMuteAd(bool mute) {
    AdPlatformUtils::setMuteAd(mute);
}

float AdUtils::getAvgPriceOfAdShow(AdShowType format, int count) {
    return GorvanAdStatistics::getInstance()->getAvgPriceOfAdShow(format, count);
}

float AdUtils::getCurrentMaxReadyPrice(AdShowType format, const std::string& page) {
    // The format's number is the index, so frontEnds() must list them in that order. A number
    // outside the list gives -1, which differs from the 0 of a page that has nothing.
    const auto index = static_cast<std::size_t>(format);
    return index < frontEnds().size() ? frontEnds()[index]->getMaxReadyPrice(page) : -1;
}

} // namespace ad
