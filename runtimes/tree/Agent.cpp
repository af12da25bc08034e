#include "runtimes/tree/Agent.h"

#include "engine/base/Log.h"
#include "runtimes/tree/TreeRun.h"
#include "runtimes/tree/Workspace.h"

#include <algorithm>

using namespace engine;

namespace behaviac {

RefPtr<Agent> Agent::Create(const std::string& typeName) {
    Workspace::GetInstance()->start();
    const AgentMeta::Creator creator = AgentMeta::findCreator(typeName);
    const auto meta = AgentMeta::GetAgentMetas().find(typeName);
    if (!creator || meta == AgentMeta::GetAgentMetas().end()) {
        log::error("No tree can run: the agent type %s was not registered at start-up", typeName.c_str());
        return nullptr;
    }
    RefPtr<Agent> agent = creator();
    agent->release();
    agent->_meta = meta->second;
    return agent;
}

void Agent::LogMessage(const std::string& message) {
    log::write(log::Level::Info, "script", message);
}

Agent::Agent() = default;
Agent::~Agent() = default;

bool Agent::btload(const std::string& path) {
    return Workspace::GetInstance()->load(path, _meta) != nullptr;
}

void Agent::btsetcurrent(const std::string& path) {
    std::shared_ptr<const Tree> tree = Workspace::GetInstance()->load(path, _meta);
    replaceRun(tree ? makeRef<TreeRun>(std::move(tree), *this) : nullptr);
}

EBTStatus Agent::btexec() {
    const RefPtr<Agent> self = this;
    const RefPtr<TreeRun> run = _run;
    return run ? run->tick() : BT_INVALID;
}

void Agent::btresetcurrent() {
    if (_run)
        replaceRun(makeRef<TreeRun>(_run->getTree(), *this));
}

bool Agent::VectorContains(const std::string& list, const std::string& value) {
    const auto values = _vectors.find(list);
    return values != _vectors.end() && std::ranges::count(values->second, value) > 0;
}

int Agent::VectorLength(const std::string& list) {
    const auto values = _vectors.find(list);
    return values == _vectors.end() ? 0 : static_cast<int>(values->second.size());
}

void Agent::VectorRemove(const std::string& list, const std::string& value) {
    const auto values = _vectors.find(list);
    if (values == _vectors.end())
        return;
    if (const auto found = std::ranges::find(values->second, value); found != values->second.end())
        values->second.erase(found);
}

void Agent::replaceRun(RefPtr<TreeRun> run) {
    if (_run)
        _run->abandon();
    _run = std::move(run);
}

} // namespace behaviac
