#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdTimeCountUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "tests/support/gorvan_sdk/AdPhone.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace support;
using namespace testing;

namespace {

/// Two networks a format, all of which fill.
struct FrontEnds : Test, AdPhone {
    FrontEnds() {
        // The higher number is tried first, so "dear" comes up and "cheap" remains for a show that
        // follows at once.
        addPool("interstitials", "admob", {{"dear", 5}});
        addPool("interstitials", "unity", {{"cheap", 1}});
        addPool("videos", "admob", {{"dear video", 5}});
        addPool("videos", "unity", {{"cheap video", 1}});
        network.setDefault({.fills = true});
    }

    void show(const std::string& page = "After") {
        interstitials().show(page, [this](const InterstitialShowResult& result) {
            // An entry is the code, a space and the message, so an ad that was shown and closed
            // leaves "1 " with nothing after the space.
            heard.push_back(std::to_string(result.code) + ' ' + result.message);
        });
    }
    void showVideo(const std::string& name, const std::string& page = "LevelFail") {
        videos().showVideo(page, note(name + " rewards"), note(name + " closes"));
    }
    std::function<void()> note(const std::string& text) {
        // The text is copied into the callback, which may run long after note has returned; heard
        // is reached through the fixture.
        return [=, this] { heard.push_back(text); };
    }
    std::string onScreen() const { return network.fullScreenAd() ? network.fullScreenAd()->id : ""; }
    void close() {
        network.close();
        // A few frames let the network's report reach the game before a test looks at heard.
        tick(3);
    }

    std::vector<std::string> heard;
};

} // namespace

TEST_F(FrontEnds, AnInterstitialThatCannotBeShownSaysWhyAtOnce) {
    // Nothing fills here, so after the start the page is fine but has no ad to show.
    network.setDefault({});
    show();
    startAds();
    show();
    show("Nowhere");
    // From here the obstacles pile up and none is taken away, so each new answer shows which check
    // comes first: the network before the missing load, memory before the network, the disabled
    // page before memory, and the switched off system before them all.
    java.answer("isNetworkAvailable", false);
    show();
    java.answer("getAvailableMemory", 100);
    show();
    interstitials().disableAdPage("After");
    show();
    ads().disableAdSystem(false);
    show();
    EXPECT_THAT(heard, ElementsAre("2 AdUtils not initialized", "6 No loaded", "9 AdPage not found", "6 No network",
                                   "4 Memory not safe", "3 AdPage is disabled", "10 AdUtilsDisabledProxy"));
}

TEST_F(FrontEnds, TheRulesPauseInterstitialsAndTheBannerButNoVideo) {
    addPool("banners", "admob", {{"b", 1}});
    // The rule names VIDEO as well, yet the video still has to come up.
    setRules(R"({"PauseShow": {"pause_show_type_normal": {"showTypes": ["BANNER", "INTERSTITIAL", "VIDEO"]}}})");
    startAndLoad();
    show();
    showVideo("video");
    // The text is the one of a page that was disabled by hand, but that has code 3. Tell the two
    // apart by the code.
    EXPECT_THAT(heard, ElementsAre("5 AdPage is disabled"));
    EXPECT_FALSE(network.banner());
    EXPECT_EQ(onScreen(), "dear video");
}

TEST_F(FrontEnds, ShowsTheDearestInterstitialAndAnswersWhenItCloses) {
    startAndLoad();
    EXPECT_EQ(ads().getCurrentMaxReadyPrice(AdShowType::Interstitial, "After"), 5);
    show();
    // The second request is refused at once because the first is still under way, so its code 5 is
    // heard before the "1 " of the first.
    show();
    tick(3);
    EXPECT_EQ(onScreen(), "dear");
    EXPECT_TRUE(ads().getAdShowing());
    network.click();
    // Eight seconds between click and close make the click valid, while the four seconds of the
    // next round do not: two clicks, one of them valid.
    skip(8);
    close();
    EXPECT_THAT(heard, ElementsAre("5 AdPage is disabled", "1 "));
    EXPECT_THAT(told, ElementsAre("ad opens", "ad closes"));
    // The unit is asked to load again after its show, so that the next one finds it ready.
    EXPECT_THAT(callsWithin(3), ElementsAre("show dear", "preload dear"));

    show();
    network.click();
    skip(4);
    close();
    auto* file = GorvanFile::getInstance();
    EXPECT_EQ(file->getTotalAdShowNum(), 2);
    EXPECT_EQ(file->getTotalInterstitialAdClickNum_admob(), 2);
    EXPECT_EQ(file->getTotalInterstitialAdValidClickNum_admob(), 1);
}

