#pragma once

#include <string>

namespace engine {
class Node;
}

namespace nimbrel {

class NotifyDevelopmentWaiter;
class TrovikKivManager;

struct UpdateSubTrovikVarsNotifyData {
    TrovikKivManager* manager;
    /// Null when the script named no sub-file.
    TrovikKivManager* subManager;
    std::string displayName;
};

/// Through which scripts speak to the game. It is called inside the script's step and may remove the scene.
class NotifyDevelopmentDelegate {
public:
    virtual ~NotifyDevelopmentDelegate() = default;

    /// With `waits`, the tree stands still until the receiver calls `notifyDevelopmentEnd` on the waiter, which it must
    /// hold to do so later. The node may be null.
    virtual void onNotifyDevelopment(TrovikKivManager* manager, NotifyDevelopmentWaiter* waiter,
                                     const std::string& name, const std::string& parameter, bool waits,
                                     engine::Node* node) = 0;
    virtual void onNotifyUpdateSubTrovikVariables(const UpdateSubTrovikVarsNotifyData&) {}
};

} // namespace nimbrel
