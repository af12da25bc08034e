/*
 * Plays the taking of a shot by the spikes and switches them between open and closed after a short
 * delay.
 */
#include "Classes/Game/Bubble/Swallow/MStabBubble.h"

#include "Classes/Game/Bubble/Swallow/MBogBubble.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Tool/Sound.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .preloadSounds = {"balloon.mp3"}};
constexpr float kToggleTime = 0.5f;

} // namespace

bool MStabBubble::init(int id) {
    return initWithKind(id, kKind);
}

void MStabBubble::playAnim(Vec2 shotScreenPosition, int shotId) {
    Sound::Shared()->playSoundEffect(kKind.preloadSounds[0]);
    AnimationController::getInstance()->playAnimationStab(shotScreenPosition, getScreenPosition(),
                                                          MBogBubble::kSwallowTime, shotId);
}

// The direction is chosen at the call, not when the time is up. The id changes at the end, so
// spikes that are closing still swallow during that half second.
void MStabBubble::changeState() {
    after(kToggleTime, std::bind_front(isOpen() ? &MStabBubble::toClose : &MStabBubble::toOpen, this));
}
