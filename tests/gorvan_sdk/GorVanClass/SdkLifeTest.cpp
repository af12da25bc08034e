/*
 * Drives GorvanSdk through its life within one process: start, consent, server configuration,
 * background and foreground, shots and upgrades. The fixture stands in for the world around it: a
 * fake Java side, packaged files, ads, and a transport that notes each URL and answers with the
 * current reply. Tests set up files, host and reply first, then call init, move Clock and read the
 * results from the SDK's singletons. Replies and observers take effect only after a tick, so the
 * tests tick before they look.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/UrlEncodeHelper.h"
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/GorvanServerConfig.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/ServerSendController.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/UserBehaviorData.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/FirstMoment.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "gorvan_sdk/GorVanClass/Tool/Stopwatches.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/gorvan_sdk/FakeAds.h"
#include "tests/support/gorvan_sdk/Phone.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using java::Arguments;

namespace {

// Keeps the continuation instead of calling it, so a test can see that consent was asked for and
// decide when it is given.
struct HesitantGame : GorvanDelegate {
    void gorvanInterstitialAdCallback(const std::string&) override {}
    void gorvanInterstitialAdOpen() override {}
    void gorvanInterstitialAdClose() override {}
    void bannerFirstShowCallback() override {}
    void showGDPRAcceptTip(std::function<void()> continuation) override { consent = std::move(continuation); }

    std::function<void()> consent;
};

// Reads the game's stopwatch at the very moment of resuming, because the value has to be right by
// then and not just some time after enterForeground.
struct AdsThatAskForPlayTime : support::FakeAds {
    void onResume() override {
        FakeAds::onResume();
        secondsAtResume = GorvanTool::getInstance()->getIntervalTimeForStart(gorvan::stopwatch::kGame);
    }

    int secondsAtResume = 0;
};

struct SdkLife : Test {
    SdkLife() {
        support::freshStage();
        Exchange::setTransport([this](const HttpRequest& request) {
            // Country lookups are answered like the rest but not noted, so that the tests can
            // count the requests they are about.
            if (!request.url.ends_with("getCountry.php"))
                urls.push_back(request.url);
            return HttpResponse{.succeeded = true, .status = 200, .body = reply};
        });
    }

    // Without this host no configuration request goes out, which is what the test of the packaged
    // files relies on.
    void setConfigHost() { support::Phone::configure("deployment", "ads_account_host", "https://host"); }
    // Wraps the configuration the way the gateway does: encrypted text beside a plain version, so
    // a test can send a fresh version with an unreadable configuration. The reply stays in force
    // for all later requests until it is replaced.
    void replyWith(const std::string& config, const std::string& version) {
        const Json::Object data{{"adJson", GorvanTool::getInstance()->encrypt(config)}, {"adVersion", version}};
        reply = Json(Json::Object{{"data", data}}).dump();
    }

    support::JavaSide java;
    support::AssetFolder assets;
    AdsThatAskForPlayTime ads;
    HesitantGame game;
    GorvanSdk& sdk = *GorvanSdk::getInstance();
    GorvanFile& file = *GorvanFile::getInstance();
    std::vector<std::string> urls;
    std::string reply;
};

} // namespace

TEST_F(SdkLife, StartsOnThePackagedFilesWithoutComplaintOrRequest) {
    const support::LogCapture log;
    sdk.init(&game, 3, 2);
    sdk.requestDeviceId();
    support::runFor(10);
    // The second request, ten seconds after the first, must not reach the Java side again: one
    // call is expected below.
    sdk.requestDeviceId();

    EXPECT_THAT(log.lines(), IsEmpty());
    EXPECT_THAT(urls, IsEmpty());
    EXPECT_STREQ(NTP_SERVER, "");
    EXPECT_FALSE(game.consent);
    EXPECT_THAT(sdk.getAdTestValue(), AnyOf(1, 2));
    EXPECT_THAT(java.calls("setGameLaunchFinished"), SizeIs(1));
    EXPECT_THAT(java.calls("requestDeviceId"), SizeIs(1));
    EXPECT_EQ(file.getLoginGameNum(), 1);
    EXPECT_EQ(file.getPlayNumForLevel(0), 1) << "the first launch reports level 0";
}

TEST_F(SdkLife, TheSecondStageWaitsForConsentWhenANetworkMustStartBeforeIt) {
    setConfigHost();
    // A bidder for videos in the packaged file is what makes the ads start early. The first
    // request to the server still has to wait for the answer.
    assets.write("ad.json", R"({"package":")" + GorvanPlatform::getPackageName() +
                                R"(","ad":{"videos":{"bidders":{"applovin":{}}}}})");
    sdk.init(&game, 3, 2);
    EXPECT_TRUE(ads.startedBeforeConsent);
    EXPECT_THAT(urls, IsEmpty());
    // Has to stop the test here, since calling an empty std::function throws.
    ASSERT_TRUE(game.consent);
    game.consent();
    EXPECT_THAT(urls, SizeIs(1));
}

TEST_F(SdkLife, TakesTheServersParametersAndSendsItsVersionBack) {
    const auto* config = GorvanServerConfig::getInstance();
    const auto ask = [&] {
        sdk.requestConfigDataFromServer();
        support::tick();
    };
    setConfigHost();
    // The parameters are a string that itself holds JSON, hence the doubled quoting.
    replyWith(R"({"ad":{},"parameters":"{\"GV\":\"9\"}"})", "5");
    sdk.init(nullptr, 3, 2);
    support::tick();
    EXPECT_EQ(config->getParametersForKey("GV"), "9");
    EXPECT_THAT(config->getServerConfig(), HasSubstr("GV"));

    // Version 6 comes with a configuration that does not parse, so it must not be stored. The
    // request that fetches it still names version 5, the last one accepted.
    replyWith("no JSON", "6");
    ask();
    EXPECT_EQ(UrlEncodeHelper::url_decode(urls.back()),
              R"(https://host/adsaccount/www/gateway.php?act=105&data={"sdkVersion":"3","appVersion":"1",)"
              R"("adVersion":"5","packname":")" +
                  GorvanPlatform::getPackageName() + R"(","uid":")" + file.getRandomUUID() + "\"}");
    EXPECT_EQ(file.getServerConfigAdVersion(), 5);

    // An empty set of parameters leaves GV at 9, yet the version moves on to 7.
    replyWith(R"({"parameters":"{}"})", "7");
    ask();
    EXPECT_EQ(config->getParametersForKey("GV"), "9");
    EXPECT_EQ(file.getServerConfigAdVersion(), 7);
}

TEST_F(SdkLife, CountsEachSecondOfPlayOnceAndNoneInTheBackground) {
    auto* levels = GorvanLevelStatistics::getInstance();
    sdk.init(nullptr, 3, 2);
    Clock::advance(10);
    levels->levelStart_statistics(3, 4);
    Clock::advance(75);
    levels->levelFinish_statistics(3, 4, 20, 1000, 3, 0, 0, "");
    // 10 seconds before the level and 75 within it make 85, of which only the 75 belong to the
    // level.
    EXPECT_EQ(file.getGameTotalTimeSec(), 85);
    EXPECT_EQ(file.getLevelTotalTimeSec(), 75);
    EXPECT_EQ(file.getMaxLevel(), 5);

    // One stretch of play counts for at most 36000 seconds: 35999 is kept whole, 40000 is cut.
    for (const auto& [played, counted] : {std::pair(5, 5), {35999, 35999}, {40000, 36000}}) {
        const int before = file.getGameTotalTimeSec();
        Clock::advance(played);
        // Setting the wall clock back in the middle of play must not change the count, so the
        // seconds cannot come from the difference of two wall times.
        Clock::shiftWall(-500);
        sdk.enterBackground();
        // The second call in a row must add nothing, and neither must the 1000 seconds spent away.
        sdk.enterBackground();
        Clock::advance(1000);
        sdk.enterForeground();
        EXPECT_EQ(file.getGameTotalTimeSec() - before, counted);
        EXPECT_EQ(ads.secondsAtResume, 0) << "the ads' rules count what is played";
    }
    EXPECT_EQ(GorvanUserData::getInstance()->getCurPlayGameTimeSec(), file.getGameTotalTimeSec());
    EXPECT_EQ(ads.resumes, 3);
}

TEST_F(SdkLife, UploadsAreSpacedOutAsTheInstallAges) {
    constexpr auto kReport = ServerSendController::SERVER_TYPE::Retention;
    auto* throttle = ServerSendController::getInstance();
    // The result is dropped; the call is there to settle the moment of the first launch, as this
    // test never calls init.
    GorvanFile::getInstance()->getFirstLaunchSec();
    gorvan::Setting<std::string>{gorvan::kPlayByLaunchDayKey}.set("[60,60]");
    // The steps add up, so the uploads fall 2, 3, 5 and 6 days after the first launch, with gaps
    // of 0, 300, 300 and 600 seconds.
    for (const auto& [daysLater, gap] : {std::pair(2, 0), {1, 300}, {2, 300}, {1, 600}}) {
        Clock::advance(daysLater * 86400);
        throttle->onSendSuccess(kReport);
        // One second short of the gap is refused and the full gap is allowed. For a gap of 0 this
        // sets the clock back by a second, and the upload is allowed all the same.
        Clock::shiftWall(gap - 1);
        EXPECT_EQ(throttle->isSendCheckOk(kReport), gap == 0);
        Clock::shiftWall(1);
        EXPECT_TRUE(throttle->isSendCheckOk(kReport));
    }
    throttle->onSendSuccess(kReport);
    // The last upload now lies a day in the future. It must not block new ones until the clock has
    // caught up.
    Clock::shiftWall(-86400);
    EXPECT_TRUE(throttle->isSendCheckOk(kReport)) << "the clock had been ahead";
    // Six days forward and eleven back leave the clock about five days before the first launch.
    // From there a pause opens the way for an upload, but only one without an ad on screen.
    Clock::shiftWall(-10 * 86400);
    ads.setAdShowing(true);
    sdk.enterBackground();
    EXPECT_FALSE(throttle->isSendCheckOk(kReport)) << "an ad's pause is no real one";
    ads.setAdShowing(false);
    sdk.enterBackground();
    EXPECT_TRUE(throttle->isSendCheckOk(kReport));
}

TEST_F(SdkLife, AdsAreMutedWhileAnotherAppPlaysMusic) {
    java.answer("is3rdAppMusicPlaying", true);
    sdk.init(nullptr, 3, 2);
    EXPECT_TRUE(ads.muted);
    // The music is asked about anew on becoming active, so the mute set by init does not stick.
    java.answer("is3rdAppMusicPlaying", false);
    sdk.becomeActive();
    EXPECT_FALSE(ads.muted);
}

TEST_F(SdkLife, ShotsAreWrittenDownOneAfterAnother) {
    auto* behavior = UserBehaviorData::getInstance();
    Clock::advance(1);
    GorvanLevelStatistics::getInstance()->levelStart_statistics(3, 4);
    sdk.levelShootStart();
    behavior->addCurMoveTimeMsecString(30);
    behavior->addCurMoveTimeMsecString(45);
    behavior->addCurClickSwapNum();
    behavior->setCurShootCollisionNum(2);
    behavior->setCurShootExplodeNum(3);
    behavior->setCurShootDropNum(4);
    behavior->setCurContinueShootNum(5);
    Clock::advance(0.25);
    sdk.levelShootEnd();
    sdk.levelShootStart();
    sdk.levelShootEnd();
    // The first shot reads: step 1, 250 ms, moves of 30 and 45, then after the @ four values not
    // set here, followed by 1 swap, 2 collisions, 3 explosions, 4 drops and 5 shots in a row. Then
    // "2,0," begins the second shot, which took no time; its zeros show that the counters were
    // cleared in between.
    EXPECT_EQ(behavior->getLevelInfoForShootStep(4, 1),
              "1,250,30,45@10000,10000,0,0,1,2,3,4,5,2,0,@10000,10000,0,0,0,0,0,0,0@");
}

TEST_F(SdkLife, AnUpgradeLeadsToTheStoreOrToAWebAddress) {
    std::string logged;
    log::setSink([&](log::Level, std::string_view, std::string_view line) { (logged += line) += '\n'; });
    // Just one "dynamic" entry, user_group, gets a value. The unknown "odd" and the boolean are
    // left out, and 4.7 is cut to 4.
    assets.write("safari_migration_config.json",
                 R"({"migration_params":{"user_group":"dynamic","odd":"dynamic","flag":true,"a":4.7,"b":"x"}})");
    sdk.init(nullptr, 3, 2);
    auto& observers = QZHotUpdate::HotUpdateController::getInstance()->askUpgradeObservers;
    // Without a URL the upgrade opens the store dialog; with one it must not, so a single dialog
    // is expected for the two calls.
    observers({.is_force = true});
    observers({.url = "https://new.home"});
    support::tick();
    // The sink holds a reference to logged and must be gone before that string is.
    log::setSink({});

    EXPECT_THAT(java.calls("showUpdateGameDialog"), ElementsAre(Arguments{GorvanPlatform::getPackageName(), true}));
    // The line break added by the sink proves that nothing follows user_group.
    EXPECT_THAT(logged, HasSubstr(": a=4&b=x&user_group=2\n"));
}
