/*
 * Starts the whole game and checks what a launch stores, keeps and tells the Java side, then how
 * the running game bears trips to the background and calls from another thread. Tests put files,
 * settings and Java answers in place first and only then call `launch`, `goToTitle` or `goToMap`,
 * because the launch acts on them. `Launch` adds shortcuts to the files, the settings and the
 * music that is playing.
 */
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Loading/LoadingLayer.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/AdPromptController.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/Sound.h"
#include "Classes/VqPlantformController.h"
#include "engine/audio/Audio.h"
#include "engine/base/Clock.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/Classes/RunningGame.h"
#include "tests/support/engine/LogCapture.h"

#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include <thread>

using namespace engine;
using namespace testing;
using namespace support;
using java::Arguments;

namespace {

struct Launch : RunningGame {
    // Works on a copy of the voices and drops sound effects, which do not loop, and whatever is
    // paused.
    static auto playingMusic() {
        auto voices = Audio::getInstance()->voices();
        std::erase_if(voices, [](const Audio::Voice& voice) { return !voice.loop || voice.paused; });
        return voices;
    }

    FileUtils& files = *FileUtils::getInstance();
    Settings& settings = *Settings::getInstance();
};

} // namespace

TEST_F(Launch, TheFirstOneSettlesThePlayerAndReachesTheTitleWithoutComplaint) {
    // Starts before the launch, so that the last check covers every line logged from there to the
    // title.
    const LogCapture log;
    const std::string obsolete = "Bubble_tollwick_5";
    files.createFolder(files.getWritablePath() + obsolete);
    // The folder gets a file, so its removal has to cope with one that is not empty.
    files.writeFile(files.getWritablePath() + obsolete + "/old", "old");
    launch();
    // A weak pointer does not keep the layer alive, so it can show below that the layer is gone
    // once the title is reached.
    const WeakPtr<Node> loading = TzSceneMng::getInstance()->getUIScene()->getLoadingLayer();
    EXPECT_TRUE(loading);
    EXPECT_FALSE(files.folderExists(files.getWritablePath() + obsolete));
    EXPECT_EQ(settings.getInt("UserLevelTypeTest"), 3);
    EXPECT_EQ(GorvanSdk::getInstance()->getLevelType(), 3);
    // Either group is right for a new player, so the test accepts both.
    EXPECT_THAT(GorvanSdk::getInstance()->getUserGroup(), AnyOf(1, 2));
    EXPECT_FALSE(GameApplication::getIsLevelAllOpen());
    EXPECT_THAT(files.getSearchPaths().back(), EndsWith("/cache/"));

    const MMainUsedScene* scene = goToTitle();
    EXPECT_TRUE(scene->getMainLayer() && scene->getMHomeLayer());
    EXPECT_FALSE(loading);
    EXPECT_THAT(log.lines(), IsEmpty());
}

TEST_F(Launch, TheJavaSideHearsOfItsStepsInTheirOrder) {
    // The expected order, in which each step occurs once.
    const std::vector<std::string> steps = {"setLogMode",
                                            "remoteConfigFetchAndActivate",
                                            "setGameLaunchFinished",
                                            "getCountryCode",
                                            "initTiktokSDK",
                                            "requestDeviceId",
                                            "setMultipleTouchEnabled",
                                            "GetCacheDir",
                                            "SetBannerOffsetForPosition"};
    // Written before the launch that reads it; it switches on the SDK whose step is in the list.
    overlay.write("app.txt", "version = 3\n[init_sdk]\ntiktok = true");
    launch();
    auto heard = java.calledMethods();
    // Drops calls that are not in the list, so others may come in between. A listed step that is
    // called twice stays and fails the comparison.
    std::erase_if(heard, [&](const std::string& method) { return std::ranges::count(steps, method) == 0; });
    EXPECT_EQ(heard, steps);
}

TEST_F(Launch, ALaterOneKeepsWhatIsStored) {
    // The stored values differ from what a first launch settles on, a level type of 3 and a group
    // of 1 or 2, so a launch that chose anew would show.
    GorvanFile::setPlatformIntForKey("isNewUser_1", 1);
    GorvanFile::setPlatformIntForKey("roll_ring_test", 7);
    settings.setInt("UserLevelTypeTest", 2);
    settings.setBool("vexel_log_key", true);
    settings.setBool("BT_SND_KEY_SOUND_ENABLED", false);
    java.answer("GetCacheDir", "");
    // Read before the launch, to tell afterwards whether a folder was added behind it.
    const std::string lastSearchPath = files.getSearchPaths().back();
    launch();
    EXPECT_EQ(GorvanSdk::getInstance()->getLevelType(), 2);
    EXPECT_EQ(GorvanSdk::getInstance()->getUserGroup(), 7);
    EXPECT_TRUE(GameApplication::getIsLevelAllOpen());
    EXPECT_FALSE(EngineConfig::getSBXAudioEnable());
    EXPECT_EQ(files.getSearchPaths().back(), lastSearchPath);
}

TEST_F(Launch, ItGoesThroughWithoutAnyJavaSide) {
    const LogCapture log;
    // Both classes go before the launch, so no step on the way to the title may rely on them.
    java.remove("common/platform");
    java.remove("org/utils/lib/NativeUtils");
    EXPECT_TRUE(goToTitle()->getMainLayer());
}

