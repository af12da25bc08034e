/*
 * Gives buddy bubbles their own ending: whether one bursts, is cut off or disappears, the
 * character is sent to the buddy layer rather than lost. Subclasses replace the kind, the starting
 * scale or `buddyDrop`, and leave the rest to this class. The warning pulse is a separate child
 * sprite, so the bubble's own look is untouched.
 */
#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"

#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/BuddyLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr BubbleKind kColoredBuddy{.item = "ball_10Item", .idle = BubbleKind::kAnyNormal};
constexpr Color3B kAlertTint{255, 0, 0};

// The reset stands first, so each round starts at full size and opacity, then grows to 1.8 while
// fading out within a second.
Action* alertPulse() {
    const auto animFinished = [](Node* sprite) {
        sprite->setScale(1);
        sprite->setOpacity(255);
    };
    return act::repeatForever(
        act::sequence({act::callWithNode(animFinished), act::spawn({act::scaleTo(1, 1.8f), act::fadeOut(1)})}));
}

} // namespace

MBuddyBubble::MBuddyBubble() = default;
MBuddyBubble::~MBuddyBubble() = default;

bool MBuddyBubble::init(int id) {
    if (!initWithKind(id, kColoredBuddy))
        return false;
    // The item's scene file is shared by all colours, so the ball inside gets the frame of this
    // id.
    if (Sprite* ball = getItem() ? getItem()->getByName<Sprite>("ball") : nullptr)
        ball->setSpriteFrame(frameNameOf(id));
    return true;
}

void MBuddyBubble::explodeEffect() {
    if (getKind().burst.file)
        playEffect(getKind().burst);
}

void MBuddyBubble::explodeScore(float time) {
    GameModelController* game = GameModelController::getInstance();
    // A combo of 3 gives 4 * 3 + 20 = 32 points.
    const int score = 4 * game->getCombo() + 20;
    game->addScreenScore(getScreenPosition(), score, getID(), time);
    game->addCurExplodeScore(score);
}

float MBuddyBubble::amx_disappear(float time) {
    // `buddyDrop` reads the bubble's position, so it runs before the bubble vanishes.
    buddyDrop(time);
    vanish(Vanish::AtOnce, time);
    return time;
}

void MBuddyBubble::buddyDrop(float time) {
    BuddyLayer* buddies = stage::buddyLayer();
    if (!buddies)
        return;
    const Vec2 start = getWorldPosition() + getLookOffset();
    // Coloured buddies pass their id on, while special kinds fly without one.
    if (isBuddyBubble(getID()))
        buddies->addNormalBuddy(start, time, getBuddyScale(), getID());
    else
        buddies->addBuddy(start, time, getBuddyScale());
}

// A repeated call keeps the running pulse and only renews frame and tint.
void MBuddyBubble::alert() {
    if (!_alertSprite) {
        _alertSprite = engine::create<Sprite>();
        _alertSprite->runAction(alertPulse());
        addChild(_alertSprite);
    }
    _alertSprite->setSpriteFrame(frameNameOf(getID()));
    _alertSprite->setColor(kAlertTint);
}

void MBuddyBubble::safety() {
    // Clearing the field lets the next `alert` build a fresh sprite.
    if (_alertSprite)
        std::exchange(_alertSprite, nullptr)->removeFromParent();
}
