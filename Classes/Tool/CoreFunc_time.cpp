/*
 * Blocks touches for a while, runs callbacks later, and keeps countdowns and user settings. Screen
 * locks and the timer of DelayFunction are nodes added to the current scene, so they depend on
 * that scene. Countdowns store their start time in Settings under a key, and the other countdown
 * functions derive the remaining seconds from it and a total given at each call. Intervals are
 * measured on the monotonic clock and kept in memory only.
 */
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/Settings.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "engine/scene/Scene.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>
#include <climits>
#include <unordered_map>

using namespace engine;

namespace {

constexpr int kLockZ = 10002;
constexpr int kDelayKeys = 1001;

/// The running scene; before the first frame, the one that is about to run.
Node* stage() {
    auto* director = Director::getInstance();
    return director->getRunningScene() ? director->getRunningScene() : director->getNextScene();
}

void addToStage(Node* node, int z = 0, int tag = Node::kNoTag) {
    if (Node* scene = stage())
        scene->addChild(node, z, tag);
    else
        log::assertion("there is no scene yet");
}

Layer* addLock(int z, int tag) {
    auto* lock = Layer::create();
    CoreFunc::swallowTouches(lock);
    addToStage(lock, z, tag);
    return lock;
}

} // namespace

void CoreFunc::swallowTouches(Node* node) {
    GorvanTool::swallowTouches(node);
}

void CoreFunc::LockScreenForSec(float seconds, int z) {
    addLock(z, Node::kNoTag)->runAction(act::sequence({act::delay(seconds), act::removeSelf()}));
}

// The lock stays until unLockScreenByTag is called with the same tag while the same scene is on
// stage.
void CoreFunc::LockScreenByTag(int tag) {
    addLock(kLockZ, tag);
}

// The child is found by its tag alone, so a lock's tag must differ from those of the scene's other
// direct children.
void CoreFunc::unLockScreenByTag(int tag) {
    if (Node* scene = stage())
        scene->removeChildByTag(tag);
}

// The wait runs on a helper node in the scene, not on the target, so stopping the target's actions
// does not cancel it. DelayFunctionN waits on the node itself.
void CoreFunc::DelayFunction(std::function<void()> callback, Node* target, float delay) {
    auto* timer = Node::create();
    addToStage(timer);
    timer->runAction(
        act::sequence({act::delay(delay), act::targeted(target, act::call(std::move(callback))), act::removeSelf()}));
}

void CoreFunc::DelayFunctionN(std::function<void(Node*)> callback, Node* node, float delay) {
    node->runAction(act::sequence({act::delay(delay), act::callWithNode(std::move(callback))}));
}

void CoreFunc::DelaySchedule(std::function<void(float)> callback, Ref* target, float delay) {
    static int lastKey = 0;
    // Keys run from 1 to 1001 and then start again at 1, across all targets. Calls waiting on the
    // same target thus have different keys unless 1001 calls or more lie between them.
    lastKey = lastKey % kDelayKeys + 1;
    Scheduler::getInstance()->schedule(target, std::to_string(lastKey), std::move(callback), Timing::once(delay));
}

void CoreFunc::ResetCountDown(const std::string& key) {
    setUserDataInt(key, static_cast<int>(Clock::now()));
    // Flushed at once so that the start time is not left waiting for a later save.
    Settings::getInstance()->flush();
}

int CoreFunc::GetCountDownSec(const std::string& key, int total) {
    // Summed in 64 bits because total plus a stored time can exceed an int. With a total of 300, a
    // start at 1000 and a clock at 1120, 180 seconds are left; a finished countdown stays at 0.
    const std::int64_t left = std::int64_t{total} + getUserDataInt(key) - Clock::now();
    return static_cast<int>(std::clamp<std::int64_t>(left, 0, INT_MAX));
}

bool CoreFunc::IsCountDownFinished(const std::string& key, int total) {
    return GetCountDownSec(key, total) == 0;
}

std::string CoreFunc::GetCountDownString(const std::string& key, int total) {
    const int left = GetCountDownSec(key, total);
    // Minutes are not split into hours: 3725 seconds read "62:05".
    return format("%02d:%02d", left / 60, left % 60);
}

bool CoreFunc::IsIntervalTimeFinished(const std::string& key, float milliseconds) {
    static auto* lastPassed = new std::unordered_map<std::string, std::int64_t>;
    const auto now = static_cast<std::int64_t>(Clock::monotonicSeconds() * 1000);
    // A new key starts at 0, so its first call is measured from the zero of the monotonic clock.
    std::int64_t& last = (*lastPassed)[key];
    if (static_cast<float>(now - last) < milliseconds)
        return false;
    // Only a call that passes restarts the interval. At 500 milliseconds, after a pass at 10000, a
    // call at 10300 fails and one at 10500 passes.
    last = now;
    return true;
}

void CoreFunc::RunStar(const std::string& name) {
    static auto* startTicks = new std::unordered_map<std::string, std::int64_t>;
    (*startTicks)[name] = Clock::processorTicks();
}

// The setters here do not flush; a caller that needs the value saved at once must do so, as
// ResetCountDown does.
void CoreFunc::setUserDataInt(const std::string& key, int value) {
    Settings::getInstance()->setInt(key, value);
}

int CoreFunc::getUserDataInt(const std::string& key, int fallback) {
    return Settings::getInstance()->getInt(key, fallback);
}

void CoreFunc::setUserDataString(const std::string& key, const std::string& value) {
    Settings::getInstance()->setString(key, value);
}

std::string CoreFunc::getUserDataString(const std::string& key, const std::string& fallback) {
    return Settings::getInstance()->getString(key, fallback);
}

void CoreFunc::setUserDataBool(const std::string& key, bool value) {
    Settings::getInstance()->setBool(key, value);
}

bool CoreFunc::getUserDataBool(const std::string& key, bool fallback) {
    return Settings::getInstance()->getBool(key, fallback);
}
