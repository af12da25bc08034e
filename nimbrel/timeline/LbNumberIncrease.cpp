/*
 * Shows a number that moves by a fixed step per update from `_from` towards `_to`, on a `Label` or
 * a `KivLabel`; on other nodes nothing is shown.
 */
#include "nimbrel/timeline/LbNumberIncrease.h"

#include "engine/scene/Director.h"
#include "nimbrel/nodes/KivLabel.h"

using namespace engine;

namespace kivaction {

LbNumberIncrease::LbNumberIncrease(float seconds, int from, int to) : CopyableInterval(seconds), _from(from), _to(to) {
    // 2 seconds at 60 frames a second are 120 updates, so 0 to 240 gives a step of 2. With no
    // length the step stays 0 and `stop` brings the end value.
    if (seconds > 0)
        _step = (static_cast<double>(to) - from) / (seconds / Director::getInstance()->getAnimationInterval());
}

void LbNumberIncrease::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    _updates = 0;
    show(_from);
}

void LbNumberIncrease::update(float) {
    // Frames that come faster than planned must not count past the end.
    const auto [low, high] = std::minmax(_from, _to);
    show(static_cast<int>(std::clamp<double>(_step * ++_updates + _from, low, high)));
}

void LbNumberIncrease::stop() {
    show(_to);
    IntervalAction::stop();
}

void LbNumberIncrease::show(int number) const {
    if (auto* label = dynamic_cast<Label*>(_target))
        label->setString(std::to_string(number));
    else if (auto* twoLayers = dynamic_cast<KivLabel*>(_target))
        twoLayers->setString(std::to_string(number));
}

} // namespace kivaction
