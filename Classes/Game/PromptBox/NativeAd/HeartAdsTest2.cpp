/*
 * Runs a timed reward: an engine action fills a bar, taps on the fire speed that action up, and
 * update() polls the bar's percentage to move the fire through its stages. At full, the lives go
 * into the player data at once; a flame then flies to the borrowed counter, which shows the gain
 * on landing. Layer() calls setContent() only after the scene file is read, since the bar and the
 * fingers need the bound nodes. _fanned, _stage and _reward carry state between these steps, and
 * closing gives the counter back to the top bar before the controller drops the box.
 */
#include "Classes/Game/PromptBox/NativeAd/HeartAdsTest2.h"

#include "Classes/Game/Home/LifeClock.h"
#include "Classes/Game/Home/LifeValueNode2.h"
#include "Classes/Game/Home/Map/MTopBar.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/GetText.h"
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {

constexpr const char* kPlacement = "HeartFire";
constexpr const char* kFirstTimeKey = "data_HeartAdsTest2";
// Handed to the base class, whose destructor sends it with the Destroyed report.
constexpr int kEndIndex = 1;
constexpr int kFillAction = 8;
constexpr float kFillSeconds = 15;
constexpr float kFull = 100;
constexpr int kMostFanning = 4;
constexpr float kSpeedPerFanning = 0.5f;
constexpr float kFlightSeconds = 1;

} // namespace

HeartAdsTest2::HeartAdsTest2() : NativeAdBox(kEndIndex) {
    bindMember("spProgress", _barPicture);
    bindMember("sbxCosPlayRoleAds", _character);
    bindMember("sbxFire", _fire);
    bindMember("speedArrow", _speedArrow);
    bindMember("btnFire", _fireButton);
    bindMember("spNode", _withoutAd);
    bindMember("adsNode", _withAd);
    bindMember("sbxGuideFingerLayer", _fireFinger);
    bindMember("sbxGuideFingerLayer2", _closeFinger);
    bindControl("onFireClick", &HeartAdsTest2::onFireClick);
    bindControl("onDownLoadClick", [this](Ref* button) {
        screen::setEnabled(button, false);
        onAdClicked();
    });
}

HeartAdsTest2* HeartAdsTest2::Layer() {
    auto* box = read<HeartAdsTest2>("HeartAdsTest2", kPlacement);
    if (box)
        box->setContent();
    return box;
}

void HeartAdsTest2::setContent() {
    addProgressBar();
    // Must run before the close button is set below: for a hidden counter it sets the stored lives
    // to 0, and the button's visibility depends on them.
    borrowCounter();
    scheduleUpdate();
    screen::setVisible(_fireFinger, Settings::getInstance()->getBool(kFirstTimeKey, true));
    screen::setVisible(_closeFinger, false);
    // Without lives the button stays hidden, and playCloseAnim() refuses to close until
    // addFireFinish() reveals it.
    screen::setVisible(closeButton(), MPlayerData::getInstance()->getLife() > 0);

    const bool hasAd = IsHaveFaceBookAd(kPlacement);
    screen::setVisible(_withAd, hasAd);
    screen::setVisible(_withoutAd, !hasAd);
    if (hasAd)
        showAd();
    else
        ShowAdForPosition("15");
}

void HeartAdsTest2::addProgressBar() {
    _bar = engine::create<ProgressTimer>(engine::create<Sprite>(_barPicture ? _barPicture->getSpriteFrame() : nullptr));
    _bar->setType(ProgressTimer::Type::Bar);
    // Midpoint x 0 with a change rate of 1 across and 0 upwards makes the bar grow from the left
    // at full height.
    _bar->setMidpoint({0, 1});
    _bar->setBarChangeRate({1, 0});
    _bar->setAnchorPoint({0.5f, 0.5f});
    if (_barPicture) {
        // Position, parent and order are taken over before the picture is removed, because
        // _barPicture is weak and may be empty afterwards.
        _bar->setPosition(_barPicture->getPosition());
        _barPicture->getParent()->addChild(_bar, _barPicture->getLocalZOrder());
        _barPicture->removeFromParent();
    } else {
        addChild(_bar);
    }
    if (_fireFinger)
        _fireFinger->setLocalZOrder(_bar->getLocalZOrder() + 1);
    Action* fill = act::tween(kFillSeconds, [this](Node*, float t) { _bar->setPercentage(kFull * t); });
    // The Speed wrapper is found again by its tag in onFireClick(), which changes the pace without
    // restarting the fill.
    _bar->runAction(act::tagged(kFillAction, act::speed(fill, 1)));
}

void HeartAdsTest2::borrowCounter() {
    // The counter may be null. Later steps check for that, and the reward is paid all the same.
    _counter = screen::topBar() ? screen::topBar()->getLifeValueNode2() : nullptr;
    if (!_counter)
        return;
    _counter->setInPlace(false);
    if (!_counter->isVisible()) {
        _counter->setVisible(true);
        MPlayerData::getInstance()->setLife(0);
        _counter->setLife(0);
    }
    _counter->coverTime();
    _counter->resetLife();
    screen::topBar()->changeToLevelLayer(MTopBar::kIntoParent, this);
}

