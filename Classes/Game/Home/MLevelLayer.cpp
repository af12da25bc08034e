/*
 * Runs the dialog in which a level is started. Content is set for one level, counted from 0, and
 * its stars choose both the opening and the closing timeline. A start passes the checks for
 * network, lives and replay data before the dialog closes and the game scene begins. Early taps
 * are caught by a shield and replayed once the dialog stands. The replay panel keeps no state of
 * its own: it reads the recorder again after every change.
 */
#include "Classes/Game/Home/MLevelLayer.h"

#include "Classes/Game/GamePower/GamePowerLuckLayer.h"
#include "Classes/Game/Guide/GuideFingerLayer.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Home/LifeClock.h"
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/GetText.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/NotificationCenter.h"
#include "engine/base/Strings.h"
#include "engine/input/EventDispatcher.h"
#include "engine/text/Label.h"
#include "engine/ui/ControlButton.h"

#include <array>

using namespace engine;

namespace {

/// Up to here a finger points at the start button of the newest level.
constexpr int kLastGuidedLevel = 5;
constexpr float kFingerSeconds = 1.0f / 3;
/// The most that the two clicks of a double click lie apart.
constexpr float kDoubleClickSeconds = 0.5f;
constexpr float kDoubleClickDistance = 32;
constexpr int kShieldZ = 1000;
/// Of no real finger.
constexpr int kPassedTouchId = -1;

// Modes 0 to 3 have a title; a negative mode or one from 4 on gets none instead of reading outside
// the array.
std::string filterTitle(int mode) {
    constexpr std::array kTitles{"所有玩家模式", "成功玩家模式", "失败玩家模式", "退出玩家模式"};
    return mode >= 0 && mode < std::ssize(kTitles) ? kTitles[mode] : "";
}

// Two tracks take turns: level 4 plays number 1, level 7 number 2.
void playLevelMusic(int level) {
    Sound::Shared()->playBackgroundMusic(format("_BGM_island_%d.mp3", level % 2 + 1));
}

} // namespace

MLevelLayer::MLevelLayer() {
    bindWrapper("m_pLyWrapper");
    bindMember("lbLevel", _levelLabel);
    bindMember("sbxGamePowerLuckLayer", _luckyBox);
    bindOptionalMember("sbxGuideFinger", _guideFinger);
    bindMember("Node_Finger", _finger);
    bindMember("nodeScreenRecord", _replayPanel);
    bindMember("btnRecordType", _replayFilter);
    bindMember("btnRecordSpeed", _replaySpeed);
    bindMember("lbCurUser", _replayCaption);

    bindControl("onStartClick", &MLevelLayer::onStartClick);
    bindControl("onCloseClick", &MLevelLayer::playCloseAnim);
    bindControl("onHelpClick", [] {});
    bindControl("onLoadStartClick", &MLevelLayer::onLoadStartClick);
    bindControl("onLastStartClick", [this] { replayRecord(ScreenRecordController::kPrevious); });
    bindControl("onNextStartClick", [this] { replayRecord(ScreenRecordController::kNext); });
    bindControl("onRecordTypeClick", &MLevelLayer::onRecordTypeClick);
    bindControl("onRecordSpeedClick", &MLevelLayer::onRecordSpeedClick);
}

MLevelLayer* MLevelLayer::Layer() {
    return SceneFile("MLevelLayer").read<MLevelLayer>();
}

void MLevelLayer::onLoaded() {
    holdEarlyTaps();
}

/// The second click of a double click on the map would start the level before the player has seen which it is. Any
/// other early tap counts as soon as the dialog stands.
void MLevelLayer::holdEarlyTaps() {
    TouchListener* listener = TouchListener::create();
    listener->swallowsTouches = true;
    // Touches are taken only until the dialog stands. After that the shield stays as a child but
    // lets everything through to the buttons.
    listener->onBegan = [this](Touch*) { return !_stands; };
    listener->onEnded = [this](Touch* touch) {
        // A tap within 32 units of the click that opened the dialog is taken for the second half
        // of a double click and dropped.
        if (_openingClick && _openingClick->distance(touch->getLocation()) < kDoubleClickDistance)
            return;
        // A later tap replaces an earlier one, so at most one is passed on.
        _earlyTap = *touch;
        // The finger went down early but was lifted only after the timer had run. The timer found
        // no tap to pass on, so it is done here.
        if (_stands)
            passEarlyTap();
    };
    Node* shield = Node::create();
    shield->addListener(listener);
    shield->runAction(act::after(kDoubleClickSeconds, [this] {
        // Has to come before the tap is passed on, or the shield would catch that tap as well and
        // store it again.
        _stands = true;
        passEarlyTap();
    }));
    addChild(shield, kShieldZ);
}

void MLevelLayer::passEarlyTap() {
    // Emptied while it is read, so that the same tap cannot be played twice.
    const auto tap = std::exchange(_earlyTap, std::nullopt);
    if (!tap || isClosing())
        return;
    // Played as a full touch, from where it began to where it ended, so the control beneath reacts
    // as it would to a real finger.
    EventDispatcher::getInstance()->touchBegan(tap->getStartLocation(), kPassedTouchId);
    EventDispatcher::getInstance()->touchEnded(tap->getLocation(), kPassedTouchId);
}

