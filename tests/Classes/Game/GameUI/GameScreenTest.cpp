/*
 * Plays whole levels and checks the screens around them: the top bar, the backdrop, the dialogs
 * after a win or a loss, the ads between them, the music and the way back to the map. Two tiny
 * levels, one won and one lost by a single shot, bring a test quickly to its end dialog. The
 * fixture shoots, waits until the dialog has appeared and settled, and returns it, so that the
 * test can press its buttons. A level counts as left when its scene is gone, and popups are looked
 * for only among the children of that scene.
 */
#include "Classes/Game/GameUI/GameScreen.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameBackdropLayer.h"
#include "Classes/Game/GameUI/MGameOverFailLayer.h"
#include "Classes/Game/GameUI/MGameOverLayer.h"
#include "Classes/Game/GameUI/MGameRestartLayer.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/GameUI/NoNetworkLayer.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/Sound.h"
#include "Classes/VqPlantformController.h"
#include "engine/audio/Audio.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/input/EventDispatcher.h"
#include "engine/text/Label.h"
#include "tests/support/Classes/PlayedLevel.h"
#include "tests/support/gorvan_sdk/FakeAds.h"
#include "tests/support/nimbrel/RecordingAudio.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;

namespace {

// One shot at the target wins and leaves three of the four shots, which become bonus bubbles.
const std::string kWonByOneShot = "steps 4\n stars 200 300\n queue 0 0\n . . . . 0 10";
// The only shot does not win, so the level is lost for want of shots.
const std::string kLostByOneShot = "steps 1\n queue 1 1\n 1 . . . 0 10";

class GameScreen : public PlayedLevel {
protected:
    // Returns the first child of this type, or null if there is none or the level has already been
    // left.
    template <class Popup>
    static Popup* popup() {
        // Without a scene the loop runs over an empty list. The conditional yields a copy of the
        // children, which lives until the loop ends.
        for (Node* child : stage::scene() ? stage::scene()->getChildren() : std::vector<RefPtr<Node>>()) {
            if (auto* found = dynamic_cast<Popup*>(child))
                return found;
        }
        return nullptr;
    }

    /// Once it has opened.
    template <class Popup>
    static Popup* awaited() {
        // EXPECT instead of ASSERT, because the function returns a value. The popup is looked up
        // again after the wait, so one that closed itself in the meantime comes back as null.
        EXPECT_TRUE(runUntil([] { return popup<Popup>(); }));
        runFor(3);
        return popup<Popup>();
    }

    static std::string textOf(const SceneOwner* owner, const std::string& label) {
        return owner->getSbxVarByName<Label>(label)->getString();
    }

    MGameOverLayer* win() {
        play(kWonByOneShot);
        release(targetFor({5, 2}));
        return awaited<MGameOverLayer>();
    }

    // Expects a level that one shot loses to be running already. The tap in the middle of the
    // screen dismisses the loss notice, which makes way for the retry dialog.
    MGameRestartLayer* loseAndDismiss() {
        release(targetFor({5, 2}));
        awaited<MGameOverFailLayer>();
        tap({320, 500});
        return awaited<MGameRestartLayer>();
    }

    // The comma runs two more seconds once the scene is gone and then yields true; if the scene
    // never goes, nothing more is run and the result is false.
    static bool reachesMap() {
        return runUntil([] { return !stage::scene(); }) && (runFor(2), true);
    }
};

} // namespace

