#pragma once

#include "nimbrel/script/agent/KivBehaviacTreeDelegate.h"
#include "nimbrel/script/host/TreeParameters.h"
#include "nimbrel/script/wait/WaitableStateBase.h"

namespace nimbrel {

/// Runs a tree again and again, each pass with a new agent, until a pass calls `onLoopEnd`.
class LoopWaiter : public WaitableStateBase, public kiv::KivBehaviacTreeDelegate {
public:
    LoopWaiter(std::string file, TreeParameters parameters)
        : _file(std::move(file)), _parameters(std::move(parameters)) {}

    void run(TrovikErrorInfo&) override { createTreeAndRun(); }
    void onTreeRunningEnd(kiv::KivBehaviacTree* agent, behaviac::EBTStatus status, const std::string& name) override;

    /// 1 during the first pass.
    int getLoopTimes() const { return _passes; }
    /// The wait succeeds at once; the pass goes on to its own end.
    void onLoopEnd();

private:
    void createTreeAndRun();
    bool passEndsAtOnce();

    std::string _file;
    TreeParameters _parameters;
    engine::WeakPtr<kiv::KivBehaviacTree> _body;
    int _passes = 0;
    bool _startingPass = false;
};

} // namespace nimbrel
