/*
 * Follows single shows from the request to their end when the network's reports come late, twice,
 * in odd orders or not at all. The show call to java does nothing, so a test plays the network by
 * sending the reports itself. Between them it lets the game run with skip or sends it to the
 * background with leaveFor, and that trip is often what decides how a report is understood. The
 * checks cover who is called back, what the game is told, and which impressions and prices are
 * booked. Short waits at the end of a round give the unit time to load again.
 */
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "tests/support/gorvan_sdk/AdPhone.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace support;
using namespace testing;

namespace {

using Reports = std::vector<const char*>;

constexpr const char* kShown = "nativeOnAdShow";
constexpr const char* kRewarded = "nativeOnVideoAdRewardGot";
constexpr const char* kClosed = "nativeOnAdClosed";

/// Loads and bids are the stand-in's, but what becomes of a show is up to the test.
struct ShowLife : Test, AdPhone {
    ShowLife() {
        addPool("videos", "unity", {{"v", 3}});
        addPool("interstitials", "unity", {{"i", 4}});
        network.setDefault({.fills = true});
        // The call returns nothing and sets nothing off, so each report comes from the test.
        java.answerBy("show", [](const java::Arguments&) -> java::JavaValue { return {}; });
    }

    void showVideo() {
        // The list begins anew with each request, but a late answer to an earlier show can still
        // land in it.
        heard.clear();
        videos().showVideo("LevelFail", note("rewarded"), note("closed"));
    }
    void showInterstitial() {
        heard.clear();
        interstitials().show("After", [this](const InterstitialShowResult& result) {
            heard.push_back(std::to_string(result.code) + ' ' + result.message);
        });
    }
    std::function<void()> note(const std::string& text) {
        return [=, this] { heard.push_back(text); };
    }
    // The reports follow one another with no time between them.
    static void reportAll(const Reports& natives, const std::string& id) {
        for (const char* native : natives)
            report(native, {id});
    }
    // Both totals run through the whole test, so compare a difference or add up what came before.
    static float worth() { return AdWorthDataUtils::getInstance()->getUserTotalAdWorth(); }
    static int impressions() { return AdWorthDataUtils::getInstance()->getUserTotalAdShow(); }

    void gorvanInterstitialAdOpen() override {
        AdPhone::gorvanInterstitialAdOpen();
        // Taken at the very moment the game hears of the opening, to prove that the counting was
        // done by then.
        countedAtOpening = {gorvan::Setting<int>{"adwedu_inter_ad_show_count"}.get(),
                            AdGlobalData::getInstance()->getLastVideoShowTimeMs() > 0};
    }

    std::vector<std::string> heard;
    std::pair<int, bool> countedAtOpening;
};

} // namespace

TEST_F(ShowLife, AWatchedVideoPaysOnceInWhateverOrderAndPartItIsReported) {
    startAndLoad();
    // All orders that matter, then reports that go missing, and last a network that says
    // everything twice.
    const Reports cases[] = {
        {kShown, kRewarded, kClosed},
        {kRewarded, kShown, kClosed},
        {kClosed, kRewarded, kShown},
        {kClosed, kShown, kRewarded},
        {kRewarded, kClosed},
        {kClosed, kRewarded},
        {kShown, kRewarded},
        {kRewarded},
        {kShown, kShown, kRewarded, kRewarded, kClosed},
    };
    for (const Reports& natives : cases) {
        SCOPED_TRACE(PrintToString(natives));
        const int before = impressions();
        ASSERT_TRUE(videos().hasVideo("LevelFail"));
        showVideo();
        tick(30);
        // After a trip a report surely belongs to this show, since an ad has covered the game.
        leaveFor(40);
        reportAll(natives, "v");
        // Longer than the ten seconds after which a missing close is assumed.
        skip(11);
        EXPECT_THAT(heard, UnorderedElementsAre("rewarded", "closed"));
        // An impression needs a report of the show, and two such reports make only one. A reward
        // on its own pays but books nothing.
        EXPECT_EQ(impressions() - before, std::ranges::count(natives, kShown) > 0);
        EXPECT_EQ(told.back(), "ad closes") << "the game's music is back";
        EXPECT_FALSE(ads().getAdShowingVideo());
        skip(5);
    }
    showVideo();
    // With a trip even a close that comes first is believed, but no reward follows from it.
    leaveFor(40);
    reportAll({kClosed, kShown}, "v");
    EXPECT_THAT(heard, ElementsAre("closed")) << "nobody has watched it";
}

