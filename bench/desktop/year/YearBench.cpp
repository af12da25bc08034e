/*
 * Plays a simulated year through the statistics and ad reports, then sets the size of the
 * resulting sync data beside its limit. The two counters are the result that matters, and they are
 * read after the last half day.
 */
#include "desktop/server/Server.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "tests/support/desktop/ScriptedApp.h"
#include "tests/support/gorvan_sdk/Impressions.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

/// Two minutes, with two banners and an interstitial.
void playLevel(desktop::App& app, Random& chance) {
    constexpr int kLevelType = 3;
    // Stays within the 60 levels that snapshotAfterAYear passes beforehand.
    const int level = chance.between(1, 60);
    GorvanLevelStatistics::getInstance()->levelStart_statistics(kLevelType, level);
    for (int banner = 0; banner < 2; ++banner) {
        app.tick(60);
        support::recordImpression("admob_banner_1", ad::AdType_Banner_Admob, chance.range(0.1f, 1));
    }
    GorvanLevelStatistics::getInstance()->levelFinish_statistics(kLevelType, level, 20, 9000, 2, 0, 0, "");
    support::recordImpression("admob_inter_1", ad::AdType_Interstitial_Admob, chance.range(2, 30));
}

/// What the cloud save would have to carry after a year of twenty levels a day, with every service on.
void snapshotAfterAYear(benchmark::State& state) {
    desktop::App app({.hasServices = true}, desktop::App::Mode::Scripted);
    standin::Server::getInstance()->setObserver({});
    app.launch();
    desktop::passLevels(60, 3);
    // A fixed seed repeats the same levels and prices, so sizes can be compared between runs.
    Random chance(1);
    for (auto _ : state) {
        for (int halfDay = 0; halfDay < 2 * 365; ++halfDay) {
            const double start = Clock::monotonicSeconds();
            for (int level = 0; level < 10; ++level)
                playLevel(app, chance);
            app.enterBackground();
            // Skips what is left of the twelve hours, while the app is in the background: after
            // 1200 s of play, 42000 s.
            Clock::advance(start + 12 * 3600 - Clock::monotonicSeconds());
            app.enterForeground();
            // Otherwise the requests of the whole year would pile up in memory.
            standin::Server::getInstance()->forgetRequests();
        }
    }
    using GorvanSDK::ProgressSyncManager;
    state.counters["snapshot_KiB"] = static_cast<double>(ProgressSyncManager::getInstance()->getSyncDataSize()) / 1024;
    state.counters["limit_KiB"] = ProgressSyncManager::kMostBytes / 1024.0;
}
// A second iteration would add another year to the same app.
BENCHMARK(snapshotAfterAYear)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