TEST_F(FrontEnds, APageWaitsForItsLevelItsDayAndTheGapsAfterOtherAds) {
    ctrl = {{"level", 5}, {"d", 2}, {"msg_adAnyBlockGap", 10}};
    global["showGap"] = 20;
    startAndLoad();
    // Waits, tries to show, and clears the screen again, so each call begins from an empty one.
    const auto showsAfter = [&](double seconds) {
        skip(seconds, 0.5f);
        show();
        tick(3);
        // This has to be read before close, which takes the ad away.
        const bool shows = !onScreen().empty();
        close();
        return shows;
    };
    GorvanFile::getInstance()->setMaxLevel(5);
    // Level 5 has been reached, but it is still the first day and the page asks for the second.
    EXPECT_FALSE(showsAfter(0));
    engine::Clock::advance(24 * 3600);
    EXPECT_FALSE(showsAfter(0)) << "what was loaded has expired";
    EXPECT_FALSE(videos().hasVideo("LevelFail"));
    // Asking in vain has started new loads, which have had time to finish.
    EXPECT_TRUE(showsAfter(10));
    // The gap between interstitials is 20 seconds: 19 are too few, and one more completes it.
    EXPECT_FALSE(showsAfter(19));
    EXPECT_TRUE(showsAfter(1));

    // This uses up the gap after the last interstitial, so what blocks the page next is the 10
    // seconds after the video alone.
    skip(20);
    showVideo("video");
    close();
    EXPECT_FALSE(showsAfter(9));
    EXPECT_TRUE(showsAfter(1));
    engine::Clock::shiftWall(-3600);
    EXPECT_FALSE(showsAfter(19)) << "the clock was set back, which ends no gap";
}

TEST_F(FrontEnds, EveryShowThatIsDueIsCountedAndEveryMissReported) {
    activateEvents({"AdShowFail"});
    ctrl["level"] = 5;
    startAds();
    // Only the events of the loop below are to be counted.
    java.forgetCalls();
    // At level 4 the page is not due. At level 5 it is, but nothing has loaded yet, which gives a
    // different reason.
    for (const int level : {4, 5}) {
        GorvanFile::getInstance()->setMaxLevel(level);
        show();
        showVideo("video");
    }
    std::vector<std::string> misses;
    for (const engine::Json& event : analyticsEvents(*this, "AdShowFail"))
        misses.push_back(event["kivctm_ad_show_type"].asString() + ' ' + event["kivctm_fail_type"].asString());
    EXPECT_THAT(misses, ElementsAre("inter show_condition_check_fail", "video show_condition_check_fail",
                                    "inter No loaded", "video no_loaded"));

    runFor(4);
    show();
    tick(3);
    // The miss at level 5 and the show just made were due, which makes two. The request at level 4
    // counts in neither number.
    EXPECT_EQ(gorvan::Setting<int>{"adwedu_inter_ad_should_show_count"}.get(), 2);
    EXPECT_EQ(gorvan::Setting<int>{"adwedu_inter_ad_show_count"}.get(), 1);
}

TEST_F(FrontEnds, AShowStartedFromACallbackKeepsItsOwnWhateverTheLastAdStillReports) {
    network.setDefault({.fills = true, .doubled = true});
    startAndLoad();
    // The second show is asked for from within the end of the first, and must not be ended by what
    // remains of it.
    interstitials().show("After", [this] { show(); });
    close();
    EXPECT_EQ(onScreen(), "cheap");
    // Had a report of "dear" been taken for the new show, its answer would already be here.
    EXPECT_THAT(heard, IsEmpty());
    close();
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("1 "));

    // The reward starts the next video before the first has closed, so two sets of callbacks are
    // alive at once. The second is never watched and only closes.
    videos().showVideo(
        "LevelFail", [this] { showVideo("second"); }, note("first closes"));
    network.watchToEnd();
    tick(5);
    EXPECT_EQ(onScreen(), "cheap video");
    EXPECT_TRUE(ads().getAdShowingVideo());
    close();
    EXPECT_THAT(heard, ElementsAre("first closes", "second closes"));
}

