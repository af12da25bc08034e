#pragma once

namespace engine {
class Touch;
}

/// The owner of the real control that lies under a tutorial's touch area.
class GuideLevelListener {
public:
    virtual ~GuideLevelListener() = default;

    /// A touch began inside the area. The listener drives the next step; steps count from 1.
    virtual void onTouchClickCallback(engine::Touch* touch, int guideKey, int step) = 0;
};
