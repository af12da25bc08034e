/*
 * Holds particle settings in plain structs with no behaviour of their own. The property decoders
 * fill them by position in braces, so the order of the members matters as much as their types.
 */
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

/// Plain carriers that bring curves, gradients and bursts from scene files to the module-based particle system.
namespace KKP {

struct KeyframeData {
    float time = 0;
    float value = 0;
    float inSlope = 0;
    float outSlope = 0;
    // Not filled from scene files: toCurve passes the four numbers before it, and this stays 0.
    int tangentMode = 0;
};

struct AnimationCurveData {
    std::vector<KeyframeData> keys;
    int preInfinity = 0;
    int postInfinity = 0;
};

enum class MinMaxCurveState { Scalar, Curve, TwoCurves, TwoScalars };

struct MinMaxCurveData {
    MinMaxCurveData() = default;
    // Takes the lower curve before the upper one, the reverse of the member order. Both have the
    // same type, so swapped arguments still compile.
    MinMaxCurveData(MinMaxCurveState state, float factor, AnimationCurveData lower, AnimationCurveData upper)
        : scalar(factor), maxCurve(std::move(upper)), minCurve(std::move(lower)), minMaxState(state) {}

    float scalar = 0;
    AnimationCurveData maxCurve;
    AnimationCurveData minCurve;
    MinMaxCurveState minMaxState = MinMaxCurveState::Scalar;
};

/// Key times are fractions of 65535.
struct GradientNEWData {
    struct ColorKey {
        // A stored 13107 means 0.2, since 13107 / 65535 = 0.2.
        std::uint16_t time = 0;
        std::uint8_t r = 0, g = 0, b = 0;
    };
    struct AlphaKey {
        std::uint16_t time = 0;
        std::uint16_t alpha = 0;
    };

    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;
};

struct MinMaxGradientData {
    struct Color {
        std::uint8_t r = 0, g = 0, b = 0, a = 0;
    };

    GradientNEWData maxGradient;
    GradientNEWData minGradient;
    // Here the minimum comes first, unlike the gradients above.
    Color minColor;
    Color maxColor;
    int minMaxState = 0;
};

struct EmissionData {
    struct Burst {
        float time = 0;
        std::uint16_t count = 0;
    };

    std::vector<Burst> bursts;
};

} // namespace KKP
