/*
 * Keeps a plaster's countdown and carries out what follows when it ends. countDown() just names
 * the victim; the caller then has to choose between overgrow() and smother(). setNum() holds the
 * count, the dead flag and the animation together, while the label follows a little later.
 */
#include "Classes/Game/Bubble/Hazard/MPlasterBubble.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Model/LevelOutcome.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.item = "ball_107Item",
                           .idle = "107",
                           .joins = Joins::Never,
                           .burst = {"NormalEffect107", "107"},
                           .preloadSounds = {"Jingshi.mp3"}};
constexpr float kLabelDelay = 0.4f;

} // namespace

bool MPlasterBubble::init() {
    return initWithKind(BubbleId::Plaster, kKind);
}

MBubble* MPlasterBubble::countDown() {
    setNum(_turnsLeft - 1);
    // A new plaster starts at 5, so four calls answer null and the fifth looks for a victim. It
    // dies on that call even if it finds none.
    if (_turnsLeft > 0)
        return nullptr;
    const Vec2 step = chance::coinFlip() ? MMapDirection::BottomLeft : MMapDirection::BottomRight;
    // Of a large bubble only the cell beside it counts.
    MBubble* victim = MBubbleMng::getInstance()->getBubbleMap().at(MMap::IndexWithDirection(getCellIndex(), step));
    // The map answers null for an empty cell or one outside it, and another plaster is spared.
    return victim && victim->getID() != BubbleId::Plaster ? victim : nullptr;
}

void MPlasterBubble::setNum(int turns) {
    _turnsLeft = turns;
    showLater(kLabelDelay, [this] { changeNum(); });
    const bool alive = BubbleId::isBetween(turns, 1, kLifetime);
    // Death sticks: a later valid count does not clear the flag, which takes setDead(false).
    _dead |= !alive;
    playItemAnim(alive ? "walk" : "dead");
}

void MPlasterBubble::changeNum() {
    // The count is read when the delay is over, so two quick changes both show the latest number.
    if (Sprite* label = getItem() ? getItem()->getByName<Sprite>("label") : nullptr)
        label->setSpriteFrame(format("bubbles_ball_%d_%d.png", BubbleId::Plaster, _turnsLeft));
}

void MPlasterBubble::overgrow(MBubble* victim) {
    MPlasterBubble* plaster = create();
    if (victim->replaceOnGrid(plaster))
        plaster->playItemAnim("change");
}

void MPlasterBubble::smother(MBubble* buddy) {
    MPlasterBubble* plaster = create();
    if (buddy->replaceOnGrid(plaster))
        plaster->setDead(true);
    // The level fails even if the dead plaster could not take the buddy's place.
    GameCenterController::getInstance()->killGame(MDeadType::Plaster);
    GameCenterController::getInstance()->gameFailed();
}
