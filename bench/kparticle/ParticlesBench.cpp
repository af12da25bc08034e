/*
 * Measures a frame of one particle system at 100 to 100,000 particles, in three depths: the
 * simulation only, with recording for the renderer, and with real drawing. All three go through
 * runFrames and differ in whether the node is visible and in what follows each tick. It lets the
 * spray fill up first, then counts allocations per frame, and ends with an error when too few
 * particles live or the quads do not match them.
 */
#include "bench/Allocations.h"
#include "engine/base/Strings.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/kparticle/Effect.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

/// Clips its children to one pixel, so that only the processor's work is measured.
class Pinhole : public Node {
public:
    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override {
        renderer.pushClipRect({0, 0, 1, 1});
        Node::visit(renderer, parentTransform, parentFlags);
        renderer.popClip();
    }
};

/// A steady spray with gravity, spin, and size and colour over life.
void runFrames(benchmark::State& state, bool visible, void (*present)()) {
    // A rate of half the count and a life of 2 seconds hold the spray at its limit: for 100
    // particles, 50 a second times 2.
    const int count = static_cast<int>(state.range(0));
    support::Effect effect;
    auto* pinhole = create<Pinhole>();
    pinhole->setVisible(visible);
    effect.stage->addChild(pinhole);
    pinhole->addChild(effect.read(format(R"(<KParticleSystem frame="dot" at="320 568" most="%d">
        <emit rate="%d"/> <start life="2" speed="50 ~ 100" size="16" gravity="50"/> <shape type="circle"/>
        <overLife size="0: 1; 1: 0.2" color="0: #fff; 1: #f000" spin="57 ~ 115"/>
    </KParticleSystem>)",
                                         count, count / 2)));
    // Fills the spray before anything is counted, so that its start stays out of the allocations.
    support::tick(200);

    const size_t allocationsBefore = allocations;
    for (auto _ : state) {
        support::tick();
        present();
    }
    const double allocated = double(allocations - allocationsBefore);
    const size_t living = dynamic_cast<KKP::KParticleSystem&>(*effect.root).GetParticleCount();
    state.counters["allocations/frame"] = {allocated, benchmark::Counter::kAvgIterations};
    state.counters["living"] = double(living);
    // Of 100 particles, at least 98 must live. A hidden node must leave no quads, or the
    // simulation was not measured alone.
    if (living < count * 0.98 || support::Effect::quads().size() != (visible ? living : 0))
        state.SkipWithError("not every particle lives and is drawn");
}

/// The simulation alone.
void particlesUpdated(benchmark::State& state) {
    runFrames(state, false, [] {});
}

/// With the looks, the quads and the renderer's vertices.
void particlesRecorded(benchmark::State& state) {
    runFrames(state, true, [] {});
}

/// The whole frame, with the work of the GL driver and its threads.
void particlesDrawn(benchmark::State& state) {
    const support::Screen screen;
    Director::getInstance()->getRenderer().setDrawingEnabled(true);
    runFrames(state, true, [] { SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow()); });
}

void fromHundredToHundredThousand(benchmark::internal::Benchmark* run) {
    for (const int count : {100, 1'000, 10'000, 20'000, 100'000})
        run->Arg(count);
    run->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK(particlesUpdated)->Apply(fromHundredToHundredThousand);
BENCHMARK(particlesRecorded)->Apply(fromHundredToHundredThousand);
BENCHMARK(particlesDrawn)->Apply(fromHundredToHundredThousand);

} // namespace
