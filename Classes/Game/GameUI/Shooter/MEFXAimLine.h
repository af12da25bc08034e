#pragma once

#include "engine/scene/Layer.h"

#include <span>

namespace engine {
class Sprite;
}

/// Another look for an aim path: every segment is cut into equal pieces, along which the dots creep.
class MEFXAimLine : public engine::Layer {
public:
    static MEFXAimLine* Layer();
    bool init() override;

    /// No points hide the line.
    void updateAimLine(std::span<const engine::Vec2> points, float dt);

    // For callers outside this repository.
    /// The colour of the dots.
    void setLinePointName(int number);
    /// Lets the dot of that index run through the places after its own, for ever.
    void runBubbleAction(size_t start);
    void setTime(long time) { _time = time; }

private:
    void addDot();

    std::vector<engine::Sprite*> _dots;
    std::vector<engine::Vec2> _places;
    std::string _frameName;
    /// How far every dot is on its way to the next place, from 0 to 1.
    float _flow = 0;
    long _time = 0;
};
