/*
 * Times each frame while the level map scrolls without a pause, and reports the 99th percentile
 * beside the library's average, which would hide rare slow frames.
 */
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/Map/MapItemLayer.h"
#include "tests/support/Classes/MenuGame.h"

#include <benchmark/benchmark.h>

#include <chrono>

using namespace engine;

namespace {

struct MapScroll : support::MenuGame {
    /// Whole frames, drawing commands included, of the map rushing up and down its 500 levels.
    void measure(benchmark::State& state) {
        goToMapAt(kLevels - 1);
        auto* table = dynamic_cast<CustomTableView*>(map()->getParent());
        const float end = table->minContainerOffset().y;
        float step = static_cast<float>(state.range(0));
        std::vector<double> frames;
        for (auto _ : state) {
            const auto start = std::chrono::steady_clock::now();
            // Turns before a step would leave the range from end to 0: at -40 with step 80, the
            // next offset would be 40, so the map goes to -120 instead.
            if (const float next = table->getContentOffset().y + step; next > 0 || next < end)
                step = -step;
            table->setContentOffset(table->getContentOffset() + Vec2(0, step));
            support::tick();
            frames.push_back(
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        std::ranges::sort(frames);
        // With 5000 frames this is index 4950, which leaves 49 frames after it.
        state.counters["p99_ms"] = frames[frames.size() * 99 / 100];
    }

    void TestBody() override {}
};

void mapScroll(benchmark::State& state) {
    // Kept for the whole process, so a repeated call does not build the game again.
    static auto* game = new MapScroll;
    game->measure(state);
}

/// Points a frame: a hard fling.
BENCHMARK(mapScroll)->Arg(80)->Iterations(5000)->Unit(benchmark::kMillisecond);

} // namespace
