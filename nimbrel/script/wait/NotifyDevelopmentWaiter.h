#pragma once

#include "nimbrel/script/wait/WaitableStateBase.h"

namespace engine {
class Node;
}

namespace nimbrel {

/// Hands a notification to the game, which alone can end it.
class NotifyDevelopmentWaiter : public WaitableStateBase {
public:
    NotifyDevelopmentWaiter(std::string name, std::string parameter, bool waits, engine::Node* node);

    void run(TrovikErrorInfo& error) override;

    // For callers outside this repository.
    /// Lets the tree go on. Does nothing a second time, or when the tree has gone or waits for something else.
    void notifyDevelopmentEnd() { onSuccessEnd(); }

private:
    std::string _name;
    std::string _parameter;
    bool _waits;
    engine::WeakPtr<engine::Node> _node;
};

} // namespace nimbrel