TEST_F(FrontEnds, AShowThatTheNetworkNeverAnswersHasFailedAfterTenSecondsOfGame) {
    // A bid of 9 beats the 5 of "dear", so the bidder is the one that stays silent.
    addBidder("interstitials", "bigo", "bid");
    network.setDefault({.fills = true, .price = 9});
    startAndLoad();
    // This comes after loading, so the ads count as ready and only their shows go unanswered.
    network.setDefault({.silent = true});
    show();
    showVideo("video");
    skip(5);
    leaveFor(600);
    // The game has now run for 14 seconds since the request, but only 9 since the return. The
    // count begins again with the return, so the failure comes within the next two.
    skip(9);
    EXPECT_THAT(heard, IsEmpty()) << "an ad may have covered the game, which it would still report";
    skip(2);
    EXPECT_THAT(std::exchange(heard, {}), UnorderedElementsAre("6 No answer", "video closes"));

    network.setDefault({.fills = true, .price = 9});
    show();
    tick(3);
    EXPECT_EQ(onScreen(), "dear") << "what did not come up is not tried again";
    EXPECT_EQ(bidder("bid").getState(), AdBidderState::INIT) << "it does not bid for a while";
    close();
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("1 "));

    const int shown = GorvanFile::getInstance()->getTotalAdShowNum();
    // The video given up above comes up after all. It is counted and its reward is paid, but its
    // close was already heard and is not repeated.
    for (const char* native : {"nativeOnAdShow", "nativeOnVideoAdRewardGot", "nativeOnAdClosed"})
        report(native, {"dear video"});
    EXPECT_EQ(GorvanFile::getInstance()->getTotalAdShowNum(), shown + 1);
    EXPECT_THAT(heard, ElementsAre("video rewards"));
}

TEST_F(FrontEnds, AReportOfTheLastAdSaysNothingOfTheNextOneOfItsUnit) {
    startAndLoad();
    for (int round = 0; round < 2; ++round) {
        show();
        tick(3);
        EXPECT_EQ(onScreen(), "dear");
        close();
        EXPECT_THAT(std::exchange(heard, {}), ElementsAre("1 "));
        runFor(3);
        // This close comes after the show has ended, and must not spoil the next round.
        report("nativeOnAdClosed", {"dear"});
    }
    show();
    // No frame has passed since the request, so the new ad cannot have closed yet.
    report("nativeOnAdClosed", {"dear"});
    EXPECT_THAT(heard, IsEmpty());
    close();
    heard.clear();

    showVideo("first");
    network.watchToEnd();
    runFor(3);
    showVideo("second");
    report("nativeOnAdClosed", {"dear video"});
    // The first has closed exactly once, and the stray report has not touched the second.
    EXPECT_THAT(heard, ElementsAre("first rewards", "first closes"));
    network.watchToEnd();
    close();
    EXPECT_THAT(heard, ElementsAre("first rewards", "first closes", "second rewards", "second closes"));
}

TEST_F(FrontEnds, AVideoRewardsOnlyWhenWatchedAndAlwaysCloses) {
    // Before the start, with nothing loaded or on an unknown page, the close is called at once, so
    // the game is not left waiting.
    showVideo("early");
    startAds();
    EXPECT_FALSE(videos().hasVideo("LevelFail"));
    showVideo("unloaded");
    runFor(3);
    ASSERT_TRUE(videos().hasVideo("LevelFail")) << "asking has started the load";
    showVideo("astray", "Nowhere");
    showVideo("watched");
    // One video is already up, so this request is dropped without a callback; "meanwhile" is
    // missing from the list.
    showVideo("meanwhile");
    network.watchToEnd();
    close();
    showVideo("skipped");
    close();
    EXPECT_THAT(heard, ElementsAre("early closes", "unloaded closes", "astray closes", "watched rewards",
                                   "watched closes", "skipped closes"));
}

