#include "Classes/Game/Bubble/Swallow/MStabBubble.h"

#include "Classes/Game/Bubble/Swallow/MBogBubble.h"
#include "Classes/Game/Controller/AnimationController.h"

using namespace engine;

namespace {

constexpr BubbleKind Kind{.joins = Joins::Never};
constexpr float ToggleTime = 0.5f;

} // namespace

bool MStabBubble::init(int id) {
    return initWithKind(id, Kind);
}

void MStabBubble::playAnim(Vec2 shotScreenPosition, int shotId) {
    AnimationController::getInstance()->playAnimationStab(shotScreenPosition, getScreenPosition(),
                                                          MBogBubble::SwallowTime, shotId);
}

void MStabBubble::changeState() {
    after(ToggleTime, [this, id = isOpen() ? BubbleId::SpikesClosed : BubbleId::SpikesOpen] { setID(id); });
}
