/*
 * Exercises the settings in both their forms, the dialog on the home map and the menu inside a
 * level. Buttons are pressed by the names of their callbacks, and the outcome is read from the
 * controller, the sound system, the visible nodes and the recorded Java calls. Opening and closing
 * are animated, so the tests let time run before they look at the result of a close.
 */
#include "engine/files/Settings.h"

#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/Setting/EvaluateButton.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Tool/Sound.h"
#include "tests/support/Classes/MenuGame.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

using namespace engine;
using namespace support;

namespace {

class SettingsDialogs : public MenuGame {
protected:
    Node* openHomeSettings() {
        goToMapAt(2);
        settings->openViewUI();
        return find("MSettingViewUI");
    }

    MSettingController* settings = MSettingController::getController();
};

TEST_F(SettingsDialogs, SwitchMusicAndEffects) {
    Node* dialog = openHomeSettings();
    EXPECT_TRUE(Settings::getInstance()->getBool("kMusic"));
    press(dialog, "onMusicSwitch");
    EXPECT_FALSE(Sound::Shared()->isMusicEnable());
    // The two switches are independent: turning the music off leaves the effects on.
    EXPECT_TRUE(Sound::Shared()->isSoundEffectEnable());
    EXPECT_TRUE(find("spMusicTag_close")->isVisible() && !find("spMusicTag_open")->isVisible());
    press(dialog, "onEffectSwitch");
    EXPECT_TRUE(find("spSoundTag_close")->isVisible() && !Sound::Shared()->isSoundEffectEnable());

    settings->changeMusicEnable();
    EXPECT_THAT(events(), testing::Contains("PauseMusicOpen"));
    // The model keeps a value of its own, so a change made directly on the sound system does not
    // reach it.
    Sound::Shared()->enableMusic(false);
    EXPECT_TRUE(settings->getModel()->getMusicEnable()) << "switched off behind the model's back";
}

TEST_F(SettingsDialogs, TheMenuOpensOnlyInALevelThatIsNotWon) {
    goToMapAt(2);
    // On the map there is no level to pause, so the request is ignored.
    settings->openView();
    EXPECT_FALSE(settings->isSettingView());

    enterLevel(2);
    settings->openView();
    EXPECT_TRUE(settings->isSettingView());
    pressBack();
    EXPECT_TRUE(runUntil([&] { return !settings->isSettingView(); }));

    // The level is still on screen; the flag alone is enough to refuse the menu.
    GameModelController::getInstance()->setGameWin(true);
    settings->openView();
    EXPECT_FALSE(settings->isSettingView());
}

TEST_F(SettingsDialogs, ShareAfterAnAdAndOnlyOnline) {
    Node* dialog = openHomeSettings();
    FakeAds ads;
    java.answer("IsNetwork", false);
    press(dialog, "onShareClick");
    ASSERT_TRUE(find("NoNetworkLayer"));
    EXPECT_TRUE(find("NoNetworkLayer")->isDrawnAbove(dialog));
    // Without a network the press stops at the notice, and no ad is asked for.
    EXPECT_THAT(ads.interstitialPages, testing::IsEmpty());

    java.answer("IsNetwork", true);
    press(dialog, "onShareClick");
    // The ad is showing now; the share call goes out only when it is closed.
    EXPECT_THAT(java.calls("ShowOtherShare"), testing::IsEmpty());
    ads.closeInterstitial();
    EXPECT_EQ(java.calls("ShowOtherShare").size(), 1u);
}

TEST_F(SettingsDialogs, LeadToTheRatingOverThemOrInTheirPlace) {
    Node* dialog = openHomeSettings();
    press(dialog, "onEvaluateClick");
    EXPECT_TRUE(find("EvaluateLayer")->isDrawnAbove(dialog));
    pressBack();
    runFor(1);
    // Going back closes the rating alone and leaves the settings beneath it open.
    EXPECT_TRUE(settings->isSettingViewUI() && !EvaluateController::getInstance()->isOpen());

    // This button takes the other way: the settings close and the rating opens in their place.
    EvaluateButton* button = EvaluateButton::LoadFromSBXI();
    button->setPosition({320, 100});
    dialog->addChild(button);
    tap(button);
    runFor(1);
    EXPECT_TRUE(!settings->isSettingViewUI() && EvaluateController::getInstance()->isOpen());
    // With the settings already closed there is nothing left to close, and the call reports 0.
    EXPECT_EQ(settings->closeViewByEvaluate(), 0);
}

} // namespace
