#pragma once

#include "nimbrel/script/agent/Catalogue.h"
#include "nimbrel/script/agent/KivBehaviacTree.h"
#include "nimbrel/script/host/TrovikKivManager.h"

namespace skeleton {
class SkeletonNode;
}

namespace kiv {

using Host = nimbrel::TrovikKivManager;

/// One call of a method: who calls, which file is meant, and what has gone wrong. That is reported when the step ends.
class Step {
public:
    explicit Step(KivBehaviacTree& caller) : agent(caller), host(*caller.getHost()) {}
    Step(const Step&) = delete;
    ~Step() { agent.processError(_block, error); }

    /// Reports the step.
    void beginBlock(Text id);
    std::string_view getBlock() const { return _block; }
    /// Reports the error so far, before something else runs.
    void reportError() { agent.processError(_block, std::exchange(error, {})); }

    void setPath(Text path) { _path = &path; }
    /// The host of the sub-file that the call names, else the agent's own. Null, with an error, for a wrong path.
    Host* file() { return _path ? host.getTrovikKivManagerByPath(*_path, error) : &host; }
    /// That file's timeline player; null, without an error, for a wrong path.
    nimbrel::KIVAnimationManager* player() const;

    /// Calls a service of that file's host with these values and the error record. A wrong path gives 0 or nothing.
    template <class Service, class... Values>
    auto ask(Service service, const Values&... values) {
        return _path ? host.askSubFile(*_path, error, service, values...) : (host.*service)(values..., error);
    }
    engine::Node* node(Key key);
    engine::Control* control(Key key);
    skeleton::SkeletonNode* spine(Key key);
    skeleton::SkeletonNode* spine4(Key key);

    Status poll() const { return agent.getWaitableState(); }

    KivBehaviacTree& agent;
    Host& host;
    TrovikErrorInfo error;

private:
    std::string_view _block;
    const std::string* _path = nullptr;
};

} // namespace kiv
