#include "Classes/Game/Bubble/MultiCell/MHideBubble.h"

namespace {

constexpr BubbleKind Kind{.joins = Joins::Never};

} // namespace

bool MHideBubble::init(int headIndex) {
    _headIndex = headIndex;
    return initWithKind(BubbleId::Hidden, Kind);
}
