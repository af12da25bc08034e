/*
 * Gathers the level's pose into plain values for tracing a shot, along with a callback into the
 * live bubble manager.
 */
#include "Classes/Game/GameUI/Shooter/AimField.h"

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/MMap.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Model/MMapData.h"

using namespace engine;

AimField AimField::current() {
    auto* board = MBubbleMng::getInstance();
    const bool turns = MMapData::getInstance()->getIsRotateLevel();
    // Where the level does not turn, the angle is zero and invalid occupants are not marked as
    // passable.
    return {.origin = GameCenterController::Origin,
            .bounds = AimBounds::current(),
            .scroll = board->getCurrentOffset(),
            .pivot = turns ? MMap::Grid2ScreenLocation(board->getRotationPoint()) : Vec2(),
            .angle = turns ? board->getRotationLayerAngle() : 0,
            .passesInvalid = turns,
            .occupantAt = [board](const Vec2& cell) -> std::optional<Occupant> {
                MBubble* bubble = board->getBubbleWithGrid(cell);
                if (!bubble)
                    return std::nullopt;
                // An occupant that is not valid is still reported, unlike an empty cell, so the
                // tracer can decide with passesInvalid.
                return Occupant{bubble->getID(), bubble->isValid()};
            }};
}
