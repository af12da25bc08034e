#pragma once

#include <span>

namespace KKP {

/// a x^3 + b x^2 + c x + d: one piece of a curve.
struct Cubic {
    float a = 0;
    float b = 0;
    float c = 0;
    float d = 0;

    constexpr float operator()(float x) const { return ((a * x + b) * x + c) * x + d; }
    constexpr Cubic operator*(float factor) const { return {a * factor, b * factor, c * factor, d * factor}; }

    /// P such that x P(x) is the integral from 0.
    constexpr Cubic integrated() const { return {a / 4, b / 3, c / 2, d}; }
    /// P such that x^2 P(x) is the double integral from 0.
    constexpr Cubic doubleIntegrated() const { return {a / 20, b / 12, c / 6, d / 2}; }
    /// Undoes `integrated`.
    constexpr Cubic integrand() const { return {a * 4, b * 3, c * 2, d}; }
};

/// Writes the real roots of a x^2 + b x + c and returns their number.
int QuadraticPolynomialRootsGeneric(std::span<float, 2> roots, float a, float b, float c);
/// The same for a x^3 + b x^2 + c x + d.
int CubicPolynomialRootsGeneric(std::span<float, 3> roots, double a, double b, double c, double d);

} // namespace KKP
