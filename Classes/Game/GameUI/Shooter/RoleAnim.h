#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// A pose layer that the character's scene may hold; it has a second look for games with the aim-line item.
class RoleAnim : public QCoreLayer {
public:
    // For callers outside this repository.
    void playAnimShoot() { playPose("shoot"); }
    void playAnimNormal() { playPose("normal"); }
    engine::Node* getGun() { return getSbxVarByName<engine::Node>("gun"); }

private:
    void playPose(const std::string& name);
};

using RoleAnimLoader = LoaderOf<RoleAnim>;
