/*
 * Turns the rows of Catalogue.def into methods and properties of the scripts' agent type. The
 * three meta functions go to KivBehaviorLoader, which runs them on load and unload. When a tree
 * calls a method, the wrapper from methodOf builds a Step, converts the values with take(), runs
 * the rule and returns its result; the Step reports its error on destruction.
 */
#include "nimbrel/script/agent/trovikBtLoader.h"

#include "nimbrel/script/agent/KivBehaviorLoader.h"
#include "nimbrel/script/agent/Rules.h"
#include "nimbrel/script/host/ScriptNumbers.h"
#include "runtimes/tree/format/AgentMeta.h"

using namespace behaviac;

namespace kiv::rules {
namespace {

/// Turns a value of the tree into what the rule asks for; a block and a path go to the step.
template <class Parameter>
Parameter take(Step& step, const Value& value) {
    if constexpr (std::is_arithmetic_v<Parameter>) {
        // std::get converts nothing, so the value must hold exactly the type of the parameter.
        return std::get<Parameter>(value);
    } else {
        // Block and Path leave only an empty marker for the rule. The step keeps a pointer to the
        // path, so the value must outlive it.
        Text text = std::get<std::string>(value);
        if constexpr (std::is_same_v<Parameter, Block>)
            return step.beginBlock(text), Block();
        else if constexpr (std::is_same_v<Parameter, Path>)
            return step.setPath(text), Path();
        else if constexpr (std::is_same_v<Parameter, TextVar>)
            return {step.agent.getLocalTreeString(text)};
        else if constexpr (std::is_same_v<Parameter, Kept>)
            return {text};
        else if constexpr (std::is_same_v<Parameter, NumberVar>)
            return {step.agent, text};
        else
            return text;
    }
}

/// Made with braces, it takes the values from left to right, which a plain call would not promise.
struct Invocation {
    // std::type_identity_t keeps the values out of the deduction: the types come from the rule
    // alone.
    template <class Result, class... Parameters>
    Invocation(Result (*rule)(Step&, Parameters...), Step& step, std::type_identity_t<Parameters>... values) {
        if constexpr (std::is_void_v<Result>)
            rule(step, std::move(values)...);
        else
            result = rule(step, std::move(values)...);
    }

    Value result;
};

template <class Result, class... Parameters>
Method methodOf(Result (*rule)(Step&, Parameters...)) {
    const auto body = [rule](Agent& agent, Arguments arguments) {
        // The cast holds because these methods are registered on the type that creates a
        // KivBehaviacTree.
        Step step(static_cast<KivBehaviacTree&>(agent));
        // Checked before the first value is taken, so a refused call begins no block and keeps no
        // text. Rules without a Kept parameter skip the count.
        if ((std::is_same_v<Parameters, Kept> || ...) && KeptText::areTooMany()) {
            step.error = TrovikErrorInfo::ofAgent("the scripts keep too much already");
            return Value();
        }
        [[maybe_unused]] auto next = arguments.begin();
        // All values are taken before the rule runs, so a path counts wherever it stands in the
        // row.
        return Invocation{rule, step, take<Parameters>(step, *next++)...}.result;
    };
    return {{kTypeOf<Result>, {kTypeOf<Parameters>...}}, body};
}

void addCatalogue(AgentMeta& meta) {
// Puts the step in front of a row's own parameters, with a comma only if there are some.
// METHOD(int, f, (int a), a) thus becomes a function (Step& step, int a) -> int that returns a.
// The plus sign makes the lambda a function pointer, from which methodOf can deduce the types.
#define AFTER_STEP(...) ([[maybe_unused]] Step & step __VA_OPT__(, ) __VA_ARGS__)
#define PROPERTY(Type, name)                                                                                           \
    meta.RegisterMemberProperty(#name, Property::of<KivBehaviacTree, Type>(&KivBehaviacTree::name));
#define METHOD(Result, name, parameters, ...)                                                                          \
    meta.RegisterMethod(#name, methodOf(+[] AFTER_STEP parameters -> Result { return __VA_ARGS__; }));
#include "nimbrel/script/agent/Catalogue.def"
}

} // namespace
} // namespace kiv::rules

void trovikBtLoader::addMetaToKivLader() {
    // The loader appends without looking for duplicates, so a second call would make it run the
    // three functions twice.
    KivBehaviorLoader::getInstance()->addAgentMeta(createMeta, registerMeta, unRegisterMeta);
}

void trovikBtLoader::createMeta() {
    auto meta = std::make_shared<AgentMeta>(kiv::kAgentType);
    kiv::rules::addCatalogue(*meta);
    // An entry already under this name is replaced.
    AgentMeta::GetAgentMetas()[kiv::kAgentType] = std::move(meta);
}

void trovikBtLoader::registerMeta() {
    AgentMeta::Register<kiv::KivBehaviacTree>(kiv::kAgentType);
}

void trovikBtLoader::unRegisterMeta() {
    AgentMeta::RemoveTypeCreator(kiv::kAgentType);
}
