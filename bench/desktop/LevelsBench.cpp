#include "Classes/Game/Model/MMapData.h"
#include "bench/desktop/BenchOptions.h"
#include "desktop/player/ComputerPlayer.h"
#include "tests/support/desktop/ScriptedApp.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>
#include <numeric>

using namespace desktop;

namespace {

constexpr int kRunsOfAGame = 3;

/// Milliseconds of update and commands, without a driver.
using Frames = std::vector<double>;

double threadMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

/// With the textures, whose pixels the recording backend keeps; without the code of program and libraries.
double ownMegabytes() {
    double size = 0, resident = 0, shared = 0;
    std::ifstream("/proc/self/statm") >> size >> resident >> shared;
    return (resident - shared) * getpagesize() / 1e6;
}

/// From the first turn to the last frame, which saves the result and builds the closing dialog.
Frames timeGame(const Tick& tick, int number) {
    Frames frames;
    const Tick timedTick = [&] {
        const double start = threadMilliseconds();
        tick();
        frames.push_back(threadMilliseconds() - start);
    };
    engine::Random::fixSeed(number);
    enterLevel(tick, number);
    ComputerPlayer player(timedTick, ComputerPlayer::Style::Careful, number);
    player.waitForTurn();
    frames.clear();
    player.playToEnd();
    player.waitForDialog();
    return frames;
}

/// A game repeats exactly, so the least time of each frame leaves out what other processes did to it.
Frames steadyFramesOf(const Tick& tick, int number) {
    // The first game may bring a tutorial, and reads the level's files.
    timeGame(tick, number);
    Frames least = timeGame(tick, number);
    for (int run = 1; run < kRunsOfAGame; ++run) {
        const Frames again = timeGame(tick, number);
        least.resize(std::min(least.size(), again.size()));
        std::ranges::transform(least, again, least.begin(), std::ranges::min);
    }
    return least;
}

/// The time is that of the busiest frame of play in any level; the frame of the closing dialog is counted apart.
void busiestFrame(benchmark::State& state) {
    static auto* app = new support::ScriptedApp(benchOptions());
    settleForSampleAds();
    Frames all;
    double busiest = 0, closing = 0, megabytes = 0;
    for (auto _ : state) {
        for (int number = 1; number <= MMapData::getInstance()->getMaxLevel(); ++number) {
            Frames frames = steadyFramesOf(app->ticker(), number);
            closing = std::max(closing, frames.back());
            frames.pop_back();
            if (const double most = std::ranges::max(frames); most > busiest) {
                busiest = most;
                state.counters["level"] = number;
            }
            all.insert(all.end(), frames.begin(), frames.end());
            standin::Server::getInstance()->forgetRequests(); // A real server's memory is not the game's.
            megabytes = std::max(megabytes, ownMegabytes());
        }
        state.SetIterationTime(busiest / 1e3);
    }
    std::ranges::sort(all);
    state.counters["mean_ms"] = std::reduce(all.begin(), all.end()) / all.size();
    state.counters["p99.9_ms"] = all[all.size() * 999 / 1000];
    state.counters["closing_ms"] = closing;
    state.counters["memory_MB"] = megabytes;
}
BENCHMARK(busiestFrame)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
