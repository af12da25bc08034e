/*
 * Sets up the placeholder for a covered cell and records the head index it belongs to.
 */
#include "Classes/Game/Bubble/MultiCell/MHideBubble.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never};

} // namespace

bool MHideBubble::init(int headIndex) {
    _headIndex = headIndex;
    return initWithKind(BubbleId::Hidden, kKind);
}
