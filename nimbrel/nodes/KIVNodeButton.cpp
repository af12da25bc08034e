/*
 * Plays a sound for a press or for a release inside before the base control sends its actions, and
 * gives a press up once the finger has gone too far. The move and end handlers both ask
 * hasTravelledTooFar, which measures from the start of the touch, so a finger that comes back
 * counts as near again.
 */
#include "nimbrel/nodes/KIVNodeButton.h"

#include "nimbrel/host/KivAudio.h"

using namespace engine;

namespace nimbrel {
namespace {

void play(const WiseEventData& sound) {
    if (!sound.bnkFile.empty() && !sound.eventName.empty())
        kivprotocol::KivAudio::getInstance()->playAudio(sound.bnkFile, sound.eventName, sound.playFlag, sound.params);
}

} // namespace

void KIVNodeButton::setTouchMovedCanceled(bool cancels, float distance) {
    _touchMoveCancel = cancels;
    _touchMoveCancelDistance = distance;
}

void KIVNodeButton::sendActions(ControlEvent event) {
    if (event == ControlEvent::TouchDown)
        play(_touchDownSound);
    else if (event == ControlEvent::TouchUpInside)
        play(_touchUpInsideSound);
    PressControl::sendActions(event);
}

void KIVNodeButton::onTouchMoved(Touch* touch) {
    if (!isPushed() || isSelected() || !hasTravelledTooFar(touch))
        return PressControl::onTouchMoved(touch);
    setHighlighted(false);
    sendActions(ControlEvent::DragExit);
}

void KIVNodeButton::onTouchEnded(Touch* touch) {
    if (hasTravelledTooFar(touch))
        endPress(ControlEvent::TouchUpOutside);
    else
        PressControl::onTouchEnded(touch);
}

bool KIVNodeButton::hasTravelledTooFar(const Touch* touch) const {
    // The limit itself still counts as near: with a distance of 20, a finger 20 away keeps the
    // press and one 21 away loses it.
    return _touchMoveCancel && touch &&
           touch->getStartLocation().distance(touch->getLocation()) > _touchMoveCancelDistance;
}

} // namespace nimbrel
