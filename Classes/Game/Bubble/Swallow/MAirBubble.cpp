#include "Classes/Game/Bubble/Swallow/MAirBubble.h"

namespace {

constexpr BubbleKind Kind{
    .item = "ball_131Item", .idle = BubbleKind::AnyNormal, .joins = Joins::Never, .burst = {"NormalEffect131", "131"}};

} // namespace

bool MAirBubble::init() {
    return initWithKind(BubbleId::Air, Kind);
}
