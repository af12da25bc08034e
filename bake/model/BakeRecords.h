#pragma once

#include "engine/render/Vertex.h"

#include <algorithm>
#include <string>
#include <vector>

/// Drops the fraction; what lies beyond 32 bits is limited to them, and NaN is 0.
inline int32_t truncatedToInt(double value) {
    return std::isnan(value) ? 0 : int32_t(std::clamp<double>(value, INT32_MIN, INT32_MAX));
}

inline float between(float from, float to, float t) {
    return std::fma(to - from, t, from);
}

/// Each channel drops its fraction.
inline engine::Color4B between(engine::Color4B from, engine::Color4B to, float t) {
    const auto channel = [t](uint8_t a, uint8_t b) { return uint8_t(truncatedToInt(between(a, b, t))); };
    return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b), channel(from.a, to.a)};
}

/// A vertex position in whole points.
struct BAKE_POS_INT {
    int16_t x = 0;
    int16_t y = 0;

    /// Keeps the low 16 bits of each whole part.
    static BAKE_POS_INT of(float x, float y) { return {int16_t(truncatedToInt(x)), int16_t(truncatedToInt(y))}; }
    bool operator==(const BAKE_POS_INT&) const = default;
};

using PositionSet = std::vector<BAKE_POS_INT>;
using UVSet = std::vector<engine::Vec2>;
/// Three indices a triangle.
using IndexSet = std::vector<uint16_t>;

/// The box round captured positions and the origin.
struct BakeBounds {
    int32_t maxXPos = 0;
    int32_t maxYPos = 0;
    int32_t minXPos = 0;
    int32_t minYPos = 0;

    void include(int32_t x, int32_t y) {
        *this = {std::max(maxXPos, x), std::max(maxYPos, y), std::min(minXPos, x), std::min(minYPos, y)};
    }
    engine::Vec2 getLeftBottom() const { return {minXPos, minYPos}; }
    engine::Vec2 getRightTopPos() const { return {maxXPos, maxYPos}; }
};

/// Another picture for a slot.
struct KivSkinInfo {
    /// The texture coordinates of the picture's top left and bottom right.
    engine::Vec2 uvA;
    engine::Vec2 uvB;
    /// A mesh's coordinates are scaled by their ratio.
    engine::Vec2 sizeTo;
    engine::Vec2 sizeFrom;
    /// The frame whose texture holds the picture; empty for no replacement.
    std::string spriteFrameName;
    std::string auxName;
};

/// What one node remembers of one slot from frame to frame.
struct BKAE_FRAME_PLAY {
    uint16_t frameSkipCount = 0;
    /// Another node is drawn just before this slot.
    bool attached = false;
    /// The vertices already hold what never changes in the animation.
    bool initialised = false;
    std::string slotName;
    engine::Color4B color{255, 255, 255, 255};
    /// The texture coordinates of an active skin.
    UVSet skinUV;
    std::vector<engine::Vertex> vertices;
    /// Points into the slot's model.
    std::span<const uint16_t> indices;

    engine::Triangles triangles() const { return {vertices, indices}; }
};
