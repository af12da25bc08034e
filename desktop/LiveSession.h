#pragma once

#include "desktop/App.h"
#include "desktop/Window.h"

union SDL_Event;

namespace desktop {

/// The game in a window, on real time: the mouse is the finger, Escape the back key, the focus the foreground.
class LiveSession {
public:
    /// Launches the game.
    explicit LiveSession(const Options& options);

    /// Until the window is closed or the game ends itself.
    void run();

private:
    void playFrame(float dt);
    void waitInBackground();
    void handle(const SDL_Event& event);
    void handleWindow(const SDL_Event& event);
    void handleMouse(const SDL_Event& event);
    void handleKey(const SDL_Event& event);

    App _app;
    Window _window;
    bool _fingerIsDown = false;
};

} // namespace desktop
