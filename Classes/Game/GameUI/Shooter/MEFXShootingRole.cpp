/*
 * Turns touches into an aim for the launcher and moves the shooter's parts and costume to match.
 * When the scene file has loaded, missing places are replaced, the pivot's world position becomes
 * the shared launch point, and the launcher and costume are added. While aiming, moveSlingshot
 * takes its target from the touch or from a recording and hands it to the launcher, which traces
 * the path and owns the question of which bubble is loaded. Cannon, arms, costume and swap button
 * may be absent, so they are checked before use.
 */
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/CosPlayRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/Role.h"
#include "Classes/Game/GameUI/Shooter/RoleAnim.h"
#include "Classes/Game/GameUI/Shooter/ShootLabelEffect.h"
#include "Classes/Game/Guide/GuideFingerLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

namespace {

/// Degrees to either side of straight up.
constexpr float kWidestAim = 80;
// Marks the turn back to upright, so that aiming can stop that action alone.
constexpr int kReturnTag = 21;
/// Below the bubbles of the board.
constexpr int kFlyingShotZ = -5;
constexpr int kCostumeNumber = 1;

} // namespace

MEFXShootingRole::MEFXShootingRole() {
    bindMember("spShooter", _figure);
    bindMember("nodeTouch", _pivot);
    bindMember("nodeFloorShoot", _floor);
    bindMember("spBubble1", _place1);
    bindMember("spBubble2", _place2);
    bindMember("RoleNode", _costumeHolder);
    bindMember("sbxRole", _arms);
    bindMember("sbxCannon", _cannon);
    bindMember("btnChange", _swapButton);
    bindMember("sbxGuideFinger", _guideFinger);
    bindMember("sbxShootLabelEffect", _shotLabel);
    bindControl("onBtnChangeClicked", &MEFXShootingRole::onBtnChangeClicked);
}

MEFXShootingRole* MEFXShootingRole::Layer() {
    return screen::readOrBare<MEFXShootingRole>(SceneFile("ShooterCrossbow")
                                                    .with<Role>("Role")
                                                    .with<RoleAnim>("RoleAnim")
                                                    .with<ShootLabelEffect>("ShootLabelEffect"));
}

void MEFXShootingRole::onNodeLoaded(Node* node, nimbrel::NodeLoader* loader) {
    QCoreLayer::onNodeLoaded(node, loader);
    // This has to come first: the pivot is read next and addShootLayer uses the floor, neither
    // with a check for null.
    standInForMissingPlaces();
    // AimBounds and AimField read the same static as the launch point, so it must be set before a
    // shot is traced.
    GameCenterController::Origin = _pivot->getWorldPosition();
    addShootLayer();
    addRole();
    screen::setVisible(_guideFinger, false);
    // The loaded bubble hangs on the pivot and should fade along with it.
    _pivot->setCascadeOpacityEnabled(true);
    setSwapEnabled(false);
    // A drag may begin on the button, too.
    if (_swapButton)
        _swapButton->setSwallowsTouches(false);
}

/// The launcher cannot work without these; the rest of the scene file is looks.
void MEFXShootingRole::standInForMissingPlaces() {
    const auto ensure = [this](WeakPtr<Node>& place, const Vec2& position) {
        if (place)
            return;
        // The member is only a weak reference; it is addChild below that keeps the new node alive.
        place = Node::create();
        place->setPosition(position);
        addChild(place);
    };
    ensure(_floor, {0, 0});
    ensure(_figure, {0, 0});
    ensure(_pivot, {320, 230});
    ensure(_place1, {240, 150});
    ensure(_place2, {170, 150});
}

void MEFXShootingRole::addShootLayer() {
    _launcher = MShooterLayer::Layer(this);
    _floor->addChild(_launcher);
}

void MEFXShootingRole::addRole() {
    // Without a holder no costume is made and _costume stays null, which is why win and
    // playCosPlayRoleAnim test it.
    if (!_costumeHolder)
        return;
    _costume = CosPlayRole::LoadFromSBXI(kCostumeNumber, CosPlayRole::kNormal);
    screen::addTo(_costumeHolder, _costume);
}

