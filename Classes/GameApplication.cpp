/*
 * Starts the game and carries the app's lifecycle to drawing, sound, settings and the SDK. The
 * launch runs through applicationDidFinishLaunching in a fixed order: engine and scene reader,
 * save location, SDK, search paths and sound, view, and at last the scenes. Later steps lean on
 * earlier ones, so a new step must be placed by what it reads. Going to the background and coming
 * back are a pair, as are the opening and closing of an interstitial, and both pairs pause and
 * resume the same background music.
 */
#include "Classes/GameApplication.h"

#include "Classes/AdController.h"
#include "Classes/CloudSave/SaveProgressDelegateImpl.h"
#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/Game/Controller/LevelReport.h"
#include "Classes/Game/GamePower/GamePowerLuckCell.h"
#include "Classes/Game/GamePower/GamePowerLuckLayer.h"
#include "Classes/Game/GameUI/MGameRestartLayer.h"
#include "Classes/Game/Guide/GuideFingerLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/Setting/EvaluateButton.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/BigFile.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/GameLocalizer.h"
#include "Classes/Tool/GetText.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/QCoreLayer.h"
#include "Classes/Tool/SceneAds.h"
#include "Classes/Tool/Sound.h"
#include "Classes/VqPlantformController.h"
#include "engine/audio/Audio.h"
#include "engine/base/Clock.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Random.h"
#include "engine/files/Settings.h"
#include "engine/scene/Director.h"
#include "engine/scene/View.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanIconAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanTableViewAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "nimbrel/script/agent/trovikBtLoader.h"
#include "nimbrel/script/host/BTManger.h"

using namespace engine;

namespace {

bool allLevelsOpen = false;

void removeObsoleteData() {
    auto* files = FileUtils::getInstance();
    // The folder lies under the writable path, so this has to run after DataSave has settled where
    // that path leads.
    files->removeFolder(files->getWritablePath() + "Bubble_tollwick_5");
    Settings::getInstance()->setString("adwls_w9", "");
}

void setEngineSwitches() {
    EngineConfig::setSBXParticleUseEmitrate(true);
    EngineConfig::setIgnoreSBXPath(true);
    EngineConfig::setParticleVisibleReset(true);
    EngineConfig::setDefaultEmptyPic("_NoImage.png");
    EngineConfig::setAndroidMp3ReplaceOgg(true);
    EngineConfig::setParticleUpdateOptimize(true);
}

/// The screens that other screens' files embed.
void shareScreens() {
    // A scene file that embeds one of these finds its loader by the name given here, so the names
    // must match those in the files and be registered before the first such file is read.
    QCoreLayer::addSharedLoader("GamePowerLuckLayer", GamePowerLuckLayerLoader::create);
    QCoreLayer::addSharedLoader("GamePowerLuckCell", GamePowerLuckCellLoader::create);
    QCoreLayer::addSharedLoader("GuideFingerLayer", GuideFingerLayerLoader::create);
    QCoreLayer::addSharedLoader("MGameRestartLayer", MGameRestartLayerLoader::create);
    QCoreLayer::addSharedLoader("EvaluateButton", EvaluateButtonLoader::create);
}

/// Which set of level files this player gets.
int settleLevelType() {
    auto* user = AdController::getInstance();
    auto* map = MapLevelController::getInstance();
    // The draw comes before the type is read. A type of 0 leaves the map's own type in force,
    // while a 3, say, is handed to the map first; the answer is read back from the map in both
    // cases.
    user->randomUserLevelType();
    if (user->getUserLevelType() != 0)
        map->setGameLevelType(user->getUserLevelType());
    return map->getGameLevelType();
}

void searchCacheFolder() {
    // Without this check an empty answer would add "/" as a search path. A folder "/data/cache" is
    // added as "/data/cache/".
    if (const std::string folder = GetCacheDir(); !folder.empty())
        FileUtils::getInstance()->addSearchPath(folder + "/");
}

void openView() {
    auto* director = Director::getInstance();
    if (!director->getView())
        director->setView(View::create("Bubble"));
    // 1.0f / 60 is about 0.0167 seconds a frame, or 60 frames a second; with 1 / 60 the integer
    // division would give 0.
    director->setAnimationInterval(1.0f / 60);
    director->getView()->setDesignResolutionSize({CoreFunc::kDesignWidth, CoreFunc::kDesignHeight});
}

} // namespace

void GameApplication::setIsLevelAllOpen(bool open) {
    allLevelsOpen = open;
}

