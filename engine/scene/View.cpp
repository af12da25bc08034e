/*
 * Converts the device's display from pixels to design points, with the width alone setting the
 * scale.
 */
#include "engine/scene/View.h"

#include "engine/base/Device.h"

namespace engine {

// Until a design size is set, one point equals one pixel.
View::View(std::string name) : _name(std::move(name)), _designSize(getFrameSize()) {}

Size View::getFrameSize() const {
    return Device::current().displaySize;
}

Size View::getVisibleSize() const {
    const Size display = getFrameSize();
    // A design width of 750 on a display of 1080 by 2340 pixels gives a height of 1625; the design
    // height plays no part.
    return {_designSize.width, _designSize.width * display.height / display.width};
}

Rect View::getSafeAreaRect() const {
    const Device& device = Device::current();
    const Size visible = getVisibleSize();
    const float pointsPerPixel = visible.width / device.displaySize.width;
    return {0, device.bottomCutout * pointsPerPixel, visible.width,
            visible.height - (device.bottomCutout + device.topCutout) * pointsPerPixel};
}

} // namespace engine
