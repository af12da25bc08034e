/*
 * Plays small boards to the end of a level and checks what follows from it: the status, the saved
 * result, lives, sounds, offers and the camera. A test loads a grid, lands the shot marked with a
 * star, and lets time run while the session goes from Playing to Ended and the model is later
 * marked as over. Between those two points late bursts, bonus pay and offers can still change the
 * outcome, so many tests look at a chosen moment in that span. Player data is a singleton that
 * outlasts a load, which the tests use to compare one attempt with the next.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/LevelReport.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/Sound.h"
#include "engine/audio/Audio.h"
#include "engine/text/Label.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/Classes/TextBoard.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

using enum GameCenterController::GameStatus;
using support::runFor;
using support::runUntil;

namespace {

// Records the files of the voices that the engine starts, and offers the waits and shortcuts that
// the tests share.
class Session : public support::TextBoard {
protected:
    Session() {
        engine::Audio::getInstance()->setPlayListener([this](const auto& voice) { _sounds.push_back(voice.file); });
    }
    // The listener captures this fixture and writes into its list, so it must not outlive it.
    ~Session() override { engine::Audio::getInstance()->setPlayListener({}); }

    // Matches a part of the file name and counts from the start of the test. Loading another level
    // does not reset it, so tests with several rounds have to expect a growing number.
    int timesHeard(const std::string& sound) const {
        return std::ranges::count_if(_sounds, [&](const std::string& file) { return file.find(sound) != file.npos; });
    }

    // Builds 31 rows, "11" followed by thirty of "102". The first row of a text is row 1, so the
    // lowest bubble lies in row 31.
    void loadTall() {
        std::string grid = "11";
        for (int row = 1; row < 31; ++row)
            grid += " / 102";
        load(grid, Judged::Yes);
    }

    /// Until the closing dialog is up and the banner before it has gone.
    static void playToTheEnd() {
        // The model is marked as over some time after the status has become Ended, so waiting for
        // the status alone would be too early.
        EXPECT_TRUE(runUntil([] { return game().getGameModel()->getIsOver(); }));
        runFor(3);
    }

    static MPlayerData& player() { return *MPlayerData::getInstance(); }
    // Below 0 while the view is up at the top of a tall board, and 0 once it has come down.
    static float cameraY() { return stage::scene()->getCameraWrapperLayer()->getPositionY(); }

private:
    std::vector<std::string> _sounds;
};

// The result is read straight after landing, with no time run in between: these boards are decided
// by the shot itself.
TEST_F(Session, WhatWinsALevel) {
    struct Case {
        const char* grid;
        bool won;
    };
    // The last two differ in one bubble. With six of the eleven cells of the row emptied the level
    // is won, with five it is not.
    for (const Case& c : {Case{"1 11 2 / *1", true}, Case{"1 11 12 / *1", false}, Case{"1 1 102 136 / *1", true},
                          Case{"1 1 102 136 2 / *1", false}, Case{"1 1 102 114 / *1", false},
                          Case{"1 1 1 1 1 1 2 2 2 2 2 / *1", true}, Case{"1 1 1 1 1 2 2 2 2 2 2 / *1", false}}) {
        load(c.grid, Judged::Yes);
        land();
        EXPECT_EQ(game().isGameWin(), c.won) << c.grid;
        EXPECT_EQ(session().getGameStatus(), c.won ? Ended : Playing) << c.grid;
    }
}

// In these grids the burst that decides comes after the landing. With 0 steps left the session
// must not call the level lost while such a burst is still to come.
TEST_F(Session, ABurstThatComesAfterItsTurnCanStillWin) {
    struct Case {
        const char* grid;
        int stepsLeft;
        int shots = 1;
    };
    for (const Case& c :
         {Case{"1 1 146 . . . 2 2 2 2 2 / *1", 5}, Case{"1 1 146 . . . 2 2 2 2 2 / *1", 0}, Case{"0 125 / *1 12", 0},
          Case{"0 / . / . . 138 *1 / . . 105 / . . 11", 0}, Case{"129 . . . . . 2 2 2 2 2 / *1", 5, 3},
          // The cells that a large bubble covers, and a star that a long blast reaches.
          Case{". . . . . . . 2 2 2 2 / . 1001 / . / 1 *1", 0}, Case{"11 1 . 106 / . / . / . / . 105 147 *139", 0}}) {
        load(c.grid, Judged::Yes);
        // Has to follow load(), which starts a new level.
        game().setStepNum(c.stepsLeft);
        for (int shot = 0; shot < c.shots; ++shot)
            land();
        // Proves that the win really is late. Without this a grid won at once would pass and test
        // nothing.
        EXPECT_FALSE(game().isGameWin()) << c.grid;
        runFor(2);
        EXPECT_TRUE(game().isGameWin()) << c.grid;
    }
    // The list of sounds spans all the cases, so one loss announced too early in any of them is
    // caught here.
    EXPECT_EQ(timesHeard("_JM_Lose"), 0);
}

// The level ends for want of shots, then the late burst brings 3 more, and the session has to go
// from Ended back to Playing with a launcher that can shoot.
TEST_F(Session, ShotsThatALateBurstBringsArePlayed) {
    // Whichever colour the star chooses, one buddy stays.
    load("10 11 . 106 . . . . 30 31 / . / . / . / . 105 147 *139", Judged::Yes);
    game().setStepNum(0);
    land();
    EXPECT_EQ(session().getGameStatus(), Ended);
    EXPECT_TRUE(runUntil([] { return session().getGameStatus() == Playing && stage::launcher()->canShoot(); }, 5));
    EXPECT_EQ(game().getStepNum(), 3);
}

// Wins the same level twice. The win must already be stored when the shot has landed, and the pay
// for the shots left must be added to it by the end.
TEST_F(Session, AWinIsSavedAtOnceAndItsEndAddsThePayForTheShotsLeft) {
    int wins = 0;
    // Stars are gained just for the improvement: the first win brings 2, the second reaches 3 and
    // so adds 3 - 2 = 1.
    for (const auto& [bonus, stars, gained] : {std::tuple{0, 2, 2}, {5000, 3, 1}}) {
        load("1 11 / *1", Judged::Yes);
        game().setStepNum(3);
        game().addScore(bonus);
        land();
        // As if the game had been killed here.
        player().getPlayerData();
        EXPECT_EQ(player().getLastLevel(), LevelIndex + 1);
        EXPECT_GE(player().getUserLevel(LevelIndex)->getHighScore(), bonus);

        playToTheEnd();
        // The board gives 40 and the three shots left pay 100, 110 and 120, so the totals are 390
        // and 5390.
        const int score = bonus + 2 * 10 + 20 + (100 + 110 + 120);
        EXPECT_EQ(game().getGameScore(), score);
        EXPECT_EQ(player().getGainStars(), gained);
        // Points that come after the end count neither for the stars nor for the high score, which
        // the reloaded data below has to confirm.
        game().addScore(9000);
        session().gameSuccessAnimFinished();
        player().getPlayerData();
        EXPECT_EQ(player().getUserLevel(LevelIndex)->getStars(), stars);
        EXPECT_EQ(player().getUserLevel(LevelIndex)->getHighScore(), score);
        EXPECT_EQ(timesHeard("_JM_Win"), ++wins);
    }
}

// The better win comes first. The second earns 2 stars, as getGameStars() shows, but the saved
// record keeps its 3 and a score above 5000.
TEST_F(Session, AWorseSecondWinLowersNeitherStarsNorHighScore) {
    for (const int bonus : {5000, 0}) {
        load("1 11 / *1", Judged::Yes);
        game().setStepNum(1);
        game().addScore(bonus);
        land();
        playToTheEnd();
        EXPECT_EQ(game().getGameStars(), bonus ? 3 : 2);
        EXPECT_EQ(player().getUserLevel(LevelIndex)->getStars(), 3);
        EXPECT_GT(player().getUserLevel(LevelIndex)->getHighScore(), 5000);
    }
}

// The label shows how many cells of the first row are free. Eight of eleven are taken, hence "3";
// the shot takes a ninth, hence "2", without any time having run.
TEST_F(Session, TheTopBarShowsAtOnceThatACellOfTheFirstRowIsTakenAgain) {
    load("0 1 2 3 4 0 1 2 *5", Judged::Yes);
    const auto* reached = dynamic_cast<engine::Label*>(find("lbCurrentFriend"));
    EXPECT_EQ(reached->getString(), "3");
    land();
    EXPECT_EQ(reached->getString(), "2");
}

// The scene goes away by itself. The last level stays where it was, whereas a win would move it on
// by one.
TEST_F(Session, AnEmptyLevelLeadsBackToTheMapAndCostsNothing) {
    loadText("", Judged::Yes);
    const int lives = player().getLife();
    EXPECT_TRUE(runUntil([] { return !stage::scene(); }));
    EXPECT_EQ(player().getLife(), lives);
    EXPECT_EQ(player().getLastLevel(), LevelIndex);
}

// Tries to end one attempt several times over, by the menu, the hearts' layer, the result and
// quit(). A win must leave the 4 lives as they are and a loss must take exactly one.
TEST_F(Session, AnAttemptHasOneEndWheneverThePlayerQuits) {
    MSettingController* menu = MSettingController::getController();
    HertController* hearts = HertController::getInstance();
    // Lives and steps are set after a second of play, so that each round starts from the same
    // numbers whatever the one before has left.
    const auto begin = [&](const char* grid) {
        load(grid, Judged::Yes);
        runFor(1);
        player().setLife(4);
        game().setStepNum(0);
    };
    for (const auto& [grid, lives] : {std::pair{"1 11 / *1", 4}, {"0 . 11 / *1", 3}}) {
        begin(grid);
        // Both layers are open when the shot decides the level. By the end they have to be closed,
        // and the menu must refuse to open again.
        menu->openView();
        hearts->openHertLayer(HertController::kOnGameScene);
        land();
        playToTheEnd();
        menu->openView();
        EXPECT_FALSE(menu->isSettingView() || hearts->isHertLayer()) << grid;
        // Late calls of the kind that would normally cost a life or leave the level; the count
        // after them has to be the same.
        session().gameAfterFailed();
        session().quit(false);
        EXPECT_EQ(player().getLife(), lives) << grid;
    }

    // A length of 9 stretches the change of scene, so that the loss is worked out while the player
    // is already on the way out.
    putScene("OpenDance", R"(<scene><timeline name="in" length="9"/><Layer class="OpenDance"/></scene>)");
    begin("0 . 11 / *1");
    hearts->openHertLayer(HertController::kOnGameScene);
    runFor(1);
    land();
    support::tap(find("HertLayer")->findDescendant("btnOk"));
    EXPECT_TRUE(runUntil([] { return !stage::scene(); }));
    EXPECT_EQ(player().getLife(), 3) << "the loss behind the clouds costs no second life";
}

// The points are still waiting in a callback set for 20 when the level is won. They have to be in
// the saved score at the moment the model is marked as over, as no time is run after that.
TEST_F(Session, PointsStillOnTheirWayAreSavedWithTheWin) {
    load("1 11 2 / *1", Judged::Yes);
    land();
    session().after(20, [] { game().addScore(100'000); });
    ASSERT_TRUE(runUntil([] { return game().getGameModel()->getIsOver(); }));
    EXPECT_GT(player().getUserLevel(LevelIndex)->getHighScore(), 100'000);
}

// Leaves a won level at seven different moments. Whatever has been reached by then, the saved
// stars have to match the game's, and the report must go out once for each win.
TEST_F(Session, WhoeverLeavesAWonLevelKeepsItsStarsAndTheWinIsReportedOnce) {
    auto* statistics = GorvanFile::getInstance();
    int reported = statistics->gLFN();
    std::set<bool> over;
    // From the decision to well after the dialog has opened.
    for (const float seconds : {0.0f, 0.5f, 1.0f, 1.5f, 2.5f, 4.0f, 12.0f}) {
        // Wipes the saved record. Otherwise the stars of the round before would hide a win that
        // was not stored.
        player().updatePlayerData(LevelIndex, MPlayerLevel::create());
        load("1 11 / *1", Judged::Yes);
        game().setStepNum(9);
        land();
        runFor(seconds);
        over.insert(game().getGameModel()->getIsOver());
        ++reported;
        // Stands for two starts of the game after leaving: the data is read back and a win still
        // unsent is sent. The counter must be the same after both, neither behind nor one ahead.
        for (int start = 0; start < 2; ++start) {
            player().getPlayerData();
            levelReport::sendWin();
            const MPlayerLevel* saved = player().getUserLevel(LevelIndex);
            EXPECT_EQ(saved->getStars(), game().getGameStars()) << seconds;
            EXPECT_EQ(saved->getHighScore(), saved->getStars() > 0 ? game().getGameScore() : 0) << seconds;
            EXPECT_EQ(statistics->gLFN(), reported) << seconds;
        }
    }
    // Both values have to occur, which proves that the moments chosen lie on both sides of the
    // end.
    EXPECT_EQ(over.size(), 2u);
}

// The banner's scene is replaced by an empty node. The board alone gives 40, so a score above 100
// shows that the pay was added as well.
TEST_F(Session, AWinIsSavedEvenWhenItsBannerCannotBeRead) {
    putScene("YouWin", "<Node/>");
    load("1 11 / *1", Judged::Yes);
    land();
    playToTheEnd();
    EXPECT_GT(player().getUserLevel(LevelIndex)->getHighScore(), 100) << "with the pay for the shots left";
}

// Calls the reports by hand, as no shot is marked in the text. After popFinished() one report of
// the drop is not enough and the second wins; showYouWin() likewise waits for showYouWinFinish().
TEST_F(Session, WhereTwoEndsAreAwaitedTheSecondCompletesTheWin) {
    load("1 11", Judged::Yes);
    session().box2dDropFinished();
    EXPECT_FALSE(session().isBox2dDropFinished()) << "a report before the bonus has popped does not count";
    session().popFinished();
    session().box2dDropFinished();
    EXPECT_FALSE(game().isGameWin());
    session().box2dDropFinished();
    EXPECT_TRUE(game().isGameWin());

    load("1 11", Judged::Yes);
    session().showYouWin(false);
    runFor(3);
    EXPECT_FALSE(game().isGameWin());
    session().showYouWinFinish();
    EXPECT_TRUE(game().isGameWin());
}

// Two causes of a loss meet here, the last shot and the kill bubble, and the level is checked once
// more by hand. Together they may bring one loss.
TEST_F(Session, OutOfShotsTheLevelIsLostOnce) {
    load("116 0 11 / *1", Judged::Yes);
    game().setStepNum(0);
    land();
    session().checkNormalLevelOver(0.2f);
    EXPECT_EQ(session().getGameStatus(), Ended);
    // The sound comes between 0.45 and 0.55 after the landing. The 3 seconds that follow give the
    // kill bubble time to cause a second one.
    runFor(0.45f);
    EXPECT_EQ(timesHeard("_JM_Lose"), 0);
    runFor(0.1f);
    EXPECT_EQ(timesHeard("_JM_Lose"), 1);
    runFor(3);
    EXPECT_EQ(timesHeard("_JM_Lose"), 1) << "the kill bubble comes too late";
    EXPECT_EQ(player().getLastLevel(), LevelIndex);
}

TEST_F(Session, ARetryHasTheLevelsMusicWhetherALossHasStoppedItOrNot) {
    // Lists looping voices, since a sound that plays once is not the music.
    const auto music = [] {
        std::vector<std::string> files;
        for (const engine::Audio::Voice& voice : engine::Audio::getInstance()->voices()) {
            if (voice.loop)
                files.push_back(voice.file);
        }
        return files;
    };
    const std::string tune = "_BGM_island_2.mp3";
    load("0 . 11 / *1", Judged::Yes);
    Sound::Shared()->playBackgroundMusic(tune);
    // Each entry is the grid for the attempt after the current one. So the first round plays the
    // loss loaded above, the second plays the win, and the last load is checked but not played.
    for (const char* next : {"1 11 / *1", "0 . 11 / *1"}) {
        game().setStepNum(0);
        land();
        playToTheEnd();
        EXPECT_EQ(music().empty(), !game().isGameWin());
        load(next, Judged::Yes);
        // Compares the whole list, so a tune that runs twice fails just as one that is missing.
        EXPECT_EQ(music(), std::vector{tune});
    }
}

TEST_F(Session, ALostLevelCountsTowardsTheSpecialBox) {
    load("0 . 11 / *1", Judged::Yes);
    game().setLevel(39);
    game().setStepNum(0);
    land();
    runFor(1);
    EXPECT_EQ(GamePowerLuckController::getInstance()->getGameLevelFailedTimes(), 1);
}

// The same loss as without a video, where the sound would have come within 0.55. Here a whole
// second passes without it and the offer is on the screen.
TEST_F(Session, WithAVideoReadyMoreShotsAreOfferedInstead) {
    load("0 . 11 / *1", Judged::Yes);
    support::FakeAds ads;
    game().setStepNum(0);
    land();
    runFor(1);
    EXPECT_EQ(timesHeard("_JM_Lose"), 0);
    EXPECT_NE(find("Add5BubbleLayer"), nullptr);
}

// Here the kill bubble ends the level. While the offer is up the status is Ended but nothing is
// decided, so Resumed is accepted; after gameFailed() it is ignored.
TEST_F(Session, PlayRestsDuringAnOfferAndOnlyThatOfAnUndecidedLevelGoesOn) {
    support::FakeAds ads;
    load("116 0 11 / *1", Judged::Yes);
    land();
    runFor(2.5f);
    ASSERT_NE(find("Add5BubbleLayer"), nullptr);
    EXPECT_EQ(session().getGameStatus(), Ended);
    EXPECT_EQ(game().getGameModel()->getDeadType(), MDeadType::KillBubble);
    EXPECT_FALSE(session().isDecided());

    session().setGameStatus(Resumed);
    EXPECT_EQ(session().getGameStatus(), Resumed);
    EXPECT_FALSE(game().getGameModel()->getIsOver());
    session().gameFailed();
    session().setGameStatus(Resumed);
    EXPECT_EQ(session().getGameStatus(), Ended) << "a reward that comes too late";
}

// Puts the steps at 0 and the bubble in its cell, then runs the delayed check before the burst is
// worked out. Calling the level lost at that point would take away the win that validateBubble()
// brings.
TEST_F(Session, TheLastShotIsNotCalledLostWhileItFlies) {
    load("1 11", Judged::Yes);
    game().setStepNum(0);
    board().preAddBubbleWithGrid(MBubble::create(1), {0, 2});
    board().validateDelay();
    board().validateBubble();
    EXPECT_TRUE(game().isGameWin());
}

// The restart comes right after the landing, while the effects of that shot are still to come. In
// the 3 seconds after it none of them may touch the new board.
TEST_F(Session, NothingOfAnEarlierAttemptReachesTheNext) {
    load("116 146 11 / *1", Judged::Yes);
    land();
    session().restart();
    runFor(3);
    EXPECT_EQ(session().getGameStatus(), Playing);
    EXPECT_EQ(game().getGameScore(), 0);
    // The three bubbles of the text's first row and kColumns more that are on the board besides
    // them.
    EXPECT_EQ(board().getSumOfBubbles(), MMap::kColumns + 3);
}

// The 5 hangs alone in the lowest row, below two other colours. The test is repeated so that a
// lucky choice does not pass for the rule.
TEST_F(Session, TheFirstBubbleMatchesTheLowestOfTheBoard) {
    for (int attempt = 0; attempt < 5; ++attempt) {
        load("0 0 0 0 1 1 1 1 / 5");
        EXPECT_EQ(stage::launcher()->getShootBubble()->getID(), 5);
    }
}

TEST_F(Session, TheCameraDescendsATallBoardAndATouchHurriesIt) {
    loadTall();
    const float start = cameraY();
    // At the start the top of the board meets the top of the playing area.
    EXPECT_FLOAT_EQ(board().getCurrentOffset() + start, stage::playTop());
    ASSERT_TRUE(runUntil([=] { return cameraY() > start; }, 0.7f));

    const float before = cameraY();
    runFor(0.5f);
    // 200 in half a second is the normal speed. After speedupMoveCamera() six ticks have to cover
    // another 200, which gives the 400 below, counted from the same starting point.
    EXPECT_NEAR(cameraY() - before, 200, 7);
    session().speedupMoveCamera();
    support::tick(6);
    EXPECT_NEAR(cameraY() - before, 400, 7);
    EXPECT_TRUE(runUntil([] { return cameraY() == 0; }, 1));
}

// Lets the camera come down first, then bursts a magnifier at the bottom and follows the view up
// to the top and back.
TEST_F(Session, AMagnifierShowsTheTopAndComesBack) {
    loadTall();
    const float top = cameraY();
    runFor(8);
    // Put in by hand in the lowest row, beside the bubble of column 0, with the shot landing next
    // to it.
    board().putBubbleInGrid(MBubLoader::matchBubble(BubbleId::Magnifier), {1, 31}, false);
    land(1, {2, 31});
    EXPECT_TRUE(runUntil([=] { return cameraY() == top; }, 3));
    // By now the view must have left the top without having reached 0, which tells a pan from a
    // jump. It is finished when getMoveDown() turns false.
    runFor(1.3f);
    EXPECT_GT(cameraY(), top);
    EXPECT_LT(cameraY(), 0) << "it pans back, it does not jump";
    EXPECT_TRUE(runUntil([] { return !session().getMoveDown(); }, 2));
    EXPECT_EQ(cameraY(), 0);
}

} // namespace
