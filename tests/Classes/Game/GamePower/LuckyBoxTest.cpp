/*
 * Checks when the lucky box on the map turns special, when it can be pressed and what it gives,
 * along with the similar dialog that gives lives. The counting rules are tested on the controller
 * alone, with its counters written straight into the settings. The tests of the box itself add the
 * layer to the map's scene, show it for a chosen level and call its click handler. Prizes are then
 * read from the game model, which is renewed for each showing, and from the player's lives.
 */
#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GamePower/GamePowerLifeLuckLayer.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GamePower/GamePowerLuckLayer.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "engine/base/Clock.h"
#include "engine/files/Settings.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ControlButton.h"
#include "tests/support/Classes/RunningGame.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;

namespace {

class LuckyBox : public RunningGame {
protected:
    // Has to be called inside ASSERT_NO_FATAL_FAILURE: a failed ASSERT here only leaves this
    // function, and the test would go on with a null box.
    void addBox() {
        goToMap();
        box = GamePowerLuckLayer::Layer();
        ASSERT_TRUE(box);
        Director::getInstance()->getRunningScene()->addChild(box);
    }

    // The new model comes first, so that a prize from the showing before is forgotten and
    // hasPrize() speaks of this one alone. The level has to be set on the new model, not the old.
    void showFor(int level) {
        GameModelController::getInstance()->newGameModel();
        screen::game()->setLevel(level);
        box->setContent(level);
    }

    bool canBePressed() const { return box->getSbxVarByName<ControlButton>("btnLuck")->isEnabled(); }
    static bool hasPrize() {
        return screen::game()->isUsedPower(power::kExtraShots) || screen::game()->isUsedPower(power::kSwap);
    }

    GamePowerLuckController& luck = *GamePowerLuckController::getInstance();
    // Null until addBox() has run, so showFor() and canBePressed() may not be called before it.
    // The scene holds the layer afterwards.
    GamePowerLuckLayer* box = nullptr;
};

} // namespace

TEST_F(LuckyBox, TurnsSpecialByLossesOpeningsOrNeglect) {
    struct Case {
        int level, failed, opened, skipped;
        bool special;
        int skippedAfter;
    };
    // Level 38 is never special, whatever the counters say. From 39 on, 2 losses, 3 openings or 10
    // skipped boxes are enough, and the second case stays one below each limit. Losses leave the
    // skipped count at 12, while neglect sets its own back to 0.
    for (const Case& state : {Case{38, 5, 5, 20, false, 20}, Case{39, 1, 2, 9, false, 9}, Case{39, 2, 0, 12, true, 12},
                              Case{39, 0, 3, 0, true, 0}, Case{39, 1, 2, 10, true, 0}}) {
        screen::game()->setLevel(state.level);
        Settings::getInstance()->setInt("GAME_LEVEL_FAILED_TIMES", state.failed);
        Settings::getInstance()->setInt("OPEN_NORMAL_BOX", state.opened);
        Settings::getInstance()->setInt("NOT_KEEP_CLICK", state.skipped);
        // The flag outlives a decision, so it is cleared, or a special case would carry over into
        // the next one.
        luck.setIsSpeicalBox(false);

        EXPECT_EQ(luck.decideSpecialBox(), state.special);
        EXPECT_EQ(luck.getGameLevelFailedTimes(), state.special ? 0 : state.failed);
        EXPECT_EQ(luck.getOpenBoxTime(), state.special ? 0 : state.opened);
        EXPECT_EQ(luck.getNotKeepClick(), state.skippedAfter);
        // The losses and openings are back at 0 by now in the special cases, so the answer has to
        // come from the remembered decision.
        EXPECT_EQ(luck.decideSpecialBox(), state.special) << "it stays so for the next dialog";
    }

    // Losses are not even counted below level 39: the count stays at the 0 that the last case
    // left.
    screen::game()->setLevel(38);
    luck.addGameLevelFailedTimes(1);
    EXPECT_EQ(luck.getGameLevelFailedTimes(), 0);
}

