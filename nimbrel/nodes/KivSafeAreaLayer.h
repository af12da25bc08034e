#pragma once

#include "engine/scene/Layer.h"

/// Covers the display's safe area as it was at its creation. Nothing can move or resize it.
class KivSafeAreaLayer : public engine::Layer {
public:
    using Layer::setPosition;

    static KivSafeAreaLayer* create() { return engine::create<KivSafeAreaLayer>(); }
    bool init() override;

    void setPosition(float, float) override { Layer::setPosition(_safeArea.origin.x, _safeArea.origin.y); }
    void setContentSize(const engine::Size&) override { Layer::setContentSize(_safeArea.size); }

protected:
    void updateSafeArea(const engine::Rect& area);

private:
    engine::Rect _safeArea;
};
