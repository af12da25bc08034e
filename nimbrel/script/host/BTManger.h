#pragma once

#include "engine/base/Ref.h"
#include "nimbrel/script/host/BehaviacFileManager.h"
#include "nimbrel/script/host/TrovikErrorInfo.h"
#include "runtimes/tree/KeptText.h"

/// What the scripts of all scenes share: their files, their clock and the global variables.
class BTManger : public engine::Ref {
public:
    static BTManger* getInstance();

    /// From now on the trees' frame count and clock follow the frames and the wall clock.
    void startGame();
    void update(float dt);
    /// Sets the clock without counting a frame.
    void updateTime() const;

    void setGlobalDataVar(const std::string& name, const std::string& value) { _globals[name] = value; }
    std::string getGlobalDataVar(const std::string& name, TrovikErrorInfo& error) const;

private:
    BTManger();

    behaviac::BehaviacFileManager _fileManager;
    double _startTime = 0;
    int _frames = 0;
    behaviac::KeptMap<behaviac::KeptText> _globals;
};
