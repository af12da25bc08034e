#pragma once

#include "desktop/Options.h"
#include "desktop/Window.h"
#include "engine/input/Events.h"
#include "engine/scene/Application.h"
#include "java/standin/StandIn.h"

namespace desktop {

class Services;

/// The app as a phone runs it, but for its surface: device, Java side, start and life cycle. One a process.
class App {
public:
    enum class Mode {
        Live,
        /// Fixed clocks and chance, the stand-in server for a network, and every frame waits for the loader threads: a
        /// run repeats exactly.
        Scripted,
    };

    /// Loads the library without launching it yet. Throws when another game runs on the data folder.
    App(const Options& options, Mode mode, decltype(java::Host::showMessage) showMessage = {});
    ~App();

    engine::GLContextAttributes surfaceWishes() const;
    /// Throws when the application refuses to start.
    void launch();
    /// The same with sound and a window, whose driver loads meanwhile.
    Window launchInWindow(Window::Kind kind);
    void tick(float dt);
    bool hasEnded() const;
    /// Lets the app save, as when the player leaves it.
    void shutDown();

    void enterBackground();
    void enterForeground();
    bool isInBackground() const { return _inBackground; }

    void pressKey(engine::KeyCode code);
    void releaseKey(engine::KeyCode code);

private:
    Mode _mode;
    engine::Application* _application = nullptr; ///< Null when the engine runs alone.
    std::unique_ptr<Services> _services;
    bool _inBackground = false;
};

} // namespace desktop
