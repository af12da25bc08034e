/*
 * Hands the waiter itself to the manager's delegate, along with the stored name, parameter, flag
 * and node, so that the delegate can end the wait later.
 */
#include "nimbrel/script/wait/NotifyDevelopmentWaiter.h"

#include "engine/scene/Node.h"
#include "nimbrel/script/host/NotifyDevelopmentDelegate.h"
#include "nimbrel/script/host/TrovikKivManager.h"

namespace nimbrel {

NotifyDevelopmentWaiter::NotifyDevelopmentWaiter(std::string name, std::string parameter, bool waits,
                                                 engine::Node* node)
    : _name(std::move(name)), _parameter(std::move(parameter)), _waits(waits), _node(node) {}

void NotifyDevelopmentWaiter::run(TrovikErrorInfo&) {
    // The manager must be set before this runs.
    if (NotifyDevelopmentDelegate* delegate = _manager->getNotifyDevelopmentDelegate())
        delegate->onNotifyDevelopment(_manager, this, _name, _parameter, _waits, _node);
}

} // namespace nimbrel
