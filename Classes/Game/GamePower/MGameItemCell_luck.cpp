/*
 * Covers the lucky box side of the item button: its idle look, its show events, its opening and
 * its countdown. A press enters at `luckItem`, which checks that the box may open and shows an
 * interstitial; `openLuckyBox` then checks the scene again and puts up the dialog.
 * `startCountdown` disables the button and updates the remaining time until `endCountdown` enables
 * it.
 */
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerInLuckLayer.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GamePower/MGameItemCell.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/Sound.h"
#include "engine/base/Clock.h"
#include "engine/text/Label.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

namespace {

constexpr int kLuckyBoxZ = 140;

GamePowerLuckController* luck() {
    return GamePowerLuckController::getInstance();
}

bool isDecided() {
    return GameCenterController::getInstance()->isDecided();
}

} // namespace

bool MGameItemCell::checkIsSpecialBox() const {
    return luck()->isSpecialBoxInPlay();
}

void MGameItemCell::setContent() {
    playIdle();
    umEvent(_special ? "specialboxshow" : "normalboxshow");
}

void MGameItemCell::playIdle() {
    iPlayAnim(_special ? "2" : "1");
}

void MGameItemCell::completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) {
    SceneFileNode::completedAnimationSequenceNamed(name, sequenceId, tag);
    if (name != "active7")
        return;
    setState(kLuckyBox);
    // `kOpening` hid the ready look and `setState(kLuckyBox)` does not restore it; this call does.
    endCountdown();
    playIdle();
}

// Only the rainbow and fire buttons report, as left and right. The first showing sends two events,
// for example "LuckInLeftShow_First" and then "NormalLuckInLeftShow"; later ones send just the
// second.
void MGameItemCell::reportShown() {
    const bool left = _itemId == power::kRainbow;
    if (!left && _itemId != power::kFire)
        return;
    const std::string event = left ? "LuckInLeftShow" : "LuckInRightShow";
    if (left ? luck()->isFirstShowLuckLeft() : luck()->isFirstShowLuckRight()) {
        umEvent(event + "_First");
        left ? luck()->setFirstShowLuckLeft() : luck()->setFirstShowLuckRight();
        _firstShow = true;
    }
    umEvent((_special ? "Special" : "Normal") + event);
}

void MGameItemCell::luckItem() {
    // The exchange has to be the last test because it clears the flag: if an earlier refusal came
    // after it, the box would stay locked. Once cleared, it stops a second press from requesting
    // another interstitial.
    if (isDecided() || screen::game()->getStepNum() <= 0 || !screen::requireNetwork() ||
        !std::exchange(_canOpenLuck, false))
        return;
    screen::showInterstitial("Luck", whileAlive(this, [this] { openLuckyBox(); }));
}

void MGameItemCell::openLuckyBox() {
    // Released before the checks below, so that a box which cannot open now still accepts a later
    // press.
    _canOpenLuck = true;
    screen::setVisible(_finger, false);
    // The last shot may have left before the ad came up: the offer of more shots makes the prize usable.
    if (!isRunning() || !stage::scene() || isDecided())
        return;
    GamePowerInLuckLayer* box = GamePowerInLuckLayer::Layer();
    stage::scene()->addChild(box, kLuckyBoxZ);
    box->setInLuckType(_boxType);
    box->setIsLuckFirstShow(_firstShow);
    // This press starts the opening, so the type and the first-show flag have to be set before it.
    box->onOkClick();
}

void MGameItemCell::luckItemHandelDelay(int type) {
    GamePowerInLuckLayer::startItemTutorial(type);
}

void MGameItemCell::startCountdown() {
    luck()->setAwardTime(Clock::now());
    showBoxReady(false);
    // Fills the label now; otherwise it would keep its old text until the first tick.
    updateTime(0);
    schedule(&MGameItemCell::updateTime, Timing::every(1));
}

void MGameItemCell::updateTime(float) {
    if (luck()->isCountdownFinished())
        endCountdown();
    else
        screen::setText(_countdownLabel, luck()->getCountdownString());
}

void MGameItemCell::endCountdown() {
    showBoxReady(true);
    unschedule(&MGameItemCell::updateTime);
}

void MGameItemCell::showBoxReady(bool ready) {
    screen::setEnabled(_button, ready);
    screen::setVisible(_boxReadyLook, ready);
    screen::setVisible(_boxWaitingLook, !ready);
}

void MGameItemCell::setGuideFinger() {
    // A visible finger has already been announced, so repeated calls do not replay the sound.
    if (!_finger || _finger->isVisible())
        return;
    Sound::Shared()->playSoundEffect(kFingerSound, 100);
    _finger->setVisible(true);
}
