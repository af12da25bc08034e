/*
 * Checks how lives come back with time: one for every 1800 seconds since a stored moment, up to
 * five. The tests set the lives and that moment through startWith(), move the clock or let it run,
 * and have LifeValueNode work out the gain in updateTime(). They then read the result from its
 * labels and from the player data.
 */
#include "Classes/Game/Home/LifeValueNode.h"
#include "Classes/Game/Home/Map/MTopBar.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "tests/support/Classes/MenuGame.h"

#include <cstdlib>

using namespace engine;
using namespace support;

namespace {

class Lives : public MenuGame {
protected:
    void SetUp() override {
        // Comes first because the counter belongs to the top bar of the map.
        goToMapAt(2);
        counter = screen::topBar()->getLifeValueNode();
        player = MPlayerData::getInstance();
    }

    // A negative secondsAgo puts the stored moment into the future.
    void startWith(int lives, int secondsAgo) {
        player->setLife(lives);
        player->setLifeTime(player->turn2Second() - secondsAgo);
    }
    // Gives an empty string while the clock is hidden, as it is at five lives.
    std::string countdown() const {
        return counter->findDescendant("lbMinute")->isShown()
                   ? textOf(counter, "lbMinute") + ":" + textOf(counter, "lbSecond")
                   : "";
    }

    LifeValueNode* counter = nullptr;
    MPlayerData* player = nullptr;
};

TEST_F(Lives, ComeBackOneEveryHalfHour) {
    // After 7300 seconds four lives are due and 100 seconds are left over. From 0 that makes 4
    // with 1700 seconds to go, or 28:20, while from 2 it stops at 5. A moment 100 seconds ahead
    // gives nothing and a wait of 1900 seconds, or 31:40.
    const struct {
        int lives;
        int secondsAgo;
        int livesAfter;
        const char* countdown;
    } cases[] = {{4, 1799, 4, "00:01"}, {4, 1800, 5, ""},      {2, 7300, 5, ""},
                 {0, 7300, 4, "28:20"}, {1, 3605, 3, "29:55"}, {3, -100, 3, "31:40"}};
    for (const auto& c : cases) {
        startWith(c.lives, c.secondsAgo);
        counter->updateTime();
        EXPECT_EQ(textOf(counter, "lbLife"), std::to_string(c.livesAfter)) << c.secondsAgo;
        EXPECT_EQ(countdown(), c.countdown) << c.secondsAgo;
        // The stored moment is zero exactly when the lives are full.
        EXPECT_EQ(player->getLifeTime() == 0, c.livesAfter == 5) << c.secondsAgo;
    }
}

TEST_F(Lives, AtFiveACounterThatStandsAloneHasNeitherClockNorPlus) {
    for (const int lives : {5, 4}) {
        // Both rounds end at five, the second by the life gained in updateTime().
        startWith(lives, 1800);
        LifeValueNode* alone = LifeValueNode::Layer();
        alone->updateTime();
        for (const char* name : {"lbMinute", "lbSecond", "spAdd"})
            EXPECT_FALSE(alone->findDescendant(name)->isVisible()) << name << ", " << lives << " lives before";
    }
}

TEST_F(Lives, RefillByThemselvesWhileTheMapIsShown) {
    // Three seconds are left, and no test code calls updateTime(): the map has to do so itself.
    startWith(3, 1797);
    runFor(1.5f);
    EXPECT_EQ(player->getLife(), 3);
    runFor(3);
    EXPECT_EQ(textOf(counter, "lbLife"), "4");
}

TEST_F(Lives, TakeNoNoticeOfMidnightNewYearOrSummerTime) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    // Makes the C library take up the new zone.
    tzset();
    // Ten minutes before 2027-01-01 00:00, 2027-03-28 02:00 and 2027-10-31 03:00 local time.
    for (const double start : {1'798'757'400.0, 1'806'195'000.0, 1'824'943'800.0}) {
        Clock::fix(start);
        startWith(1, 0);
        // Twenty minutes pass across the boundary, so ten remain. Counting by the local clock
        // would add an hour in March, and 4800 seconds would give two lives.
        Clock::shiftWall(1200);
        counter->updateTime();
        EXPECT_EQ(player->getLife(), 1);
        EXPECT_EQ(countdown(), "10:00");
    }
}

TEST_F(Lives, AreNeverTakenNorExceedFiveWhateverTheClockDoes) {
    // The fixed seed repeats the same sequence in each run.
    Random random(7);
    for (int round = 0; round < longRun(2000, 200'000); ++round) {
        if (random.below(3) == 0)
            player->subLife(random.between(1, 5));
        // Read after the random loss, so only updateTime() can account for a difference.
        const int before = player->getLife();
        const int reach = std::array{60, 3600, 86'400, 400 * 86'400}[random.below(4)];
        // Each round jumps to a moment before or after one fixed time, from within a minute up to
        // 400 days away, so the clock often runs backwards.
        Clock::fix(1'800'000'000.0 + random.between(-reach, reach));
        counter->updateTime();
        ASSERT_GE(player->getLife(), before);
        ASSERT_LE(player->getLife(), 5);
    }
}

} // namespace
