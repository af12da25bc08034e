/*
 * Shows the dragon in the middle of the screen, locks the screen for the same 2.8 seconds, and
 * starts the stage effects when they are over.
 */
#include "Classes/Game/Bubble/Blast/MJokerDragon.h"

#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/GameSceneOrder.h"
#include "Classes/Tool/CoreFunc.h"

void MJokerDragon::explodeEffect() {
    AnimationController::getInstance()->playScreenAnimation("DragonEffect", "open", screen::windowSize().center());
    CoreFunc::LockScreenForSec(getOvertureTime(), GameSceneOrder::kPopup);
    showLater(getOvertureTime(), [this] { explodeEffect2(); });
}
