/*
 * Raises the step count at the burst and sends the shots flying to the counter, with
 * `handOverShots` passed along to update the role and the launcher.
 */
#include "Classes/Game/Bubble/Bonus/MStepBubble.h"

#include "Classes/Game/Bubble/Hazard/StepFlight.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModelController.h"

namespace {

constexpr BubbleKind kKind{.burst = {"NormalEffect172", "172"}, .burstTime = 1};

void handOverShots() {
    // Without shots to give or a launcher on the stage there is nothing to refresh.
    if (MStepBubble::m_stepNum < 1 || !stage::launcher())
        return;
    // The callback takes no bubble, so the number comes from the static member.
    stage::role()->playCure(MStepBubble::m_stepNum, 0);
    stage::launcher()->refreshShootBubble();
}

} // namespace

bool MStepBubble::init(int id, int shots) {
    m_stepNum = shots;
    return initWithKind(id, kKind);
}

float MStepBubble::forceExplode(float time) {
    GameModelController* game = GameModelController::getInstance();
    game->setStepNum(game->getStepNum() + m_stepNum);
    flyStepsToCounter(this, time, m_stepNum, handOverShots);
    return MBubble::forceExplode(time);
}
