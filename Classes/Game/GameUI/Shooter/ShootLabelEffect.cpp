/*
 * Writes the two numbers through labels that are looked up by name on each call, so no label
 * pointer is kept between calls.
 */
#include "Classes/Game/GameUI/Shooter/ShootLabelEffect.h"

#include "Classes/Game/GameUI/GameScreen.h"
#include "engine/text/Label.h"

using namespace engine;

Label* ShootLabelEffect::getLbStepSum() {
    return getSbxVarByName<Label>("lbStepSum");
}

void ShootLabelEffect::setLbStepSum(int count) {
    screen::setNumber(getLbStepSum(), count);
}

void ShootLabelEffect::setLbAnimNum(const std::string& text) {
    screen::setText(getSbxVarByName<Label>("lbAnimNum"), text);
}
