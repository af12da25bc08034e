/*
 * Shows ads inside a running game and checks what the player sees, hears and receives afterwards.
 * `AdsInGame` enters a level with a network that fills; its tests bring up an ad, let some frames
 * pass and end it through `close` or by calls from the Java side. What counts is mostly the order:
 * the game goes on after the ad and not during it, and a reward is told apart from a mere close.
 */
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/Sound.h"
#include "engine/audio/Audio.h"
#include "engine/base/TaskPool.h"
#include "engine/scene/Director.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "java/standin/AdNetwork.h"
#include "nimbrel/host/KivAd.h"
#include "tests/support/Classes/MenuGame.h"

#include <future>

using namespace support;
using namespace testing;

namespace {

/// The game on its packaged ad files, in a level that has ads, with networks that fill.
class AdsInGame : public MenuGame {
protected:
    // The network and the country are set before the level is entered, so that the level starts
    // with them. `network` is bound already, as member initializers run before this body.
    AdsInGame() {
        gorvan::Setting<std::string>{"awu_2oi2_ci1"}.set("US");
        network.setDefault({.fills = true, .price = 30});
        enterLevel(5);
        skip(20, 0.1f);
    }

    static std::string page() { return ad::AdUtils::shared()->getInterstitialUtils()->getCurrentShowingPageName(); }
    // Fails the test if there was no ad to close. The ticks give the game time to react, so
    // callers can check results at once.
    void close() {
        EXPECT_TRUE(network.close());
        tick(3);
    }

    java::AdNetwork& network = *java::AdNetwork::getInstance();
};

struct ReturnAd : MenuGame {};

} // namespace

TEST_F(ReturnAd, WaitsForThePicturesOfATitleThatIsStillLoading) {
    MMainUsedScene* title = goToTitle();
    // Keeps the picture work waiting until the test sets it, which holds the title in its loading
    // state for as long as needed.
    std::promise<void> storage;
    // The future is shared because a plain one cannot be copied, and a task stored in a
    // `std::function` must be copyable.
    engine::TaskPool::getInstance()->enqueue(engine::TaskPool::Kind::Pictures,
                                             [slow = storage.get_future().share()] { slow.wait(); });
    title->recordPlist("ui");
    title->startLoading();
    java.answer("IsHaveFaceBookAd", true);
    java::callNative("nativeOnLoadingBackAds");
    for (int frame = 0; frame < 60; ++frame)
        engine::Director::getInstance()->tick(frameTime);
    const auto* boxes = PromptBoxController::getController();
    // Sixty frames after the call from Java the layer is still held back; it opens once the
    // pictures can load.
    EXPECT_FALSE(boxes->isLoadingAdsLayer());
    storage.set_value();
    runFor(0.5f);
    EXPECT_TRUE(boxes->isLoadingAdsLayer());
}

TEST_F(AdsInGame, EachPageShowsAnAdAndTheGameGoesOnAfterIt) {
    app->applicationDidEnterBackground();
    app->applicationWillEnterForeground();
    runFor(0.5f);
    EXPECT_EQ(page(), "OnResume");
    close();

    for (const char* name : {"Before", "After", "Luck"}) {
        skip(31, 0.5f);
        // Counts calls instead of noting one, so a game that goes on twice after an ad fails as
        // well.
        int wentOn = 0;
        screen::showInterstitial(name, [&] { ++wentOn; });
        tick(3);
        EXPECT_EQ(wentOn, 0) << name;
        close();
        EXPECT_EQ(wentOn, 1) << name;
    }
    EXPECT_TRUE(network.banner());
}

TEST_F(AdsInGame, TheMusicRestsDuringAnAdAndTheMapHasItsOwnAgain) {
    // Joins the files of all looping voices that are not paused. Silence gives an empty text, and
    // two tracks at once give a joined name that matches neither.
    const auto music = [] {
        std::string heard;
        for (const engine::Audio::Voice& voice : engine::Audio::getInstance()->voices())
            heard += voice.loop && !voice.paused ? voice.file : "";
        return heard;
    };
    Sound::Shared()->playBackgroundMusic("_BGM_island_1.mp3");
    screen::showInterstitial("After");
    tick(3);
    EXPECT_EQ(music(), "");
    close();
    EXPECT_EQ(music(), "_BGM_island_1.mp3");
    TzSceneMng::getInstance()->openUIIslandScene();
    EXPECT_EQ(music(), "_main_bgm.mp3");
}

TEST_F(AdsInGame, AVideoBuysShotsWhenTheyRunOut) {
    GameModelController* game = GameModelController::getInstance();
    // One shot is left, so the first that is fired runs the player out. The tap is repeated
    // because it may not fire at once.
    game->setStepNum(1);
    ASSERT_TRUE(runUntil([&] {
        tap(engine::Vec2(100, 700));
        return game->getStepNum() == 0;
    }));
    ASSERT_TRUE(waitFor("sbxVideobtn"));
    runFor(1);
    tap(find("sbxVideobtn"));
    // Polls, as the video need not be up in the frame after the tap.
    ASSERT_TRUE(runUntil([&] { return network.watchToEnd(); }));
    close();
    runFor(6);
    EXPECT_EQ(game->getStepNum(), 10);
}

TEST_F(AdsInGame, AnOfferGivesItsShotsWhileAnotherVideoHasNotClosed) {
    GameModelController* game = GameModelController::getInstance();
    game->setStepNum(0);
    ad::AdUtilsVideo* videos = ad::AdUtils::shared()->getVideoUtils();
    videos->showVideo("LevelFail", {}, {});
    tick(3);
    // The first video is still open here and `close` is never called, so the shots below must not
    // depend on its end.
    ASSERT_TRUE(videos->hasVideo("LevelFail")) << "the next one";
    PromptBoxController::getController()->openAdd5BubbleLayer();
    runFor(1);
    tap(find("sbxVideobtn"));
    runFor(6);
    EXPECT_EQ(game->getStepNum(), 10);
}

TEST_F(AdsInGame, AScriptHearsOnceHowItsAdEnded) {
    auto* ads = kivprotocol::KivAd::getInstance();
    std::vector<std::string> heard;
    // The text is copied into the callback, which outlives the argument; `heard` is shared by
    // reference and collects the order.
    const auto note = [&](const std::string& text) { return [&heard, text] { heard.push_back(text); }; };
    ads->show("Nowhere", note("no such page"));
    ASSERT_TRUE(ads->hasVideo("LevelFail"));
    ads->showVideo("LevelFail", note("rewarded"), note("first without"));
    EXPECT_FALSE(ads->hasVideo("LevelFail")) << "not while one is showing";
    // Refused at once while the first video runs, which is why "busy" stands before "rewarded" in
    // the list.
    ads->showVideo("LevelFail", note("busy but rewarded"), note("busy"));
    network.watchToEnd();
    close();
    ads->showVideo("LevelFail", note("skipped but rewarded"), note("skipped"));
    close();
    EXPECT_THAT(heard, ElementsAre("no such page", "busy", "rewarded", "skipped"));

    ads->showVideo("LevelFail", note("rewarded after the close"), note("closed"));
    // Taken while the ad is up, since both calls below must name it.
    const std::string id = network.fullScreenAd()->id;
    tick(3);
    // The order is the point: the close arrives first and the reward after it, before any tick.
    // The reward must still win over "closed".
    for (const char* native : {"nativeOnAdClosed", "nativeOnVideoAdRewardGot"})
        java::callNative(native, {id});
    tick(3);
    EXPECT_EQ(heard.back(), "rewarded after the close");
}
