/*
 * Drives the frame count and clock of the tree workspace, and answers for the global variables.
 * startGame() resets both and asks the scheduler for update(), which counts the frame before
 * setting the time, so the first one is number 1.
 */
#include "nimbrel/script/host/BTManger.h"

#include "engine/base/Clock.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Strings.h"
#include "runtimes/tree/Workspace.h"

using namespace engine;
using behaviac::Workspace;

BTManger* BTManger::getInstance() {
    static auto* instance = new BTManger;
    return instance;
}

BTManger::BTManger() {
    Workspace::GetInstance()->SetFilePath("");
}

void BTManger::startGame() {
    _frames = 0;
    _startTime = Clock::wallSeconds();
    Scheduler::getInstance()->scheduleUpdate(this);
}

void BTManger::update(float) {
    Workspace::GetInstance()->SetFrameSinceStartup(++_frames);
    updateTime();
}

// Needs startGame() first: with a start time of 0 it would give the whole wall-clock time.
void BTManger::updateTime() const {
    Workspace::GetInstance()->SetTimeSinceStartup(Clock::wallSeconds() - _startTime);
}

std::string BTManger::getGlobalDataVar(const std::string& name, TrovikErrorInfo& error) const {
    if (const auto found = _globals.find(name); found != _globals.end())
        return found->second;
    error = TrovikErrorInfo::ofHost(format("没有找到全局变量[%s]", name.c_str()));
    return {};
}
