#include "gorvan_sdk/GorVanClass/GorvanSdk.h"

#include "engine/base/MainThread.h"
#include "engine/base/Strings.h"
#include "engine/base/UrlEncodeHelper.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdTimeCountUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/GorvanServerConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdGroupManager.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"
#include "gorvan_sdk/GorVanClass/Config/CountryUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanLanguage.h"
#include "gorvan_sdk/GorVanClass/Config/KivGoogleRemoteConfig.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/UpgradePrompt.h"
#include "gorvan_sdk/GorVanClass/KivMusic.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/UserBehaviorData.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "gorvan_sdk/GorVanClass/Tool/Stopwatches.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kSdkVersion = 3;

void prepareAdFacade() {
    ad::AdFlowLogHandle::setAdRequestLogMode(true);
    ad::AdFlowLogHandle::setFlowLogMode(true);
    ad::AdUtils::shared()->getBannerAdUtils()->setRefreshFacebook(
        GorvanAppConfig::getInstance()->isRefreshFacebookAd());
}

void startNetworkTime() {
    NTP_SERVER = gorvan::Deployment::getInstance()->timeServer.c_str();
    GorvanTime::getInstance()->calibrateTime();
}

void recordLaunch() {
    auto* file = GorvanFile::getInstance();
    file->getFirstLaunchMin();
    file->getFirstLaunchSec();
    file->getFirstVersionCode();
    file->addLoginGameNum();
    GorvanUserData::getInstance()->setCurLoginGameTimeSec(getTime());
}

void startAdWorth() {
    ad::AdWorthUtils::getInstance();
    ad::AdWorthDataUtils::getInstance();
    ad::event::AdWorthEventDataUtils::getInstance();
    ad::event::AdWorthEventUtils::getInstance();
}

void takeServerConfig(const std::string& reply) {
    const Json data = Json::parse(reply)["data"];
    std::string error;
    const Json config = Json::parse(GorvanTool::getInstance()->decrypt(data["adJson"].asString()), &error);
    if (!error.empty())
        return;
    if (config.contains("ad")) {
        const std::string text = config.dump(Json::Layout::Spaced);
        GorvanServerConfig::getInstance()->setServerConfig(text);
        GorvanServerConfig::getInstance()->updateJsonParameters(text);
    }
    if (data.contains("adVersion"))
        GorvanFile::getInstance()->setServerConfigAdVersion(string2Int(data["adVersion"].asString()));
}

} // namespace

void GorvanSdk::init(GorvanDelegate* delegate, int levelType, int userGroup) {
    const std::set<int> adTestGroups = GorvanAppConfig::getInstance()->getAdTestGroup();
    _init(delegate, levelType, userGroup, GorvanTool::getABTestRandomValue("WEX_Evolution_AdTest", adTestGroups));
}

void GorvanSdk::_init(GorvanDelegate* delegate, int levelType, int userGroup, int adTestValue) {
    _delegate = delegate;
    _userGroup = userGroup;
    _adTestValue = adTestValue;
    _levelType = levelType;
    _isPaused = false;

    _initBaseComponents();
    if (!_needsAppLovinMAXPreInit())
        return _initGDPRAndRemaining();

    prepareAdFacade();
    ad::AdUtils::shared()->initWithGDPRSkip(true);
    if (_delegate)
        _delegate->showGDPRAcceptTip([this] { _initGDPRAndRemaining(); });
    else
        _initGDPRAndRemaining();
}