TEST_F(GameScreen, TheTopBarLightsEachStarOncePerAttempt) {
    play("stars 2000 3000\n 10 11 0");
    MGameTopBar* bar = stage::topBar();
    // Waits three seconds first, since a star lights up only after it has flown to its place.
    const auto lit = [bar] {
        runFor(3);
        return std::ranges::count_if(std::array{"spStarUp1", "spStarUp2", "spStarUp3"},
                                     [bar](const char* name) { return bar->getSbxVarByName(name)->isVisible(); });
    };
    EXPECT_EQ(textOf(bar, "lbTargetFriend"), "2");
    // The second mark stands at its share of the highest standard: 2000 of 3000 is two thirds of
    // the width.
    EXPECT_NEAR(bar->getSbxVarByName("nodeStart2")->getPositionX(),
                bar->getSbxVarByName("lyStars")->getContentSize().width * 2 / 3, 0.01);

    // The first star comes at exactly 1000 points: 999 light nothing, one more does. The bar then
    // shows 1000 of 3000, or 33.3 percent.
    game()->addScore(999);
    EXPECT_EQ(lit(), 0);
    game()->addScore(1);
    EXPECT_EQ(lit(), 1);
    EXPECT_EQ(textOf(bar, "lbScore"), "1000");
    EXPECT_NEAR(bar->getSbxVarByName<ProgressTimer>("progress")->getPercentage(), 33.3, 0.1);
    // A single jump past the second and third standards has to light both.
    game()->addScore(5000);
    EXPECT_EQ(game()->getStars(), 3);
    EXPECT_EQ(lit(), 3);

    bar->renewGameTop();
    EXPECT_EQ(lit(), 0);
    // The bar is renewed while the stars are still on their way, and their arrival may not light
    // the new attempt.
    game()->addScore(1);
    bar->renewGameTop();
    EXPECT_EQ(lit(), 0) << "stars of the attempt before were still flying";
}

TEST_F(GameScreen, ATapOnTheTopBarShootsNothingButADragMayEndThere) {
    play("steps 9\n 10 1 2 3 4 0 1 2 3 4 0\n 2 3 4 0 1 2 3 4 0 1");
    // A point on the bar, 70 to the left of the pause button, so that no button takes the touch.
    const Vec2 besidePause = find("btnPause")->getWorldPosition() - Vec2(70, 0);
    tap(besidePause);
    EXPECT_EQ(game()->getStepNum(), 9);
    // The touch begins on the field, so letting go over the bar still shoots and 9 becomes 8.
    drag({320, 500}, besidePause);
    EventDispatcher::getInstance()->touchEnded(besidePause);
    EXPECT_EQ(game()->getStepNum(), 8);
}

TEST_F(GameScreen, ALevelWithoutStandardsKeepsItsMarksInPlace) {
    play("stars 0 0\n 0 1");
    MGameTopBar* bar = stage::topBar();
    // With a highest standard of 0, dividing by it would give infinity or no number at all, and
    // the marks would be placed there.
    EXPECT_EQ(bar->score2Percent(500), 0);
    EXPECT_TRUE(std::isfinite(bar->getSbxVarByName("nodeStart1")->getPositionX()));
    EXPECT_EQ(textOf(bar, "lbTargetFriend"), "6");
}

TEST_F(GameScreen, TheBackdropSlidesToRestAndCanBeHurried) {
    GameBackdropLayer* backdrop = play(kWonByOneShot)->getGameBackdropLayer();
    const Node* back = backdrop->getSbxVarByName("nodeBack1");
    const Node* front = backdrop->getSbxVarByName("nodeBack2");
    // A height far out of range is held where the top edge of the back picture still reaches 1136,
    // so no gap opens above it. The front picture moves 1.3 times as far.
    backdrop->setHeight(-1e6);
    EXPECT_FLOAT_EQ(back->getPositionY() + back->getBoundingBox().size.height, 1136);
    EXPECT_FLOAT_EQ(front->getPositionY(), back->getPositionY() * 1.3f);

    backdrop->startAnim(6);
    runFor(1);
    // One of the six seconds has passed; at five times the speed the other five take one more, so
    // both pictures are at rest after 1.1.
    backdrop->setSpeed(5);
    runFor(1.1f);
    EXPECT_EQ(back->getPositionY(), 0);
    EXPECT_EQ(front->getPositionY(), 0);
}

TEST_F(GameScreen, AWinSpendsTheShotsLeftAndCountsTheScoreUp) {
    MGameOverLayer* won = win();
    ASSERT_TRUE(won);
    EXPECT_EQ(dynamic_cast<Label*>(stage::role()->getLbStepNum())->getString(), "0");
    EXPECT_GT(game()->getScore(), 330) << "three bonus bubbles";
    EXPECT_EQ(textOf(won, "lbScore"), std::to_string(game()->getScore()));
    // The label counts from 1: this level's result is kept under the number 1 and shown as 2.
    EXPECT_EQ(textOf(won, "lbLevel"), "2");

    tap(won->getSbxVarByName("btnClose"));
    EXPECT_TRUE(reachesMap());
}

