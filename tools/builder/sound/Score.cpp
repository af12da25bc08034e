/*
 * Reads the text form of a melody into notes with start, length, pitch and strength. The bars are
 * checked first and then dropped, so that the rest works on one run of steps. Each word takes one
 * step: a chord, a rest or a hold.
 */
#include "tools/builder/sound/Score.h"

#include "tools/source/SourceError.h"
#include "tools/source/Words.h"

#include <algorithm>

namespace tools {

namespace {

constexpr double kAccent = 1.35;
constexpr double kSoft = 0.6;

int toPitch(std::string_view name) {
    // The place of a letter in this string is its semitone above C, the gaps being the black keys.
    // A4 gives (4 + 1) * 12 + 9 = 69, and Bb3 gives 48 + 11 - 1 = 58.
    constexpr std::string_view kKeys = "C D EF G A B";
    const size_t key = name.empty() ? std::string_view::npos : kKeys.find(name.front());
    const int sign = name.size() != 3 ? 0 : name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 0;
    if (key == std::string_view::npos || name.size() != (sign ? 3 : 2) || name.back() < '0' || name.back() > '9')
        throw BadValue(inQuotes(name) + " is no note such as C4, F#5 or Bb3");
    return (name.back() - '0' + 1) * 12 + static_cast<int>(key) + sign;
}

void requireEvenBars(std::string_view score) {
    size_t length = 0;
    for (const std::string& bar : split(score, '|')) {
        const size_t steps = words(bar).size();
        // Empty bars are passed over, so a score may start or end with "|".
        if (length && steps && steps != length)
            throw BadValue("the bar " + inQuotes(bar) + " should have " + std::to_string(length) + " steps");
        length = std::max(length, steps);
    }
}

} // namespace

std::vector<Note> readScore(std::string_view score) {
    requireEvenBars(score);
    std::vector<Note> notes;
    size_t firstSounding = 0;
    int step = 0;
    for (std::string word : words(replaceAll(std::string(score), "|", " "))) {
        if (word == "-") {
            for (size_t i = firstSounding; i < notes.size(); ++i)
                ++notes[i].length;
        } else {
            // Marks where the current chord begins, for holds and places. A rest moves it past all
            // notes, so a "-" after "." lengthens nothing. "C4+E4 - . G4!" gives two notes of
            // length 2 at step 0 and one of strength 1.35 at step 3.
            firstSounding = notes.size();
            const double strength = word.ends_with('!') ? kAccent : word.ends_with('?') ? kSoft : 1;
            if (strength != 1)
                word.pop_back();
            for (const std::string& name : word == "." ? Words() : split(word, '+'))
                notes.push_back({step, 1, toPitch(name), static_cast<int>(notes.size() - firstSounding), strength});
        }
        ++step;
    }
    return notes;
}

} // namespace tools