// Each service may rely on those before it, and on the search paths as the first two leave them.
void GorvanSdk::_initBaseComponents() {
    ad::AdGroupManager::getInstance()->addAdSearchPathByUserGroup(_userGroup);
    _addOnAskUpgradeTrigger();
    startNetworkTime();
    kivgoogle::KivGoogleRemoteConfig::getInstance();
    ad::AdConfig::initAdConfig();
    ad::AdTimeCountUtils::getInstance();
    GorvanServerConfig::getInstance()->init(_adTestValue);
    GorvanPlatform::setGameLaunchFinished();
    GorvanLanguage::getInstance();
    recordLaunch();
    GameTimeDataMonitor::getInstance();
    GorvanAdStatistics::getInstance();
    startAdWorth();
    CountryUtils::getInstance()->init();
    GorvanRetained::getInstance()->init();
    // Asked once now, so that the Java side has them at hand when the first report needs them.
    GorvanPlatform::getCountryCode();
    GorvanPlatform::getPackageName();
    gtuser2::GTUser::getInstance()->setup(_userGroup);
    adsource::AdSourceUtils::getInstance()->requestAllSource();
    GorvanRetained::getInstance()->setGroup1_10(_userGroup);
}

bool GorvanSdk::_needsAppLovinMAXPreInit() const {
    const Json ads = GorvanServerConfig::getInstance()->getJsonServerConfig()["ad"];
    return std::ranges::any_of(std::array{"banners", "interstitials", "videos"},
                               [&](const std::string& format) { return ads[format]["bidders"].contains("applovin"); });
}

void GorvanSdk::_initGDPRAndRemaining() {
    const auto* appConfig = GorvanAppConfig::getInstance();
    if (!_needsAppLovinMAXPreInit())
        prepareAdFacade();
    if (appConfig->isUseAdSdk())
        ad::AdWorthUtils::getInstance()->readEcpmFromServer();
    if (GorvanFile::getInstance()->isFirstLaunchGame())
        GorvanLevelStatistics::getInstance()->levelStart_statistics(_levelType, 0);
    GorvanPlatform::setReturnLevelType(_levelType);
    GorvanTool::getInstance()->setStartTime(gorvan::stopwatch::kGame);
    GorvanTool::getInstance()->setStartTime(gorvan::stopwatch::kLaunch);
    UserBehaviorData::getInstance()->sendUserInfo();
    UserBehaviorData::getInstance()->sendGameOutInfo(true);
    kivAnalytics::KivGoogleAnalytics::getInstance();
    requestConfigDataFromServer();
    kivlog::confirmLoggingState();
    GorvanRetained::getInstance()->applicationOnResume();
    UnityEventManager::GetUnityEventManager()->SendSessionEventByAuto();
    UnityEventManager::GetUnityEventManager()->scanUnityEventRevenue();
    ad::event::AdWorthEventUtils::getInstance()->sendTotalWorthForEventByGame();
    ad::AdConfig::initGDPR();
    ad::AdConfig::autoCheckPrivacyBanner(GorvanUserData::getInstance()->getCurLevel());
    if (appConfig->isInitSDK("tiktok"))
        GorvanPlatform::initTiktokSDK(appConfig->getTiktokAppId(), appConfig->getTiktokTTAppId());
    gorvan::KivMusic::getInstance()->onGameLaunch();
}

void GorvanSdk::_addOnAskUpgradeTrigger() {
    QZHotUpdate::HotUpdateController::getInstance()->askUpgradeObservers.append(
        [this](const QZHotUpdate::AskForUpdateConfig& request) {
            postToMainThread([this, request] { gorvan::promptForUpgrade(request, _userGroup); });
        });
}

void GorvanSdk::requestDeviceId() {
    if (GorvanFile::getInstance()->getDeviceId().empty())
        GorvanPlatform::requestDeviceId();
}

void GorvanSdk::requestConfigDataFromServer() {
    auto* file = GorvanFile::getInstance();
    const std::string query =
        format(R"({"sdkVersion":"%d","appVersion":"%d","adVersion":"%d","packname":%s,"uid":%s})", kSdkVersion,
               GorvanPlatform::getAppVersion(), file->getServerConfigAdVersion(),
               Json(GorvanPlatform::getPackageName()).dump().c_str(), Json(file->getRandomUUID()).dump().c_str());
    GorvanNet::getInstance()->sendHttp(NET_ACT::ServerConfig, UrlEncodeHelper::url_encode(query), takeServerConfig);
}