void MLevelLayer::onEnter() {
    Dialog::onEnter();
    SetBannerOffsetForPosition("102");
    // Listeners can refresh their countdown at once instead of waiting for the next second.
    NotificationCenter::getInstance()->post(lifeClock::kTickNotification);
}

void MLevelLayer::setContent(int level) {
    MPlayerData* player = MPlayerData::getInstance();
    player->setCurSkill(0);
    // The map scrolls to this level when it is next entered from the title screen.
    player->setLastEnterLevel(level);

    _level = level;
    // Kept for the closing: a dialog opened with "star2" closes with "star2_close".
    _stars = player->getUserLevel(level)->getStars();
    screen::play(this, format("star%d", _stars));
    screen::setNumber(_levelLabel, level + 1);
    // Only on the newest level, and only for 0 to 5, which the player sees as 1 to 6.
    screen::setVisible(_finger, level == player->getLastLevel() && level <= kLastGuidedLevel);
    if (_luckyBox)
        _luckyBox->setContent(level);
    showReplayPanel();
}

void MLevelLayer::onStartClick(Ref*, ControlEvent) {
    if (!_startEnabled)
        return;
    // The warning is left for players outside story mode who have neither network nor lives.
    // Offline with a life left one may play, and online without one the next method offers hearts.
    if (screen::isStoryMode() || IsNetwork() || MPlayerData::getInstance()->getLife() != 0)
        openGame();
    else
        PromptBoxController::getController()->openWarnLayer(GetText::Shared()->getStr(lifeClock::kNoNetworkText));
}

void MLevelLayer::openGame() {
    const MPlayerData* player = MPlayerData::getInstance();
    if (!screen::isStoryMode() && player->getLife() < 1) {
        HertController::getInstance()->openHeartVideoLayer();
        return;
    }
    // Tested before the music and the scene change, so that a missing record leaves the dialog
    // open and usable.
    if (ScreenRecordController::getInstance()->isPlayingBack() && !loadReplay())
        return;
    if (player->getLastLevel() != 0)
        playLevelMusic(player->getLastLevel());
    enterLevel();
}

// Recordings count levels from 1, hence the added one. Nothing is parsed when there is no record,
// and the recorder keeps what it had.
bool MLevelLayer::loadReplay() const {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    const std::string record = recorder->getCurUserLevelData(_level + 1);
    if (!record.empty())
        recorder->parseScreenRecordData(record);
    return !record.empty();
}

void MLevelLayer::enterLevel() {
    // From here on further clicks on the start button are ignored while the dialog closes.
    _startEnabled = false;
    if (MHomeLayer* home = screen::home())
        home->endNextLogic();
    playCloseAnim();
    TzSceneMng::getInstance()->startScene(TzSceneMng::kTargetGame);
}

void MLevelLayer::playCloseAnim() {
    closeWith(format("star%d_close", _stars), [] { MapLevelController::getInstance()->closeLevelLayerFinished(); });
}

// The finger may have been hidden with the content, so it is shown first and then grows from
// nothing to full size in a third of a second.
void MLevelLayer::showGuideFingerLayer() {
    if (!_finger)
        return;
    _finger->setVisible(true);
    _finger->setScale(0);
    _finger->runAction(act::scaleTo(kFingerSeconds, 1));
}

// Titles and caption are written even while the panel is hidden.
void MLevelLayer::showReplayPanel() {
    const ScreenRecordController* recorder = ScreenRecordController::getInstance();
    screen::setVisible(_replayPanel, recorder->isPlayingBack());
    screen::setTitle(_replayFilter, filterTitle(recorder->getRecordPlayMode()));
    screen::setTitle(_replaySpeed, format("速度: x%d", recorder->getRecordPlaySpeed()));
    screen::setText(_replayCaption, recorder->getCurUserInfoForLevelPlist(_level + 1));
}

void MLevelLayer::onLoadStartClick() {
    ScreenRecordController::getInstance()->loadLevelPlist(_level + 1);
    showReplayPanel();
}

// Goes straight into the level when a record is found, past the checks for network and lives.
// Otherwise only the panel changes and the dialog stays.
void MLevelLayer::replayRecord(int direction) {
    const bool found = ScreenRecordController::getInstance()->parseScreenRecordDataForLevelList(
        direction, MapLevelController::getInstance()->getGameLevelType(), _level + 1);
    showReplayPanel();
    if (found) {
        playLevelMusic(_level);
        enterLevel();
    }
}

// The recorder holds the mode, so the panel has to be redrawn to show the new one.
void MLevelLayer::onRecordTypeClick() {
    ScreenRecordController::getInstance()->changeRecordPlayMode();
    showReplayPanel();
}

void MLevelLayer::onRecordSpeedClick() {
    ScreenRecordController::getInstance()->changeRecordPlaySpeed();
    showReplayPanel();
}