TEST_F(ShowLife, WithoutATripARewardCountsInDoubtAndACloseDoesNot) {
    startAndLoad();
    // The second round shows that nothing left over from the first is held against the next show.
    for (const char* round : {"first", "second"}) {
        SCOPED_TRACE(round);
        showVideo();
        reportAll({kRewarded}, "v");
        EXPECT_THAT(heard, ElementsAre("rewarded"));
        // The show, the second reward and the second close add nothing; only the first close is
        // new.
        reportAll({kShown, kRewarded, kClosed, kClosed}, "v");
        EXPECT_THAT(heard, ElementsAre("rewarded", "closed"));
        skip(5);
    }
    showVideo();
    reportAll({kClosed}, "v");
    EXPECT_THAT(heard, IsEmpty()) << "that may be the last one's";
}

TEST_F(ShowLife, AnAdThatNeverReportsItsCloseHasGoneOnceTheGameRunsAgain) {
    startAndLoad();
    for (int round = 0; round < 2; ++round) {
        showInterstitial();
        leaveFor(30);
        reportAll({kShown}, "i");
        // After a trip the close is assumed at ten seconds: 9 are too few, 11 are enough.
        skip(9);
        EXPECT_THAT(heard, IsEmpty());
        skip(2);
        EXPECT_THAT(heard, ElementsAre("1 "));
        skip(5);
    }
    showInterstitial();
    reportAll({kShown}, "i");
    // Without a trip the limit is about a minute, so 58 seconds pass in silence and 61 do not.
    skip(58);
    EXPECT_THAT(heard, IsEmpty()) << "it may lie beside the running game";
    skip(3);
    EXPECT_THAT(heard, ElementsAre("1 "));
    // Three shows give three pairs, so the assumed close reaches the game's listener once for
    // each.
    EXPECT_EQ(told,
              std::vector<std::string>({"ad opens", "ad closes", "ad opens", "ad closes", "ad opens", "ad closes"}));
}

TEST_F(ShowLife, ANetworkThatLoadsButNeverShowsRestsLongerEachTimeUntilItDoes) {
    addBidder("interstitials", "bigo", "bid");
    network.set("bid", {.fills = true, .price = 9});
    startAndLoad();
    // Tells which unit was asked and whether it failed. The calls are read right after the request
    // and then forgotten, so the next round sees only its own.
    const auto showsAndFails = [this] {
        showInterstitial();
        const auto asked = java.calls("show");
        java.forgetCalls();
        skip(11);
        const std::string id = asked.empty() ? "nothing" : asked[0][0].as<std::string>();
        return id + (heard == std::vector<std::string>{"6 No answer"} ? " failed" : " went on");
    };
    EXPECT_EQ(showsAndFails(), "bid failed");
    skip(5);
    EXPECT_FALSE(bidder("bid").isCanRequestPrice());
    // The bidder rests, so the next request goes to the cheaper "i". When that has failed too,
    // nothing is left to show.
    EXPECT_EQ(showsAndFails(), "i failed");
    showInterstitial();
    EXPECT_THAT(heard, ElementsAre("6 No loaded")) << "at once";

    skip(620);
    showInterstitial();
    skip(20);
    EXPECT_EQ(showsAndFails(), "bid failed") << "after ten minutes";
    skip(620);
    // The first rest was over after 620 seconds; the second is not, but ends within 1240, so it is
    // about twice as long.
    EXPECT_TRUE(unit("bid").isResting());
    skip(620);
    EXPECT_FALSE(unit("bid").isResting());
    // The ad comes up after all, which clears its record, and it may load again.
    reportAll({kShown, kClosed}, "bid");
    EXPECT_TRUE(unit("bid").isCanLoad());

    for (int failure = 0; failure < 25; ++failure) {
        // Asks the layer below the pages, which does not refuse a unit for resting, so the
        // failures can add up.
        AdPlatformUtils::show("bid");
        skip(11);
    }
    EXPECT_TRUE(unit("bid").isResting());
    // Ten minutes doubled 24 times would be about 319 years, so the rest has to stop growing at a
    // day.
    engine::Clock::advance(86400);
    EXPECT_FALSE(unit("bid").isResting()) << "a day is the longest";
}

