/*
 * Holds the functions that an expression can call, in a table searched by name and number of
 * arguments. The entries take their arguments as Terms and convert them as needed, so a text that
 * is no number or colour throws from within the call. The colour functions all rest on `blend`,
 * and they return the colour as text.
 */
#include "tools/source/Functions.h"

#include "tools/source/Rgba.h"
#include "tools/source/SourceError.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

namespace tools {

namespace {

using Arguments = const std::vector<Term>&;

// Angles are in degrees: multiplying by this gives the radians that the library takes, and
// dividing turns the result of `atan2` back.
constexpr double kDegree = std::numbers::pi / 180;

/// A number from 0 to 1 that looks random but is the same in every build.
double scatter(double seed) {
    // These are the steps of the SplitMix64 generator, whose unsigned arithmetic wraps by design.
    // The seed enters by its bits, so even a tiny difference gives an unrelated number.
    uint64_t bits = std::bit_cast<uint64_t>(seed) + 0x9e3779b97f4a7c15;
    bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
    // The upper 53 bits fill a double exactly, and the scaling keeps the result below 1.
    return static_cast<double>((bits ^ bits >> 31) >> 11) * 0x1p-53;
}

// A share outside 0 to 1 counts as the nearer end. Halves round up here: from 0 to 255 with share
// 0.5 is 127.5, which gives 128.
int blend(int from, int to, const Term& share) {
    return static_cast<int>(std::lround(std::lerp(from, to, std::clamp(share.number(), 0.0, 1.0))));
}

// Opacity is mixed like the other channels. `mix('#000', '#fff', 0.5)` gives "#808080".
Term mix(Arguments a) {
    Rgba color = toRgba(a[0].text());
    const Rgba other = toRgba(a[1].text());
    for (size_t i = 0; i < color.size(); ++i)
        color[i] = blend(color[i], other[i], a[2]);
    return colorText(color);
}

// The grey takes over the colour's own opacity, so mixing leaves that as it was.
Term shade(Arguments a, int grey) {
    return mix({a[0], colorText({grey, grey, grey, toRgba(a[0].text())[3]}), a[1]});
}

Term withAlpha(Arguments a) {
    Rgba color = toRgba(a[0].text());
    color[3] = blend(0, 255, a[1]);
    return colorText(color);
}

// `pad(7, 3)` lacks two characters and gives "007". A text that is already long enough stays
// whole.
Term pad(Arguments a) {
    const std::string text = a[0].text();
    const int missing = std::clamp(toInteger(a[1].text()), 0, 20) - static_cast<int>(text.size());
    return std::string(std::max(missing, 0), '0') + text;
}

struct Function {
    std::string_view name;
    // The entries index their arguments unchecked, so this must cover the highest index they use.
    // It also tells the two forms of `rand` apart.
    size_t arity;
    Term (*call)(Arguments);
};

const Function kFunctions[] = {
    {"sin", 1, [](Arguments a) -> Term { return std::sin(a[0].number() * kDegree); }},
    {"cos", 1, [](Arguments a) -> Term { return std::cos(a[0].number() * kDegree); }},
    {"tan", 1, [](Arguments a) -> Term { return std::tan(a[0].number() * kDegree); }},
    {"atan2", 2, [](Arguments a) -> Term { return std::atan2(a[0].number(), a[1].number()) / kDegree; }},
    {"sqrt", 1, [](Arguments a) -> Term { return std::sqrt(a[0].number()); }},
    {"abs", 1, [](Arguments a) -> Term { return std::abs(a[0].number()); }},
    {"floor", 1, [](Arguments a) -> Term { return std::floor(a[0].number()); }},
    {"ceil", 1, [](Arguments a) -> Term { return std::ceil(a[0].number()); }},
    {"round", 1, [](Arguments a) -> Term { return std::round(a[0].number()); }},
    {"pow", 2, [](Arguments a) -> Term { return std::pow(a[0].number(), a[1].number()); }},
    {"min", 2, [](Arguments a) -> Term { return std::min(a[0].number(), a[1].number()); }},
    {"max", 2, [](Arguments a) -> Term { return std::max(a[0].number(), a[1].number()); }},
    {"lerp", 3, [](Arguments a) -> Term { return std::lerp(a[0].number(), a[1].number(), a[2].number()); }},
    {"rand", 1, [](Arguments a) -> Term { return scatter(a[0].number()); }},
    {"rand", 3, [](Arguments a) -> Term { return std::lerp(a[1].number(), a[2].number(), scatter(a[0].number())); }},
    {"len", 1, [](Arguments a) -> Term { return static_cast<double>(words(a[0].text()).size()); }},
    {"pad", 2, pad},
    {"mix", 3, mix},
    {"lighten", 2, [](Arguments a) { return shade(a, 255); }},
    {"darken", 2, [](Arguments a) { return shade(a, 0); }},
    {"alpha", 2, withAlpha},
};

} // namespace

Term callFunction(const std::string& name, const std::vector<Term>& arguments) {
    for (const Function& function : kFunctions) {
        if (function.name == name && function.arity == arguments.size())
            return function.call(arguments);
    }
    throw BadValue("there is no function " + name + " of " + std::to_string(arguments.size()) + " arguments");
}

} // namespace tools