MShooterLayer* MEFXShootingRole::getShooterLayer() const {
    return _launcher;
}

Vec2 MEFXShootingRole::getBubble1Position() const {
    return _place1->getPosition();
}

Vec2 MEFXShootingRole::getBubble2Position() const {
    return _place2->getPosition();
}

GuideFingerLayer* MEFXShootingRole::getGuideFinger() const {
    return _guideFinger;
}

void MEFXShootingRole::setSwapEnabled(bool enabled) {
    screen::setEnabled(_swapButton, enabled);
}

void MEFXShootingRole::onBtnChangeClicked() {
    const MBubble* loaded = _launcher->getShootBubble();
    // A press that is turned down here leaves the guide finger showing. At a step number of 1
    // there is no swap either, but the finger is hidden.
    if (!_launcher->isReady() || !loaded || loaded->isSpecial())
        return;
    if (screen::game()->getStepNum() != 1) {
        _launcher->swithBubble();
        _launcher->showBubbleLight();
        screen::game()->setNoChange(false);
    }
    screen::setVisible(_guideFinger, false);
}

bool MEFXShootingRole::isOnSwapButton(const Touch& touch) const {
    // Both the start of the touch and its present point must lie on the button, so a drag that
    // merely crosses it goes on aiming.
    return _swapButton && _swapButton->containsWorldPoint(touch.getStartLocation()) &&
           _swapButton->containsWorldPoint(touch.getLocation());
}

// Absent parts leave null entries, which callers must skip. The pivot is among the parts, so the
// loaded bubble turns with them.
std::array<Node*, 4> MEFXShootingRole::turningParts() const {
    return {_arms ? _arms->getGun() : nullptr, _arms ? _arms->getGun2() : nullptr, _cannon, _pivot};
}

bool MEFXShootingRole::moveSlingshot(Touch* touch, bool) {
    // During playback the touch is ignored. The recorded start replaces the shared launch point
    // and the recorded end becomes the target, while the figure's parts are not turned. Without a
    // current step the aim stays as it was.
    if (const auto* recorder = ScreenRecordController::getInstance(); recorder->isPlayingBack()) {
        if (!recorder->hasCurrentStep())
            return false;
        GameCenterController::Origin = recorder->getStepDataAimLineStartPoint();
        _launcher->updateCollimation(recorder->getStepDataAimLineEndPoint());
        return true;
    }
    if (!touch)
        return false;

    const Vec2 pivot = _pivot->getWorldPosition();
    const float angle = CoreFunc::getAngleForPiont(pivot, touch->getLocation());
    // An angle of 80 still aims and one of 81 does not. A touch level with the pivot or below it
    // is refused whatever its angle.
    if (std::abs(angle) > kWidestAim || touch->getLocation().y <= pivot.y || isOnSwapButton(*touch)) {
        leaveAimRange();
        return false;
    }

    _outOfRange = false;
    for (Node* part : turningParts()) {
        if (part) {
            // A return begun by playShootAnim may still be waiting or running, and would turn the
            // part away from the aim again.
            part->stopAllActionsByTag(kReturnTag);
            part->setRotation(angle);
        }
    }
    // A record keeps whole points; aiming at those makes a replay take the very same path.
    const Vec2 target = CoreFunc::ConvertToSmartScaleSpace(touch->getLocation());
    _launcher->updateCollimation({std::round(target.x), std::round(target.y)});
    return true;
}

void MEFXShootingRole::leaveAimRange() {
    _launcher->clearPropsEffect();
    // Only the first touch out of range starts the return; otherwise each further move of the
    // finger would begin the 0.1 second turn anew.
    if (!std::exchange(_outOfRange, true))
        playShootAnim(true);
    _launcher->clearPath();
}

