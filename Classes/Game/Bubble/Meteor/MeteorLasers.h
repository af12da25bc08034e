#pragma once

class MBubble;

/// How long a laser is on its way.
constexpr float kLaserFlightTime = 0.5f;

/// The targets that a meteor keeps to itself. A meteor among them fires at once, and may pick any of the others.
enum class Claim { Drawn, All };

/// Picks up to three bubbles within five cells of the meteor, a light switch first, and shoots them at `time`. Only of
/// more than three is any drawn by lot.
void playMeteorAnim(const MBubble* meteor, float time, Claim claim);
/// Settles the board once the lasers have hit.
void meteorMoveFinished();
