/*
 * Keeps the wear in the id itself: the first strike turns `SkyBuddy` into `SkyBuddyWorn`, and a
 * strike on the worn one explodes it.
 */
#include "Classes/Game/Bubble/Buddy/MSkyBuddy.h"

#include "Classes/Tool/Sound.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .preloadSounds = {"_zshitou.mp3"}};

} // namespace

bool MSkyBuddy::init(int id) {
    return initWithKind(id, kKind);
}

float MSkyBuddy::onStriked(int) {
    Sound::Shared()->playSoundEffect(kKind.preloadSounds[0], 40);
    if (getID() == BubbleId::SkyBuddy)
        setID(BubbleId::SkyBuddyWorn);
    else
        explode(0.1f);
    return 0;
}
