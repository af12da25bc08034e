#pragma once

#include "runtimes/tree/format/Value.h"

namespace kiv {

class KivBehaviacTree;

/// Hears that a tree has ended.
class KivBehaviacTreeDelegate {
public:
    virtual ~KivBehaviacTreeDelegate() = default;

    virtual void onTreeRunningEnd(KivBehaviacTree* agent, behaviac::EBTStatus status, const std::string& name) = 0;
};

} // namespace kiv
