#pragma once

#include <string_view>
#include <vector>

namespace tools {

/// Times are in steps.
struct Note {
    int start;
    int length;
    int pitch;        ///< In semitones; the A of 440 Hz is 69.
    int placeInChord; ///< From 0 on.
    double strength;
};

/// Reads a score (see assets/README.md). Bars between "|" must be of one length. Throws BadValue.
std::vector<Note> readScore(std::string_view score);

} // namespace tools
