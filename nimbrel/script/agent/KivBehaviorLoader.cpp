#include "nimbrel/script/agent/KivBehaviorLoader.h"

#include "runtimes/tree/Agent.h"
#include "runtimes/tree/format/AgentMeta.h"

namespace behaviac {
namespace {

void callEach(const std::vector<KivBehaviorLoader::Function>& functions) {
    for (const auto& function : functions)
        function();
}

Value logMessage(Agent&, Arguments arguments) {
    Agent::LogMessage(std::get<std::string>(arguments[0]));
    return {};
}

} // namespace

KivBehaviorLoader* KivBehaviorLoader::getInstance() {
    static auto* instance = new KivBehaviorLoader;
    return instance;
}

KivBehaviorLoader::KivBehaviorLoader() {
    Workspace::GetInstance()->SetBehaviorLoader(this);
}

void KivBehaviorLoader::addAgentMeta(Function create, Function registerType, Function unregisterType) {
    _create.push_back(std::move(create));
    _register.push_back(std::move(registerType));
    _unregister.push_back(std::move(unregisterType));
}

bool KivBehaviorLoader::load() {
    auto baseMeta = std::make_shared<AgentMeta>(Agent::kTypeName);
    baseMeta->RegisterMethod("LogMessage", {signatureOf(&Agent::LogMessage), logMessage});
    AgentMeta::GetAgentMetas()[Agent::kTypeName] = std::move(baseMeta);
    callEach(_create);
    AgentMeta::Register<Agent>(Agent::kTypeName);
    callEach(_register);
    return true;
}

bool KivBehaviorLoader::unLoad() {
    AgentMeta::RemoveTypeCreator(Agent::kTypeName);
    callEach(_unregister);
    return true;
}

} // namespace behaviac
