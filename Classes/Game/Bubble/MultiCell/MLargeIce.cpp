/*
 * Cracks and breaks a large block of ice. The id holds the state: _wholeId while it is whole and
 * _wholeId + 1 once cracked, so those two ids must stay next to each other. A strike moves it from
 * the first to the second, or explodes it if it is cracked already.
 */
#include "Classes/Game/Bubble/MultiCell/MLargeIce.h"

namespace {

constexpr BubbleKind kKind{
    .joins = Joins::Never, .burstTime = 1, .vanish = Vanish::Linger, .preloadSounds = {"_SFX_Ice.mp3"}};

std::string timelineOf(int id) {
    return "ball" + std::to_string(id);
}

/// A whole one breaks with two timelines at once, and one sound.
BubbleEffect breaking(const std::string& timeline) {
    return {"BigIceEffect", timeline.c_str(), kKind.preloadSounds[0], 40};
}

} // namespace

bool MLargeIce::init(CellShape shape, int index) {
    _wholeId = shape == CellShape::Three ? BubbleId::Ice3 : BubbleId::Ice7;
    return initWithShape(_wholeId, kKind, shape, index);
}

float MLargeIce::onStriked(int) {
    // While the flag is set, further strikes do nothing; it has to be cleared before a cracked
    // block can be broken by a strike.
    if (isStriked())
        return 0;
    setIsStriked(true);
    if (isCracked())
        return explode(0.1f);
    playEffect(breaking(timelineOf(_wholeId)));
    setID(_wholeId + 1);
    return 0;
}

std::vector<std::string> MLargeIce::getBreakingTimelines() const {
    if (isCracked())
        return {timelineOf(getID())};
    // A block blown up whole has skipped the crack, so that timeline is shown along with the final
    // one.
    return {timelineOf(_wholeId), timelineOf(_wholeId + 1)};
}

void MLargeIce::explodeEffect() {
    for (const std::string& timeline : getBreakingTimelines())
        playEffect(breaking(timeline));
}

void MLargeIce::dropExplodeEffect() {
    for (const std::string& timeline : getBreakingTimelines())
        playEffectOnScreen(breaking(timeline));
}
