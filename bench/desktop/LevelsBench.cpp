#include "Classes/Game/Controller/MMapData.h"
#include "desktop/player/ComputerPlayer.h"
#include "tests/support/desktop/ScriptedApp.h"

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <numeric>

using namespace desktop;

namespace {

constexpr int runsOfAGame = 3;
constexpr double closingSeconds = 10;

support::ScriptedApp& app() {
    static auto* launched = new support::ScriptedApp;
    return *launched;
}

double threadMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

/// The milliseconds of each frame from the level's opening to its dialog: update and commands, without a driver.
std::vector<double> timeGame(int number) {
    const Tick tick = app().ticker();
    std::vector<double> frames;
    const Tick timedTick = [&] {
        const double start = threadMilliseconds();
        tick();
        frames.push_back(threadMilliseconds() - start);
    };
    engine::Random::fixSeed(number);
    enterLevel(tick, number);
    ComputerPlayer(timedTick, ComputerPlayer::Style::careful, number).playToEnd();
    tickFor(timedTick, closingSeconds);
    return frames;
}

/// A game repeats exactly, so the least time of each frame leaves out what other processes did to it.
std::vector<double> steadyFramesOf(int number) {
    std::vector<double> least = timeGame(number);
    for (int run = 1; run < runsOfAGame; ++run) {
        const std::vector<double> again = timeGame(number);
        least.resize(std::min(least.size(), again.size()));
        std::ranges::transform(least, again, least.begin(), std::ranges::min);
    }
    return least;
}

/// The time is that of the busiest frame of all levels.
void busiestFrame(benchmark::State& state) {
    for (auto _ : state) {
        std::vector<double> all;
        double busiest = 0;
        app();
        for (int number = 1; number <= MMapData::getInstance()->getMaxLevel(); ++number) {
            const std::vector<double> frames = steadyFramesOf(number);
            if (const auto most = std::ranges::max_element(frames); *most > busiest) {
                busiest = *most;
                state.counters["level"] = number;
                state.counters["frame"] = static_cast<double>(most - frames.begin());
            }
            all.insert(all.end(), frames.begin(), frames.end());
        }
        state.SetIterationTime(busiest / 1e3);
        std::ranges::sort(all);
        state.counters["mean_ms"] = std::reduce(all.begin(), all.end()) / all.size();
        state.counters["p99.9_ms"] = all[all.size() * 999 / 1000];
    }
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    state.counters["peak_MB"] = usage.ru_maxrss / 1024.0;
}
BENCHMARK(busiestFrame)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
