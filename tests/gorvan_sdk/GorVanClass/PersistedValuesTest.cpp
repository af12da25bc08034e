#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;

namespace {

constexpr int kDay = 86400;
constexpr int kElevenAtNight = 20000 * kDay + 23 * 3600;

struct PersistedValues : Test {
    PersistedValues() { Clock::fix(kElevenAtNight); }

    support::JavaSide java;
};

} // namespace

TEST_F(PersistedValues, TheNextRunFindsWhatTheFirstOneSettled) {
    GorvanFile first;
    EXPECT_TRUE(first.isFirstLaunchGame());
    EXPECT_TRUE(first.isFirstLaunchGame());
    EXPECT_EQ(first.getFirstLaunchSec(), kElevenAtNight);
    EXPECT_EQ(first.getFirstVersionCode(), 1);
    EXPECT_THAT(first.getRandomUUID(), MatchesRegex("[a-z0-9]{50}"));
    first.setMaxLevel(8);
    first.setMaxLevel(5);
    first.addPlayNumForLevel(3);
    first.setLevelStatisticsUser(false);
    first.setFirstLevelState(3, 12, 1);

    Clock::advance(kDay);
    java.restart();
    java.answer("getAppVersion", 2);
    GorvanFile second;
    EXPECT_FALSE(second.isFirstLaunchGame());
    EXPECT_EQ(second.getFirstLaunchSec(), kElevenAtNight);
    EXPECT_FALSE(GorvanUserData::getInstance()->getIsFirstInstallVersion());
    EXPECT_EQ(second.getRandomUUID(), first.getRandomUUID());
    EXPECT_EQ(second.getMaxLevel(), 8);
    second.addPlayNumForLevel(3);
    EXPECT_EQ(GorvanPlatform::getIntForKey("PlayNumForLevel:3", 0), 2);
    EXPECT_EQ(second.getLevelStatisticsUserState(), 0);
    EXPECT_EQ(second.getGTStatisticsUserState(), GorvanFile::kUndecided);
    EXPECT_EQ(second.getIs2DayLoginUser(), -2);
    EXPECT_FALSE(second.getFirstLevelState(3, 12, 1));
    EXPECT_TRUE(second.getFirstLevelState(3, 12, 2));
}

TEST_F(PersistedValues, TheAdPackageSetTakesEachNameOnceAndRecoversFromDamage) {
    GorvanFile file;
    GorvanFile::setPlatformStringForKey("GorvanAdPackageSet", "damaged");
    for (const char* name : {"a", "b", "a"})
        file.addAdPackage(name);
    EXPECT_EQ(Json::parse(file.getAdPackageSet()), Json(Json::Array{"a", "b"}));
    EXPECT_THAT(GorvanFile::getPlatformStringForKey("GorvanAdPackageSet"), Not(HasSubstr("\"a\"")));
}

TEST_F(PersistedValues, BucketsStayUntilTheyAreNoLongerOnOffer) {
    const int bucket = GorvanTool::getABTestRandomValue("set", {1, 2, 3, 4, 5, 6, 7, 8, 9});
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(GorvanTool::getABTestRandomValue("set", {1, 2, 3, 4, 5, 6, 7, 8, 9}), bucket);
    EXPECT_THAT(GorvanTool::getABTestRandomValue("set", {20, 21}), AnyOf(20, 21));
    EXPECT_EQ(GorvanTool::getABTestRandomValue("set", {}), 0);

    GorvanFile::setPlatformIntForKey("range", 50);
    EXPECT_EQ(GorvanTool::getABTestRandomInt("range", 1, 100), 50);
    EXPECT_THAT(GorvanTool::getABTestRandomInt("range", 1, 2), AnyOf(1, 2));
    EXPECT_EQ(GorvanTool::getABCTestForFirstLaunchRandom("none", nullptr, 0), 0);
}

TEST_F(PersistedValues, ALaterRunDrawsNoFirstLaunchBucket) {
    GorvanFile::setPlatformIntForKey("isNewUser_1", 1);
    GorvanFile::setPlatformIntForKey("drawn", 7);
    EXPECT_EQ(GorvanTool::getABTestForFirstLaunchRandom("drawn", 1, 2), 7);
    EXPECT_EQ(GorvanTool::getABTestForFirstLaunchRandom("added in an update", 1, 2), 0);
}

TEST_F(PersistedValues, EachDayCounterHasItsOwnMidnight) {
    setenv("TZ", "TEST-3", true); // Three hours east: the first launch is at two in the morning.
    tzset();
    const auto days = [] {
        return std::array{GorvanTool::getIntervalDayForFirstLaunch(), GorvanTool::getIntervalDayForFirstLaunchUTC(),
                          GorvanTool::getIntervalDayForFirstLaunchByRealDate()};
    };
    EXPECT_THAT(days(), ElementsAre(1, 0, 0));
    Clock::advance(3600);
    EXPECT_THAT(days(), ElementsAre(1, 1, 0));
    Clock::advance(21 * 3600);
    EXPECT_THAT(days(), ElementsAre(1, 1, 1));
    Clock::advance(2 * 3600);
    EXPECT_THAT(days(), ElementsAre(2, 1, 1));
}
