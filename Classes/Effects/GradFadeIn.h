#pragma once

#include "engine/action/FadeTo.h"

/// Takes the start opacity of a gradient layer from 100 down to 0. Other nodes are left alone.
class GradFadeIn : public engine::FadeTo {
public:
    static GradFadeIn* create(float duration) { return engine::autoreleased<GradFadeIn>(duration); }

    explicit GradFadeIn(float duration) : FadeTo(duration, 0) {}

    GradFadeIn* clone() const override { return create(getDuration()); }
    void startWithTarget(engine::Node* target) override;
    void update(float t) override;
};
