/*
 * Turns a drag into an aim and its release into a shot. Each move goes through the role's
 * moveSlingshot(), whose result tells whether there is an aim to remember; the release aims once
 * more, may return to a steadier aim and then calls fire(). _history serves a single touch and is
 * emptied at its start and end. A touch that is cancelled, blocked or cut off by closeTouch() ends
 * in cancelAim() without a shot.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "engine/input/EventDispatcher.h"

using namespace engine;

namespace {

constexpr float kPoseDrag = 3;
constexpr const char* kPoseTimer = "pose";
constexpr size_t kAimsRemembered = 3;
/// The loaded bubble counts.
constexpr size_t kGroupWorthForgiving = 4;

} // namespace

void MShooterLayer::openTouch() {
    setTouchEnabled(true);
    setListenersPaused(false);
}

void MShooterLayer::closeTouch() {
    setListenersPaused(true);
    // The end of a touch under way will not be heard.
    cancelAim();
}

bool MShooterLayer::onTouchBegan(Touch* touch) {
    _history.clear();
    _poseStarted = false;
    _touchStart = touch->getLocation();
    if (!isLevelInPlay() || isFlying())
        return false;
    onTouchMoved(touch);
    return true;
}

void MShooterLayer::onTouchMoved(Touch* touch) {
    if (!_poseStarted && touch->getLocation().distance(_touchStart) > kPoseDrag)
        startPose();
    if (_role->moveSlingshot(touch))
        rememberAim();
    showPreviews();
}

void MShooterLayer::onTouchEnded(Touch* touch) {
    // Something has come over the board since the finger went down.
    if (touch && EventDispatcher::getInstance()->isBlocked(this))
        return cancelAim();
    clearPropsEffect();
    endPose();
    const bool aimed = _role->moveSlingshot(touch);
    if (aimed) {
        // The aim at release has to join the history first, as forgiveWobble() takes the newest
        // entry for the slip.
        rememberAim();
        forgiveWobble();
    }
    _history.clear();
    clearAirBubbleEffect();
    if (!aimed)
        return;
    _role->playShootAnim(false);
    fire();
}

void MShooterLayer::onTouchCancelled(Touch*) {
    cancelAim();
}

void MShooterLayer::cancelAim() {
    if (_target)
        _role->playShootAnim(true);
    clearPropsEffect();
    endPose();
    clearPath();
    _history.clear();
}

void MShooterLayer::startPose() {
    constexpr int kTicksUntilPose = 7;
    _poseStarted = true;
    // The pose begins on the seventh tick, so a drag that ends sooner never shows it: endPose()
    // removes the timer.
    schedule(
        [this, ticks = 0](float) mutable {
            if (++ticks == kTicksUntilPose)
                _role->playCosPlayRoleAnim("shoot");
        },
        {.interval = 0.01f, .repeats = kTicksUntilPose - 1}, kPoseTimer);
}

void MShooterLayer::endPose() {
    if (!std::exchange(_poseStarted, false))
        return;
    unschedule(kPoseTimer);
    _role->playCosPlayRoleAnim("diy");
}

// Aims taken while the board is moving are left out, since their landing cells need not hold once
// it rests.
void MShooterLayer::rememberAim() {
    if (!MBubbleMng::getInstance()->isMoveFinish() || _path.empty() || !_target)
        return;
    if (_history.size() == kAimsRemembered)
        _history.pop_front();
    _history.push_back({*_target, PathTracer(AimField::current()).landingCell(_path)});
}

/// A finger slips as it lifts. When the two aims before the last one agree on a clearly better cell, that one counts.
void MShooterLayer::forgiveWobble() {
    // With cells A, A, B and groups of 5 and 2, the aim returns to A. Groups of 3 and 1 change
    // nothing, as 3 is below the minimum, and neither do 5 and 5, as the gain must be strict.
    auto* board = MBubbleMng::getInstance();
    if (!getShootBubble() || !board->isMoveFinish() || _history.size() != kAimsRemembered)
        return;
    const PastAim steady = _history[1];
    const PastAim& last = _history[2];
    if (!steady.cell || steady.cell != _history[0].cell || steady.cell == last.cell)
        return;

    // An aim without a landing cell counts as a group of 0.
    const auto groupAt = [&](const std::optional<Vec2>& cell) {
        return cell ? board->getChainedBubblesForNoSpecialBubble(*cell, getShootBubble()).size() : 0;
    };
    const size_t steadyGroup = groupAt(steady.cell);
    if (steadyGroup >= kGroupWorthForgiving && steadyGroup > groupAt(last.cell))
        updateCollimation(steady.target);
}