TEST_F(ShowLife, ASilentVideoFailsAlsoWhereTheLastOneNeverClosed) {
    startAndLoad();
    showVideo();
    // The video is rewarded but its close never comes.
    reportAll({kRewarded, kShown}, "v");
    skip(5);
    showVideo();
    // The new request ends the old show, and showVideo has emptied the list before that, so this
    // close is not the new one's.
    EXPECT_THAT(heard, ElementsAre("closed")) << "the last one, which has made room";
    EXPECT_EQ(told, std::vector<std::string>({"ad opens", "ad closes"}));
    skip(11);
    // The second close is the silent video's own, given up after ten seconds.
    EXPECT_THAT(heard, ElementsAre("closed", "closed"));
}

TEST_F(ShowLife, TheGameHearsOfAVideosEndAtItsRewardAndAtItsCloseButNotUnderTheNextOne) {
    addPool("videos", "fyber", {{"next", 2}});
    startAndLoad();
    showVideo();
    reportAll({kShown, kRewarded, kClosed}, "v");
    // The game is told of an end twice, at the reward and again at the close.
    EXPECT_THAT(told, ElementsAre("ad opens", "ad closes", "ad closes"));
    skip(5);
    told.clear();
    showVideo();
    reportAll({kShown, kRewarded}, "v");
    showVideo();
    reportAll({kShown}, "next");
    // The second "ad closes" below came when the next video was asked for. This late report must
    // add no third, since "next" is now on screen.
    reportAll({kClosed}, "v");
    EXPECT_THAT(told, ElementsAre("ad opens", "ad closes", "ad closes", "ad opens"));
}

TEST_F(ShowLife, AVideoThatComesUpTooLatePaysOnceUntilItsUnitIsShownAgain) {
    startAndLoad();
    showVideo();
    skip(11);
    EXPECT_THAT(heard, ElementsAre("closed"));
    // The close was given when the show was abandoned, so only the reward is still owed, and just
    // once.
    reportAll({kShown, kRewarded, kRewarded, kClosed}, "v");
    EXPECT_THAT(heard, ElementsAre("closed", "rewarded"));

    showVideo();
    skip(11);
    // Showing the unit again drops what the abandoned show still had coming, so the reward goes to
    // the new callback alone.
    unit("v").showVideo(note("the next one's reward"), {});
    reportAll({kShown, kRewarded}, "v");
    EXPECT_THAT(heard, ElementsAre("closed", "the next one's reward"));
}

TEST_F(ShowLife, EachImpressionHasTheNetworksPriceOrThatOfItsOwnBid) {
    addPool("interstitials", "admob", {{"a", 5}});
    addBidder("videos", "bigo", "bid");
    network.set("bid", {.fills = true, .price = 9});
    startAndLoad();
    // Under this mediation an impression waits for the price the network reports for it.
    AdConfig::_mediation = "amm";
    for (int show = 0; show < 2; ++show) {
        unit("a").show();
        reportAll({kShown, kClosed}, "a");
    }
    report("nativeOnAdmobPaidEvent", {"a", 7.f});
    // Two impressions are open and one price has come, so the second is not booked yet.
    EXPECT_EQ(worth(), 7);
    report("nativeOnAdmobPaidEvent", {"a", 2.f});
    // Both impressions have their price by now, so this third one belongs to none and is ignored.
    report("nativeOnAdmobPaidEvent", {"a", 100.f});
    skip(5);
    EXPECT_EQ(worth(), 7 + 2);
    unit("a").show();
    reportAll({kShown, kClosed}, "a");
    // No paid event follows this show. After a few seconds it is booked at the unit's current
    // worth, which this report has changed from 5 to 6.
    report("nativeCallbackOnGotRealEcpm", {"a", 6.f});
    skip(5);
    EXPECT_EQ(worth(), 7 + 2 + 6) << "what the unit is worth by then";

    showVideo();
    skip(11);
    EXPECT_THAT(heard, ElementsAre("closed"));
    // A new bid of 1 arrives before the old ad comes up. The ad was won at 9, and that is what its
    // impression must bring.
    report("nativeCallbackOnPriceReady", {"bid", 1.f});
    reportAll({kShown}, "bid");
    EXPECT_EQ(worth(), 7 + 2 + 6 + 9) << "it comes up late, at its own price";
}

TEST_F(ShowLife, AShowThatIsAskedOfTheAdLayerItselfIsBookedAndClosedToo) {
    startAndLoad();
    int closed = 0;
    // Registered once, and called for each of the four shows.
    unit("i").registOnAdClosed([&] { ++closed; });
    for (int show = 1; show <= 4; ++show) {
        if (show % 2 == 0)
            AdPlatformUtils::showWithAlpha("i", 0.5f);
        else
            AdPlatformUtils::show("i");
        // Everything is reported twice, yet each show counts as one impression and one close.
        reportAll({kShown, kShown, kClosed, kClosed}, "i");
        EXPECT_EQ(impressions(), show);
        EXPECT_EQ(closed, show);
    }
}

