/*
 * Sets up a hazard that is described entirely by its kind: it joins no chain and has its own burst
 * effect, sound and timing.
 */
#include "Classes/Game/Bubble/Hazard/MPolluteBubble.h"

namespace {

constexpr BubbleKind kKind{.item = "ball_137Item",
                           .idle = BubbleKind::kAnyNormal,
                           .joins = Joins::Never,
                           .burst = {"NormalEffect137", "open", "_sound_ball_137.mp3", 20},
                           .burstTime = 19.0f / 30};

} // namespace

bool MPolluteBubble::init() {
    return initWithKind(BubbleId::Pollute, kKind);
}
