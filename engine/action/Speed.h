#pragma once

#include "engine/action/Action.h"

namespace engine {

/// Runs another action faster or slower; the factor may change meanwhile. It is the outermost action of its run.
class Speed : public Action {
public:
    Speed(Action* inner, float speed) : _inner(inner), _speed(speed) {}

    void setSpeed(float speed) { _speed = speed; }
    float getSpeed() const { return _speed; }
    Action* getInnerAction() const { return _inner; }

    Action* clone() const override;
    bool isDone() const override { return _inner->isDone(); }
    void startWithTarget(Node* target) override;
    void stop() override;
    void step(float dt) override { _inner->step(dt * _speed); }

private:
    RefPtr<Action> _inner;
    float _speed;
};

} // namespace engine
