/*
 * Prepares the game model for a chosen level before showing its start dialog, and maps the current
 * level to a backdrop. The dialog lives in one slot: closeLevelLayer() only starts its closing
 * animation, and closeLevelLayerFinished() empties the slot.
 */
#include "Classes/Game/Home/MapLevelController.h"

#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/scene/Scene.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

#include <algorithm>
#include <array>

namespace {

constexpr int kDialogZ = 30;
constexpr int kNoIsland = -1;
/// Where each backdrop's levels end; after the last they begin again.
constexpr std::array kBackdropEnds{17, 32, 47, 62};

} // namespace

MapLevelController* MapLevelController::getInstance() {
    static auto* controller = new MapLevelController;
    return controller;
}

void MapLevelController::openLevelLayer(int level) {
    if (_dialog.isOpen())
        return;
    // Takes the level as asked for, before existingLevel() may replace it.
    GorvanUserData::getInstance()->setCurLevel(level);
    level = existingLevel(level);

    GameModelController* game = GameModelController::getInstance();
    // Must precede the setters below, which write into the model that is then current.
    game->newGameModel();
    game->setGameIsLand(kNoIsland);
    game->setLevelName(level + 1);
    game->setLevel(level);

    if (MLevelLayer* dialog = _dialog.open(screen::uiScene(), kDialogZ, &MLevelLayer::Layer))
        dialog->setContent(level);
}

void MapLevelController::closeLevelLayer() {
    if (MLevelLayer* dialog = _dialog.get())
        dialog->playCloseAnim();
}

MLevelLayer* MapLevelController::getMLevelLayer() const {
    return _dialog.get();
}

void MapLevelController::beforeOpenIsland(int level) {
    if (screen::home() && GameModelController::getInstance()->getGameLevel() != 0)
        screen::home()->toLevelLocation(existingLevel(level), false, 0);
}

int MapLevelController::getBgLevelType() const {
    // Level 16 gives 1 and level 17 gives 2, as each end belongs to the next backdrop; level 62
    // wraps to place 0 and gives 1 again.
    const int place = GameModelController::getInstance()->getGameLevel() % kBackdropEnds.back();
    return 1 + static_cast<int>(std::ranges::upper_bound(kBackdropEnds, place) - kBackdropEnds.begin());
}
