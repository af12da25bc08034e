/*
 * Steps a bubble through its own list of colours, keeping the family part of its id.
 */
#include "Classes/Game/Bubble/Color/MChangeBubble.h"

namespace {

constexpr BubbleKind kLit{};
constexpr BubbleKind kDark{.joins = Joins::Never};
/// Entries beyond this one are no colours.
constexpr int kLastEntry = 9;

} // namespace

bool MChangeBubble::init(int id, std::span<const int> changeIds) {
    _changeIds.assign(changeIds.begin(), changeIds.end());
    return initWithKind(id, isChangeLightBubble(id) ? kDark : kLit);
}

void MChangeBubble::changeColor() {
    if (isSleep())
        return;
    const int color = BubbleId::colorOf(getID());
    const auto found = std::ranges::find(_changeIds, color + 1);
    const size_t current = found == _changeIds.end() ? 0 : found - _changeIds.begin();
    // Entries are colours plus one. With {2, 12, 5} and colour 1 the search starts at index 0,
    // skips 12 and takes 5, which is colour 4. An empty list changes nothing.
    for (size_t step = 1; step <= _changeIds.size(); ++step) {
        if (const int entry = _changeIds[(current + step) % _changeIds.size()]; entry <= kLastEntry)
            return setID(getID() - color + entry - 1);
    }
}
