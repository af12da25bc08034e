/*
 * Converts between level numbers and places on the repeating map by prefix sums of the button
 * counts.
 */
#include "Classes/Game/Home/Map/MapPeriod.h"

#include <algorithm>
#include <numeric>

MapPeriod::MapPeriod(const Counts& counts) {
    std::partial_sum(counts.begin(), counts.end(), _starts.begin() + 1);
}

MapPeriod::Place MapPeriod::placeOf(int level) const {
    if (levelCount() == 0 || level < 0)
        return {};
    const int rest = level % levelCount();
    // With counts 3, 5, 4, 6 the starts are 0, 3, 8, 12, 18, so level 20 leaves rest 2 and gets
    // table cell 4, button 2.
    const int cell = static_cast<int>(std::ranges::upper_bound(_starts, rest) - _starts.begin()) - 1;
    return {.tableCell = level / levelCount() * kCells + cell, .button = rest - _starts[cell]};
}

int MapPeriod::firstLevelOf(int tableCell) const {
    return tableCell > 0 ? tableCell / kCells * levelCount() + _starts[tableCell % kCells] : 0;
}
