#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

#include <memory>

namespace engine {

class Renderer;
class Scene;
class View;

/// Runs the frames and holds the one scene that is on stage.
class Director {
public:
    /// The custom event of every frame, once the renderer has executed everything.
    static constexpr const char* kAfterDrawEvent = "after_draw";

    static Director* getInstance();

    /// One whole frame: pending scene, posted functions, updates, timers, actions, drawing, autorelease pool.
    void tick(float dt);
    /// This frame's time, untouched by the time scale; 0 in the first frame and the first after a pause.
    float getDeltaTime() const { return _deltaTime; }
    unsigned getTotalFrames() const { return _frames; }
    void setAnimationInterval(float seconds) { _animationInterval = seconds; }
    float getAnimationInterval() const { return _animationInterval; }

    /// While stopped, ticks do nothing.
    void stopAnimation() { _animating = false; }
    void startAnimation();
    bool isAnimating() const { return _animating; }

    /// Takes effect at the start of the next frame; until then the scene is `getNextScene` and may be filled.
    void replaceScene(Scene* scene);
    void runWithScene(Scene* scene) { replaceScene(scene); }
    Scene* getRunningScene() const { return _runningScene; }
    Scene* getNextScene() const { return _nextScene; }

    /// Asks the host to quit after the current frame.
    void end() { _ending = true; }
    bool isEnding() const { return _ending; }
    /// Ends the process at once with status 0.
    [[noreturn]] static void exitProcess();

    /// Null until the application sets one.
    View* getView() const { return _view; }
    void setView(View* view);
    /// In design points; the device's display while there is no view.
    Size getWinSize() const;
    Size getVisibleSize() const { return getWinSize(); }
    Vec2 getVisibleOrigin() const { return {}; }
    Rect getSafeAreaRect() const;
    float getContentScaleFactor() const { return 1; }
    Vec3 getCameraPosition() const;

    Renderer& getRenderer() { return *_renderer; }

private:
    Director();
    ~Director();

    void enterNextScene();
    void drawScene();

    std::unique_ptr<Renderer> _renderer;
    RefPtr<View> _view;
    RefPtr<Scene> _runningScene;
    RefPtr<Scene> _nextScene;
    float _animationInterval = 1.0f / 60;
    float _deltaTime = 0;
    unsigned _frames = 0;
    bool _animating = true;
    bool _justStarted = true;
    bool _ending = false;
};

} // namespace engine
