/*
 * Plays shows against ad networks that refuse, delay, stay silent, answer twice or report out of
 * turn, and checks that every caller hears one end and no reward that is not due. The fixture
 * registers pools and bidders, and its list of ids feeds the random changes and reports. In a
 * round some networks change, time passes, ads met on returning from the background are played
 * out, and one show is followed to its close. A second test loads damaged ad files and expects
 * each show to be answered all the same.
 */
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/AdPhone.h"

#include <gmock/gmock.h>

#include <deque>

using namespace ad;
using namespace engine;
using namespace support;
using namespace testing;

namespace {

/// Every format has a pool of each strategy, and bidders of both rounds.
struct EveryStrategy : AdPhone {
    EveryStrategy() {
        const std::pair<const char*, const char*> pools[] = {{"admob", "Dynamic"},
                                                             {"fyber", "Static"},
                                                             {"verve", "Binary"},
                                                             {"pangle", "Grouping"},
                                                             {"applovin_pool", "Combination"}};
        // Section names begin the ids, as in "banners admob0" or "videos bigo". takeShownId() and
        // playOut() tell the formats apart by that prefix, so it has to stay in front.
        for (const std::string section : {"banners", "interstitials", "videos"}) {
            for (const auto& [pool, strategy] : pools) {
                Units units;
                for (int layer = 0; layer < 4; ++layer)
                    units.emplace_back(ids.emplace_back(section + ' ' + pool + std::to_string(layer)), layer + 1);
                addPool(section, pool, units, strategy);
            }
            for (const char* platform : {"bigo", "inmobi", "ironsource"})
                addBidder(section, platform, ids.emplace_back(section + ' ' + platform));
        }
        setRules(R"({"SetPiece": {"value": [3, 1]}, "CombinationStrategy": [
            {"subStrategy": "reduce", "start_layer": "history_first_three_max_ecpm", "step_reduce": 2},
            {"subStrategy": "binary", "bottom": "reduce_success_layer", "top": "last_fail_reduce_layer"}]})");
        StrategyConfigUtils::getInstance()->initConfigFile();
    }

    // Holds 3 * (5 * 4 + 3) = 69 ids: four layers for each of five pools and one for each of three
    // bidders, in three formats.
    std::vector<std::string> ids;
    // The fixed seed makes a failing round come back on the next run. An added or removed draw
    // shifts all that follow it.
    Random random{18};
};

struct WaywardNetworks : TestWithParam<const char*>, EveryStrategy {
    /// What one caller has heard, and should have.
    struct Show {
        int ends = 0;
        int rewards = 0;
        int dueRewards = 0;
    };

    bool oneIn(int cases) { return random.between(1, cases) == 1; }
    const std::string& anyId() { return ids[static_cast<std::size_t>(random.below(std::ssize(ids)))]; }

    void changeANetwork() {
        network.set(anyId(), {.fills = !oneIn(3),
                              .price = static_cast<float>(random.between(0, 8)),
                              .delay = oneIn(6) ? static_cast<float>(random.between(1, 160)) : 0,
                              .silent = oneIn(10),
                              .doubled = oneIn(4),
                              .reportsPaidEvent = oneIn(2)});
    }

    /// An answer that nobody has asked for, or that has been overtaken.
    void reportOutOfTurn(const std::string& except = "") {
        // The id and the report are both drawn before the exception is looked at, so a report that
        // is held back uses up as many random numbers as one that is sent.
        const std::string& id = anyId();
        const std::pair<const char*, java::Arguments> reports[] = {
            {"nativeOnAdLoaded", {id}},
            {"nativeOnAdStartLoading", {id}},
            {"nativeOnAdClosed", {id}},
            {"nativeOnChangeLoadedState2Failed", {id}},
            {"nativeOnAdClicked", {id}},
            {"nativeOnAdLoadError", {id, true, "late"}},
            {"nativeCallbackOnPriceReady", {id, 5.f}},
            {"nativeCallbackOnPriceError", {id, "late"}},
        };
        const auto& [native, arguments] = reports[random.below(std::ssize(reports))];
        if (id != except)
            java::callNative(native, arguments);
    }

