/*
 * Turns a table of short strings into level data. The first call of getInstance runs each row of
 * kLevels through levelOf, which joins the row's speeds and slots with the ring shapes that all
 * levels share. After that the map does not change, and getData only looks a level up.
 */
#include "Classes/Game/RollRing/RollRingConfig.h"

#include <array>
#include <string_view>

namespace {

constexpr float kItemRadius = 31;

struct RingShape {
    int itemCount;
    float scale;
    int zOrder;
};

// From the centre outward. One index reads these shapes and the speeds and slots of a row, so the
// three must keep the same order.
constexpr std::array<RingShape, 5> kShapes{{{1, 0.85f, 1}, {8, 0.85f, 0}, {14, 0.9f, 2}, {20, 0.95f, 3}, {26, 1, 4}}};

/// A character a slot: a digit is a colour, M a big mouth, W the windmill and - a gap.
struct LevelRow {
    std::string_view queue;
    std::array<float, kShapes.size()> speeds;
    // A string has as many characters as its ring has slots: 1, 8, 14, 20 and 26.
    std::array<std::string_view, kShapes.size()> slots;
};

constexpr LevelRow kLevels[] = {
    {"3210",
     {40, -40, 80, -120, 100},
     {"W", "00000000", "11111111111111", "22222222222222222222", "33333333333333333333333333"}},
    {"3",
     {40, -40, 80, -120, 100},
     {"W", "11111111", "33333332222222", "22--1111---0000--222", "3333----333333333----33333"}},
    {"230",
     {40, -40, 80, -120, 130},
     {"W", "00000000", "33333333333333", "22222222222222222222", "MM---MMMM---MMM---MMMM---M"}},
    {"23",
     {50, -50, 100, -150, 140},
     {"W", "00000000", "33-22222--3333", "111-22222---3333--11", "MMM----MMMMM---MMMMM----MM"}},
    {"3",
     {50, -50, 100, -150, 130},
     {"W", "00000000", "-11111--11111-", "33--3333-22222---333", "MM---MMMMM---MMMMM---MM-MM"}},
};

int idOf(char symbol) {
    switch (symbol) {
    case '-': return RingActorId::kNone;
    case 'M': return RingActorId::kBigMouth;
    case 'W': return RingActorId::kWindmill;
    default: return symbol - '0';
    }
}

std::vector<int> idsOf(std::string_view symbols) {
    std::vector<int> ids;
    for (const char symbol : symbols)
        ids.push_back(idOf(symbol));
    return ids;
}

RollRingMapData levelOf(const LevelRow& row) {
    RollRingMapData level{.rings = {}, .shooterQueue = idsOf(row.queue)};
    for (size_t ring = 0; ring < kShapes.size(); ++ring) {
        const auto [itemCount, scale, zOrder] = kShapes[ring];
        level.rings.push_back({itemCount, kItemRadius, scale, row.speeds[ring], idsOf(row.slots[ring]), zOrder});
    }
    return level;
}

} // namespace

RollRingConfig* RollRingConfig::getInstance() {
    static auto* instance = new RollRingConfig;
    return instance;
}

RollRingConfig::RollRingConfig() {
    // A row's place in the table is its level number, so a row put in between renumbers those
    // after it.
    for (int number = 0; const LevelRow& row : kLevels)
        _levels[number++] = levelOf(row);
}

const RollRingMapData* RollRingConfig::getData(int level) const {
    const auto found = _levels.find(level);
    return found == _levels.end() ? nullptr : &found->second;
}
