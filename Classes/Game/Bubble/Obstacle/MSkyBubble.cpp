/*
 * Wears the bubble down through its id: a strike turns Sky into SkyWorn, while one on any other id
 * explodes it. Both return 0.
 */
#include "Classes/Game/Bubble/Obstacle/MSkyBubble.h"

#include "Classes/Tool/Sound.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .preloadSounds = {"_zshitou.mp3"}};

} // namespace

bool MSkyBubble::init(int id) {
    return initWithKind(id, kKind);
}

float MSkyBubble::onStriked(int) {
    Sound::Shared()->playSoundEffect(kKind.preloadSounds[0], 40);
    if (getID() == BubbleId::Sky)
        setID(BubbleId::SkyWorn);
    else
        explode(0.1f);
    return 0;
}
