#pragma once

#include "runtimes/tree/format/Value.h"

#include <map>

namespace nimbrel {

/// Follows the trees of one host, for tests and tools. Without one, the errors of scripts are dropped.
class ScriptObserver {
public:
    virtual ~ScriptObserver() = default;

    virtual void onTreeStart(const std::string& agentName) = 0;
    virtual void onTreeEnd(const std::string& agentName, behaviac::EBTStatus status,
                           const std::map<std::string, std::string>& values) = 0;
    virtual void onStepStart(const std::string& agentName, const std::string& blockId) = 0;
    /// JSON with the members "treeName", "blockId", "errorType" and "errorDes".
    virtual void onError(const std::string& report) = 0;
};

} // namespace nimbrel
