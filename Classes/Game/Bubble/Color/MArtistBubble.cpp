/*
 * Paints a cell and its surroundings in the colour of a shot, in steps spread over time. A strike
 * sends the artist's picture off the screen and starts a timer; when that ends, the neighbours and
 * the artist's own cell are splashed, and the new bubbles fade in once the paint has dried.
 * Neighbouring artists are asked to paint in turn, so the colour travels through a group of them.
 */
#include "Classes/Game/Bubble/Color/MArtistBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr BubbleEffect kSplash{"NormalEffect138_1", "open", "_huajiaqiu.mp3"};
constexpr BubbleKind kKind{.item = "ball_138Item",
                           .idle = "138",
                           .joins = Joins::Never,
                           .burst = {"NormalEffect138", "138"},
                           .preloadSounds = {kSplash.sound}};
constexpr float kTakeOffTime = 0.8f;
constexpr float kRelayDelay = 0.1f;
constexpr float kDryingTime = 1.0f / 3;
constexpr float kFadeTime = 19.0f / 30;
constexpr float kBeyondEdge = 50;

bool takesPaint(int id) {
    return id != BubbleId::TimePoison && !MBubble::isAirBubble(id) && !MBubble::holdsBuddy(id);
}

/// The paint has dried.
void callBackDelay(MBubble* bubble, int id) {
    // The bubble may have left its cell while the paint dried, and then nothing is put there.
    if (MBubble* painted = bubble->isOnGrid() ? MBubble::create(id) : nullptr)
        MBubbleMng::getInstance()->putBubbleInGridFadeIn(painted, bubble->gridLocation(), kFadeTime);
}

void paint(MBubble* bubble, int id) {
    bubble->playEffectOnScreen(kSplash);
    bubble->after(kDryingTime, [=] { callBackDelay(bubble, id); });
}

} // namespace

bool MArtistBubble::init() {
    return initWithKind(BubbleId::Artist, kKind);
}

float MArtistBubble::onAfterExplodeStrike(int shotId) {
    if (!isCanPrint(shotId) || _asked)
        return 0;
    flyAway();
    delayStrike(shotId, kTakeOffTime);
    return kRelayDelay;
}

void MArtistBubble::flyAway() {
    const Size window = screen::windowSize();
    const Vec2 from = getScreenPosition();
    const float luck = Random::effects().unit();
    // From the right half it leaves to the right, between half and full height; otherwise to the
    // left, between 0.2 and 0.8 of the height. A luck of 0.5 gives 0.75 and 0.5.
    const Vec2 to = from.x > window.width / 2 ? Vec2{window.width + kBeyondEdge, window.height * (0.5f + luck / 2)}
                                              : Vec2{-kBeyondEdge, window.height * (0.2f + 0.6f * luck)};
    AnimationController::getInstance()->playAnimatiionArtistBubble(from, to);
    if (getItem())
        getItem()->setVisible(false);
}

void MArtistBubble::delayStrike(int id, float delay) {
    // The first request wins: a later one, even with another colour, neither restarts the timer
    // nor changes the paint.
    if (!std::exchange(_asked, true))
        after(delay, [this, id] { onAfterExplodeStrike2(id); });
}

void MArtistBubble::onAfterExplodeStrike2(int id) {
    if (isExplode() || !isOnGrid())
        return;
    // From here on drop() just returns its time, so the artist does not fall while its paint
    // dries.
    setExploding(true);
    clearAllSelected();
    for (MBubble* neighbor : getRelatedMBubbles(true, false)) {
        if (auto* artist = dynamic_cast<MArtistBubble*>(neighbor))
            artist->delayStrike(id, kRelayDelay);
        else if (neighbor->getID() != id && takesPaint(neighbor->getID()))
            paint(neighbor, id);
    }
    paint(this, id);
}

float MArtistBubble::amx_disappear_drop(float time) {
    vanish(Vanish::Hide, time);
    return time;
}
