/*
 * Measures the frame cost of script hosts whose trees are waiting. A hundred panels are made from
 * one scene and one tree. The first step of the tree sets up a wait and the second asks for its
 * state, which keeps the tree from ending.
 */
#include "nimbrel/script/agent/trovikBtLoader.h"
#include "nimbrel/script/host/JhTrovikLayer.h"
#include "nimbrel/script/host/TrovikKivManager.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <benchmark/benchmark.h>

namespace {

/// Whole frames, in each of which every host is ticked and every tree asks its waiter.
void hundredParkedHosts(benchmark::State& state) {
    behaviac::trovikBtLoader::addMetaToKivLader();
    support::SceneFiles files;
    files.addScene("Panel", R"(<scene> <script tree="park" on="func" key="park"/> <Node/> </scene>)");
    files.addFile("park.xml", R"(<tree agent="kiv::KivBehaviacTree"> <sequence>
        <do call="notifyDevelopmentWait"> <v/> <v/> </do> <do call="getNotifyDevelopmentState"> <v/> </do>
    </sequence> </tree>)");
    JhTrovikLayer* layer = nullptr;
    for (int i = 0; i < 100; ++i) {
        layer = JhTrovikLayer::createTrovikLayer("Panel", files.library);
        files.stage->addChild(layer);
        layer->runBehaviacWhitFunName("park");
    }
    for (auto _ : state)
        support::tick();
    // Only the last host is looked at, as all of them run the same tree. It must still hold that
    // one tree after the last frame.
    if (layer->getTrovikKivManger()->getTreeCount() != 1)
        state.SkipWithError("the trees are not parked");
}
BENCHMARK(hundredParkedHosts)->Unit(benchmark::kMicrosecond);

} // namespace
