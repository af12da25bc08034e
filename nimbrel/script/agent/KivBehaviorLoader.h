#pragma once

#include "runtimes/tree/Workspace.h"

#include <functional>
#include <vector>

namespace behaviac {

/// Collects the agent types of the program, and registers them when the tree runtime starts.
class KivBehaviorLoader : public BehaviorLoader {
public:
    using Function = std::function<void()>;

    /// The first call makes it the workspace's loader.
    static KivBehaviorLoader* getInstance();

    void addAgentMeta(Function create, Function registerType, Function unregisterType);
    bool load() override;
    bool unLoad() override;

private:
    KivBehaviorLoader();

    std::vector<Function> _create;
    std::vector<Function> _register;
    std::vector<Function> _unregister;
};

} // namespace behaviac
