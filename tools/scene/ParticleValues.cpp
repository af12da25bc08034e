/*
 * Turns the short texts of particle attributes into the curve, gradient, colour and burst messages
 * of the scene schema. A curve or colour may have two ends joined by "~", and a ":" in the text
 * tells keyed data from constants. The keyed forms go through toTimedTexts, and the helpers here
 * add slopes, wrap modes and colour channels to what it returns. Nothing is kept between calls.
 * The BadValue errors thrown here carry no place in the source, so a caller has to add it.
 */
#include "tools/scene/ParticleValues.h"

#include "nimbrel/schema/Codes.h"
#include "tools/scene/Keys.h"
#include "tools/source/SourceError.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace tools {

namespace {

namespace info = NimbrelInfo;

constexpr int kGradientEnd = 65535;
constexpr size_t kMostGradientKeys = 8;
constexpr size_t kMostBursts = 4;

// Counts the keys after parsing, so a text with too many is refused as a whole and not cut short.
std::vector<TimedText> atMost(size_t most, const std::string& text) {
    std::vector<TimedText> keys = toTimedTexts(text);
    if (keys.size() > most)
        throw BadValue("particles take at most " + std::to_string(most) + " keys here");
    return keys;
}

/// One value, or the two that "~" stands between.
Words toEnds(const std::string& text) {
    // Callers rely on the order: the first end becomes the minimum and the last the maximum. With
    // a single value, front() and back() are the same word.
    Words ends = split(text, '~');
    if (ends.empty() || ends.size() > 2)
        throw BadValue(inQuotes(text) + " should be one value, or two joined by \"~\"");
    return ends;
}

bool hasKeys(const std::string& text) {
    return text.find(':') != std::string::npos;
}

float toSlope(const std::string& word) {
    return word == "inf" ? std::numeric_limits<float>::infinity() : static_cast<float>(toNumber(word));
}

// Removes the wrap word from the end of the pieces, so it has to run before they are joined and
// read as keys. A last piece with a colon is a key, and a lone piece is not taken for a wrap:
// "0:1;1:0;repeat" gives Repeat and leaves two keys.
nimbrel::CurveWrap takeWrap(Words& pieces) {
    if (pieces.size() < 2 || hasKeys(pieces.back()))
        return nimbrel::CurveWrap::Clamp;
    const bool repeats = toChoice(pieces.back(), "repeat pingPong") == 0;
    pieces.pop_back();
    return repeats ? nimbrel::CurveWrap::Repeat : nimbrel::CurveWrap::PingPong;
}

/// Keys without slopes of their own are joined by straight lines. A bare number is a curve of one key.
info::AnimationCurveData toCurve(const std::string& text) {
    Words pieces = split(hasKeys(text) ? text : "0: " + text, ';');
    info::AnimationCurveData curve;
    curve.set_preinfinity(static_cast<int>(takeWrap(pieces)));
    curve.set_postinfinity(curve.preinfinity());

    const std::vector<TimedText> keys = toTimedTexts(join(pieces, ";"));
    const auto valueAt = [&](size_t i) { return toNumber(keys[i].text.substr(0, keys[i].text.find(' '))); };
    const auto slopeAfter = [&](size_t i) {
        // The span is 0 for the last key and also for two keys at one time, which makes the slope
        // 0 instead of dividing by zero. Keys 0:1 and 2:0 give a slope of -0.5.
        const double span = i + 1 < keys.size() ? keys[i + 1].time - keys[i].time : 0;
        return span > 0 ? (valueAt(i + 1) - valueAt(i)) / span : 0;
    };
    for (size_t i = 0; i < keys.size(); ++i) {
        const Words parts = words(keys[i].text);
        info::KeyframeData& key = *curve.add_curve();
        key.set_time(keys[i].time);
        key.set_value(valueAt(i));
        // Words after the value are the slopes. A single one serves both sides, because parts[1]
        // and parts.back() are then the same word. The first key has nothing before it, so its
        // default in-slope is 0.
        key.set_inslope(parts.size() > 1 ? toSlope(parts[1]) : i > 0 ? slopeAfter(i - 1) : 0);
        key.set_outslope(parts.size() > 1 ? toSlope(parts.back()) : slopeAfter(i));
    }
    return curve;
}

// A key gives both a colour key and an alpha key at the same time, because the schema keeps
// opacity in a list of its own.
info::GradientNEWData toGradient(const std::string& text) {
    info::GradientNEWData gradient;
    for (const TimedText& key : atMost(kMostGradientKeys, text)) {
        // Times run from 0 to 65535 in the file, so 0.5 becomes 32768. Times above 1 count as 1,
        // which keeps the result within that range.
        const auto time = static_cast<uint32_t>(std::lround(std::min(key.time, 1.0) * kGradientEnd));
        const Rgba color = toRgba(key.text);
        info::Color3BData& colorKey = *gradient.add_colorkeys();
        colorKey.set_time(time);
        *colorKey.mutable_color() = toColor3(color);
        info::AlphaData& alphaKey = *gradient.add_alphakeys();
        alphaKey.set_time(time);
        alphaKey.set_alpha(color[3]);
    }
    return gradient;
}

// A template because Color3 and Color4 are separate message types that share only the names of
// these setters.
template <typename Color>
Color withChannels(const Rgba& channels) {
    Color color;
    color.set_r(channels[0]);
    color.set_g(channels[1]);
    color.set_b(channels[2]);
    return color;
}

} // namespace

