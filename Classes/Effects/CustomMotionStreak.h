#pragma once

#include "engine/draw/MotionStreak.h"

/// A motion streak that can be told to stop growing and fade away.
class CustomMotionStreak : public engine::MotionStreak {
public:
    /// The texture is a loaded one or a file name.
    template <class TextureOrFile>
    static CustomMotionStreak* create(float fade, float minSegment, float stroke, engine::Color3B color,
                                      const TextureOrFile& texture) {
        return engine::create<CustomMotionStreak>(fade, minSegment, stroke, color, texture);
    }

    void reset() override;
    void update(float dt) override;

    // For callers outside this repository.
    void setIsFinish(bool finish) { _finishing = finish; }

private:
    bool _finishing = false;
};
