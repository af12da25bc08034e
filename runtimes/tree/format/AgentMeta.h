#pragma once

#include "runtimes/tree/format/Value.h"

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <vector>

namespace behaviac {

class Agent;

struct Signature {
    Type result = Type::None;
    std::vector<Type> parameters;
};

/// Call it with a null pointer of the function's type.
template <class Result, class... Parameters>
Signature signatureOf(Result (*)(Parameters...)) {
    return {kTypeOf<Result>, {kTypeOf<Parameters>...}};
}

using Arguments = std::span<const Value>;

struct Method {
    Signature signature;
    /// Gets exactly the values that the signature names.
    std::function<Value(Agent&, Arguments)> body;
};

struct Property {
    Type type = Type::None;
    std::function<Value(const Agent&)> get;
    std::function<void(Agent&, Value)> set;

    template <class Owner, class T>
    static Property of(T Owner::*field) {
        return {kTypeOf<T>, [=](const Agent& agent) { return Value(static_cast<const Owner&>(agent).*field); },
                [=](Agent& agent, Value value) { static_cast<Owner&>(agent).*field = std::get<T>(std::move(value)); }};
    }
};

/// What tree files may ask of one type of agent, by exact name; and the register of all such types.
class AgentMeta {
public:
    using Metas = std::map<std::string, std::shared_ptr<const AgentMeta>>;
    using Methods = std::map<std::string, Method>;
    using Creator = Agent* (*)();

    /// By type name.
    static Metas& GetAgentMetas();

    /// Lets `Agent::Create` make the type. A name that is registered stays as it is.
    template <class T>
    static void Register(const std::string& typeName) {
        creators().try_emplace(typeName, []() -> Agent* { return new T; });
    }
    static void RemoveTypeCreator(const std::string& typeName) { creators().erase(typeName); }
    static Creator findCreator(const std::string& typeName);

    explicit AgentMeta(std::string typeName) : _typeName(std::move(typeName)) {}

    void RegisterMethod(const std::string& name, Method method);
    void RegisterMemberProperty(const std::string& name, Property property);

    const std::string& getTypeName() const { return _typeName; }
    const Methods& getMethods() const { return _methods; }
    const Method* findMethod(const std::string& name) const;
    const Property* findProperty(const std::string& name) const;

private:
    static std::map<std::string, Creator>& creators();

    std::string _typeName;
    Methods _methods;
    std::map<std::string, Property> _properties;
};

} // namespace behaviac