    /// The full-screen ad that the Java side has been asked for since the last look; empty without one.
    std::string takeShownId() {
        std::string shown;
        // Banners also go through "show", so they are passed over. If several full-screen calls
        // are found, the last one counts.
        for (const java::Arguments& call : java.calls("show"))
            if (const auto id = call[0].as<std::string>(); !id.starts_with("banners"))
                shown = id;
        EXPECT_THAT(java.calls("init"), IsEmpty()) << "a unit that is not configured";
        // Forgetting the calls is what makes the next look see only newer ones. Without it
        // playGreetings() would find the same ad again and not come to an end.
        java.forgetCalls();
        return shown;
    }

    /// Closes the ad in one of the ways that networks have, and returns whether it has rewarded.
    bool playOut(const std::string& id) {
        tick(2);
        // A unit still in LoadSuccessed after the show call has not reported that its ad opened.
        // Only then are the 11 seconds below needed, in which the caller is given up on.
        const bool isUp = unit(id).getState() != AdAdapter::State::LoadSuccessed;
        if (oneIn(4))
            leaveFor(random.between(1, 100));
        // The ad on show is left out, because a stray close for it would end the show before the
        // checks in playShow() expect it.
        reportOutOfTurn(id);
        // What a silent network reports after all still rewards the caller, who has been told that nothing came.
        skip(isUp ? 0 : 11);
        tick();
        const bool rewards = id.starts_with("videos") && !oneIn(3);
        // Closing and rewarding are each reported once or twice, and the reward may follow the
        // close. One possible order is closed, reward, reward, which must still come to one end
        // and one reward.
        std::vector<std::string> natives(random.between(1, 2), "nativeOnAdClosed");
        if (rewards)
            natives.insert(oneIn(3) ? natives.end() : natives.begin(), random.between(1, 2),
                           "nativeOnVideoAdRewardGot");
        for (const std::string& native : natives)
            java::callNative(native, {id});
        network.close();
        tick(2);
        return rewards;
    }

    /// The ad that greets the player after a trip to the background, and those after it if they leave again.
    void playGreetings() {
        step(0.6f);
        // playOut() may itself leave for the background, and the return can bring up another ad,
        // so the loop runs until a look finds none.
        for (std::string id = takeShownId(); !id.empty(); id = takeShownId()) {
            playOut(id);
            step(0.6f);
        }
    }

    /// Returns whether an ad came.
    bool playShow(bool video) {
        // Greeting ads are cleared away first. Otherwise takeShownId() below could take one of
        // them for the ad of this caller.
        playGreetings();
        Show& show = shows.emplace_back();
        if (video)
            videos().showVideo(
                "LevelFail", [&show] { ++show.rewards; }, [&show] { ++show.ends; });
        else
            interstitials().show("After", [&show] { ++show.ends; });
        const std::string id = takeShownId();
        EXPECT_EQ(show.ends, id.empty()) << "at once without an ad, and not before it closes with one";
        // The returned bool becomes 0 or 1, so a reward that the network reports twice is still
        // due only once.
        if (!id.empty())
            show.dueRewards = playOut(id);
        EXPECT_EQ(show.ends, 1);
        return !id.empty();
    }

    void spendTime() {
        if (oneIn(10))
            leaveFor(oneIn(5) ? 1500 : 20);
        reportOutOfTurn();
        playGreetings();
        skip(random.between(0, 6), 0.6f);
    }

    void expectRecovery() {
        // From here all networks answer at once and fill at price 2, which undoes whatever
        // changeANetwork() had set.
        for (const std::string& id : ids)
            network.set(id, {.fills = true, .price = 2});
        skip(200, 0.6f);
        for (const bool video : {false, true}) {
            // The result of this first show is not checked, since the earlier rounds may still
            // weigh on it. After 40 more seconds the second one has to bring an ad.
            playShow(video);
            skip(40, 0.6f);
            EXPECT_TRUE(playShow(video));
        }
    }

