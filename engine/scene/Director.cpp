/*
 * Drives one frame per tick in a fixed order: the pending scene enters, then the scheduler, the
 * actions and the drawing run, and the autorelease pool is drained after them. A scene change is
 * only noted when asked for, so the running scene is not swapped in the middle of its own update.
 */
#include "engine/scene/Director.h"

#include "engine/action/ActionManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Device.h"
#include "engine/files/Settings.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/View.h"

#include <cstdio>

namespace engine {

Director::Director() : _renderer(std::make_unique<Renderer>()) {}

Director::~Director() = default;

Director* Director::getInstance() {
    static auto* instance = new Director;
    return instance;
}

void Director::tick(float dt) {
    becomeMainThread();
    // The clock advances even while the animation is stopped.
    Clock::advance(dt);
    if (!_animating)
        return;
    _deltaTime = std::exchange(_justStarted, false) ? 0 : dt;

    enterNextScene();
    Scheduler* scheduler = Scheduler::getInstance();
    scheduler->update(_deltaTime);
    // Actions get scaled time: at scale 0.5 a frame of 0.02 seconds moves them on by 0.01.
    ActionManager::getInstance()->update(_deltaTime * scheduler->getTimeScale());
    drawScene();
    EventDispatcher::getInstance()->dispatchCustomEvent(kAfterDrawEvent);
    drainAutoreleasePool();
    ++_frames;
}

void Director::enterNextScene() {
    if (!_nextScene)
        return;
    if (_runningScene && _runningScene != _nextScene) {
        _runningScene->onExit();
        _runningScene->cleanup();
    }
    // The pending scene is emptied before onEnter, so a replacement asked for in there waits for
    // the next frame instead of being lost.
    _runningScene = std::exchange(_nextScene, nullptr);
    if (!_runningScene->isRunning())
        _runningScene->onEnter();
}

void Director::drawScene() {
    _renderer->beginFrame(getWinSize(), _deltaTime);
    if (_runningScene)
        _runningScene->visit(*_renderer, Mat4{}, 0);
    _renderer->endFrame();
}

void Director::startAnimation() {
    _animating = true;
    _justStarted = true;
}

void Director::replaceScene(Scene* scene) {
    if (scene)
        _nextScene = scene;
}

void Director::exitProcess() {
    // quick_exit flushes no streams and runs no static destructors, so settings and output are
    // written out first.
    Settings::getInstance()->flushAndWait();
    std::fflush(nullptr);
    std::quick_exit(0);
}

void Director::setView(View* view) {
    _view = view;
}

Size Director::getWinSize() const {
    return _view ? _view->getVisibleSize() : Device::current().displaySize;
}

Rect Director::getSafeAreaRect() const {
    return _view ? _view->getSafeAreaRect() : Rect({}, getWinSize());
}

Vec3 Director::getCameraPosition() const {
    const Size window = getWinSize();
    return {window.width / 2, window.height / 2, window.height};
}

} // namespace engine
