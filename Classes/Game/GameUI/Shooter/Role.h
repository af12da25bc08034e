#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The arms of the shooter character, whose guns turn with the aim.
class Role : public QCoreLayer {
public:
    engine::Node* getGun() { return getSbxVarByName<engine::Node>("gun"); }
    engine::Node* getGun2() { return getSbxVarByName<engine::Node>("gun2"); }

    // For callers outside this repository.
    engine::Vec2 getAusWorldPos();
};

using RoleLoader = LoaderOf<Role>;
