/*
 * Collects the bubble ids that suit a random board and scatters them over a level text. The same
 * ids and the same state of the chance give the same text, so the order of the draws matters:
 * another draw in between changes every grid after it.
 */
#include "tests/support/desktop/MixedGrid.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MMap.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace support {

std::vector<int> allIds() {
    std::vector<int> ids;
    for (int id = 0; id < std::ssize(BubbleId::kPlaces); ++id) {
        // Three colours make for bursts; the hub and hidden cells are no kinds to scatter.
        const bool fits = MBubble::isSpecialBubble(id) ? !BubbleId::isAnyOf(id, BubbleId::RotateBuddy, BubbleId::Hidden)
                                                       : BubbleId::colorOf(id) < 3;
        // An id without a bubble to match is left out.
        if (fits && MBubLoader::matchBubble(id))
            ids.push_back(id);
    }
    return ids;
}

std::string mixedGrid(std::vector<int> ids, std::span<const int> queued, Random& chance) {
    constexpr Vec2 kHub{5, 7};
    // About one grid in five turns around a hub. It fills only the cells within 4.1 tile widths of
    // the hub; other grids leave about one cell in twelve empty.
    const bool turns = chance.below(5) == 0;
    if (chance.below(4) == 0)
        std::erase_if(ids, MBubble::holdsBuddy);

    std::string grid = "steps 40\nqueue";
    for (int shot = chance.below(20); shot > 0; --shot)
        grid += format(" %d", chance.below(4) == 0 ? queued[chance.below(queued.size())] : chance.below(3));
    for (int row = 1, rows = chance.between(11, 24); row <= rows; ++row) {
        grid += '\n';
        // Odd rows have kColumns cells, even rows one fewer.
        for (int column = 0; column < MMap::kColumns - 1 + row % 2; ++column) {
            const float fromHub = MMap::Grid2Location({column, row}).distance(MMap::Grid2Location(kHub));
            const int id = chance.below(3) == 0 ? ids[chance.below(ids.size())] : chance.below(3);
            const bool empty = turns ? fromHub > 4.1f * MMap::TileSize.width : chance.below(12) == 0;
            grid += turns && fromHub == 0 ? "Bhub " : empty ? ". " : format("%d ", id);
        }
    }
    return grid;
}

} // namespace support