float HeartAdsTest2::scaleForNode(const Node* image, const Node* holder) const {
    const Size size = image->getContentSize();
    const Size room = holder->getContentSize();
    // A 200 by 100 picture in a 100 by 80 holder gets 100 / 200 = 0.5 and becomes 100 by 50. A
    // square goes by its width.
    return size.width >= size.height ? room.width / size.width : room.height / size.height;
}

void HeartAdsTest2::onFireClick() {
    if (!IsNetwork()) {
        PromptBoxController::getController()->openWarnLayer(GetText::Shared()->getStr("1113"));
        return;
    }
    Settings::getInstance()->setBool(kFirstTimeKey, false);
    screen::setVisible(_fireFinger, false);

    // Null once the fill has ended and its action is gone, so late taps change nothing.
    auto* filling = dynamic_cast<Speed*>(_bar->getActionByTag(kFillAction));
    if (!filling || _fanned == kMostFanning)
        return;
    // The tap itself counts: the first gives 1 + 0.5 * 1 = 1.5, the fourth 3, at which a whole bar
    // would take 5 seconds instead of 15.
    const float speed = 1 + kSpeedPerFanning * static_cast<float>(++_fanned);
    filling->setSpeed(speed);
    if (_character)
        _character->setAnimationSpeed(speed);
    // Plays "1to2" after the first tap and "4to5" after the fourth.
    screen::play(_speedArrow, format("%dto%d", _fanned, _fanned + 1));
    if (_fanned == kMostFanning)
        screen::setEnabled(_fireButton, false);
}

/// True in the first frame in which the bar is between the two percentages.
bool HeartAdsTest2::enterStage(Stage stage, float from, float to) {
    const float percent = _bar->getPercentage();
    // The exchange runs only inside the range, so _stage changes on entry alone. At 30 percent the
    // first frame swaps None for Smoke and answers true; the next gets Smoke back and answers
    // false.
    return percent >= from && percent < to && std::exchange(_stage, stage) != stage;
}

void HeartAdsTest2::update(float) {
    if (enterStage(Stage::Smoke, 25, 50)) {
        screen::play(_fire, "smoke");
    } else if (enterStage(Stage::Mars, 50, 75)) {
        screen::play(_fire, "mars");
        screen::play(_character, "2");
    } else if (enterStage(Stage::LastStretch, 95, kFull)) {
        screen::setEnabled(_fireButton, false);
    } else if (_bar->getPercentage() >= kFull) {
        // Stops the polling first, so that the reward is paid once.
        unscheduleUpdate();
        screen::play(_fire, "fire");
        progressFinish();
    }
}

void HeartAdsTest2::progressFinish() {
    if (_character)
        _character->setAnimationSpeed(1);
    screen::play(_character, "normal");
    // Taken before addLife() and kept for addFireFinish(). As the lives are credited here, closing
    // the box during the flight does not lose them.
    _reward = MPlayerData::kMaxLife - MPlayerData::getInstance()->getLife();
    MPlayerData::getInstance()->addLife(_reward);
    screen::setVisible(_fireFinger, false);
    addFire();
}

void HeartAdsTest2::addFire() {
    const Vec2 start = _fire ? _fire->getWorldPosition() : screen::windowSize().center();
    const Vec2 end = screen::topBar() ? screen::topBar()->getCounterCenter() : start;
    const float scale = _counter && _counter->getFire() ? _counter->getFire()->getScale() : 1;

    Node* flame = screen::trailEffect("Fire_fly");
    flame->setPosition(start);
    addChild(flame, 1);
    const Vec2 control2(screen::windowSize().width / 2, (start.y + end.y) / 2);
    Action* flight = act::spawn(
        {act::bezierTo(kFlightSeconds, start + Vec2(200, 100), control2, end), act::scaleTo(kFlightSeconds, scale)});
    // The landing is handled as soon as the flight ends; the flame lingers 0.3 seconds more before
    // it removes itself.
    flame->runAction(
        act::sequence({flight, act::call([this] { addFireFinish(); }), act::delay(0.3f), act::removeSelf()}));
}

void HeartAdsTest2::addFireFinish() {
    if (_counter) {
        screen::play(_counter->getFire(), "add");
        _counter->addLife(_reward);
    }
    // Only a box opened without lives still has a hidden button here, so only that one goes on to
    // show the closing finger.
    if (Node* button = closeButton(); button && !button->isVisible()) {
        button->setVisible(true);
        button->setScale(0);
        button->runAction(act::sequence({act::scaleTo(0.5f, 1), act::call([this] { addFireCallBack(); })}));
    }
}

void HeartAdsTest2::addFireCallBack() {
    // The button can be pressed while it is still growing, so the box may already be closing.
    screen::setVisible(_closeFinger, !isClosing());
}

void HeartAdsTest2::playCloseAnim() {
    if (isClosing() || (closeButton() && !closeButton()->isVisible()))
        return;
    screen::setVisible(_closeFinger, false);
    screen::setEnabled(closeButton(), false);
    if (!lifeClock::isFull())
        report(NativeAdEvent::Reload);
    closeWith("out", [this] {
        // The top bar was handed this box as parent, so it goes home before the controller empties
        // the slot.
        if (_counter) {
            screen::topBar()->changeToLevelLayer(MTopBar::kHome, nullptr);
            _counter->setInPlace(true);
            _counter->updateInfoManual();
        }
        PromptBoxController::getController()->closeHeartAdsTest2Finish();
    });
}
