/*
 * Changes a bubble's colour once per turn in two steps: the transition plays first, and the id
 * follows when it ends.
 */
#include "Classes/Game/Bubble/Color/MChangeBubble2.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/Stage.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.item = "ball_80Item"};

} // namespace

bool MChangeBubble2::init() {
    _color = chance::oneOf(MBubLoader::getRandomBubbleInScreen());
    return initWithKind(BubbleId::Change2 + _color, kKind, BubbleMode::SpriteAndItem);
}

void MChangeBubble2::takeTurn(TurnPhase phase) {
    // A bubble resting at or above the top of the stage keeps its colour.
    if (phase == TurnPhase::ChangeColor && getRestingHeight() < stage::size().height)
        changeColor();
}

void MChangeBubble2::changeColor() {
    // Until the transition ends, _color is already the new colour while getID() still gives the
    // old one.
    _color = MBubbleMng::getInstance()->drawNextColor(_color);
    const std::string transition = format("%d_1", BubbleId::Change2 + _color);
    playItemAnim(transition);
    after(getItemAnimTime(transition), [this] { changeColorAnim(); });
}

void MChangeBubble2::changeColorAnim() {
    playEnterAnim();
    setID(BubbleId::Change2 + _color);
}
