/*
 * Plain colour values in bytes or floats, with conversions between the two that need no state.
 */
#pragma once

#include <cstdint>

namespace engine {

struct Color3B {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;

    constexpr bool operator==(const Color3B&) const = default;
    static constexpr Color3B white() { return {255, 255, 255}; }
    static constexpr Color3B black() { return {0, 0, 0}; }
};

struct Color4B {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    // A default colour is transparent black, not opaque.
    uint8_t a = 0;

    constexpr bool operator==(const Color4B&) const = default;
    constexpr Color3B rgb() const { return {r, g, b}; }
};

constexpr Color4B withAlpha(Color3B color, uint8_t alpha) {
    return {color.r, color.g, color.b, alpha};
}

/// Channels from 0 to 1.
struct Color4F {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    constexpr bool operator==(const Color4F&) const = default;
};

/// The nearest byte to a channel value; eased values overshoot 0 to 255.
constexpr uint8_t toByte(float value) {
    // Adding a half before the cut rounds to nearest: 127.6 becomes 128.1, then 128. NaN fails
    // both comparisons and gives 0.
    return value >= 255 ? 255 : value > 0 ? static_cast<uint8_t>(value + 0.5f) : 0;
}

constexpr Color4F toFloats(Color4B c) {
    return {c.r / 255.0f, c.g / 255.0f, c.b / 255.0f, c.a / 255.0f};
}
// Rounding in `toByte` absorbs the float error of the division by 255, so a colour survives
// `toFloats` and back.
constexpr Color4B toBytes(Color4F c) {
    return {toByte(c.r * 255), toByte(c.g * 255), toByte(c.b * 255), toByte(c.a * 255)};
}

} // namespace engine
