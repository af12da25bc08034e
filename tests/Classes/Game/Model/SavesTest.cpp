/*
 * Checks how MPlayerData keeps lives and level progress in Settings from one start of the app to
 * the next. A test writes the stored keys as an earlier run would have left them, calls load() to
 * have them read, and compares the player's values or the text that is stored afterwards. The
 * clock is fixed at kNow, which makes refill times exact to the second. Settings and the player
 * are shared instances, so the fixture removes the keys before each test.
 */
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/GameApplication.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/files/Settings.h"
#include "tests/support/Classes/LevelFiles.h"

#include <gtest/gtest.h>

namespace {

constexpr int kNow = 1'700'000'000;

class Saves : public testing::Test {
protected:
    Saves() {
        engine::Clock::fix(kNow);
        _levels.repeat("", 10);
        MPlayerData::getInstance(); // The first use loads, too.
        // Comes after the first use of the player, so that nothing done by that loading is left in
        // the keys.
        for (const char* key : {"PlayerLife", "PlayerLifeTime", "levelData", "levelData2"})
            store.remove(key);
    }

    /// As at a start of the app.
    MPlayerData& load() {
        // Reloads the one shared instance. A reference taken before, such as player in the tests
        // below, therefore sees the reloaded values as well.
        MPlayerData::getInstance()->getPlayerData();
        return *MPlayerData::getInstance();
    }

    MPlayerData& load(const std::string& levels) {
        store.setString("levelData2", levels);
        return load();
    }

    static MPlayerLevel* result(int stars, int score) {
        MPlayerLevel* record = MPlayerLevel::create();
        record->setStars(stars);
        record->setHighScore(score);
        return record;
    }

    /// "stars/score" of each level below the last unlocked one.
    static std::string summary(MPlayerData& player) {
        std::string text;
        for (int level = 0; level < player.getLastLevel(); ++level) {
            const MPlayerLevel* record = player.getUserLevel(level);
            text +=
                (level ? " " : "") + std::to_string(record->getStars()) + "/" + std::to_string(record->getHighScore());
        }
        return text;
    }

    std::string stored() const { return store.getString("levelData2"); }

