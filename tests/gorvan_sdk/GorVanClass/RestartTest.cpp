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

TEST(Restart, AKillInTheMiddleOfAWriteLosesNothingThatWasStored) {
    Installation app;
    Json reported;
    for (int run = 0; run < support::longRun(15, 300); ++run) {
        // Moves the kill to ever other moments of a write, in each of the two stores.
        app.runAndKill(run * 137 % 3000, [&](Phone&) {
            auto* file = GorvanFile::getInstance();
            EXPECT_GE(file->getLoginGameNum(), reported[0].asInt());
            EXPECT_GE(file->getCrashTimes(), reported[1].asInt());
            for (Installation::armKill();;) {
                file->addLoginGameNum();
                file->addCrashRecord();
                Installation::report(Json::Array{file->getLoginGameNum(), file->getCrashTimes()});
            }
        });
        if (!app.reports().empty())
            reported = app.reports().back();
    }
    EXPECT_GT(reported[0].asInt(), 0);
}
