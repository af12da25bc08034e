#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gtest/gtest.h>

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
    EXPECT_EQ(first, Json(Json::Array{true, 1, 1, first[3]}));
    EXPECT_EQ(app.run(life).at(0), Json(Json::Array{false, 2, 3, first[3]}));
}

TEST(Restart, AKillAfterAnyNumberOfWritesLosesNoneOfThem) {
    Installation app;
    int stored = 0;
    for (int run = 0; run < support::longRun(15, 300); ++run) {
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
