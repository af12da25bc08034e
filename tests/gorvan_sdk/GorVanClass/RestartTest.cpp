/*
 * Runs the SDK again and again on one simulated installation and checks what carries over from run
 * to run: launch numbers, the age of the installation and written counters. Each lambda given to
 * app.run is one run of the game, and app.pass moves the clock between runs, backwards too. What a
 * run finds comes out through Installation::report and is compared outside it.
 */
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using engine::Json;
using support::Installation;
using support::Phone;

TEST(Restart, TheSecondRunKnowsTheFirst) {
    Installation app;
    const auto life = [](Phone& phone) {
        phone.startSdk();
        auto* file = GorvanFile::getInstance();
        Installation::report(Json::Array{file->isFirstLaunchGame(), file->getLoginGameNum(),
                                         GorvanTool::getIntervalDayForFirstLaunch(), file->getRandomUUID()});
    };
    const Json first = app.run(life).at(0);
    app.pass(2 * 86400);
    // first[3] is compared with itself here, so the random id is only tested by the next line.
    // Days count from 1: the first day gives 1, two days later gives 3.
    EXPECT_EQ(first, Json(Json::Array{true, 1, 1, first[3]}));
    EXPECT_EQ(app.run(life).at(0), Json(Json::Array{false, 2, 3, first[3]}));
}

TEST(Restart, OnceTheClockIsRightAgainThePlayerIsAsOldAsTheInstallation) {
    constexpr int kLost = -20'000; // A clock that begins anew in 1970.
    struct Start {
        int day;
        int daysAhead = 0;
    };
    const struct {
        const char* name;
        std::vector<Start> starts;
    } cases[] = {
        {"ahead at the first start", {{0, 30}, {0}, {1}, {4}}},
        {"ahead for one start", {{0}, {1, 30}, {2}, {5}}},
        {"behind once", {{0}, {1}, {2, -20}, {3}}},
        {"behind for a week", {{0}, {1}, {2, -20}, {4, -20}, {8, -20}, {9}}},
        {"a lost clock at the first start", {{0, kLost}, {0}, {2}}},
        {"a lost clock on two days", {{0, kLost - 1}, {0, kLost}, {0}, {2}}},
        {"a lost clock on the first day", {{0}, {0, kLost}, {2}}},
        {"to and fro", {{0, 30}, {0}, {1, 30}, {1, -20}, {2, 10}, {2, -10}, {3}}},
    };
    for (const auto& [name, starts] : cases) {
        SCOPED_TRACE(name);
        Installation app;
        for (const double installed = app.wallSeconds(); const auto& [day, daysAhead] : starts) {
            // Aims at a moment counted from the installation, so time spent inside earlier runs
            // does not pile up. For {0, 30} followed by {0} it passes 30 days and then goes back
            // by about as much.
            app.pass(installed + (day + daysAhead) * gorvan::kSecondsPerDay - app.wallSeconds());
            app.run([](Phone& phone) {
                phone.startSdk();
                support::skip(60);
                EXPECT_GE(GorvanTool::getIntervalSecForFirstLaunch(), 0);
                // This count begins at 1 and the other three at 0, so it is lowered by one to make
                // all four agree.
                Installation::report(Json::Array{GorvanTool::getIntervalDayForFirstLaunch() - 1,
                                                 GorvanTool::getIntervalDayForFirstLaunchUTC(),
                                                 GorvanTool::getIntervalDayForFirstLaunchByRealDate(),
                                                 gtuser2::GTUser::getInstance()->getTodayIndex()});
            });
        }
        // Only the last start is compared, and there daysAhead is 0 in each case. While the clock
        // is wrong, the only demand is that the elapsed seconds are not negative.
        EXPECT_THAT(app.reports().back().asArray(), testing::Each(Json(starts.back().day)));
    }
}

TEST(Restart, AKillAfterAnyNumberOfWritesLosesNoneOfThem) {
    Installation app;
    int stored = 0;
    for (int run = 0; run < support::longRun(15, 300); ++run) {
        // 37 and 100 share no divisor, so a hundred runs in a row would use each count from 0 to
        // 99 once: 0, 37, 74, 11 and so on.
        const int writes = run * 37 % 100;
        app.run([&](Phone&) {
            auto* file = GorvanFile::getInstance();
            EXPECT_EQ(file->getLoginGameNum(), stored);
            EXPECT_EQ(file->getCrashTimes(), stored);
            for (int write = 0; write < writes; ++write) {
                file->addLoginGameNum();
                file->addCrashRecord();
            }
        });
        stored += writes;
    }
}
