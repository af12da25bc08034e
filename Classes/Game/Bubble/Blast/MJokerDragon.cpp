#include "Classes/Game/Bubble/Blast/MJokerDragon.h"

#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Tool/CoreFunc.h"

void MJokerDragon::explodeEffect() {
    AnimationController::getInstance()->playScreenAnimation("DragonEffect", "open", stage::windowSize().center());
    CoreFunc::LockScreenForSec(getOvertureTime());
    after(getOvertureTime(), [this] { explodeEffect2(); });
}
