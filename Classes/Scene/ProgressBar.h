#pragma once

#include "engine/scene/Node.h"

namespace engine {
class Sprite;
}

/// A bar of three sprite frames: a background, a fill that is cropped to the percentage, and a thumb at its end.
class ProgressBar : public engine::Node {
public:
    enum Orientation { kLandscape = 0, kPortrait = 1 };

    /// In landscape `first` is the background, in portrait `second` is. The thumb may be null.
    static ProgressBar* create(const char* first, const char* second, const char* thumb, Orientation orientation);

    using Node::init;
    bool init(const char* first, const char* second, const char* thumb, Orientation orientation);

    void setPercentage(float percentage);
    float getPercentage() const { return _percentage; }

private:
    engine::Sprite* addPart(const char* frame, engine::Vec2 anchor);

    engine::WeakPtr<engine::Sprite> _fill;
    engine::WeakPtr<engine::Sprite> _thumb;
    engine::Rect _wholeFill;
    Orientation _orientation = kLandscape;
    float _percentage = 100;
};
