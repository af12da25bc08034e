/*
 * Compiles levels written as lines of words into compact text, with numbers in base 62 and runs of
 * zeros as single markers. A LevelReader first sets the legend and item lines of all sources
 * aside, then goes through the remaining lines in order and fills in the level that is open. From
 * there compileLevel gives the text of a single level, with defaults for its steps and stars,
 * while compileLevels demands complete levels numbered from 1 without gaps and spreads them over
 * files, along with their kinds and tutorials.
 */
#include "tools/level/LevelCompiler.h"

#include "tools/source/Words.h"

#include <algorithm>

namespace tools {

namespace {

constexpr int kColumns = 11;
constexpr int kLevelsPerFile = 100;
constexpr int kTypeWithoutCells = 1;
// The index of a level, which counts from 0, is added to this, so level 1 has tutorial 10001.
// Items add their own number to the next one: item 3 has 20003.
constexpr int kFirstLevelTutorial = 10001;
constexpr int kFirstItemTutorial = 20000;
// A digit's place is its value, so the order is part of the file format.
constexpr std::string_view kDigits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

// Pads to a fixed width, as most fields follow each other without a separator. 2000 is 32 * 62 +
// 16, which gives "WG" and at width 3 "0WG". Zero has no digits of its own and becomes all
// padding.
std::string base62(int number, size_t width) {
    constexpr int kBase = kDigits.size();
    std::string digits;
    for (int rest = number; rest > 0; rest /= kBase)
        digits.insert(digits.begin(), kDigits[rest % kBase]);
    // A negative number skips the loop and would otherwise pass as zero.
    if (number < 0 || digits.size() > width)
        throw BadValue(std::to_string(number) + " is beyond what a level file can hold here");
    return std::string(width - digits.size(), '0') + digits;
}

// Eight zeros become "*", seven "_", and so on down to two as "^"; a single zero stays. The
// longest run must go first, or the shorter ones would break it up: ten zeros give "*^". None of
// the markers is a digit, so they cannot be mistaken for one.
std::string compressZeros(std::string text) {
    constexpr std::string_view kMarkersFromEightDown = "*_&%$#^";
    for (size_t i = 0; i < kMarkersFromEightDown.size(); ++i)
        text = replaceAll(std::move(text), std::string(8 - i, '0'), kMarkersFromEightDown.substr(i, 1));
    return text;
}

/// The property list of the tutorials: cards that come one after another, each until a tap.
std::string writeTutorials(const std::map<int, Words>& cardsByKey) {
    std::string text = "<plist version=\"1.0\"><dict>";
    for (const auto& [key, cards] : cardsByKey) {
        int step = 0;
        const auto add = [&](const std::string& timeline, const std::string& action) {
            text += "<key>step" + std::to_string(++step) + "</key><dict><key>anim</key><string>" + timeline +
                    "</string><key>lockNode</key><string/><key>actionType</key><string>" + action + "</string></dict>";
        };
        text += "<key>" + std::to_string(key) + "</key><dict>";
        for (const std::string& card : cards) {
            // Cards A and B give the steps A_in, A, B_next, B and B_out: each card's entrance runs
            // by itself, then the card waits for a tap.
            add(card + (step == 0 ? "_in" : "_next"), "animNext");
            add(card, "clickNext");
        }
        // Needs at least one card, which both places that fill the map see to.
        add(cards.back() + "_out", "animClose");
        text += "</dict>";
    }
    return text + "</dict></plist>";
}

/// A level's fields, each in the digits of the file.
struct Level {
    Location where;
    std::string type = "0";
    std::string stars;
    std::string steps;
    std::string queue;
    std::string cells;
    Words cards;
    char kind = '0';
    int rows = 0;

    std::string text() const {
        // Each shot in the queue ends in "@" and one more "@" ends the queue, so an empty queue is
        // written as "@@". Zeros are compressed last and over the whole text, so a run may span
        // several fields.
        return compressZeros(type + stars + steps + (queue.empty() ? "@" : queue) + "@" + cells);
    }
};

class LevelReader {
public:
    /// Legends hold for all sources, so they are read first, as are the items' cards.
    explicit LevelReader(const std::vector<SourceFile>& sources) {
        for (const SourceFile& source : sources) {
            for (const SourceFile::Line& line : source.lines()) {
                const Words parts = words(line.text.substr(0, line.text.find('#')));
                if (parts.front() == "legend")
                    located(line.where, [&] { readLegend(parts); });
                else if (parts.front() == "item")
                    located(line.where, [&] { readItem(parts); });
                else
                    _lines.emplace_back(parts, line.where);
            }
        }
    }

    /// The levels by number. Lines before any "level" go to `unnumbered`, if there is one.
    std::map<int, Level> read(Level* unnumbered = nullptr) {
        std::map<int, Level> levels;
        // Points into the map, whose entries do not move. With an unnumbered level it is set from
        // the start, all lines go to that level and "level" lines are skipped.
        Level* level = unnumbered;
        for (const auto& [parts, where] : _lines) {
            const std::string rest = join({parts.begin() + 1, parts.end()});
            if (parts.front() == "level" && !unnumbered) {
                const auto [entry, isNew] =
                    levels.try_emplace(located(where, [&] { return toInteger(rest); }), Level{where});
                if (!isNew)
                    throw SourceError(where, "this level is at " + entry->second.where.text() + " already");
                level = &entry->second;
            } else if (!level) {
                throw SourceError(where, "\"level NUMBER\" must come first");
            } else if (parts.front() != "level") {
                located(where, [&] { readLine(*level, parts, rest); });
            }
        }
        return levels;
    }

