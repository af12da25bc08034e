#include "Classes/Game/Bubble/Color/MArtistBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr BubbleEffect Splash{"NormalEffect138_1", "open", "_huajiaqiu.mp3"};
constexpr BubbleKind Kind{.item = "ball_138Item",
                          .idle = "138",
                          .joins = Joins::Never,
                          .burst = {"NormalEffect138", "138"},
                          .preloadSounds = {Splash.sound}};
constexpr float TakeOffTime = 0.8f;
constexpr float RelayDelay = 0.1f;
constexpr float DryingTime = 1.0f / 3;
constexpr float FadeTime = 19.0f / 30;
constexpr float BeyondEdge = 50;

bool takesPaint(int id) {
    return id != BubbleId::TimePoison && !MBubble::isAirBubble(id) && !MBubble::holdsBuddy(id);
}

void paint(MBubble* bubble, int id) {
    bubble->playEffectOnScreen(Splash);
    bubble->after(DryingTime, [=] {
        if (MBubble* painted = bubble->isOnGrid() ? MBubble::create(id) : nullptr)
            MBubbleMng::getInstance()->putBubbleInGridFadeIn(painted, bubble->gridLocation(), FadeTime);
    });
}

} // namespace

bool MArtistBubble::init() {
    return initWithKind(BubbleId::Artist, Kind);
}

float MArtistBubble::onAfterExplodeStrike(int shotId) {
    if (shotId == BubbleId::Rainbow || _asked)
        return 0;
    flyAway();
    delayStrike(shotId, TakeOffTime);
    return RelayDelay;
}

void MArtistBubble::flyAway() {
    const Size window = stage::windowSize();
    const Vec2 from = getScreenPosition();
    const float luck = Random::effects().unit();
    const Vec2 to = from.x > window.width / 2 ? Vec2{window.width + BeyondEdge, window.height * (0.5f + luck / 2)}
                                              : Vec2{-BeyondEdge, window.height * (0.2f + 0.6f * luck)};
    AnimationController::getInstance()->playAnimatiionArtistBubble(from, to);
    if (getItem())
        getItem()->setVisible(false);
}

void MArtistBubble::delayStrike(int id, float delay) {
    if (!std::exchange(_asked, true))
        after(delay, [this, id] { paintAround(id); });
}

void MArtistBubble::paintAround(int id) {
    if (isExplode() || !isOnGrid())
        return;
    setExploding(true);
    clearAllSelected();
    for (MBubble* neighbor : getRelatedMBubbles(true, false)) {
        if (auto* artist = dynamic_cast<MArtistBubble*>(neighbor))
            artist->delayStrike(id, RelayDelay);
        else if (neighbor->getID() != id && takesPaint(neighbor->getID()))
            paint(neighbor, id);
    }
    paint(this, id);
}

float MArtistBubble::amx_disappear_drop(float time) {
    vanish(Vanish::Hide, time);
    return time;
}
