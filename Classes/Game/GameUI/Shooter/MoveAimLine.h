#pragma once

#include "engine/scene/Layer.h"

#include <span>

namespace engine {
class Sprite;
}

/// A chain of evenly spaced dots that flow along an aim path. Its pool of sprites only grows.
class MoveAimLine : public engine::Layer {
public:
    static MoveAimLine* create(const std::string& frameName, int dots);
    using engine::Layer::init;
    bool init(const std::string& frameName, int dots);

    /// The frame of the dots for a loaded bubble: one for each colour, and one for all other bubbles.
    static std::string frameNameFor(int bubbleId);

    void addSpriteCache();
    void changeLinePointName(const std::string& frameName);
    /// No points hide the chain.
    void updateAimLine(std::span<const engine::Vec2> points, float dt);

private:
    void placeDot(size_t index, const engine::Vec2& position);

    std::string _frameName;
    std::vector<engine::Sprite*> _dots;
    float _phase = 0;
};
