/*
 * Bursts all bubbles of one colour a second after the star goes off. The colour comes from the
 * caller in `explodeForBubbleId`, and from the launcher's bubble loader in `explode`.
 */
#include "Classes/Game/Bubble/Blast/MStarBubble.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"

namespace {

constexpr BubbleKind kKind{.item = "ball_106Item",
                           .idle = "normal",
                           .burst = {"NormalEffect106"},
                           .preloadSounds = {"_jian.mp3", "xingxingqiu.mp3"}};
constexpr float kColorBurstDelay = 1;

} // namespace

bool MStarBubble::init() {
    return initWithKind(BubbleId::Star, kKind);
}

void MStarBubble::explodeForBubbleId(int id) {
    // Calls the base directly, because the override would burst a colour from the loader as well.
    MBubble::explode(0);
    MBubbleMng::getInstance()->explodeSampleColorBubbles(gridLocation(), id, kColorBurstDelay);
}

float MStarBubble::explode(float time) {
    // A star that has already gone off must not draw a second colour when another blast reaches
    // it.
    if (isExplode())
        return time;
    after(time, [this] {
        // The colour is asked for when the delay has passed, not when the blast is set.
        const int color = GameCenterController::getInstance()->getBubbleLoader()->getBubbleIDForShooter();
        MBubbleMng::getInstance()->explodeSampleColorBubbles(gridLocation(), color, kColorBurstDelay);
        // The turn was judged before this burst, which may free the last buddy.
        MBubbleMng::getInstance()->validateDelay(kColorBurstDelay, kColorBurstDelay);
    });
    return MBubble::explode(time);
}

void MStarBubble::explodeEffect() {
    playEffectOnScreen(kKind.burst);
}
