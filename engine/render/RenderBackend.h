#pragma once

#include "engine/render/Image.h"

namespace engine {

struct RenderPass;

/// Pixels of the drawable, from its bottom left.
struct Viewport {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

/// Turns recorded passes into pixels.
class RenderBackend {
public:
    virtual ~RenderBackend() = default;

    /// The viewport counts only for a pass to the window, whose clear colour also fills the bars around it.
    virtual void execute(const RenderPass& pass, const Viewport& viewport) = 0;
    virtual Image readPixels(const Viewport& viewport) = 0;
};

} // namespace engine
