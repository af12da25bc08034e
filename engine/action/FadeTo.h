#pragma once

#include "engine/action/Action.h"

namespace engine {

/// Fades from the opacity at its start. Open to subclasses that fade something else.
class FadeTo : public IntervalAction {
public:
    FadeTo(float duration, uint8_t opacity) : IntervalAction(duration), _toOpacity(opacity) {}

    Action* clone() const override { return autoreleased<FadeTo>(*this); }
    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    uint8_t opacityAt(float t) const;

    uint8_t _fromOpacity = 0;
    uint8_t _toOpacity;
};

} // namespace engine
