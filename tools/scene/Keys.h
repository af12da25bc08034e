#pragma once

#include "nimbrel/schema/Codes.h"
#include "tools/source/Words.h"

#include <array>

namespace tools {

struct TimedText {
    double time;
    std::string text;
};

/// Reads "time: text; time: text", which must ascend from 0 on.
std::vector<TimedText> toTimedTexts(const std::string& text);

struct Easing {
    nimbrel::EasingType type = nimbrel::EasingType::Linear;
    std::vector<double> options;
    bool holds = false; ///< The value stays until the next key. Files cannot say so; a repeated key does it for them.
};

Easing toEasing(const std::string& word);

using PathPoint = std::array<double, 2>;

/// One key of a track, its value still a text.
struct Key {
    double time;
    std::string value;
    Easing easing;
    std::optional<Call> path; ///< "arc(...)" or "via(...)"
};

std::vector<Key> toKeys(const std::string& text, const Easing& usual);

/// The points, equal times apart, of the path between two keys.
std::vector<PathPoint> pathPoints(const Call& path, PathPoint from, PathPoint to);

} // namespace tools
