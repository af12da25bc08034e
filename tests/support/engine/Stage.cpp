/*
 * Drives the director by hand, so that game time passes only when a test says so. The helpers that
 * let time pass all come down to `step`, which waits for the workers before each frame and so
 * keeps their results from depending on the speed of the machine. Touches and keys go straight to
 * the event dispatcher.
 */
#include "tests/support/engine/Stage.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Worker.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"

#include <cstdlib>

using namespace engine;

namespace support {

// Clock and seed are fixed first, so that the scene and its first frame already run on them.
Scene* freshStage(double wallSeconds) {
    Clock::fix(wallSeconds);
    Random::fixSeed(1);
    Scene* scene = Scene::create();
    Director::getInstance()->replaceScene(scene);
    tick();
    return scene;
}

void step(float seconds) {
    Worker::waitUntilAllIdle();
    Director::getInstance()->tick(seconds);
}

// The last step is cut to what is left: 2.5 seconds in steps of 1 take 1, 1 and 0.5.
void skip(double seconds, float stepSeconds) {
    for (; seconds > 0; seconds -= stepSeconds)
        step(static_cast<float>(std::min<double>(seconds, stepSeconds)));
}

void tick(int frames) {
    for (int frame = 0; frame < frames; ++frame)
        step(frameTime);
}

void runFor(float seconds) {
    tick(static_cast<int>(std::lround(seconds / frameTime)));
}

// The condition is asked before the first frame and after each one, so one that holds already
// costs no time. A limit of 1 second means up to 60 frames and 61 questions.
bool runUntil(const std::function<bool()>& condition, float seconds) {
    for (long frames = std::lround(seconds / frameTime); !condition(); tick())
        if (frames-- <= 0)
            return false;
    return true;
}

void tap(Vec2 worldPoint) {
    EventDispatcher::getInstance()->touchBegan(worldPoint);
    EventDispatcher::getInstance()->touchEnded(worldPoint);
}

void tap(const Node* node) {
    tap(node->convertToWorldSpace(node->getContentSize().center()));
}

void drag(Vec2 from, Vec2 to, int frames) {
    EventDispatcher::getInstance()->touchBegan(from);
    for (int frame = 1; frame <= frames; ++frame) {
        EventDispatcher::getInstance()->touchMoved(
            lerp(from, to, static_cast<float>(frame) / static_cast<float>(frames)));
        tick();
    }
}

void pressBack() {
    EventDispatcher::getInstance()->keyPressed(KeyCode::Back);
    EventDispatcher::getInstance()->keyReleased(KeyCode::Back);
}

// Any value of the variable counts, even an empty one or 0.
int longRun(int quick, int full) {
    return std::getenv("BUBBLE_LONG_RUNS") ? full : quick;
}

} // namespace support