TEST_F(LuckyBox, CountsDownTenSeconds) {
    luck.setAwardTime(Clock::now());
    EXPECT_EQ(luck.getCountdownString(), "00:10");
    // After 9 seconds the wait is not over; at exactly 10 it is.
    Clock::advance(9);
    EXPECT_FALSE(luck.isCountdownFinished());
    Clock::advance(1);
    EXPECT_TRUE(luck.isCountdownFinished());
}

TEST_F(LuckyBox, FillsUpOverTheFirstLevelsAndOpensTheFirstTimeWithoutANetwork) {
    ASSERT_NO_FATAL_FAILURE(addBox());
    java.answer("IsNetwork", false);
    // At level 6 the box does not become ready even after five seconds. At level 7 it starts
    // locked and fills up while shown.
    showFor(6);
    runFor(5);
    EXPECT_FALSE(canBePressed());

    showFor(7);
    EXPECT_FALSE(canBePressed());
    ASSERT_TRUE(runUntil([this] { return canBePressed(); }));
    // With all lives taken away beforehand, the one life that comes with the first opening can be
    // seen as exactly 1.
    MPlayerData::getInstance()->subLife(MPlayerData::kMaxLife);
    box->onLuckClick();
    EXPECT_TRUE(hasPrize());
    EXPECT_EQ(MPlayerData::getInstance()->getLife(), 1);

    // The first opening was free of the network; this second one is not. It gives nothing, but
    // leaves the button enabled for another try.
    showFor(8);
    box->onLuckClick();
    EXPECT_FALSE(hasPrize());
    EXPECT_TRUE(canBePressed());
}

TEST_F(LuckyBox, GivesExtraShotsOrTheSwapItemAtEveryShowing) {
    ASSERT_NO_FATAL_FAILURE(addBox());
    std::map<int, int> timesByShots;
    for (int showing = 0; showing < 300; ++showing) {
        showFor(12);
        box->onLuckClick();
        ASSERT_TRUE(hasPrize());
        ASSERT_FALSE(screen::game()->isUsedPower(power::kAimLine));
        const bool swap = screen::game()->isUsedPower(power::kSwap);
        // The key 0 stands for the swap, and the other keys are the number of extra shots won.
        ++timesByShots[swap ? 0 : GamePowerController::getInstance()->getPowerNumForType(power::kExtraShots)];
    }
    // Of 300 showings about 40 percent give the swap and about 55 percent three shots. The margin
    // of 25 is nearly three standard deviations for independent draws.
    EXPECT_NEAR(timesByShots[0], 120, 25);
    EXPECT_NEAR(timesByShots[3], 164, 25);
    // The sum proves that no other number of shots was ever given.
    EXPECT_EQ(timesByShots[0] + timesByShots[3] + timesByShots[4] + timesByShots[5], 300);
}

TEST_F(LuckyBox, GivesLivesOnceAtTheSecondPress) {
    goToMap();
    MPlayerData::getInstance()->subLife(MPlayerData::kMaxLife);
    // The weak pointer does not keep the dialog alive, so it turns null when the dialog is gone,
    // which the last line checks.
    const WeakPtr<GamePowerLifeLuckLayer> dialog = GamePowerLifeLuckLayer::Layer();
    // A press before the dialog is in a scene must not count as the first one.
    dialog->onOkClick();
    Director::getInstance()->getRunningScene()->addChild(dialog);
    dialog->onOkClick();
    runFor(1.3f);
    EXPECT_EQ(MPlayerData::getInstance()->getLife(), 0);

    dialog->onOkClick();
    const int lives = MPlayerData::getInstance()->getLife();
    EXPECT_GE(lives, 1);
    // Pressed again while the dialog closes: the lives may not be given twice.
    dialog->onOkClick();
    runFor(0.6f);
    EXPECT_EQ(MPlayerData::getInstance()->getLife(), lives);
    EXPECT_FALSE(dialog);
}
