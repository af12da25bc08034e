#pragma once

#include "engine/base/Geometry.h"

class BuddyLayer;
class MEFXShootingRole;
class MGameLayer;
class MGameTopBar;
class MNorGameScene;
class MShooterLayer;

/// The parts of the game screen that the board works with. Each is null outside a level.
namespace stage {

/// The top bar covers the rest.
constexpr float kPlayShareOfHeight = 0.95f;

MNorGameScene* scene();
MGameLayer* gameLayer();
MGameTopBar* topBar();
MEFXShootingRole* role();
MShooterLayer* launcher();
BuddyLayer* buddyLayer();

/// The size in which the level is laid out; the window's outside a level.
engine::Size size();
/// The height up to which the board counts as seen.
float playTop();
/// Where the shots left are shown, in the coordinates of screen effects.
engine::Vec2 stepLabelPosition();

} // namespace stage