info::Color3 toColor3(const Rgba& color) {
    return withChannels<info::Color3>(color);
}

info::Color4 toColor4(const Rgba& color) {
    auto result = withChannels<info::Color4>(color);
    result.set_a(color[3]);
    return result;
}

// "5" is the scalar 5; "3*0:0;1:1" is the scalar 3 with one curve; "2~4" is the scalar 1 with
// one-key curves of 2 and 4.
info::MinMaxCurveData toParticleCurve(const std::string& text) {
    using enum nimbrel::CurveMode;
    info::MinMaxCurveData data;
    if (const auto constant = asNumber(text)) {
        data.set_scalar(*constant);
        // The estimate of a system's bounds, and an axis beside one with keys, read the curve of a constant too.
        *data.mutable_maxcurve() = toCurve("1");
        return data;
    }
    const auto [factor, shape] = cut(text, '*').value_or(std::pair{std::string("1"), text});
    const Words ends = toEnds(shape);
    data.set_scalar(toNumber(factor));
    // The test for keys looks at both ends together, so one keyed end is enough for BetweenCurves;
    // toCurve turns a plain number at the other end into a curve of one key.
    data.set_minmaxstate(static_cast<int>(ends.size() == 1 ? Curve
                                          : hasKeys(shape) ? BetweenCurves
                                                           : BetweenConstants));
    *data.mutable_maxcurve() = toCurve(ends.back());
    if (ends.size() == 2)
        *data.mutable_mincurve() = toCurve(ends.front());
    return data;
}

// Fills the minimum even when there is only one value: front() and back() are then the same, and
// so are both colours or gradients.
info::MinMaxGradientData toParticleColor(const std::string& text) {
    using enum nimbrel::GradientMode;
    const Words ends = toEnds(text);
    const bool between = ends.size() == 2;
    info::MinMaxGradientData data;
    if (hasKeys(text)) {
        data.set_minmaxstate(static_cast<int>(between ? BetweenGradients : Gradient));
        *data.mutable_mingradient() = toGradient(ends.front());
        *data.mutable_maxgradient() = toGradient(ends.back());
    } else {
        data.set_minmaxstate(static_cast<int>(between ? BetweenColors : Color));
        *data.mutable_mincolor() = toColor4(toRgba(ends.front()));
        *data.mutable_maxcolor() = toColor4(toRgba(ends.back()));
    }
    return data;
}

info::EmissionData toBursts(const std::string& text) {
    info::EmissionData data;
    for (const TimedText& key : atMost(kMostBursts, text)) {
        info::BurstData& burst = *data.add_bursts();
        burst.set_time(key.time);
        // A negative count is raised to 0.
        burst.set_count(std::max(toInteger(key.text), 0));
    }
    return data;
}

} // namespace tools
