/*
 * Draws the number of lives as the box opens and adds it to the player's lives on collecting.
 * _amount carries the draw between the two.
 */
#include "Classes/Game/GamePower/GamePowerLifeLuckLayer.h"

#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GamePower/Weights.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Tool/NativeUtils.h"

GamePowerLifeLuckLayer* GamePowerLifeLuckLayer::Layer() {
    return screen::readOrBare<GamePowerLifeLuckLayer>(SceneFile(kSceneFile));
}

float GamePowerLifeLuckLayer::open() {
    // The weights add up to 8, so a single life has 3 chances in 8.
    _amount = drawOneOf({1, 2, 3, 4, 5}, {3, 2, 1, 1, 1});
    showPrize(power::kLife, _amount);
    playAnim("in");
    umEvent("luck_life");
    return 37.0f / 30;
}

float GamePowerLifeLuckLayer::collect() {
    MPlayerData::getInstance()->addLife(_amount);
    return 8.0f / 15;
}
