#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <benchmark/benchmark.h>

namespace {

/// A level's end with all base properties, to the Java side and into the open event log. The uploads between the
/// events are not counted.
void analyticsEvent(benchmark::State& state) {
    static auto* phone = new support::Phone;
    support::Phone::configure("KivGoolgLog", "type", "logging_all");
    standin::Server& server = support::connectToStandInServer();
    auto* front = kivAnalytics::KivGoogleAnalytics::getInstance();
    int level = 0;
    for (auto _ : state) {
        front->onLevelEnd(++level, kivAnalytics::KivGoogleAnalytics::kLevelWin, 95, 12);
        if (level % 20 == 0) {
            state.PauseTiming();
            support::tick(5);
            phone->java.forgetCalls();
            server.forgetRequests();
            state.ResumeTiming();
        }
    }
}

BENCHMARK(analyticsEvent)->Unit(benchmark::kMicrosecond)->Iterations(10'000);

} // namespace
