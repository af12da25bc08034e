/*
 * Solves quadratics and cubics for their real roots in closed form. A cubic yields one root by
 * formula, and dividing by that root leaves a quadratic for the others. A leading coefficient next
 * to zero lowers the degree by one instead, down to a line.
 */
#include "kparticle/math/Cubic.h"

#include <algorithm>
#include <cmath>

namespace KKP {
namespace {

/// Cardano's formula, or its trigonometric form where all three roots are real.
double firstRoot(double a, double b, double c, double d) {
    const double shift = b / (3 * a);
    const double p = c / (3 * a) - shift * shift;
    // With x = y - shift the cubic reads y^3 + 3 p y + 2 q = 0.
    const double q = shift * shift * shift - shift * c / (2 * a) + d / (2 * a);
    const double discriminant = q * q + p * p * p;
    if (discriminant >= 0) {
        const double part = std::cbrt(std::sqrt(discriminant) - q);
        // `part` is 0 when p is 0 and q is not negative; p / part would then divide by zero.
        return (part == 0 ? std::cbrt(-2 * q) : part - p / part) - shift;
    }
    const double modulus = std::sqrt(-p * p * p);
    const double part = std::cbrt(modulus);
    // The largest root: x^3 - 6 x^2 + 11 x - 6 has shift -2, p -1/3 and q 0, which gives 1.1547 *
    // cos(30 degrees) + 2 = 3.
    return (part - p / part) * std::cos(std::acos(std::clamp(-q / modulus, -1.0, 1.0)) / 3) - shift;
}

} // namespace

int QuadraticPolynomialRootsGeneric(std::span<float, 2> roots, float a, float b, float c) {
    constexpr float kNegligible = 0.00001f;
    if (std::abs(a) < kNegligible) {
        if (!(std::abs(b) > kNegligible))
            return 0;
        roots[0] = -c / b;
        return 1;
    }
    const float discriminant = b * b - 4 * a * c;
    // Negated so that NaN also ends here. A double root is written twice and counts as two.
    if (!(discriminant >= 0))
        return 0;
    roots[0] = (std::sqrt(discriminant) - b) / (2 * a);
    roots[1] = (-std::sqrt(discriminant) - b) / (2 * a);
    return 2;
}

int CubicPolynomialRootsGeneric(std::span<float, 3> roots, double a, double b, double c, double d) {
    if (std::abs(a) < 0.0001f)
        return QuadraticPolynomialRootsGeneric(roots.first<2>(), float(b), float(c), float(d));
    const double root = roots[0] = static_cast<float>(firstRoot(a, b, c, d));
    // In the example above, root 3 leaves x^2 - 3 x + 2, with roots 2 and 1.
    return 1 + QuadraticPolynomialRootsGeneric(roots.last<2>(), float(a), float(a * root + b),
                                               float(a * root * root + b * root + c));
}

} // namespace KKP