TEST_F(GameScreen, TheFirstThreeLevelEndsUseTheEarlyAdPageAndALateAdHarmsNothing) {
    FakeAds ads;
    for (int level = 0; level < 4; ++level) {
        tap(win()->getSbxVarByName("btnNext"));
        runFor(2);
        ASSERT_TRUE(stage::scene()) << "the ad is still open";
        // In the first round the level is left while the ad is open, so the ad closes with no
        // level to return to. That must do no harm, and the round still counts as a level end.
        if (level == 0) {
            GameCenterController::getInstance()->exitWithOutWarning_Main();
            runFor(1);
        }
        ads.closeInterstitial();
        ASSERT_TRUE(reachesMap());
    }
    // Other pages are asked for along the way; only those at the level's end matter here.
    std::erase_if(ads.interstitialPages, [](const std::string& page) { return page != "Before" && page != "After"; });
    EXPECT_THAT(ads.interstitialPages, ElementsAre("Before", "Before", "Before", "After"));
}

TEST_F(GameScreen, AnAdThatNeverComesLocksNoDialog) {
    FakeAds ads;
    const Node* next = win()->getSbxVarByName("btnNext");
    tap(next);
    // The ad is not closed, so nothing reports its end. The dialog must still lead to the map, and
    // the late closing afterwards must change nothing.
    tap(next);
    EXPECT_TRUE(reachesMap());
    ads.closeInterstitial();

    play(kLostByOneShot);
    MGameRestartLayer* retry = loseAndDismiss();
    retry->onStartClick(nullptr);
    runFor(1);
    ASSERT_TRUE(stage::scene());
    // The retry waits for an ad that does not end, yet the dialog can still be closed.
    retry->onCloseClick(nullptr);
    ads.closeInterstitial();
    EXPECT_TRUE(reachesMap());
}

TEST_F(GameScreen, ALossTakesALifeAndTheRetryStartsTheLevelAnew) {
    play(kLostByOneShot);
    const auto fresh = boardIds();
    // The first loss leaves four lives; with unlimited hearts the second takes none. The second
    // round plays on in the level that the first retry started, so it also proves that the retry
    // works.
    for (const auto& [heartType, lives] : {std::pair{0, 4}, {VqPlantformController::kHertPowerUnlimited, 4}}) {
        VqPlantformController::getInstance()->setHertPowerType(heartType);
        MGameRestartLayer* retry = loseAndDismiss();
        ASSERT_TRUE(retry);
        EXPECT_FALSE(popup<MGameOverFailLayer>());
        EXPECT_EQ(MPlayerData::getInstance()->getLife(), lives);

        retry->onStartClick(nullptr);
        // Closing right after the start must not undo it: the level has to begin anew instead of
        // going to the map.
        retry->onCloseClick(nullptr);
        // A launcher that could shoot is not enough, since its listeners are paused while a dialog
        // is open.
        ASSERT_TRUE(runUntil([] { return launcher()->canShoot() && !launcher()->areListenersPaused(); }));
        EXPECT_FALSE(popup<MGameRestartLayer>());
        EXPECT_EQ(boardIds(), fresh);
    }
}

TEST_F(GameScreen, RetryAfterAWinLeavesNoPopupBehind) {
    tap(win()->getSbxVarByName("btnRetry"));
    awaited<MGameRestartLayer>()->onStartClick(nullptr);
    ASSERT_TRUE(runUntil([] { return launcher()->canShoot() && !launcher()->areListenersPaused(); }));
    EXPECT_FALSE(popup<MGameOverLayer>());
    // Winning again proves that the restarted level can be played to its end and not merely looks
    // ready.
    release(targetFor({5, 2}));
    EXPECT_TRUE(awaited<MGameOverLayer>());
}