TEST_F(ShowLife, WhoeverAsksTheUnitItselfHearsOfThatShowAlone) {
    startAndLoad();
    unit("v").showVideo(note("its reward"), note("its end"));
    reportAll({kShown, kRewarded, kClosed}, "v");
    EXPECT_THAT(heard, ElementsAre("its reward", "its end"));
    videos().hasVideo("LevelFail"); // This loads the next one.
    skip(5);
    // The callbacks given to the unit before must not hear of this show, which was asked for at
    // the page.
    showVideo();
    reportAll({kShown, kRewarded, kClosed}, "v");
    EXPECT_THAT(heard, ElementsAre("rewarded", "closed"));

    heard.clear();
    unit("v").showVideo(note("its reward"), note("its end"));
    // Nobody answers, so the caller hears only the end, as a page would.
    skip(11);
    EXPECT_THAT(heard, ElementsAre("its end"));
}

TEST_F(ShowLife, AnAdThatComesUpLateIsBookedAtThePageThatAskedForIt) {
    addPool("interstitials", "fyber", {{"late", 9}});
    startAndLoad();
    // At 9 "late" is chosen before "i" and stays silent, so the next request, made at another
    // page, falls to "i".
    showInterstitial();
    skip(11);
    interstitials().show("OnResume", [] {});
    java.forgetCalls();
    reportAll({kShown}, "late");
    reportAll({kShown}, "i");
    const auto booked = java.calls("sendOnAdShowEvent");
    ASSERT_THAT(booked, SizeIs(2));
    // Argument 2 is the page. It goes with the show that was asked for, not with the page used
    // last.
    EXPECT_EQ(booked[0][2], java::JavaValue("After"));
    EXPECT_EQ(booked[1][2], java::JavaValue("OnResume"));
}

TEST_F(ShowLife, TheBannerReturnsAfterAnAppOpenAdThatNeverCame) {
    addPool("banners", "admob", {{"b", 1}});
    addPool("interstitials", "admob_open", {{"open", 9}});
    startAndLoad();
    showInterstitial();
    // The banner goes at the request, before any report, so a show that fails has to bring it
    // back.
    EXPECT_FALSE(banner().isBannerVisible());
    skip(11);
    EXPECT_THAT(heard, ElementsAre("6 No answer"));
    EXPECT_TRUE(banner().isBannerVisible());
}

TEST_F(ShowLife, IsCountedBeforeTheGameHearsOfItAndAVideosClickTwice) {
    startAndLoad();
    showInterstitial();
    reportAll({kShown, kClosed}, "i");
    // The interstitial was counted when the game heard of it, and no video had been shown by then.
    EXPECT_EQ(countedAtOpening, std::pair(1, false));
    interstitials().onIntersitialAdClosed(nullptr);
    showVideo();
    reportAll({kShown}, "v");
    EXPECT_TRUE(countedAtOpening.second);
    report("nativeOnAdClicked", {"v"});
    skip(5);
    // Despite its name this total also takes in clicks on videos.
    const int before = GorvanFile::getInstance()->getTotalInterstitialAdValidClickNum();
    reportAll({kRewarded, kClosed}, "v");
    EXPECT_EQ(GorvanFile::getInstance()->getTotalInterstitialAdValidClickNum() - before, 2)
        << "once at the reward and once at the close";
}

TEST_F(ShowLife, WhileAnAdIsOnScreenNoPauseOrResumeIsReported) {
    activateEvents({"ANA_kAppOnPause", "ANA_kAppOnResume"});
    startAndLoad();
    // Forgets earlier calls first, so the number is that of one trip: a pause and a resume make 2.
    const auto eventsOfATrip = [this] {
        java.forgetCalls();
        leaveFor(10);
        return analyticsEvents(*this, "ANA_kAppOnPause").size() + analyticsEvents(*this, "ANA_kAppOnResume").size();
    };
    EXPECT_EQ(eventsOfATrip(), 2);
    showVideo();
    reportAll({kShown}, "v");
    for (const char* trip : {"first", "second"})
        EXPECT_EQ(eventsOfATrip(), 0) << trip;
    reportAll({kRewarded}, "v");
    // The reward does not end the silence; only the close does.
    EXPECT_EQ(eventsOfATrip(), 0) << "it is still there";
    reportAll({kClosed}, "v");
    EXPECT_EQ(eventsOfATrip(), 2);
}

