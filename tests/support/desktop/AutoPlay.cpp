#include "tests/support/desktop/AutoPlay.h"

#include "Classes/Game/Controller/MMapData.h"
#include "desktop/script/NodeQuery.h"

#include <algorithm>
#include <array>

using namespace desktop;

namespace support {

ComputerPlayer AutoPlay::enter(int number, Style style, uint64_t seed, const std::string& grid) {
    engine::Random::fixSeed(seed);
    enterLevel(tick, number, grid);
    return {tick, style, seed};
}

void AutoPlay::watchTheEnd() {
    const auto isDialogOpen = [] {
        return std::ranges::any_of(std::array{"MGameOverLayer", "MGameOverFailLayer", "Add5BubbleLayer"},
                                   [](const char* dialog) { return !findShown(dialog).empty(); });
    };
    tickUntil(tick, isDialogOpen, "the level is decided, but no dialog comes");
}

int AutoPlay::levelCount() {
    return MMapData::getInstance()->getMaxLevel();
}

} // namespace support