    // The callbacks hold references to these entries and may be called long after their round. A
    // deque keeps such references valid when it grows at the end, which a vector would not.
    std::deque<Show> shows;
};

struct DamagedAdFile : Test, EveryStrategy {};

} // namespace

TEST_P(WaywardNetworks, EveryCallerHearsOnceAndTheNextAdStillComes) {
    global["preload_type"] = GetParam();
    ads().setOnResumePage("OnResume");
    network.setDefault({.fills = true, .price = 3});
    startAds();
    // The settings stay in memory from here on: saving them after every change would be most of the run's work.
    Settings::getInstance()->prepareReload();
    java.forgetCalls();
    const int count = longRun(60, 2500);
    int shown = 0;
    for (int round = 1; round <= count && !HasFailure(); ++round) {
        for (int i = 0; i < 5; ++i)
            changeANetwork();
        spendTime();
        shown += playShow(oneIn(2));
        // In a run of 60 rounds this happens once, at the end; in one of 2500 it happens five
        // times.
        if (round % 500 == 0 || round == count)
            expectRecovery();
    }
    // Without a lower limit the test would also pass if hardly an ad came. For 60 rounds more than
    // 20 shows must have had one.
    EXPECT_GT(shown, count / 3);
    // playShow() looked at each caller right after its ad. This second look finds ends and rewards
    // that reached an old caller in a later round.
    for (const Show& show : shows)
        ASSERT_EQ(std::pair(show.ends, show.rewards), std::pair(1, show.dueRewards));

    // Nothing has piled up: with no banner to refresh, all falls silent.
    banner().visibleHide();
    // The first 300 seconds let work that is under way run out, and their calls are dropped. Only
    // the second 300 must be silent.
    skip(300);
    java.forgetCalls();
    skip(300);
    EXPECT_THAT(java.calledMethods(), Each(Not(AnyOf("preload", "bidQueryPrice", "destructCallback"))));
}

// The parameter is both the configured preload type and the test's name, so a new value may hold
// only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(, WaywardNetworks, Values("serial", "parallel", "parallel_and_auction_by_admob", "two_round"),
                         [](const auto& info) { return info.param; });

TEST_F(DamagedAdFile, IsReadAsFarAsItGoesAndLeavesNoCallerWaiting) {
    const LogCapture complaints;
    // The packaged text has to be read before the loop, which writes its own "ad.json" over it.
    const std::string packaged = FileUtils::getInstance()->readText("ad.json");
    network.setDefault({.fills = true, .price = 3});
    startAds();
    GorvanFile::getInstance()->setMaxLevel(10);
    int shown = 0;
    for (int round = 0; round < longRun(24, 300); ++round) {
        const std::string good = round % 2 ? packaged : adFile();
        // The remainders by 2 and by 3 meet in every combination within six rounds, so both
        // sources get both kinds of damage.
        assets.write("ad.json", round % 3 ? damaged(good, random) : withWildNumbers(good, random));
        AdUtils system;
        AdUtils::install(&system);
        system.passGDPRCheck();
        skip(15);

        int answers = 0;
        interstitials().show("After", [&] { ++answers; });
        shown += network.close();
        videos().showVideo("LevelFail", {}, [&] { ++answers; });
        shown += network.close();
        tick(3);
        // The pointer is taken back before `system` goes out of scope at the end of the round.
        AdUtils::install(nullptr);
        ASSERT_EQ(answers, 2) << "round " << round;
        java.forgetCalls();
    }
    // These two checks keep the test from passing idly: some files must still lead to an ad, and
    // some must have been refused by the reader.
    EXPECT_GT(shown, 0);
    EXPECT_GT(complaints.countOf("Cannot read"), 0);
}
