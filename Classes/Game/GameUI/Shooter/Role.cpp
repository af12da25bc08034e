/*
 * Reports where the scene's "ausPos" node lies in the world, or a default position without one.
 */
#include "Classes/Game/GameUI/Shooter/Role.h"

using namespace engine;

Vec2 Role::getAusWorldPos() {
    const Node* place = getSbxVarByName<Node>("ausPos");
    return place ? place->getWorldPosition() : Vec2();
}
