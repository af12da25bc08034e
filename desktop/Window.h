#pragma once

#include "engine/base/Geometry.h"
#include "engine/scene/Application.h"

#include <functional>
#include <memory>
#include <string>

struct SDL_Window;

namespace desktop {

/// An OpenGL ES 2.0 surface that the engine's renderer draws to while it lives.
class Window {
public:
    enum class Kind {
        OnScreen,
        /// As large as the screen allows.
        FillingScreen,
        OffScreen,
    };

    /// Why nobody would see a window; "" when somebody would.
    static std::string whyUnseen();

    /// Throws std::runtime_error when there is no such surface to be had. `meanwhile` runs on this thread while
    /// another one loads the GL driver; it must not draw or use the window system.
    Window(Kind kind, engine::Size display, const engine::GLContextAttributes& wishes,
           const std::function<void()>& meanwhile = {});
    ~Window();

    /// Keeps the display's shape within whatever size the window has now.
    void fitViewport();
    void present();
    /// Of the display that shows the window, in hertz; 0 when unknown.
    int getRefreshRate() const;
    /// The world point under the mouse.
    engine::Vec2 toWorld(int x, int y) const;

private:
    engine::Size _display;
    std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> _window;
    std::unique_ptr<void, void (*)(void*)> _context;
};

} // namespace desktop
