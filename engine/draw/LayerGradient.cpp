/*
 * Shades the quad of LayerColor by giving each corner its own mix of start and end colour. The
 * start colour is the node's displayed colour, while the end colour is a separate field that
 * tinting does not reach.
 */
#include "engine/draw/LayerGradient.h"

namespace engine {

bool LayerGradient::init() {
    constexpr Color4B kBlack = withAlpha(Color3B::black(), 255);
    return init(kBlack, kBlack);
}

bool LayerGradient::init(Color4B start, Color4B end, Vec2 vector) {
    _endColor = end.rgb();
    _startOpacity = start.a;
    _endOpacity = end.a;
    _vector = vector;
    // The start opacity has its own field, so the node's opacity begins at 255 and scales both
    // ends alike.
    return LayerColor::init(withAlpha(start.rgb(), 255));
}

void LayerGradient::paint(Quad& quad, bool premultiply) const {
    // Scaled so that the corner farthest along the vector has exactly the end colour.
    const float reach = std::abs(_vector.x) + std::abs(_vector.y);
    const auto colorAt = [&](Vec2 corner) {
        // With the vector {0, -1} the top corners get a t of 0 and the bottom ones 1. A zero
        // vector gives the start colour everywhere.
        const float t = reach > 0 ? (1 + corner.dot(_vector) / reach) / 2 : 0;
        const auto mix = [t](float start, float end) { return toByte(std::lerp(start, end, t)); };
        const Color3B start = getDisplayedColor();
        const uint8_t opacity = mix(_startOpacity, _endOpacity) * getDisplayedOpacity() / 255;
        return vertexColor({mix(start.r, _endColor.r), mix(start.g, _endColor.g), mix(start.b, _endColor.b)}, opacity,
                           premultiply);
    };
    quad.topLeft.color = colorAt({-1, 1});
    quad.bottomLeft.color = colorAt({-1, -1});
    quad.topRight.color = colorAt({1, 1});
    quad.bottomRight.color = colorAt({1, -1});
}

} // namespace engine
