/*
 * Shows a prize by playing the animation named after its type number and writing the count into
 * the label.
 */
#include "Classes/Game/GamePower/GamePowerLuckCell.h"

#include "Classes/Game/GameUI/GameScreen.h"
#include "engine/text/Label.h"

using namespace engine;

GamePowerLuckCell* GamePowerLuckCell::Layer() {
    return SceneFile("GamePowerLuckCell").read<GamePowerLuckCell>();
}

void GamePowerLuckCell::setGamePowerType(int type, int count) {
    playAnim(std::to_string(type));
    screen::setNumber(getSbxVarByName<Label>("lbNum"), count);
}
