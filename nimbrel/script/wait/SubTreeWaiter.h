#pragma once

#include "nimbrel/script/agent/KivBehaviacTreeDelegate.h"
#include "nimbrel/script/host/TreeParameters.h"
#include "nimbrel/script/wait/WaitableStateBase.h"

namespace nimbrel {

/// Runs another tree and succeeds when that ends, however it ends. It fails only when the tree cannot be started.
class SubTreeWaiter : public WaitableStateBase, public kiv::KivBehaviacTreeDelegate {
public:
    /// The tree runs in `creator`, which may be the host of a sub-file, or null.
    SubTreeWaiter(std::string file, TreeParameters parameters, TrovikKivManager* creator);

    void run(TrovikErrorInfo&) override { createTreeAndRun(); }
    void onTreeRunningEnd(kiv::KivBehaviacTree*, behaviac::EBTStatus, const std::string&) override { onSuccessEnd(); }

private:
    void createTreeAndRun();

    std::string _file;
    TreeParameters _parameters;
    engine::WeakPtr<TrovikKivManager> _creator;
};

} // namespace nimbrel