TEST_F(FrontEnds, AnAdGreetsThePlayerUnlessTheSdkSentThemAway) {
    ads().disableAdSystem(false);
    // The page is set while ads are off and has to outlast the switching.
    ads().setOnResumePage("OnResume");
    ads().enableAdSystem(false);
    startAndLoad();
    // Leaves for ten seconds and tells whether an ad is up after the return. The lag passes before
    // the first frame, and the wall clock jumps an hour, which must not matter.
    const auto greets = [&](double lag = 0) {
        leaveFor(10);
        engine::Clock::advance(lag);
        engine::Clock::shiftWall(3600);
        runFor(0.5f);
        return !onScreen().empty();
    };
    // The player leaves because the SDK sent them, so this return is not greeted.
    GorvanPlatform::showSelfMarket();
    EXPECT_FALSE(greets());
    EXPECT_FALSE(greets(6));
    // A resume without a trip before it shows nothing.
    ads().onResume();
    runFor(1);
    EXPECT_EQ(onScreen(), "");
    EXPECT_TRUE(greets());
    EXPECT_EQ(interstitials().getCurrentShowingPageName(), "OnResume");
    close();
    EXPECT_FALSE(greets()) << "the return from that ad";

    showVideo("video");
    for (int trip = 0; trip < 4; ++trip) {
        greets();
        skip(70);
        EXPECT_EQ(onScreen(), "dear video") << "trip " << trip;
        if (trip == 2)
            network.watchToEnd();
    }
    close();
    // Had one of the first three long waits been taken for a close, "video closes" would stand
    // before the reward.
    EXPECT_THAT(heard, ElementsAre("video rewards", "video closes"));
}

TEST_F(FrontEnds, TheBannerAppearsOnceLoadedAndIsReplacedOnTime) {
    addPool("banners", "admob", {{"first", 2}});
    addPool("banners", "fyber", {{"second", 1}});
    startAds();
    ASSERT_TRUE(runUntil([&] { return network.banner().has_value(); }));
    EXPECT_THAT(told, ElementsAre("first banner"));
    // The first unit can no longer fill, so the replacement has to be the other one.
    network.set("first", {});
    // The change falls at about 30 seconds, so the watch starts just before it and must see the
    // old banner hidden and the new one shown.
    skip(29);
    java.forgetCalls();
    expectCalls(watch(1.2), {{1, "hideBanner first"}, {1, "show second"}});

    // Hiding by visibleHide outlasts both the other pair of calls and 70 seconds of replacements;
    // only visibleShow brings the banner back.
    banner().visibleHide();
    banner()._setHide();
    banner()._setShow();
    skip(70);
    EXPECT_FALSE(network.banner());
    banner().visibleShow();
    EXPECT_TRUE(network.banner());
    // The game is told of the first banner alone, not of its replacements.
    EXPECT_THAT(told, SizeIs(1));
}

TEST_F(FrontEnds, AnAppOpenAdTakesTheBannersPlaceWhileItShows) {
    addPool("banners", "admob", {{"b", 1}});
    // At 9 and 8 both are dearer than "dear", so the two shows in a row are app open ads.
    addPool("interstitials", "admob_open", {{"open", 9}, {"second", 8}});
    startAndLoad();
    ASSERT_TRUE(network.banner());
    interstitials().show("After", [this] { show(); });
    EXPECT_FALSE(network.banner());
    close();
    EXPECT_EQ(onScreen(), "second");
    // The next ad was asked for while the first was ending, so the banner has to stay away until
    // the last one closes.
    EXPECT_FALSE(network.banner());
    close();
    EXPECT_TRUE(network.banner());
}

TEST_F(FrontEnds, InGameTimeLeavesTheBackgroundOut) {
    const gorvan::Setting<int> stored{"AdTimeCountUtils_InGameTimeTotal_savekey"};
    stored.set(500);
    startAds();
    auto* time = AdTimeCountUtils::getInstance();
    engine::Clock::advance(20);
    time->setLevelStartTime();
    engine::Clock::shiftWall(-3600);
    engine::Clock::advance(4);
    time->countLevelStartTime();
    // Only 4 seconds have passed since the level began, but no level counts for less than 30.
    EXPECT_EQ(time->getLastLevelTime(), 30);
    leaveFor(1000);
    engine::Clock::advance(31);
    time->countLevelStartTime();
    leaveFor(1);
    // The start of the level has not moved: 4 and 31 seconds make 35, and the 1000 away are left
    // out.
    EXPECT_EQ(time->getLastLevelTime(), 35);
    // The stored total has no such minimum and includes the time before the level: 500 + 20 + 4 +
    // 31.
    EXPECT_EQ(stored.get(), 555);
}
