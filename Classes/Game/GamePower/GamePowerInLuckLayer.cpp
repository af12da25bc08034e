/*
 * Draws the prize of a box opened during a level and gives it to the button on the item bar.
 * setInLuckType() has to come first: it fixes type and amount before the box opens, so what is
 * shown is what collect() hands over. onClosed() then explains the drawn item.
 */
#include "Classes/Game/GamePower/GamePowerInLuckLayer.h"

#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GamePower/MGameItemCell.h"
#include "Classes/Game/GamePower/Weights.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"

namespace {

// The ordinary right box gives kFire with weight 35 of 50 and kBomb with 15; a special one puts
// kThreeBombs in place of kBomb. The left box adds kSnake when special, with equal weights for its
// three types.
int drawType(int boxType, bool special) {
    using namespace power;
    if (boxType == kFire)
        return drawOneOf({kFire, special ? kThreeBombs : kBomb}, {35, 15});
    return special ? drawOneOf({kRainbow, kQuake, kSnake}, {5, 5, 5}) : drawOneOf({kRainbow, kQuake}, {25, 25});
}

} // namespace

GamePowerInLuckLayer* GamePowerInLuckLayer::Layer() {
    return screen::readOrBare<GamePowerInLuckLayer>(SceneFile(kSceneFile));
}

void GamePowerInLuckLayer::startItemTutorial(int type) {
    const int tutorial = MMapData::getInstance()->getGuideItemType(type);
    if (auto* guide = GuideLevelController::getInstence(); !guide->isGuideLevelFinished(tutorial))
        guide->startGuideLayer(tutorial);
}

bool GamePowerInLuckLayer::checkIsSpecialBox() const {
    return GamePowerLuckController::getInstance()->isSpecialBoxInPlay();
}

void GamePowerInLuckLayer::setInLuckType(int boxType) {
    _boxType = boxType;
    _drawnType = drawType(boxType, checkIsSpecialBox());
    const int luck = GamePowerLuckController::getInstance()->getGameLevelLuckValue(screen::game()->getLevel());
    // The halved luck is a whole number: luck 5 adds 2, so the amount is 3 to 5.
    _amount = luck / 2 + drawOneOf({1, 2, 3}, {20, 5, 1});
    showPrize(_drawnType, _amount);
}

float GamePowerInLuckLayer::open() {
    playAnim(checkIsSpecialBox() ? "in_1" : "in");
    return 16.0f / 15;
}

float GamePowerInLuckLayer::collect() {
    GameItemLayer* bar = screen::itemBar();
    // The button is looked up by the box's type, not the drawn one, and is turned into the drawn
    // type before the bubbles are added. Without a bar or button nothing is added.
    if (MGameItemCell* cell = bar ? bar->getItemCellForType(_boxType) : nullptr) {
        bar->setItemCellType(_boxType, _drawnType);
        cell->addTempItem(_amount);
    }
    return 1.0f / 3;
}

void GamePowerInLuckLayer::onClosed() {
    startItemTutorial(_drawnType);
}
