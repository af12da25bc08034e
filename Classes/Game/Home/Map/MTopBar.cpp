/*
 * Runs the bar at the top of the map and keeps its lives counter current. Entering the scene
 * subscribes to player changes, refreshes everything and starts a one-second timer; leaving drops
 * the subscription. The counter is a guest that can be lent to the level dialog or another parent
 * and brought home again, so the other methods reach it through a weak pointer and not through the
 * bar's children.
 */
#include "Classes/Game/Home/Map/MTopBar.h"

#include "Classes/Game/Home/LifeValueNode.h"
#include "Classes/Game/Home/LifeValueNode2.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/QCoreBtn.h"
#include "engine/base/NotificationCenter.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/text/Label.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/GorvanServerConfig.h"

using namespace engine;

MTopBar::MTopBar() {
    bindMember("sbxLifeValue", _counter);
    bindMember("Node_Hert", _counterHome);
    bindMember("m_anim", _addEffect);
    bindOptionalMember("btnLuckyBox", _heartBox);
    bindMember("sbxVersionUpdateCell", _updateButton);
    bindMember("nodeAllUser", _replayPanel);
    bindMember("lbAllUserInfo", _replayText);

    bindControl("onLifeAddClick", &MTopBar::onLifeAddClick);
    bindControl("onSettingClick", [] { MSettingController::getController()->openViewUI(); });
    bindControl("onNextUserClick", [this] { showRecordedUser(ScreenRecordController::kNext); });
    bindControl("onLastUserClick", [this] { showRecordedUser(ScreenRecordController::kPrevious); });
    unbindControl("onButtonClick");
}

void MTopBar::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    // The callback is set only on a button that the scene file supplied, which is why
    // `onUpdateCellClick` can use the button without a null test.
    if (_updateButton)
        _updateButton->setButtonCallback([this](Ref*, ControlEvent) { onUpdateCellClick(); });
    smartScale();
}

void MTopBar::smartScale() {
    CoreFunc::SmartScaleHeightNoContentSize(_updateButton);
}

void MTopBar::setAnimManager(const Players& players) {
    QCoreLayer::setAnimManager(players);
    // Done after the base call, so that in story mode a counter of this form ends up without an
    // animation manager whatever the base has handed out.
    if (LifeValueNode* counter = getLifeValueNode(); counter && screen::isStoryMode())
        counter->setAnimationManager(nullptr);
}

void MTopBar::onEnter() {
    QCoreLayer::onEnter();
    // The handler captures this bar, so the subscription must be paired with the removal in
    // `onExit`, under the same target and name.
    NotificationCenter::getInstance()->addObserver(this, MPlayerData::kInfoUpdateNotification,
                                                   [this](const Notification&) { updateInfo(); });
    playEnterAnim();
    screen::setVisible(_updateButton, GorvanServerConfig::getInstance()->isGameUpdatePrompt());
}

void MTopBar::onExit() {
    QCoreLayer::onExit();
    NotificationCenter::getInstance()->removeObserver(this, MPlayerData::kInfoUpdateNotification);
}

LifeValueNode* MTopBar::getLifeValueNode() const {
    return dynamic_cast<LifeValueNode*>(_counter.get());
}

LifeValueNode2* MTopBar::getLifeValueNode2() const {
    return dynamic_cast<LifeValueNode2*>(_counter.get());
}

Vec2 MTopBar::getCounterCenter() const {
    // Without a counter the bar's own position stands in, so callers always get a usable point.
    return _counter ? _counter->convertToWorldSpace(_counter->getContentSize().center()) : getWorldPosition();
}

// The given parent counts only for `kIntoParent`; the two other places replace it with their own.
// An unknown place leaves the counter where it is, as does a missing parent, for instance when
// there is no level dialog.
void MTopBar::changeToLevelLayer(int place, Node* parent) {
    if (place == kHome)
        parent = _counterHome;
    else if (place == kOntoLevelDialog)
        parent = MapLevelController::getInstance()->getMLevelLayer();
    else if (place != kIntoParent)
        return;
    if (!_counter || !parent)
        return;
    // Must be read before the move, because afterwards the same local position would mean another
    // point on screen. A counter at world (300, 900) put under a parent whose origin is at (100,
    // 200), unscaled, gets the local position (200, 700).
    const Vec2 onScreen = _counter->getWorldPosition();
    screen::moveTo(_counter, parent, place == kIntoParent ? 1 : 0);
    _counter->setPosition(parent->convertToNodeSpace(onScreen));
}

void MTopBar::updateTime(float) {
    if (_counter)
        _counter->updateTime();
}

void MTopBar::updateInfo() {
    if (_counter)
        _counter->updateInfo();
    // With all lives there, its hearts would be lost.
    screen::setVisible(_heartBox, MPlayerData::getInstance()->getLife() < MPlayerData::kMaxLife);
}

void MTopBar::playEnterAnim() {
    // Both refreshes run at once, so the bar doesn't show old values until the first tick of the
    // timer a second later.
    updateTime();
    updateInfo();
    schedule(&MTopBar::updateTime, Timing::every(1));
    screen::setVisible(_replayPanel, ScreenRecordController::getInstance()->isPlayingBack());
}

void MTopBar::playAddAnim() {
    // Restarts the particles from the beginning, even if an earlier burst is still running.
    if (_addEffect)
        _addEffect->resetSystem();
    screen::play(this, "add");
}

void MTopBar::onLifeAddClick() {
    MPlayerData::getInstance()->addLifeLayer();
}

void MTopBar::onUpdateCellClick() {
    _updateButton->ResetButton();
    GorvanServerConfig::getInstance()->gameUpdateToStore();
}

void MTopBar::showRecordedUser(int direction) {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    // This step moves the recorder to the neighbouring user, so it has to come before the text is
    // read from the same recorder.
    recorder->parseScreenRecordDataForUserList(direction, MapLevelController::getInstance()->getGameLevelType());
    screen::setText(_replayText, recorder->getAllUserInfoForUserPlist());
}
