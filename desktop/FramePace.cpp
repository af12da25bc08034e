#include "desktop/FramePace.h"

#include <cmath>

namespace desktop {

float frameSeconds(float animationInterval, int refreshRate) {
    // A display of 60 Hz may report 59.
    constexpr float kTolerance = 0.05f;
    const float refreshes = std::floor(animationInterval * float(refreshRate) + kTolerance);
    return refreshes >= 1 ? refreshes / float(refreshRate) : animationInterval;
}

} // namespace desktop
