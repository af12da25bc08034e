#pragma once

#include "engine/base/Color.h"
#include "kparticle/math/Vectors.h"

#include <bit>

// The integer colour arithmetic that runs for every particle.
namespace KKP {

using engine::Color4B;

inline constexpr Color4B kWhite{255, 255, 255, 255};

/// A fraction as a time on a gradient's axis, from 0 to 65535.
constexpr uint32_t toGradientTime(float t) {
    return static_cast<uint32_t>(static_cast<int>(within(t, 0, 1) * 65535 + 0.5f));
}

/// With a weight from 0 to 256; two channels to a multiplication.
constexpr Color4B Blend(Color4B from, Color4B to, uint32_t weight) {
    constexpr uint32_t kEven = 0x00FF00FF;
    const auto a = std::bit_cast<uint32_t>(from);
    const auto b = std::bit_cast<uint32_t>(to);
    const uint32_t even = (a & kEven) + ((((b & kEven) - (a & kEven)) * weight) >> 8);
    const uint32_t odd = (a & ~kEven) + (((b >> 8) & kEven) - ((a >> 8) & kEven)) * weight;
    return std::bit_cast<Color4B>((even & kEven) | (odd & ~kEven));
}

/// The product, in which a white tint changes nothing.
constexpr Color4B modulated(Color4B color, Color4B tint) {
    const auto channel = [](int value, int factor) { return static_cast<uint8_t>((value * (factor + 1)) >> 8); };
    return {channel(color.r, tint.r), channel(color.g, tint.g), channel(color.b, tint.b), channel(color.a, tint.a)};
}

constexpr Color4B premultiplied(Color4B color) {
    const float opacity = color.a / 255.0f;
    const auto channel = [opacity](float value) { return static_cast<uint8_t>(value * opacity); };
    return {channel(color.r), channel(color.g), channel(color.b), color.a};
}

} // namespace KKP
