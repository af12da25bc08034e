#include "Classes/Game/GameUI/Shooter/RoleAnim.h"

#include "Classes/Game/Controller/GameModel.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameScreen.h"

void RoleAnim::playPose(const std::string& name) {
    iPlayAnim(screen::game()->isUsedPower(power::kAimLine) ? name + "2" : name);
}
