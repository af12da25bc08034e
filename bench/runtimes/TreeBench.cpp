#include "runtimes/tree/Agent.h"
#include "runtimes/tree/format/AgentMeta.h"
#include "tests/support/runtimes/TreeFiles.h"

#include <benchmark/benchmark.h>

using namespace behaviac;

namespace {

constexpr int kActions = 100;

/// A tree of a hundred calls of a method that only looks at its text and its number.
struct HundredActions : support::TreeFiles {
    HundredActions() {
        const auto store = [](Agent&, Arguments values) {
            benchmark::DoNotOptimize(std::get<std::string>(values[0]).size() + std::get<float>(values[1]));
            return Value();
        };
        const auto meta = std::make_shared<AgentMeta>("Bench");
        meta->RegisterMethod("store", {{Type::None, {Type::Text, Type::Float}}, store});
        AgentMeta::GetAgentMetas()["Bench"] = meta;
        AgentMeta::Register<Agent>("Bench");

        std::string actions;
        for (int i = 0; i < kActions; ++i)
            actions += "<do call='store'> <v>a name too long for a short string</v> <v>1.5</v> </do>";
        texts["/hundred.xml"] = "<tree agent='Bench'> <sequence>" + actions + "</sequence> </tree>";
    }

    static engine::RefPtr<Agent> newAgent() {
        const engine::RefPtr<Agent> agent = Agent::Create("Bench");
        agent->btload("hundred");
        agent->btsetcurrent("hundred");
        return agent;
    }
};

/// The time is that of one call.
void treeAction(benchmark::State& state) {
    const HundredActions tree;
    const auto agent = tree.newAgent();
    while (state.KeepRunningBatch(kActions)) {
        if (agent->btexec() != BT_SUCCESS)
            return state.SkipWithError("the tree did not run");
    }
}
BENCHMARK(treeAction);

/// A new agent on the parsed tree, its first tick with all hundred calls, and its end.
void treeStart(benchmark::State& state) {
    const HundredActions tree;
    tree.newAgent();
    for (auto _ : state) {
        if (tree.newAgent()->btexec() != BT_SUCCESS)
            state.SkipWithError("the tree did not run");
    }
}
BENCHMARK(treeStart)->Unit(benchmark::kMicrosecond);

} // namespace
