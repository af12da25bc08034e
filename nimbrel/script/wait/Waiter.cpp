/*
 * Keeps a weak pointer to the manager, so a waiter does not keep its manager alive.
 */
#include "nimbrel/script/wait/Waiter.h"

#include "nimbrel/script/host/TrovikKivManager.h"

namespace nimbrel {

void Waiter::setTrovikKivManager(TrovikKivManager* manager) {
    _manager = manager;
}

} // namespace nimbrel
