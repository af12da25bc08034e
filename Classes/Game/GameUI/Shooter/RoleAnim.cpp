/*
 * Plays a pose by name, with "2" added while the aim-line power counts as used, so "shoot" becomes
 * "shoot2".
 */
#include "Classes/Game/GameUI/Shooter/RoleAnim.h"

#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModel.h"

void RoleAnim::playPose(const std::string& name) {
    iPlayAnim(screen::game()->isUsedPower(power::kAimLine) ? name + "2" : name);
}
