#include "Classes/Game/Bubble/MultiCell/MLargeColorBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

// The files are named after each other's families.
constexpr BubbleKind Small{.item = "ball_1000Item", .burstTime = 1, .vanish = Vanish::Linger};
constexpr BubbleKind Large{.item = "ball_1010Item", .burstTime = 1, .vanish = Vanish::Linger};
constexpr const char* ChangeTimeline = "out";

} // namespace

bool MLargeColorBubble::init(int id, int index) {
    return isColor3Bubble(id) ? initWithShape(id, Small, CellShape::Three, index)
                              : initWithShape(id, Large, CellShape::Seven, index);
}

void MLargeColorBubble::takeTurn(TurnPhase phase) {
    if (phase == TurnPhase::ChangeColor && !isExplode())
        changeColor();
}

void MLargeColorBubble::changeColor() {
    _lastDrawnColor = MBubbleMng::getInstance()->drawBoardColor(_lastDrawnColor);
    showColor(_lastDrawnColor);
    const int id = getID() - BubbleId::colorOf(getID()) + _lastDrawnColor;
    after(getItemAnimTime(ChangeTimeline), [this, id] { setID(id); });
}

void MLargeColorBubble::playEnterAnim() {
    changeSpriteFrame("change", BubbleId::colorOf(getID()));
    showColor(BubbleId::colorOf(getID()));
}

void MLargeColorBubble::showColor(int color) {
    changeSpriteFrame("changePre", color);
    if (Sprite* core = getItem() ? getItem()->getByName<Sprite>("sp") : nullptr)
        core->setSpriteFrame(frameNameOf(color));
    playItemAnim(ChangeTimeline);
}

void MLargeColorBubble::changeSpriteFrame(const char* nodeName, int color) {
    const Node* group = getItem() ? getItem()->getByName(nodeName) : nullptr;
    if (!group)
        return;
    for (Node* child : group->getChildren()) {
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
