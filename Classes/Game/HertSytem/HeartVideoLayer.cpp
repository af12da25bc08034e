/*
 * Builds the heart dialog from its scene file, fills in the lives once and then redraws the
 * countdown on every tick notification. Both ways out meet in one closing method, which notes
 * whether hearts were asked for. When the closing animation is done, the controller removes the
 * dialog and, after a grant, starts the heart effect.
 */
#include "Classes/Game/HertSytem/HeartVideoLayer.h"

#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Home/LifeClock.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/QCoreBtnScale.h"
#include "engine/base/NotificationCenter.h"
#include "engine/text/Label.h"

using namespace engine;

HeartVideoLayer::HeartVideoLayer() {
    bindWrapper("controlNode");
    bindMember("lbMinute", _minutes);
    bindMember("lbSecond", _seconds);
    bindMember("lbLife", _lives);
    bindMember("lbDesc", _description);
    bindMember("sbxBtn", _grantButton);
    bindControl("onCloseClick", [this] { playCloseAnim(false); });
}

HeartVideoLayer* HeartVideoLayer::Layer() {
    auto* dialog = SceneFile("HeartVideoLayer").read<HeartVideoLayer>();
    if (dialog)
        dialog->setContent();
    return dialog;
}

void HeartVideoLayer::setContent() {
    const int lives = MPlayerData::getInstance()->getLife();
    screen::setNumber(_lives, lives);
    screen::setTextId(_description, lives != 0 ? "1107" : "1108");

    NotificationCenter::getInstance()->addObserver(this, lifeClock::kTickNotification,
                                                   [this](const Notification&) { updateTime(); });
    // The next tick may be up to a second away, so the first countdown is written by hand.
    updateTime();

    if (_grantButton)
        _grantButton->setButtonCallback([this](Ref*, ControlEvent) { playCloseAnim(true); });
    screen::play(_grantButton, "addheart");
}

void HeartVideoLayer::updateTime() {
    lifeClock::showCountdown(_minutes, _seconds);
}

void HeartVideoLayer::playCloseAnim(bool grant) {
    // Or-ed so that a later plain close cannot take back a grant: true followed by false stays
    // true.
    _granted |= grant;
    closeWith("close", [this] {
        HertController::getInstance()->closeHeartVideoLayerFinished();
        if (_granted)
            HertController::getInstance()->addHeartEffectAnim();
    });
}
