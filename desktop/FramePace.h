#pragma once

namespace desktop {

/// How long a frame should last: the most whole refreshes of the display that fit into the game's animation interval,
/// for any other time shows some frames longer than others. Where none fits or the rate is 0, the interval itself.
float frameSeconds(float animationInterval, int refreshRate);

} // namespace desktop
