/*
 * Parses tracks of keys such as "0: 10 20 sineOut; 1: 30 40" and works out the points of the paths
 * between them. A track is first cut into times and texts; toKeys then takes easings and paths off
 * the end of each text, and what is left is the value. pathPoints works on a path parsed in this
 * way, once the caller knows both of its ends as numbers.
 */
#include "tools/scene/Keys.h"

#include "tools/source/SourceError.h"

#include <cmath>

namespace tools {

namespace {

using nimbrel::EasingType;

constexpr double kUsualRate = 2;
constexpr double kUsualPeriod = 0.3;
constexpr int kArcSegments = 24;

/// The families stand in the order of their codes, each with its three directions.
std::optional<EasingType> findEasing(const std::string& name) {
    // Counts along with the enum, so its values must be consecutive from RateIn: "elasticOut" is
    // the second direction of the second family, RateIn + 4.
    int code = static_cast<int>(EasingType::RateIn);
    for (const std::string family :
         {"rate", "elastic", "bounce", "back", "sine", "expo", "circle", "quad", "cubic", "quart", "quint"}) {
        for (const char* direction : {"In", "Out", "InOut"}) {
            if (name == family + direction)
                return static_cast<EasingType>(code);
            ++code;
        }
    }
    // "hold" has no type of its own. toEasing marks it with a flag, on which toKeys acts.
    if (name == "linear" || name == "hold")
        return EasingType::Linear;
    if (name == "instant")
        return EasingType::Instant;
    if (name == "bezier")
        return EasingType::BezierByTime;
    return std::nullopt;
}

// De Casteljau's algorithm: each pass replaces neighbours by the point at t between them, until
// one is left. The controls are a copy, as they are overwritten, and must not be empty.
PathPoint pointOnCurve(std::vector<PathPoint> controls, double t) {
    for (; controls.size() > 1; controls.pop_back()) {
        for (size_t i = 0; i + 1 < controls.size(); ++i)
            controls[i] = {std::lerp(controls[i][0], controls[i + 1][0], t),
                           std::lerp(controls[i][1], controls[i + 1][1], t)};
    }
    return controls.front();
}

} // namespace

std::vector<TimedText> toTimedTexts(const std::string& text) {
    std::vector<TimedText> keys;
    for (const std::string& piece : split(text, ';')) {
        // A semicolon at the end leaves an empty piece, which is no key.
        if (piece.empty())
            continue;
        const auto parts = cut(piece, ':');
        if (!parts)
            throw BadValue(inQuotes(piece) + " should look like \"time: value\"");
        const double time = toNumber(parts->first);
        // Equal times pass, so a value can jump.
        if (time < (keys.empty() ? 0 : keys.back().time))
            throw BadValue("the times of keys must ascend from 0 on, unlike " + inQuotes(piece));
        keys.push_back({time, parts->second});
    }
    return keys;
}

Easing toEasing(const std::string& word) {
    const Call call = toCall(word);
    const auto type = findEasing(call.name);
    if (!type)
        throw BadValue(inQuotes(word) + " is no easing");

    const std::string options = join(call.arguments);
    if (*type == EasingType::BezierByTime)
        return {*type, toNumbers(options, 4, 4)};
    // Only the rate and elastic families, which lie between these two codes, take a number. The
    // others accept no options.
    if (*type < EasingType::RateIn || *type > EasingType::ElasticInOut)
        return {*type, toNumbers(options, 0, 0), call.name == "hold"};
    // A plain "elasticOut" gets 0.3 and a plain "rateIn" 2, while "rateIn(3)" gets 3.
    const double usual = *type < EasingType::ElasticIn ? kUsualRate : kUsualPeriod;
    return {*type, {options.empty() ? usual : toNumber(options)}};
}

std::vector<Key> toKeys(const std::string& text, const Easing& usual) {
    std::vector<Key> keys;
    for (const TimedText& timed : toTimedTexts(text)) {
        Key key{.time = timed.time, .easing = usual};
        Words parts = words(timed.text);
        // Goes backwards until a word is neither path nor easing. The first word is never taken,
        // so a value that happens to be called "linear" stays a value.
        for (; parts.size() > 1; parts.pop_back()) {
            const std::string name = parts.back().substr(0, parts.back().find('('));
            if (name == "arc" || name == "via")
                key.path = toCall(parts.back());
            else if (findEasing(name))
                key.easing = toEasing(parts.back());
            else
                break;
        }
        key.value = join(parts);
        // A held value is repeated at the time of the next key, which then follows at once: "0: 5
        // hold; 1: 9" becomes 5 at 0, 5 at 1 and 9 at 1.
        if (!keys.empty() && keys.back().easing.holds)
            keys.push_back({key.time, keys.back().value, {EasingType::Instant}});
        keys.push_back(std::move(key));
    }
    if (keys.empty())
        throw BadValue("a track needs keys");
    return keys;
}

std::vector<PathPoint> pathPoints(const Call& path, PathPoint from, PathPoint to) {
    std::vector<PathPoint> given{from};
    for (const std::string& argument : path.arguments) {
        const std::vector<double> point = toNumbers(argument, 2, 2);
        given.push_back({point[0], point[1]});
    }
    given.push_back(to);
    // "via" passes through the given points; for an arc they are controls that pull the curve
    // towards them.
    if (path.name == "via")
        return given;

    std::vector<PathPoint> points;
    // Both ends are included, so 24 segments give 25 points.
    for (int i = 0; i <= kArcSegments; ++i)
        points.push_back(pointOnCurve(given, static_cast<double>(i) / kArcSegments));
    return points;
}

} // namespace tools
