#pragma once

namespace engine {

/// What the application wishes of the drawing surface.
struct GLContextAttributes {
    int redBits = 8;
    int greenBits = 8;
    int blueBits = 8;
    int alphaBits = 8;
    int depthBits = 24;
    int stencilBits = 8;
    int multisamples = 0;
};

/// The program's life as the host reports it, on the main thread. Constructing one makes it the current application.
/// What the platform answers (language, package name, browser) is in `Device`.
class Application {
public:
    /// Null before one is constructed.
    static Application* getInstance();

    Application();
    Application(const Application&) = delete;
    virtual ~Application();

    /// Asked before a surface exists.
    virtual GLContextAttributes getGLContextAttributes() const { return {}; }
    virtual bool applicationDidFinishLaunching() = 0;
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;
    /// Only while a view exists.
    virtual void applicationDidBecomeActive() {}
};

} // namespace engine
