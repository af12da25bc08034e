/*
 * Filters a signal sample by sample, with two stored values as its memory. The setters turn a
 * frequency and a sharpness or gain into coefficients, which are scaled so that the first feedback
 * term is 1; the call operator then applies them. Setting new coefficients leaves the memory
 * alone, so the sound runs on without a restart. Each channel needs its own object.
 */
#pragma once

#include "tools/builder/sound/Voice.h"

#include <array>
#include <cmath>
#include <numbers>

namespace tools {

/// A second-order filter, which passes everything until it is set. It may be set anew while it runs.
class Biquad {
public:
    void setLowpass(double frequency) {
        const auto [c, alpha] = shape(frequency, kFlat);
        set({(1 - c) / 2, 1 - c, (1 - c) / 2}, {1 + alpha, -2 * c, 1 - alpha});
    }

    void setHighpass(double frequency, double sharpness = kFlat) {
        const auto [c, alpha] = shape(frequency, sharpness);
        set({(1 + c) / 2, -1 - c, (1 + c) / 2}, {1 + alpha, -2 * c, 1 - alpha});
    }

    void setBandpass(double frequency, double sharpness) {
        const auto [c, alpha] = shape(frequency, sharpness);
        set({alpha, 0, -alpha}, {1 + alpha, -2 * c, 1 - alpha});
    }

    void setHighShelf(double frequency, double decibels) {
        const auto [c, alpha] = shape(frequency, kFlat);
        // Half the decibels go into `a`, because the treble ends up multiplied by its square: 4 dB
        // give a = 1.26 and a treble gain of 1.58, while the bass stays at 1.
        const double a = std::pow(10, decibels / 40);
        const double slope = 2 * std::sqrt(a) * alpha;
        const double sum = a + 1 + (a - 1) * c;
        const double difference = a + 1 - (a - 1) * c;
        set({a * (sum + slope), -2 * a * (a - 1 + (a + 1) * c), a * (sum - slope)},
            {difference + slope, 2 * (a - 1 - (a + 1) * c), difference - slope});
    }

    double operator()(double input) {
        const double output = _b[0] * input + _first;
        // This line needs the old `_second`, so the two updates cannot change places.
        _first = _b[1] * input - _a[1] * output + _second;
        _second = _b[2] * input - _a[2] * output;
        return output;
    }

private:
    using Terms = std::array<double, 3>;

    static constexpr double kFlat = std::numbers::sqrt2 / 2;

    // The frequency should lie between 0 and half the sample rate, where the sine is positive, and
    // the sharpness above 0.
    static std::array<double, 2> shape(double frequency, double sharpness) {
        const double angle = 2 * std::numbers::pi * frequency / kSampleRate;
        return {std::cos(angle), std::sin(angle) / (2 * sharpness)};
    }

    void set(const Terms& b, const Terms& a) {
        _b = {b[0] / a[0], b[1] / a[0], b[2] / a[0]};
        _a = {1, a[1] / a[0], a[2] / a[0]};
    }

    Terms _b{1, 0, 0};
    Terms _a{1, 0, 0};
    double _first = 0;
    double _second = 0;
};

} // namespace tools
