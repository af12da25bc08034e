#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

#include <string>

namespace engine {

/// The device's display in design points: always as wide as the design, and as high as the display's shape makes it.
class View : public Ref {
public:
    static View* create(std::string name) { return autoreleased<View>(std::move(name)); }

    explicit View(std::string name);

    const std::string& getName() const { return _name; }
    /// The display in pixels.
    Size getFrameSize() const;

    void setDesignResolutionSize(Size size) { _designSize = size; }
    Size getDesignResolutionSize() const { return _designSize; }
    Size getVisibleSize() const;
    Rect getSafeAreaRect() const;

private:
    std::string _name;
    Size _designSize;
};

} // namespace engine
