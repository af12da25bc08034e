#pragma once

#include "engine/base/Geometry.h"
#include "engine/render/Image.h"
#include "engine/render/RenderBackend.h"

#include <gtest/gtest.h>

struct SDL_Window;

namespace support {

/// A real GL context without a display. While it lives, the director draws through it.
class Screen {
public:
    /// By default a pixel is a point of the design size.
    explicit Screen(engine::Viewport viewport = {0, 0, 640, 1136});
    ~Screen();

    /// Runs a frame and keeps its pixels.
    const engine::Image& shoot();
    /// Whether the last shot has about this colour at a world point.
    testing::AssertionResult shows(engine::Vec2 worldPoint, engine::Color3B expected) const;

private:
    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    engine::Image _shot;
};

inline constexpr engine::Color3B black = engine::Color3B::black();
inline constexpr engine::Color3B white = engine::Color3B::white();
inline constexpr engine::Color3B red{255, 0, 0};
inline constexpr engine::Color3B green{0, 255, 0};
inline constexpr engine::Color3B blue{0, 0, 255};

} // namespace support
