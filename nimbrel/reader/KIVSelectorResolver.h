#pragma once

#include "engine/ui/Control.h"

#include <functional>
#include <string>

namespace engine {
class Node;
class Ref;
} // namespace engine

namespace nimbrel {

// A handler is only ever called while the target it was resolved for lives, so it may capture that target's `this`.
using MenuItemHandler = std::function<void(engine::Ref* sender)>;
using CallFuncHandler = std::function<void(engine::Node* root)>;
using ControlHandler = std::function<void(engine::Ref* sender, engine::ControlEvent event)>;
using WidgetHandler = std::function<void(engine::Ref* sender, int eventType)>;
using EditBoxHandler = std::function<void(engine::Ref* sender)>;

/// Turns the callback names of a scene file into handlers. An empty handler means that the name is not known.
class KIVSelectorResolver {
public:
    virtual ~KIVSelectorResolver() = default;

    virtual MenuItemHandler onResolveKIVMenuItemSelector(engine::Ref* /*target*/, const std::string& /*name*/) {
        return {};
    }
    /// Asked for every callback keyframe each time its sequence starts.
    virtual CallFuncHandler onResolveKIVCallFuncSelector(engine::Ref* /*target*/, const std::string& /*name*/) {
        return {};
    }
    virtual ControlHandler onResolveKIVControlSelector(engine::Ref* target, const std::string& name) = 0;
    virtual WidgetHandler onResolveKIVUISliderSelector(engine::Ref* /*target*/, const std::string& /*name*/) {
        return {};
    }
    virtual EditBoxHandler onResolveKIVUIEditBoxSelector(engine::Ref* /*target*/, const std::string& /*name*/) {
        return {};
    }
    virtual WidgetHandler onResolveKIVUICheckBoxSelector(engine::Ref* /*target*/, const std::string& /*name*/) {
        return {};
    }
};

} // namespace nimbrel
