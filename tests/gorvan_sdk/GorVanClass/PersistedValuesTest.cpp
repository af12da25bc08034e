#include "engine/base/Clock.h"
#include "engine/files/Settings.h"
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

    Clock::advance(100 * kDay);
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

TEST_F(PersistedValues, AreFoundUnderTheNamesThatPlayersHaveThemUnder) {
    using File = GorvanFile;
    const std::pair<const char*, std::function<int(File&)>> kIntegers[] = {
        {"GorvanFirstLaunchSec", &File::getFirstLaunchSec},
        {"GorvanFirstLaunchMin", &File::getFirstLaunchMin},
        {"StatisticsFirstVersionCode", &File::getFirstVersionCode},
        {"IsEUCountryState", &File::getIsEUCountryState},
        {"Is2DayLoginUser", &File::getIs2DayLoginUser},
        {"GorvanGameTotalTimeSec", &File::getGameTotalTimeSec},
        {"GorvanLevelTotalTimeSec", &File::getLevelTotalTimeSec},
        {"GorvanLoginGameNum", &File::getLoginGameNum},
        {"mLSN", &File::gLSN},
        {"mLFN", &File::gLFN},
        {"mASSN", &File::gASSN},
        {"CurMaxLevel", &File::getMaxLevel},
        {"GorvanCurrentLevel", &File::getCurLevel},
        {"TotalAdShowNum", &File::getTotalAdShowNum},
        {"TotalBannerAdClickNum", &File::getTotalBannerAdClickNum},
        {"TotalInterstitialAdClickNum", &File::getTotalInterstitialAdClickNum},
        {"TotalInterstitialAdClickNum0", &File::getTotalInterstitialAdClickNum_admob},
        {"TotalInterstitialAdClickNum1", &File::getTotalInterstitialAdClickNum_facebook},
        {"TotalInterstitialAdValidClickNum", &File::getTotalInterstitialAdValidClickNum},
        {"TotalInterstitialAdValidClickNum0", &File::getTotalInterstitialAdValidClickNum_admob},
        {"TotalInterstitialAdValidClickNum1", &File::getTotalInterstitialAdValidClickNum_facebook},
        {"isLevelStatisticsUserState", &File::getLevelStatisticsUserState},
        {"IsGTStatisticsUserState", &File::getGTStatisticsUserState},
        {"IsGT2StatisticsUserState", &File::getGT2StatisticsUserState},
        {"LastAdShowDay", &File::getLastSendAdShowDay},
        {"GorvanServerConfigAdVersion", &File::getServerConfigAdVersion},
        {"PlayNumForLevel:7", [](File& file) { return file.getPlayNumForLevel(7); }},
        {"7levelFailNum", [](File& file) { return file.getLevelFailNum(7); }},
        {"7levelQuitNum", [](File& file) { return file.getLevelQuitNum(7); }},
        {"7LevelAdClick", [](File& file) { return file.getLevelAdClick(7); }},
        {"7IsLevelAdClickSend", [](File& file) { return file.getLevelAdClickSend(7); }},
        {"AdDayShowNum7", [](File& file) { return file.getAdShowForDay(7); }},
    };
    const std::pair<const char*, std::function<std::string(File&)>> kTexts[] = {
        {"RandomUUID", &File::getRandomUUID},
        {"UserDeviceId", &File::getDeviceId},
        {"returnCountry", &File::getIpCountryCode},
        {"GorvanServerConfig1", &File::getServerConfig},
    };
    for (int value = kElevenAtNight - 1000; const auto& [name, get] : kIntegers)
        GorvanPlatform::setIntForKey(name, ++value);
    for (const auto& [name, get] : kTexts)
        GorvanPlatform::setStringForKey(name, name);
    for (const char* name : {"isNewUser_1", "isSendDeviceInfoFinished", "UserBehaviorIsDeviceInfoSendFinished"})
        GorvanPlatform::setIntForKey(name, 1);
    for (const char* name : {"isAdVipUserSend", "7SendScreenRecordFinished"})
        GorvanPlatform::setBoolForKey(name, true);
    GorvanPlatform::setIntForKey("3121", 99);
    Settings::getInstance()->setInt("QZCrashTimes", 5);

    GorvanFile file;
    for (int value = kElevenAtNight - 1000; const auto& [name, get] : kIntegers)
        EXPECT_EQ(get(file), ++value) << name;
    for (const auto& [name, get] : kTexts)
        EXPECT_EQ(get(file), name);
    EXPECT_FALSE(file.isFirstLaunchGame());
    EXPECT_TRUE(file.isDeviceInfoSendFinished_levelStatistics());
    EXPECT_TRUE(file.isDeviceInfoSendFinished());
    EXPECT_TRUE(file.getAdVipUserSend());
    EXPECT_TRUE(file.isSendScreenRecordFinished(7));
    EXPECT_FALSE(file.getFirstLevelState(3, 12, 1));
    EXPECT_EQ(file.getCrashTimes(), 5);
    file.setAdPackageSet("a");
    file.setAdDataArrayString("map", "a");
    for (const char* scrambled : {"GorvanAdPackageSet", "mapGorvanAdDataArrayString"})
        EXPECT_EQ(GorvanTool::getInstance()->decrypt(GorvanPlatform::getStringForKey(scrambled)), "a") << scrambled;
}

TEST_F(PersistedValues, NoGeneratorOfTheToolsForetellsTheUsersId) {
    gorvan::SdkRandom twin = *GorvanTool::getInstance();
    std::string foretold;
    while (foretold.size() < 50)
        foretold += "abcdefghijklmnopqrstuvwxyz0123456789"[twin.randomIntEx(0, 35)];
    EXPECT_NE(GorvanFile().getRandomUUID(), foretold);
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