    /// By the item's number.
    const std::map<int, std::string>& itemCards() const { return _itemCards; }

private:
    void readLegend(const Words& parts) {
        // The word must end in a letter because digits at the end of a cell are an offset to the
        // id.
        if (parts.size() != 3 || !std::isalpha(static_cast<unsigned char>(parts[1].back())))
            throw BadValue("a legend is a word that ends in a letter, and an id");
        if (!_legend.emplace(parts[1], toInteger(parts[2])).second)
            throw BadValue(inQuotes(parts[1]) + " is in the legend already");
    }

    void readItem(const Words& parts) {
        if (parts.size() != 3)
            throw BadValue("an item has a number and a card");
        // A later line for the same item replaces its card, whereas a legend word may be given
        // only once.
        _itemCards[toInteger(parts[1])] = parts[2];
    }

    // With "red" as 10 in the legend, "red3" is 13. A cell of digits alone is the id itself.
    int idOf(const std::string& cell) const {
        // If there are only digits, nothing is found and npos + 1 wraps around to 0.
        const size_t digits = cell.find_last_not_of("0123456789") + 1;
        const int number = digits < cell.size() ? toInteger(cell.substr(digits)) : 0;
        if (digits == 0)
            return number;
        const auto found = _legend.find(cell.substr(0, digits));
        if (found == _legend.end())
            throw BadValue(inQuotes(cell) + " is not in the legend");
        // The sum is made as a double, since two ints could overflow, and toInteger then judges
        // the result.
        return toInteger(numberText(static_cast<double>(found->second) + number));
    }

    void readLine(Level& level, const Words& parts, const std::string& rest) const {
        const std::string& word = parts.front();
        if (word == "steps") {
            level.steps = base62(toInteger(rest), 2);
        } else if (word == "stars") {
            if (parts.size() != 3 || toInteger(parts[1]) > toInteger(parts[2]))
                throw BadValue("\"stars\" takes the score of two stars and the higher one of three");
            level.stars = base62(toInteger(parts[1]), 3) + base62(toInteger(parts[2]), 3);
        } else if (word == "type") {
            level.type = base62(toInteger(rest), 1);
        } else if (word == "kind") {
            // One character for each level, as the kinds are written side by side without a
            // separator.
            level.kind = static_cast<char>('0' + toChoice(rest, "0 1 2 3 4 5 6 7 8 9"));
        } else if (word == "cards") {
            level.cards.assign(parts.begin() + 1, parts.end());
        } else if (word == "queue") {
            // Several "queue" lines add up, while the other settings keep their last line.
            for (const std::string& shot : words(rest))
                level.queue += base62(idOf(shot), 2) + "@";
        } else {
            // A line that starts with no known word is a row, so the words above cannot serve as a
            // row's first cell.
            readRow(level, parts);
        }
    }

    void readRow(Level& level, const Words& cells) const {
        // Row 0 is the ceiling. Even rows are shifted by half a cell, which leaves room for one less.
        const int row = ++level.rows;
        const int room = row % 2 ? kColumns : kColumns - 1;
        if (static_cast<int>(cells.size()) > room)
            throw BadValue("row " + std::to_string(row) + " has room for " + std::to_string(room) + " cells");
        for (size_t column = 0; column < cells.size(); ++column) {
            // A cell is its position and its id, with two digits each. The fourth cell of row 2 is
            // at 2 * 11 + 3 = 25, written "0P". A "." writes nothing but still takes up its
            // column.
            if (cells[column] != ".")
                level.cells += base62(row * kColumns + static_cast<int>(column), 2) + base62(idOf(cells[column]), 2);
        }
    }

    std::vector<std::pair<Words, Location>> _lines;
    std::map<std::string, int> _legend;
    std::map<int, std::string> _itemCards;
};

} // namespace

std::string compileLevel(std::string_view source) {
    // Without further lines, this gives "00WG1Ie0U@@", compressed to "^WG1Ie0U@@".
    Level level{.stars = base62(2000, 3) + base62(5000, 3), .steps = base62(30, 2)};
    LevelReader({{"level", std::string(source)}}).read(&level);
    return level.text();
}

std::map<std::string, std::string> compileLevels(const std::vector<SourceFile>& sources) {
    std::map<std::string, std::string> files;
    std::string kinds;
    std::map<int, Words> tutorials;
    LevelReader reader(sources);
    for (const auto& [item, card] : reader.itemCards())
        tutorials[kFirstItemTutorial + item] = {card};
    for (const auto& [number, level] : reader.read()) {
        // There is one kind for each level already written, so their count is the index of this
        // one.
        const int index = static_cast<int>(kinds.size());
        // The map is in ascending order, so a gap or a first level other than 1 shows up here.
        if (number != index + 1)
            throw SourceError(level.where, "level " + std::to_string(index + 1) + " should come next");
        if (level.steps.empty() || level.stars.empty() || level.cells.empty())
            throw SourceError(level.where, "a level needs steps, stars and bubbles");
        if (level.type == base62(kTypeWithoutCells, 1))
            throw SourceError(level.where, "the game reads no cells from a level of type 1");

        // Levels 1 to 100 go to "level1.txt" and level 101 starts "level2.txt". Within a file, "="
        // separates them.
        std::string& file = files["level" + std::to_string(index / kLevelsPerFile + 1) + ".txt"];
        file += (file.empty() ? "" : "=") + level.text();
        kinds += level.kind;
        if (!level.cards.empty())
            tutorials[kFirstLevelTutorial + index] = level.cards;
    }
    // Without levels there are no files, not even for the items' cards.
    if (!kinds.empty()) {
        files["levelType.txt"] = compressZeros(kinds);
        files["GuideLevel.plist"] = writeTutorials(tutorials);
    }
    return files;
}

} // namespace tools