TEST_F(ShowLife, AnswersForNumbersBeyondItsTables) {
    startAndLoad();
    // A kind without a row gives -1, and a state without a name gives an empty text.
    EXPECT_EQ(ads().getCurrentMaxReadyPrice(static_cast<AdShowType>(7), "After"), -1);
    unit("i").setState(static_cast<AdAdapter::State>(12));
    EXPECT_EQ(unit("i").getStateString(), "");
}

TEST_F(ShowLife, HoldsWhateverManyNetworksReport) {
    addPool("videos", "fyber", {{"v2", 2}});
    addPool("interstitials", "fyber", {{"i2", 8}});
    addBidder("videos", "bigo", "v bid");
    addBidder("interstitials", "bigo", "i bid");
    // A bid of 16 beats the pool units, which stand at 8 or less, but a bidder that has failed
    // rests, so the pools get their turn too.
    network.setDefault({.fills = true, .price = 16});
    startAndLoad();
    // The fixed seed makes a failing round come out the same on the next run.
    engine::Random random{31};
    const auto oneIn = [&](int cases) { return random.below(cases) == 0; };
    int shows = 0;
    const int rounds = longRun(300, 6000);
    for (int round = 0; round < rounds; ++round) {
        skip(random.between(10, 60));
        // The wall clock jumps by up to three hours either way, and no expectation below makes
        // allowance for it.
        if (oneIn(15))
            engine::Clock::shiftWall(random.between(-3, 3) * 3600);
        const bool isVideo = oneIn(2);
        const int countBefore = impressions();
        const float worthBefore = worth();
        java.forgetCalls();
        isVideo ? showVideo() : showInterstitial();
        const auto asked = java.calls("show");
        // Nothing was ready, so the request must have been answered at once and exactly once.
        if (asked.empty()) {
            ASSERT_THAT(heard, SizeIs(1)) << "round " << round;
            continue;
        }
        ++shows;
        const auto id = asked[0][0].as<std::string>();
        // Read before the reports, because a later bid may change what the unit is worth.
        const float price = AdWorthUtils::getInstance()->getEcpmForAdKey(id);

        Reports natives;
        const auto add = [&](const char* native) { natives.insert(natives.end(), random.between(1, 2), native); };
        // A silent show gets no reports. Otherwise about two videos in three are watched, and one
        // show in four goes unreported.
        const bool isSilent = oneIn(15);
        const bool isWatched = !isSilent && isVideo && !oneIn(3);
        const bool isShown = !isSilent && !oneIn(4);
        if (isShown)
            add(kShown);
        if (isWatched)
            add(kRewarded);
        // The close is missing now and then, but never where it would be the only report, as that
        // would make the show a silent one.
        if (!isSilent && (!oneIn(4) || natives.empty()))
            add(kClosed);
        // Odd rounds shuffle the reports; even ones keep the usual order of show, reward and
        // close.
        for (std::size_t i = 1; i < natives.size() && round % 2; ++i)
            std::swap(natives[i], natives[static_cast<std::size_t>(random.below(static_cast<int>(i) + 1))]);

        // At most nine seconds, so the show is not given up before its reports come.
        skip(random.between(0, 9));
        // The trip removes all doubt about whose the reports are. A silent show takes none.
        if (!isSilent)
            leaveFor(random.between(1, 90));
        for (const char* native : natives) {
            report(native, {id});
            skip(random.between(0, 1));
        }
        skip(12);
        // The flag serves as the number of copies: one reward if watched, none if not.
        std::vector<std::string> due(isWatched, "rewarded");
        // A video that fails just closes, while an interstitial says that no answer came.
        due.push_back(isVideo ? "closed" : isSilent ? "6 No answer" : "1 ");
        ASSERT_THAT(heard, UnorderedElementsAreArray(due)) << "round " << round << ' ' << PrintToString(natives);
        ASSERT_EQ(impressions() - countBefore, isShown) << "round " << round << ' ' << PrintToString(natives);
        // A show that was never reported must bring nothing, so the expected price becomes zero.
        ASSERT_NEAR(worth() - worthBefore, isShown * price, 0.1) << "round " << round << ' ' << id;
    }
    // If most rounds had found nothing to show, the checks above would have proved little.
    EXPECT_GT(shows, rounds / 2);
}
