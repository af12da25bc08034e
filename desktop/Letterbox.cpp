/*
 * Fits the world's shape into a window and maps window places back through the same box, which is
 * at least one pixel each way, so that toWorld never divides by zero.
 */
#include "desktop/Letterbox.h"

using namespace engine;

namespace desktop {

Rect letterbox(Size window, Size display) {
    const Size fitted = display * std::min(window.width / display.width, window.height / display.height);
    const Size size(std::max(std::round(fitted.width), 1.0f), std::max(std::round(fitted.height), 1.0f));
    return {std::floor((window.width - size.width) / 2), std::floor((window.height - size.height) / 2), size.width,
            size.height};
}

Vec2 toWorld(Vec2 place, Size window, Size world) {
    const Rect box = letterbox(window, world);
    // A 640x1136 world in a 1000x1136 window starts at x 180, so the place (500, 0) becomes (320,
    // 1136).
    return (Vec2(place.x, window.height - place.y) - box.origin) * (world.width / box.size.width);
}

} // namespace desktop
