#pragma once

class MBubble;

/// How long a laser is on its way.
constexpr float kLaserFlightTime = 0.5f;

/// Picks up to three bubbles within five cells of the meteor, a light switch first, and shoots them at `time`.
void playMeteorAnim(const MBubble* meteor, float time);
/// Settles the board once the lasers have hit.
void meteorMoveFinished();
