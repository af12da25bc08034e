/*
 * Puts item buttons into the slot nodes of the scene and files them by item type.
 * resetGameItemLayer() runs once the scene's nodes are loaded and may run again: it drops the old
 * buttons, then asks the game's level and used powers which ones are due. addCell() fills both the
 * slot and the map, and the lookups work on that map alone.
 */
#include "Classes/Game/GamePower/GameItemLayer.h"

#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GamePower/MGameItemCell.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModel.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

enum Slot { kAimLineSlot, kLeftBoxSlot, kSwapSlot, kRightBoxSlot };

constexpr int kFirstLevelWithLeftBox = 19;
constexpr int kFirstLevelWithRightBox = 34;

} // namespace

GameItemLayer::GameItemLayer() {
    // Slots count from 0 and node names from 1, so _slots[0] is bound to "nodePower1".
    for (int number = 1; WeakPtr<Node> & slot : _slots)
        bindMember(format("nodePower%d", number++), slot);
    bindOptionalMember("collectNode", _collectNode);
}

GameItemLayer* GameItemLayer::Layer() {
    return screen::readOrBare<GameItemLayer>(SceneFile("GameItemLayer"));
}

void GameItemLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    resetGameItemLayer();
}

void GameItemLayer::resetGameItemLayer() {
    // The list is a separate vector, so a box button filed under several types is cleaned up once
    // and the map is not walked meanwhile.
    for (MGameItemCell* cell : getItemArray()) {
        cell->deleteAllTempItem();
        cell->removeFromParent();
    }
    _cells.clear();

    using namespace power;
    const GameModel* game = screen::game();
    if (game->getLevel() >= kFirstLevelWithLeftBox)
        addCell(kLeftBoxSlot, 0, {kRainbow, kQuake, kSnake});
    if (game->getLevel() >= kFirstLevelWithRightBox && !MapLevelController::getInstance()->getIsUsePower())
        addCell(kRightBoxSlot, 0, {kFire, kBomb, kDragon, kThreeBombs});
    if (MGameItemCell* aimLine = game->isUsedPower(kAimLine) ? addCell(kAimLineSlot, 1, {kAimLine}) : nullptr) {
        // Nothing may count as armed before the click on the aim-line button is played on the
        // player's behalf.
        GamePowerController::getInstance()->setIsUsingPower(kNone);
        aimLine->onUseItemClick();
    }
    if (game->isUsedPower(kSwap))
        addCell(kSwapSlot, 1, {kSwap});
}

/// The button starts as one for the first of the types.
MGameItemCell* GameItemLayer::addCell(int slot, int range, std::initializer_list<int> types) {
    // A slot whose node is gone gets no button, and callers must cope with null.
    MGameItemCell* cell = _slots[slot] ? MGameItemCell::Layer() : nullptr;
    if (!cell)
        return nullptr;
    cell->setContent({{"itemid", *types.begin()}, {"range", range}});
    cell->setIgnoreAnchorPointForPosition(false);
    cell->setAnchorPoint({0.5f, 0.5f});
    _slots[slot]->addChild(cell);
    for (const int type : types)
        _cells[type] = cell;
    return cell;
}

MGameItemCell* GameItemLayer::getItemCellForType(int type) const {
    const auto found = _cells.find(type);
    return found == _cells.end() ? nullptr : found->second.get();
}

void GameItemLayer::setItemCellType(int fromType, int toType) {
    if (MGameItemCell* cell = getItemCellForType(fromType)) {
        // The old entry stays. After a left box gives kQuake, the button is still found under
        // kRainbow, the type with which the next opening looks it up.
        _cells[toType] = cell;
        cell->setItemId(toType);
    }
}

std::vector<MGameItemCell*> GameItemLayer::getItemArray() const {
    std::vector<MGameItemCell*> cells;
    for (const auto& [type, cell] : _cells) {
        // Skips buttons that no longer exist and those already listed. The map is sorted, so
        // buttons come in the order of their lowest type.
        if (cell && std::ranges::count(cells, cell.get()) == 0)
            cells.push_back(cell);
    }
    return cells;
}
