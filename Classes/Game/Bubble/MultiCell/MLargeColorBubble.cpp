/*
 * Shows and applies the colour changes of a large bubble. In the ChangeColor phase it draws a
 * colour, puts it on the item's sprites and starts the timeline; the id follows only when that
 * timeline's time is over. Until then getID still gives the old colour, to matching and effects
 * alike. A bubble that is already exploding skips its turn.
 */
#include "Classes/Game/Bubble/MultiCell/MLargeColorBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

// The files are named after each other's families.
constexpr BubbleKind kSmall{.item = "ball_1000Item", .burstTime = 1, .vanish = Vanish::Linger};
constexpr BubbleKind kLarge{.item = "ball_1010Item", .burstTime = 1, .vanish = Vanish::Linger};
constexpr const char* kChangeTimeline = "out";

} // namespace

bool MLargeColorBubble::init(int id, int index) {
    // Any id that isColor3Bubble rejects is set up with seven cells, so the id must already be one
    // of a large colour bubble.
    return isColor3Bubble(id) ? initWithShape(id, kSmall, CellShape::Three, index)
                              : initWithShape(id, kLarge, CellShape::Seven, index);
}

void MLargeColorBubble::takeTurn(TurnPhase phase) {
    if (phase == TurnPhase::ChangeColor && !isExplode())
        changeColor();
}

void MLargeColorBubble::changeColor() {
    _lastDrawnColor = MBubbleMng::getInstance()->drawNextColor(_lastDrawnColor);
    showColor(_lastDrawnColor);
    // The colour is captured by value, so a later draw can't change what this pending call
    // applies.
    after(getItemAnimTime(kChangeTimeline), [this, color = _lastDrawnColor] { changeColorDelay(color); });
}

void MLargeColorBubble::playEnterAnim() {
    // Both groups of petals start in the bubble's own colour, and the id stays as it is.
    changeSpriteFrame("change", BubbleId::colorOf(getID()));
    showColor(BubbleId::colorOf(getID()));
}

void MLargeColorBubble::showColor(int color) {
    changeSpriteFrame("changePre", color);
    // Without an item, or without this sprite in it, the core's frame is left alone.
    if (Sprite* core = getItem() ? getItem()->getByName<Sprite>("sp") : nullptr)
        core->setSpriteFrame(frameNameOf(color));
    playItemAnim(kChangeTimeline);
}

void MLargeColorBubble::changeSpriteFrame(const char* nodeName, int color) {
    const Node* group = getItem() ? getItem()->getByName(nodeName) : nullptr;
    if (!group)
        return;
    for (Node* child : group->getChildren()) {
        // Children that aren't sprites are passed over. Colour 3 gives the frame
        // bubbles_ball_1003_1.png.
        if (auto* petal = dynamic_cast<Sprite*>(child))
            petal->setSpriteFrame(format("bubbles_ball_100%d_1.png", color));
    }
}

void MLargeColorBubble::explodeEffect() {
    MBubble::explodeEffect();
    AnimationController::getInstance()->playAnimationColorBubble(getEffectFile(), "1", getPosition(), getID());
}

void MLargeColorBubble::dropExplodeEffect() {
    playColorBurstOnScreen();
    AnimationController::getInstance()->playAnimationScreenColorBubble(getEffectFile(), "1", getScreenPosition(),
                                                                       getID());
}