TEST_F(GameScreen, TheSeaIsHeardWhereALossHasEndedTheMusic) {
    const auto audio = RecordingAudio::install();
    // Starts from an empty record each time, so only sounds of the given span are counted.
    const auto wavesWithin = [&](float seconds) {
        audio->played.clear();
        runFor(seconds);
        return std::ranges::count(audio->played, "waves");
    };
    tap(win()->getSbxVarByName("btnRetry"));
    ASSERT_TRUE(awaited<MGameRestartLayer>());
    EXPECT_EQ(wavesWithin(12), 0);

    play(kLostByOneShot);
    release(targetFor({5, 2}));
    ASSERT_TRUE(awaited<MGameOverFailLayer>());
    // Six waves in twelve seconds are one every two seconds, and they go on when the retry dialog
    // follows.
    EXPECT_EQ(wavesWithin(12), 6);
    tap({320, 500});
    ASSERT_TRUE(awaited<MGameRestartLayer>());
    EXPECT_EQ(wavesWithin(12), 6);
}

TEST_F(GameScreen, TheTuneOfTheLevelRestsWhileAWinPlaysItsFanfares) {
    Audio* audio = Audio::getInstance();
    // The looping voice is taken to be the tune. Without one the answer is false, so silence does
    // not pass for a rest.
    const auto rests = [audio] {
        const auto voices = audio->voices();
        const auto tune = std::ranges::find(voices, true, &Audio::Voice::loop);
        return tune != voices.end() && tune->paused;
    };
    std::map<std::string, bool> heardInARest;
    // Notes at the start of each sound whether the tune is paused at that moment.
    audio->setPlayListener([&](const Audio::Voice& voice) { heardInARest[voice.file] = rests(); });
    play(kWonByOneShot);
    Sound::Shared()->playBackgroundMusic("_BGM_island_1.mp3");
    release(targetFor({5, 2}));
    EXPECT_TRUE(awaited<MGameOverLayer>());
    // The listener refers to locals of this test, so it has to be removed before they are gone.
    audio->setPlayListener({});
    // A file that was never played reads as false in the map, so this also proves that both
    // fanfares were heard.
    EXPECT_TRUE(heardInARest["youwin.mp3"] && heardInARest["_JM_Win.mp3"]);
    EXPECT_FALSE(heardInARest["_ba_throw.mp3"] || rests());
}

TEST_F(GameScreen, ALossSaysSoWhereNoShotsAreLeft) {
    const auto isShown = [](const char* text) {
        return awaited<MGameOverFailLayer>()->getSbxVarByName(text)->isVisible();
    };
    play(kLostByOneShot);
    release(targetFor({5, 2}));
    EXPECT_TRUE(isShown("outOfShots") && !isShown("chinUp"));

    play(kWonByOneShot);
    // The level is ended by hand with shots left, so the notice has to be the other one.
    GameCenterController::getInstance()->gameFailed();
    EXPECT_TRUE(isShown("chinUp") && !isShown("outOfShots"));
}

TEST_F(GameScreen, TheNoNetworkNoticeGoesByItself) {
    const MNorGameScene* scene = play(kWonByOneShot);
    runFor(3);
    NoNetworkLayer::LayerToScene();
    // The notice is the scene's last child, and its z order of 1600 confirms that the right node
    // was taken. The weak pointer turns null when it has gone.
    const WeakPtr<Node> notice = scene->getChildren().back();
    EXPECT_EQ(notice->getLocalZOrder(), 1600);
    runFor(1.1f);
    EXPECT_FALSE(notice);
}

TEST_F(GameScreen, ALevelIsWonAndLostWithoutAnyOfItsSceneFiles) {
    // Empty nodes replace the scenes, so no label, button or timeline that the code asks for by
    // name can be found.
    for (const char* name : {"GameLayer", "MGameTopBar", "GameBackdropLayer1", "GameItemLayer", "ShooterCrossbow",
                             "MGameOverWinLayer", "MGameOverFailLayer", "MLevelRetry", "AddStarEffect"})
        putScene(name, "<Node/>");

    play(kWonByOneShot);
    release(targetFor({5, 2}));
    // There is no button to press, so the win has to lead to the map by itself, with the three
    // stars saved.
    EXPECT_TRUE(reachesMap());
    EXPECT_EQ(MPlayerData::getInstance()->getUserLevel(1)->getStars(), 3);

    play(kLostByOneShot);
    release(targetFor({5, 2}));
    ASSERT_TRUE(awaited<MGameOverFailLayer>());
    // The retry dialog has no buttons either, so a single tap must be enough to get back to the
    // map.
    tap({320, 500});
    EXPECT_TRUE(reachesMap());
}
