/*
 * Runs the title screen: reading the scene file leads to setContent, which plays the opening and
 * arms the start button, and a start leads through the title transition towards the map. Two
 * switches, the dot and the developer mode, live in the settings, so they outlast a restart. The
 * corner buttons collect digits until the one for 4 hands them to submitDigits, which compares
 * them with the code in the deployment file. A match stores the developer mode, shows the
 * recording panel and opens all levels.
 */
#include "Classes/Game/Home/MainLayer.h"

#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Home/TitleTransition.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/QCoreBtnScale.h"
#include "Classes/Tool/Sound.h"
#include "engine/base/Device.h"
#include "engine/files/Plist.h"
#include "engine/files/Settings.h"
#include "engine/input/EventDispatcher.h"

using namespace engine;

namespace {

constexpr const char* kDotKey = "UserData_MainLayer_Dot";
constexpr const char* kDeveloperKey = "vexel_log_key";
constexpr const char* kDeploymentFile = "TitleScreen.plist";

bool isDeveloper() {
    return Settings::getInstance()->getBool(kDeveloperKey);
}

// Counts as on until the player first switches it, since a missing key reads as true.
bool isDotOn() {
    return Settings::getInstance()->getBool(kDotKey, true);
}

std::string privacyAddress() {
    return readPlist(kDeploymentFile)["privacyPolicy"].asString();
}

void openPrivacyPolicy() {
    if (Device::current().openUrl)
        Device::current().openUrl(privacyAddress());
}

} // namespace

MainLayer::MainLayer() {
    bindMember("layerWrapper", _wrapper);
    bindMember("sbxQCoreBtn", _startButton);
    bindMember("layerColorScreenRecoed", _developerPanel);
    bindMember("btnScreenRecordState", _recordToggle);
    bindOptionalMember("dot", _dot);
    bindOptionalMember("btnPrivacy", _privacyLink);

    bindControl("onStartClick", &MainLayer::onStartClick);
    bindControl("onExitClick", [] { PromptBoxController::getController()->askToExitAfterAd(); });
    bindControl("onFaceBookClick", [] {});
    bindControl("onPrivacyClick", openPrivacyPolicy);
    bindControl("onDotClick", &MainLayer::onDotClick);
    bindControl("onScreenRecordStateClick", &MainLayer::onScreenRecordStateClick);
    bindControl("onSecretClickLeftBottom", [this] { _digits += '1'; });
    bindControl("onSecretClickRightTop", [this] { _digits += '2'; });
    bindControl("onSecretClickLeftTop", [this] { _digits += '3'; });
    // The 4 closes an entry: left bottom, right top, right bottom submits "124". A code can
    // therefore hold a 4 only as its last digit.
    bindControl("onSecretClickRightBottom", [this] {
        _digits += '4';
        submitDigits();
    });
}

// Null when the scene file yields no layer; setContent runs only on one that was read.
MainLayer* MainLayer::LoadFromSBXI() {
    SetBannerOffsetForPosition("101");
    auto* title = SceneFile("MainLayer").read<MainLayer>();
    if (title)
        title->setContent();
    return title;
}

void MainLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    statisticsLevelForFirstAndNoUm("0.1b");
    // Read now, the transitions' files are parsed by the time they are needed.
    QCoreLayer::Layer("OpenDance");
    CreateBubbleItem::LoadFromSBXI("CloudEffect");

    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
    showRecordState();
    screen::setVisible(_developerPanel, isDeveloper());
    screen::setVisible(_privacyLink, !privacyAddress().empty());
    CoreFunc::swallowTouches(this);
    setKeyboardEnabled(true);
}

void MainLayer::setContent() {
    screen::play(this, "open");
    if (_startButton) {
        _startButton->setButtonCallback([this](Ref* button, ControlEvent) {
            // Disabled before the start runs, so that a second tap during the transition does not
            // start the game again.
            screen::setEnabled(button, false);
            onStartClick();
        });
    }
    showDot();
}

void MainLayer::onExit() {
    QCoreLayer::onExit();
    setAccelerometerEnabled(false);
}

// The question about leaving comes only while the dispatcher does not block this layer.
void MainLayer::onKeyReleased(KeyEvent& key) {
    if (screen::isPhoneKey(key) && !EventDispatcher::getInstance()->isBlocked(this))
        PromptBoxController::getController()->OpenExitWarnBlock();
}

void MainLayer::onStartClick() {
    Sound::Shared()->stopBackgroundMusic();
    Sound::Shared()->playBackgroundMusic("_main_bgm.mp3");
    if (isDeveloper())
        GameApplication::setIsLevelAllOpen(true);
    // A half entered code is dropped here and does not run into a later one.
    _digits.clear();
    MapLevelController::getInstance()->setIsLevelStart(true);

    // Keeps the layer alive until this method returns, even if the transition takes it out of the
    // parent handed over here.
    const RefPtr<MainLayer> held = this;
    startTitleTransition(getParent());
}

void MainLayer::toOneLevel() {
    GameModelController::getInstance()->newGameModel();
    GameModelController::getInstance()->setLevel(0);
    Sound::Shared()->playBackgroundMusic("_BGM_island_1.mp3");
    TzSceneMng::getInstance()->startMainGame();
}

void MainLayer::showDot() {
    screen::play(_dot, isDotOn() ? "ok" : "no");
}

void MainLayer::onDotClick() {
    Settings::getInstance()->setBool(kDotKey, !isDotOn());
    showDot();
}

void MainLayer::showRecordState() {
    const ScreenRecordController* recorder = ScreenRecordController::getInstance();
    if (recorder->isPlayingBack())
        screen::setTitle(_recordToggle, "屏幕播放模式");
    else if (recorder->isRecording())
        screen::setTitle(_recordToggle, "屏幕录制模式");
}

// Flips between recording and playback. In any other state neither branch runs, and the caption
// stays as it is too.
void MainLayer::onScreenRecordStateClick() {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    if (recorder->isPlayingBack())
        recorder->setScreenRecordState(ScreenRecordState::Record);
    else if (recorder->isRecording())
        recorder->setScreenRecordState(ScreenRecordState::Playback);
    showRecordState();
}

void MainLayer::submitDigits() {
    // Emptied before the check, so that a wrong entry leaves nothing in front of the next one.
    const std::string entered = std::exchange(_digits, {});
    if (isDeveloper() || entered != readPlist(kDeploymentFile)["developerCode"].asString())
        return;
    GameApplication::setIsLevelAllOpen(true);
    Settings::getInstance()->setBool(kDeveloperKey, true);
    screen::setVisible(_developerPanel, true);
}