    engine::Settings& store = *engine::Settings::getInstance();

private:
    support::LevelFiles _levels;
};

TEST_F(Saves, ANewPlayerHasThreeLivesAndOneOpenLevel) {
    MPlayerData& player = load();
    EXPECT_EQ(player.getLife(), 3);
    EXPECT_EQ(player.getLifeTime(), 0);
    EXPECT_FALSE(player.getUserLevel(0)->getIsLock());
    EXPECT_TRUE(player.getUserLevel(1)->getIsLock());
}

TEST_F(Saves, LivesRefillWhileTheGameIsClosed) {
    struct Case {
        int lives, secondsAgo, livesNow, clockSecondsAgo;
    };
    // A life takes 1800 seconds. After 4000 seconds two have come back and 400 seconds count
    // towards the next; after 3700 there would be two as well, but five is the most. One second
    // short of 1800 gives nothing, and a time in the future is reset to now.
    for (const Case& c : {Case{1, 4000, 3, 400}, Case{4, 3700, 5, 100}, Case{0, 1799, 0, 1799},
                          Case{3, -9000, 3, 0} /* the device's clock was set back */}) {
        store.setInt("PlayerLife", c.lives);
        store.setInt("PlayerLifeTime", kNow - c.secondsAgo);
        MPlayerData& player = load();
        // Looks into the store rather than at the player, since the refilled lives must also be
        // saved.
        EXPECT_EQ(store.getInt("PlayerLife"), c.livesNow) << c.secondsAgo;
        EXPECT_EQ(kNow - player.getLifeTime(), c.clockSecondsAgo) << c.secondsAgo;
    }
}

TEST_F(Saves, LivesStillComeBackAfterJanuary2038) {
    // Larger than 2,147,483,647, the highest value of a signed 32-bit integer, which a time in
    // seconds passes in January 2038.
    constexpr double kLater = 2'200'000'000;
    engine::Clock::shiftWall(kLater - kNow);
    load().subLife(1);
    const int lives = load().getLife();
    engine::Clock::advance(MPlayerData::kSecondsPerLife);
    EXPECT_EQ(load().getLife(), lives + 1);
}

TEST_F(Saves, TheRefillClockRunsFromTheFirstLostLifeUntilAllAreBack) {
    store.setInt("PlayerLife", 4);
    // Loading fills the lives up to five and leaves a clock that has already run for 100 seconds.
    store.setInt("PlayerLifeTime", kNow - 3700);
    MPlayerData& player = load();
    player.subLife(1);
    EXPECT_EQ(player.getLifeTime(), kNow) << "a clock left over from full lives must not refund this one";
    engine::Clock::advance(60);
    // Takes more lives than there are, which stops at 0. The clock must keep the time of the first
    // loss and not move on by these 60 seconds.
    player.subLife(9);
    EXPECT_EQ(player.getLife(), 0);
    EXPECT_EQ(player.getLifeTime(), kNow);
    player.addLife(7);
    EXPECT_EQ(player.getLife(), 5);
    // The default of -1 tells a stored 0, meaning that no clock runs, from a key that is missing.
    EXPECT_EQ(store.getInt("PlayerLifeTime", -1), 0);
}

TEST_F(Saves, WinsAreStoredInTheCompressedText) {
    MPlayerData& player = load("^2302Q2010");
    EXPECT_EQ(summary(player), "3/150 2/62");
    player.savePlayerData(2, result(1, 7));
    // The new record is added at the end and the number of the last level rises from 2 to 3, while
    // the two older records keep their text.
    EXPECT_EQ(stored(), "^3302Q20101^7");
    player.updatePlayerData(1, result(3, 63));
    EXPECT_EQ(summary(load()), "3/150 3/63 1/7");
    EXPECT_EQ(player.getTotalStarNum(), 7);
}

TEST_F(Saves, NoSaveShiftsTheRecordsOfOtherLevels) {
    MPlayerData& player = load("^2302Q2010");
    // The score is cut to 238327 so that it fits its place in the text; a longer one would push
    // all later records out of position.
    player.updatePlayerData(0, result(3, 5'000'000));
    // Levels 2 and 3 were skipped, so they get empty records that keep level 4 in its own place.
    player.savePlayerData(4, result(1, 9));
    EXPECT_EQ(summary(load()), "3/238327 2/62 0/0 0/0 1/9");
    player.unLockLevel(2);
    EXPECT_EQ(summary(load()), "0/1000 2/62 0/0 0/0 1/9");
}

// The text ends after the second level's stars and has no third record. What is missing reads as
// 0, and the third level stays open to be won.
TEST_F(Saves, ACutTextKeepsItsProgressAndCanBeImprovedOn) {
    MPlayerData& player = load("^3302Q2");
    EXPECT_EQ(summary(player), "3/150 2/0 0/0");
    player.updatePlayerData(2, result(1, 7));
    EXPECT_EQ(summary(load()), "3/150 2/0 1/7");
}

TEST_F(Saves, OlderFormsAreConvertedOnce) {
    for (const auto& [old, converted] : std::initializer_list<std::pair<const char*, const char*>>{
             {R"({"1":{"s":"3","h":"150"},"2":{"s":"1","h":"20"}})", "^1302Q1^K"},
             {R"({"2":{"s":"1","h":"20"}})", "#"},
             {"^2302Q2010", "^2302Q2010"}}) {
        store.setString("levelData", old);
        const std::string first = summary(load());
        EXPECT_EQ(stored(), converted);
        // The old key is emptied after the conversion, so the second load reads the new text alone
        // and must give the same summary.
        EXPECT_EQ(store.getString("levelData"), "");
        EXPECT_EQ(summary(load()), first);
    }
}

TEST_F(Saves, NothingIsWrittenWhileAllLevelsAreOpen) {
    MPlayerData& player = load("^2302Q2010");
    GameApplication::setIsLevelAllOpen(true);
    // The fixture provides ten levels, so with all of them open the last one is 9.
    EXPECT_EQ(player.getLastLevel(), 9);
    player.savePlayerData(9, result(3, 1));
    // The flag is static and would outlast this test, so it has to be turned off again.
    GameApplication::setIsLevelAllOpen(false);
    EXPECT_EQ(stored(), "^2302Q2010");
}

TEST_F(Saves, AfterAnyDamageTheNextWinIsKept) {
    // The fixed seed gives the same 300 damaged texts in each run, so a failure can be repeated.
    engine::Random random(5);
    for (int round = 0; round < 300; ++round) {
        std::string text = "^3302Q20101^7";
        // One character becomes any byte, zero included, and then the text is cut at a random
        // length, possibly to nothing.
        text[random.below(text.size())] = static_cast<char>(random.below(256));
        text.resize(random.between(0, text.size()));
        load(text).savePlayerData(1, result(2, 777));
        // Loads again before looking, so the win must have reached the store in a form that can be
        // read back.
        const MPlayerLevel* record = load().getUserLevel(1);
        ASSERT_EQ(record->getHighScore(), 777) << text;
        ASSERT_FALSE(record->getIsLock()) << text;
    }
}

} // namespace
