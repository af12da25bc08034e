#include "runtimes/tree/format/AgentMeta.h"

namespace behaviac {
namespace {

template <class T>
const T* find(const std::map<std::string, T>& table, const std::string& name) {
    const auto found = table.find(name);
    return found == table.end() ? nullptr : &found->second;
}

} // namespace

AgentMeta::Metas& AgentMeta::GetAgentMetas() {
    static auto* metas = new Metas;
    return *metas;
}

std::map<std::string, AgentMeta::Creator>& AgentMeta::creators() {
    static auto* table = new std::map<std::string, Creator>;
    return *table;
}

AgentMeta::Creator AgentMeta::findCreator(const std::string& typeName) {
    const Creator* creator = find(creators(), typeName);
    return creator ? *creator : nullptr;
}

void AgentMeta::RegisterMethod(const std::string& name, Method method) {
    _methods[name] = std::move(method);
}

void AgentMeta::RegisterMemberProperty(const std::string& name, Property property) {
    _properties[name] = std::move(property);
}

const Method* AgentMeta::findMethod(const std::string& name) const {
    return find(_methods, name);
}

const Property* AgentMeta::findProperty(const std::string& name) const {
    return find(_properties, name);
}

} // namespace behaviac
