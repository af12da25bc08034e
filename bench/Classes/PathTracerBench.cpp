/*
 * Times the tracing of an aim line together with the search for its landing cell, on an upright
 * and on a turned field whose first 60 rows are full.
 */
#include "Classes/Game/Bubble/MMap.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

/// The longest trace there is: the flattest aim, twenty segments from wall to wall, and then a full board.
void traceTwentyReflections(benchmark::State& state) {
    constexpr int kRows = 60;
    constexpr float kLowestRowY = 2230;
    std::vector<std::optional<AimField::Occupant>> cells(MMap::kColumns * MMap::kRows);
    std::fill_n(cells.begin(), kRows * MMap::kColumns, AimField::Occupant{});

    // Sixty rows less half a tile: scroll lies 59.5 tile heights above kLowestRowY.
    const float scroll = kLowestRowY + (kRows - 0.5f) * MMap::TileSize.height;
    const bool turned = state.range(0) != 0;
    const PathTracer tracer({.origin = {320, 230},
                             .bounds = {.left = 29, .right = 609, .bottom = 230, .top = scroll - 25},
                             .scroll = scroll,
                             .pivot = {320, kLowestRowY},
                             .angle = turned ? 1.0f : 0.0f,
                             .occupantAt = [&cells](const Vec2& cell) { return cells[MMap::Grid2Index(cell)]; }});
    // About 0.176, so crossing the 580 between the walls climbs only some 102.
    const float slope = std::tan(toRadians(10));

    for (auto _ : state)
        benchmark::DoNotOptimize(tracer.landingCell(tracer.trace(slope)));
    // Traced once more outside the timed loop; a path has one point more than segments.
    state.counters["segments"] = static_cast<double>(tracer.trace(slope).points.size() - 1);
}

} // namespace

BENCHMARK(traceTwentyReflections)->ArgName("turned")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
