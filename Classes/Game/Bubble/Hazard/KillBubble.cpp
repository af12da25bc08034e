/*
 * Ends the level after a strike, in three steps: the bubble bursts at once, the losing animation
 * starts, and two seconds later the session is told that the game is over. The last two steps are
 * static and use the shared controllers, so they need nothing from the bubble itself.
 */
#include "Classes/Game/Bubble/Hazard/KillBubble.h"

#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/Model/GameModelController.h"

namespace {

constexpr BubbleKind kKind{.item = "KillBubbleItem", .idle = "normal", .burst = {"NormalEffect116"}};
constexpr float kDoomDelay = 2;

} // namespace

bool KillBubble::init() {
    return initWithKind(BubbleId::Kill, kKind);
}

float KillBubble::onStriked(int shotId) {
    using namespace BubbleId;
    // These shots leave before anything is scheduled, so neither the burst nor the end of the
    // level follows from this strike.
    if (isAnyOf(shotId, Flash, Fire, Bomb, Earthquake, Snake, Bomb2))
        return 0;
    explode(0);
    showLater(0, gameOverAnim);
    // It ends the level and leaves the board alone.
    showLater(kDoomDelay, gameOver);
    return 0;
}

void KillBubble::onItemUsed(int itemType) {
    MBubble::onItemUsed(itemType);
    // Other items get just the handling of the base class.
    if (itemType == power::kDoomGuard)
        setPowerState();
}

void KillBubble::gameOverAnim() {
    // With the guard in use, neither the screen animation nor the role's losing effect plays.
    if (GameModelController::getInstance()->isUsedPower(power::kDoomGuard))
        return;
    AnimationController::getInstance()->playScreenAnimation("KillEffect", "open", {});
    GameCenterController::getInstance()->efx_roleLose();
}

void KillBubble::gameOver() {
    GameCenterController* session = GameCenterController::getInstance();
    // The same shot may have won the level or used up the last step.
    if (session->getGameStatus() == GameCenterController::GameStatus::Ended)
        return;
    session->killGame(MDeadType::KillBubble);
    session->gameLastTen();
}