TEST_F(Launch, AHundredTripsToTheBackgroundLoseNothing) {
    goToMap();
    // The id is kept because the same voice has to resume each time; a track started anew would
    // have another id.
    const int track = Sound::Shared()->playBackgroundMusic("_main_bgm.mp3");
    const int playedBefore = GorvanFile::getInstance()->getGameTotalTimeSec();
    for (int trip = 1; trip <= 100; ++trip) {
        // Skill and setting change on each trip, so a save that was skipped shows as an old
        // number.
        MPlayerData::getInstance()->setTotalSkill(trip);
        settings.setInt("trips", trip);
        Clock::advance(2);
        app->applicationDidEnterBackground();
        ASSERT_THAT(playingMusic(), IsEmpty());
        settings.reload(); // As if the app were ended here: only what is on disk is left.
        ASSERT_EQ(settings.getInt("trips"), trip);

        // Ten minutes away must not count as play: 100 trips of 2 seconds make 200, while counting
        // the absence would give 60,200.
        Clock::advance(600);
        app->applicationWillEnterForeground();
        app->applicationDidBecomeActive();
        tick();
        ASSERT_THAT(playingMusic(), ElementsAre(Field(&Audio::Voice::id, track)));
    }
    // Asks a new object rather than the shared one that was read at the start. The tolerance of 4
    // leaves room for the ticks.
    EXPECT_NEAR(GorvanFile().getGameTotalTimeSec() - playedBefore, 200, 4);
    EXPECT_THAT(java.calls("SetIsGameMap"), AllOf(SizeIs(100), Each(Arguments{true})));
    // Fetches the player's data again before the check, which expects the value of the last trip.
    MPlayerData::getInstance()->getPlayerData();
    EXPECT_EQ(MPlayerData::getInstance()->getTotalSkill(), 100);
}

TEST_F(Launch, NothingSoundsWhileThePlayerIsAway) {
    // Has to come before the device is opened, since SDL looks at the variable then. The dummy
    // driver needs no sound hardware.
    setenv("SDL_AUDIODRIVER", "dummy", true);
    ASSERT_TRUE(Audio::getInstance()->openDevice());
    goToMap();
    // Mix_Playing counts paused channels too, so something sounds only if more channels play than
    // are paused: one paused channel gives 1 > 1, which is false.
    const auto isSounding = [] { return Mix_Playing(-1) > Mix_Paused(-1); };
    Sound::Shared()->playSoundEffect("youwin.mp3");
    tick();
    EXPECT_TRUE(isSounding());
    app->applicationDidEnterBackground();
    EXPECT_FALSE(isSounding());
    app->applicationWillEnterForeground();
    EXPECT_TRUE(isSounding());
    Audio::getInstance()->closeDevice();
}

TEST_F(Launch, EachValueFromJavaReachesItsOwnPlaceOnTheMainThread) {
    goToTitle();
    const auto* values = VqPlantformController::getInstance();
    // Reads the values in the order in which the natives below set them, so that position and
    // number belong together.
    const auto received = [&] {
        return std::array{values->getHertPowerType(),
                          values->getUnLockMapAnimType(),
                          values->getFbGameOverCount(),
                          values->getShootFeedBack(),
                          MMapData::getInstance()->getBtnCloseOffset(),
                          MapLevelController::getInstance()->getGameLevelType(),
                          AdPromptController::getInstance()->getAdPromptCount(),
                          AdPromptController::getInstance()->getMaxAdPromptNum()};
    };
    const auto before = received();
    // Joined before anything is checked: the calls have returned by then, and the main thread has
    // not ticked yet.
    std::thread([] {
        // Raised before each use, so the natives send 11 to 18. As no number repeats, two values
        // that land in each other's place are noticed.
        int value = 10;
        for (const char* native : {"nativeSetHertPowerType", "nativeSetUnLockMapAnimType", "nativeSetFbGameOverCount",
                                   "nativeSetShootFeedBack", "nativeSetBtnCloseOffset", "nativeSetGameLevelType",
                                   "nativeAdPromptCount", "nativeMaxAdPromptNum"})
            EXPECT_TRUE(java::callNative(native, {++value}));
        for (const char* native :
             {"onBackKeyPressed", "downloadFinished", "nativeOnShareSuccess", "nativeOnLoginSuccess",
              "nativeOnUserFriendNumCallback", "nativeOnUserIconChange", "nativeOnLoadingBackAds"})
            EXPECT_TRUE(java::callNative(native));
        for (const char* native : {"nativeSetAdMobGameLaunchFinished", "nativeSetAdPosGameLaunchFinished",
                                   "nativeGorvanInterstitialAdCallback"})
            EXPECT_TRUE(java::callNative(native, {"text"}));
    }).join();
    // The calls were accepted, but nothing may change until the main thread runs its tick.
    EXPECT_EQ(received(), before);

    tick();
    EXPECT_THAT(received(), ElementsAre(11, 12, 13, 14, 15, 16, 17, 18));
    EXPECT_TRUE(values->getIsGameLaunchCall());
    EXPECT_TRUE(values->isKivInterstitialAdWaitShow());
}
