#include "Classes/Game/Bubble/MultiCell/MLargeIce.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .burstTime = 1, .vanish = Vanish::Linger};
constexpr const char* kEffectFile = "BigIceEffect";

std::string timelineOf(int id) {
    return "ball" + std::to_string(id);
}

} // namespace

bool MLargeIce::init(CellShape shape, int index) {
    _wholeId = shape == CellShape::Three ? BubbleId::Ice3 : BubbleId::Ice7;
    return initWithShape(_wholeId, kKind, shape, index);
}

float MLargeIce::onStriked(int) {
    if (isStriked())
        return 0;
    setIsStriked(true);
    if (isCracked())
        return explode(0.1f);
    playEffect({kEffectFile, timelineOf(_wholeId).c_str()});
    setID(_wholeId + 1);
    return 0;
}

std::vector<std::string> MLargeIce::getBreakingTimelines() const {
    if (isCracked())
        return {timelineOf(getID())};
    return {timelineOf(_wholeId), timelineOf(_wholeId + 1)};
}

void MLargeIce::explodeEffect() {
    for (const std::string& timeline : getBreakingTimelines())
        playEffect({kEffectFile, timeline.c_str()});
}

void MLargeIce::dropExplodeEffect() {
    for (const std::string& timeline : getBreakingTimelines())
        playEffectOnScreen({kEffectFile, timeline.c_str()});
}
