#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

constexpr int kShoveTag = 21;

/// How far the rings of neighbours round a landing bubble give way; a bubble carries its share in its tag.
constexpr std::array kImpactRings{12, 9, 6};
constexpr std::array kArrivalRings{15, 5};
constexpr float kShotRecoil = 14.5f;
/// An action starts a frame or two after the rule that set it going, and a flight covers most ground at its end.
constexpr float kFlightGrace = 2.0f / 60;

/// One move of a shove: after `seconds` the bubble is at this share of the push.
struct Swing {
    float seconds;
    float share;
};
constexpr std::array<Swing, 6> kWobble{
    {{0.15f, 1}, {0.15f, 0}, {0.15f, -0.3f}, {0.15f, 0}, {0.135f, 0.1f}, {0.135f, 0}}};
constexpr std::array<Swing, 2> kBounce{{{0.18f, 1}, {0.18f, 0}}};

float shareAt(std::span<const Swing> swings, float seconds) {
    float share = 0;
    for (const Swing& swing : swings) {
        if (seconds < swing.seconds)
            return std::lerp(share, swing.share, seconds / swing.seconds);
        seconds -= swing.seconds;
        share = swing.share;
    }
    return share;
}

/// Swings about the cell's centre, so that a shove which interrupts another leaves nothing askew. It is one action
/// rather than a sequence because a shot shoves dozens of bubbles.
void shove(MBubble* bubble, Vec2 push, std::span<const Swing> swings) {
    float duration = 0;
    for (const Swing& swing : swings)
        duration += swing.seconds;
    const auto move = [=, rest = bubble->getRestingPosition()](Node* node, float progress) {
        node->setPosition(progress < 1 ? rest + push * shareAt(swings, progress * duration) : rest);
    };
    bubble->stopActionByTag(kShoveTag);
    bubble->runAction(act::tagged(kShoveTag, act::tween(duration, move)));
}

void collectRings(MBubble* center, std::span<const int> tags, BubbleList& list) {
    MBubble::clearAllSelected();
    center->setSelected(true);
    BubbleList ring{center};
    for (const int tag : tags) {
        const size_t ringStart = list.size();
        for (MBubble* inner : ring) {
            for (MBubble* outer : inner->getRelatedMBubbles(true, true)) {
                outer->setSelected(true);
                outer->setTag(tag);
                list.push_back(outer);
            }
        }
        ring.assign(list.begin() + ringStart, list.end());
    }
}

Vec2 pushAwayFrom(const MBubble* center, const MBubble* bubble) {
    return (bubble->getRestingPosition() - center->getRestingPosition()).normalized() * bubble->getTag();
}

/// A likeness flies over the board while the new bubble itself waits in its cell unseen.
void flyIn(MBubble* bubble, Vec2 from, float startScale, Action* flight, std::function<void()> arrive) {
    MBubble* likeness = MBubble::create(bubble->getID());
    if (!likeness)
        return;
    likeness->toOtherLayer(stage::gameLayer()->getRotationLayer());
    likeness->setPosition(from);
    likeness->setScale(startScale);
    likeness->runAction(flight);
    bubble->after(flight->getDuration() + kFlightGrace,
                  [likeness = RefPtr<MBubble>(likeness), arrive = std::move(arrive)] {
                      likeness->removeFromParent();
                      arrive();
                  });
}

} // namespace

void MBubble::getShootAnimArray(BubbleList& list) {
    collectRings(this, kImpactRings, list);
}

void MBubble::shootAnim(const BubbleList& list) {
    for (MBubble* bubble : list) {
        const bool staysPut =
            bubble->_id == BubbleId::RotateBuddy || (bubble->_id == BubbleId::Flash && bubble->_exploding);
        if (!staysPut && bubble->_onBoard && bubble->getParent())
            shove(bubble, pushAwayFrom(this, bubble) * 2, kWobble);
    }
    const MShooterLayer* launcher = stage::launcher();
    const Vec2 flight = launcher ? launcher->getLastSegment().end - launcher->getLastSegment().start : Vec2{};
    if (getParent())
        shove(this, flight == Vec2{} ? Vec2{10, 10} : flight.normalized() * kShotRecoil, kWobble);
}

void MBubble::bounceBouble() {
    BubbleList pushed;
    collectRings(this, kArrivalRings, pushed);
    for (MBubble* bubble : pushed)
        shove(bubble, pushAwayFrom(this, bubble), kBounce);
}

void MBubble::playMoveAnim(Vec2 from, Vec2 to) {
    constexpr float windUp = 17.0f / 30;
    Action* flight = act::spawn({act::easeExponentialIn(act::moveTo(0.5f, to)), act::scaleTo(0.3f, 1)});
    flyIn(this, from - Vec2{0, 9}, 0, act::sequence({act::delay(windUp), flight}), [this] { moveFinished(); });
}

void MBubble::playMoveAnim2(Vec2 from, Vec2 to) {
    constexpr float secondsPerWindow = 0.5f;
    const float seconds = std::trunc(std::abs(from.y - to.y)) / screen::windowSize().height * secondsPerWindow;
    flyIn(this, from, 1, act::moveTo(seconds, to), [this] {
        moveFinished();
        bounceBouble();
    });
}

void MBubble::moveFinished() {
    if (getParent()) {
        setVisible(true);
        setIsValid(true);
    }
    MBubbleMng::getInstance()->dropBubbles(0);
}
