#pragma once

#include "engine/draw/LayerColor.h"

namespace engine {

/// A layer that shades from its own colour to an end colour along a vector, by default from top to bottom.
class LayerGradient : public LayerColor {
public:
    static LayerGradient* create() { return engine::create<LayerGradient>(); }

    /// Opaque black, as large as the window.
    bool init() override;
    bool init(Color4B start, Color4B end, Vec2 vector = {0, -1});

    void setStartColor(Color3B color) { setColor(color); }
    Color3B getStartColor() const { return getColor(); }
    void setEndColor(Color3B color) { _endColor = color; }
    Color3B getEndColor() const { return _endColor; }
    void setStartOpacity(uint8_t opacity) { _startOpacity = opacity; }
    uint8_t getStartOpacity() const { return _startOpacity; }
    void setEndOpacity(uint8_t opacity) { _endOpacity = opacity; }
    uint8_t getEndOpacity() const { return _endOpacity; }
    void setVector(Vec2 vector) { _vector = vector; }
    Vec2 getVector() const { return _vector; }

protected:
    void paint(Quad& quad, bool premultiply) const override;

private:
    Color3B _endColor;
    uint8_t _startOpacity = 255;
    uint8_t _endOpacity = 255;
    Vec2 _vector{0, -1};
};

} // namespace engine