bool GameApplication::getIsLevelAllOpen() {
    return allLevelsOpen;
}

void GameApplication::prepareEngine() {
    // Made once and never deleted, so a second call installs the same localizer again.
    static const auto* localizer = new GameLocalizer;
    setEngineSwitches();
    behaviac::trovikBtLoader::addMetaToKivLader();
    BigFile::getInstance();
    Localizer::install(localizer);
    shareScreens();
}

bool GameApplication::applicationDidFinishLaunching() {
    becomeMainThread();
    // Before any file is read, for it may be packed.
    prepareEngine();
    // Before anything touches a save, for it decides where the writable path leads.
    DataSave::getInstance();
    removeObsoleteData();
    startSdk();

    ScreenRecordController::getInstance()->setScreenRecordState(ScreenRecordState::Record);
    Random::seedShared(Clock::now());
    // The stored flag can only switch this on; a false one leaves the switch as it is.
    if (CoreFunc::getUserDataBool("vexel_log_key"))
        setIsLevelAllOpen(true);
    // After the SDK, whose patches may bring newer texts.
    GetText::Shared()->updateSearchPaths();
    searchCacheFolder();
    // The player's effects switch must be known before the first timeline makes a sound.
    Sound::Shared();

    openView();
    SaveProgressModule::getInstance()->checkLoginStatus();
    levelReport::sendWin();
    BTManger::getInstance()->startGame();
    TzSceneMng::getInstance()->startGame();
    return true;
}

void GameApplication::startSdk() {
    auto* sdk = GorvanSdk::getInstance();
    sdk->setLogMode(false);
    // The save delegate, the resume page and the ad implementation are set before init, so they
    // are in place for whatever it sets off.
    SaveProgressModule::getInstance()->init(std::make_unique<SaveProgressDelegateImpl>());
    ad::AdUtils::shared()->setOnResumePage("OnResume");
    kivprotocol::KivAd::getInstance()->setKivAdImpl(std::make_shared<SceneAds>());

    const int levelType = settleLevelType();
    const int userGroup = GorvanTool::getABTestForFirstLaunchRandom("roll_ring_test", 1, 2);
    GorvanPlatform::setReturnIntSpareListForIndex(0, userGroup);
    sdk->init(this, levelType, userGroup);

    GorvanIconAdController::getInstance()->init("160");
    GorvanTableViewAdController::getInstance()->init("162");
    sdk->requestDeviceId();
    GorvanPlatform::setMultipleTouchEnabled(false);
}

// Drawing and sound stop before the SDK is told, and the flush comes last, so that settings
// written by the steps before it are stored too.
void GameApplication::applicationDidEnterBackground() {
    Director::getInstance()->stopAnimation();
    Sound::Shared()->pauseBackgroundMusic();
    Audio::getInstance()->setSuspended(true);
    GorvanSdk::getInstance()->enterBackground();
    // The system may end an app in the background without another word.
    Settings::getInstance()->flushAndWait();
}

void GameApplication::applicationWillEnterForeground() {
    becomeMainThread();
    Director::getInstance()->startAnimation();
    // The audio engine is released before the music resumes, the reverse of the order on the way
    // to the background.
    Audio::getInstance()->setSuspended(false);
    Sound::Shared()->resumeBackgroundMusic();
    // True when no game scene exists, that is, outside a level; set before the SDK hears of the
    // return.
    SetIsGameMap(TzSceneMng::getInstance()->getGameScene() == nullptr);
    GorvanSdk::getInstance()->enterForeground();
}

void GameApplication::applicationDidBecomeActive() {
    GorvanSdk::getInstance()->becomeActive();
}

void GameApplication::gorvanInterstitialAdCallback(const std::string& position) {
    // The position is captured by value, for the reference may be gone when the main thread runs
    // the call.
    runOnMainThread([position] { VqPlantformController::getInstance()->kivInterstitialAdCallback(position); });
}

void GameApplication::gorvanInterstitialAdOpen() {
    // Until gorvanInterstitialAdClose or a return to the foreground, nothing in this class resumes
    // the music.
    Sound::Shared()->pauseBackgroundMusic();
}

void GameApplication::gorvanInterstitialAdClose() {
    Sound::Shared()->resumeBackgroundMusic();
}

void GameApplication::bannerFirstShowCallback() {
    log::info("bannerTest_firstShow");
}

long StartTime() {
    return Clock::processorTicks();
}

long EndTime(char*, long) {
    return Clock::processorTicks();
}