void MEFXShootingRole::playShootAnim(bool now) {
    for (Node* part : turningParts()) {
        if (!part)
            continue;
        // With the earlier return stopped, a part has at most one, and an immediate call replaces
        // one still waiting out its half second.
        part->stopAllActionsByTag(kReturnTag);
        part->runAction(act::tagged(kReturnTag, act::sequence({act::delay(now ? 0 : 0.5f), act::rotateTo(0.1f, 0)})));
    }
}

bool MEFXShootingRole::getIsFlying() const {
    return _flying || _launcher->isFlying();
}

// After a call with false, getIsFlying can still answer true, since the launcher's own shot counts
// as well.
void MEFXShootingRole::setIsFlying(bool flying) {
    _flying = flying;
    _launcher->setIsReady(!flying);
}

void MEFXShootingRole::toShootActionBubble() {
    MBubble* bubble = _launcher->getShootActionBubble();
    // A bubble that already has a parent is left where it is, so a repeated call does not pull it
    // back to the pivot.
    if (!bubble || bubble->getParent() || !stage::gameLayer())
        return;
    Node* boardSpace = stage::gameLayer()->getRotationLayer();
    bubble->toOtherLayer(boardSpace, kFlyingShotZ);
    // Positions count in the parent's space, and the board's layer may be turned, so the pivot's
    // world point is converted to let the bubble set out from where it was held.
    bubble->setPosition(boardSpace->convertToNodeSpace(_pivot->getWorldPosition()));
}

void MEFXShootingRole::playInAnimFinished() {
    GameCenterController::getInstance()->beginLevel();
    if (stage::scene())
        stage::scene()->showGameTips();
    // Scheduled after beginLevel, so that the launcher's first update from here finds the level
    // begun.
    _launcher->scheduleUpdate();
    _launcher->showBubbleLight();
}

void MEFXShootingRole::moveActionFinished() {
    // If the swap power counts as used, the loaded bubble and the first waiting one keep their
    // scale. Otherwise they are shrunk to nothing before grow gets them. The announcement follows
    // either way.
    if (!screen::game()->isUsedPower(power::kSwap)) {
        for (MBubble* bubble : {_launcher->getShootBubble(), _launcher->getPre1()}) {
            if (bubble)
                bubble->setScale(0);
            grow(bubble);
        }
    }
    GameCenterController::getInstance()->announceLevelStart();
}

void MEFXShootingRole::shoot() {
    // The element type is spelled out because the two members are weak pointers to different
    // classes, from which no common type can be deduced.
    for (QCoreLayer* part : std::initializer_list<QCoreLayer*>{_cannon, _arms}) {
        if (part)
            part->iPlayAnim("shoot");
    }
}

void MEFXShootingRole::win() {
    if (_costume)
        _costume->playSbxAnimWin();
}

void MEFXShootingRole::lose() {
    playCosPlayRoleAnim("gameOver");
}

void MEFXShootingRole::resetMefxShootRole() {
    if (_costume)
        _costume->randomWaitState();
}

void MEFXShootingRole::playCosPlayRoleAnim(const std::string& name) {
    if (!_costume)
        return;
    if (name == "diy")
        _costume->playShootEnd();
    else
        _costume->playSbxAnim(name);
}

float MEFXShootingRole::playShootBoxAnim(int id) {
    // With no costume nothing plays, and a caller that waits for the returned time has nothing to
    // wait for.
    if (!_costume)
        return 0;
    _costume->playSbxAnim("fangqiu");
    screen::setFrame(_costume->getSbxVarByName<Sprite>("ball"), MBubble::frameNameOf(id));
    return _costume->getAnimTime("fangqiu");
}

void MEFXShootingRole::playRoleComboAction() {
    const int combo = GameModelController::getInstance()->getCombo();
    // "good" comes at exactly 3 and "perfect" at 7, 10, 13 and so on. A combo of 4 also leaves a
    // remainder of 1 but is below 7, so it plays nothing.
    if (combo == 3)
        playCosPlayRoleAnim("good");
    else if (combo >= 7 && combo % 3 == 1)
        playCosPlayRoleAnim("perfect");
}
