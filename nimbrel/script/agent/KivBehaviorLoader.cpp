/*
 * Keeps three parallel lists of functions, to which an agent type adds one function each, and runs
 * them when the tree runtime loads or unloads its types. load() stores the description of the base
 * agent first, then runs the create functions, and only then registers creators, so every
 * description is in place before the first creator. The lists are read just at these moments: a
 * type added after load() is not known until load() runs again.
 */
#include "nimbrel/script/agent/KivBehaviorLoader.h"

#include "runtimes/tree/Agent.h"
#include "runtimes/tree/format/AgentMeta.h"

namespace behaviac {
namespace {

void callEach(const std::vector<KivBehaviorLoader::Function>& functions) {
    for (const auto& function : functions)
        function();
}

// Written by hand because LogMessage is called without an object, so it is no member pointer that
// methodOf could take.
Value logMessage(Agent&, Arguments arguments) {
    Agent::LogMessage(std::get<std::string>(arguments[0]));
    return {};
}

/// For a member of the agent that takes nothing but texts.
template <class Result, class... Texts>
Method methodOf(Result (Agent::*member)(Texts...)) {
    // The index sequence pairs each text parameter with the value at its position, so the caller
    // must pass as many values as the signature lists. A void member yields an empty Value.
    const auto call = [member]<std::size_t... kIndex>(Agent & agent, Arguments values, std::index_sequence<kIndex...>) {
        if constexpr (std::is_void_v<Result>)
            return (agent.*member)(std::get<std::string>(values[kIndex])...), Value();
        else
            return Value((agent.*member)(std::get<std::string>(values[kIndex])...));
    };
    return {{kTypeOf<Result>, {kTypeOf<Texts>...}}, [call](Agent& agent, Arguments values) {
                return call(agent, values, std::index_sequence_for<Texts...>());
            }};
}

std::shared_ptr<AgentMeta> describeBaseAgent() {
    auto meta = std::make_shared<AgentMeta>(Agent::kTypeName);
    meta->RegisterMethod("LogMessage", {signatureOf(&Agent::LogMessage), logMessage});
    meta->RegisterMethod("VectorAdd", methodOf(&Agent::VectorAdd));
    meta->RegisterMethod("VectorClear", methodOf(&Agent::VectorClear));
    meta->RegisterMethod("VectorContains", methodOf(&Agent::VectorContains));
    meta->RegisterMethod("VectorLength", methodOf(&Agent::VectorLength));
    meta->RegisterMethod("VectorRemove", methodOf(&Agent::VectorRemove));
    return meta;
}

} // namespace

KivBehaviorLoader* KivBehaviorLoader::getInstance() {
    // Not deleted, so the pointer that the constructor gives to the workspace stays valid.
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
    AgentMeta::GetAgentMetas()[Agent::kTypeName] = describeBaseAgent();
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
