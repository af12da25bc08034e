#pragma once

#include "engine/base/Ref.h"
#include "nimbrel/script/host/TrovikErrorInfo.h"

namespace nimbrel {

class TrovikKivManager;

/// Stands for something that a script has begun and that ends later. Its owner alone holds it; whatever will end it
/// points to it weakly, so an end that comes after the owner has lost interest does nothing.
class Waiter : public engine::Ref {
public:
    void setTrovikKivManager(TrovikKivManager* manager);
    /// Begins the work, which may end before this returns.
    virtual void run(TrovikErrorInfo& error) = 0;
    /// Leaves what it has begun to itself, also when it is dropped.
    virtual void abandon() {}

protected:
    engine::WeakPtr<TrovikKivManager> _manager;
};

} // namespace nimbrel
