/*
 * Measures two costs of the ad code on a simulated phone: choosing and showing an interstitial,
 * and a scheduler step with all units loaded. Both benchmarks share the phone from loadedPhone, so
 * its state carries over, and adShowDecision has to end each show before it asks for the next.
 */
#include "engine/base/Scheduler.h"
#include "engine/base/Strings.h"
#include "tests/support/gorvan_sdk/AdPhone.h"

#include <benchmark/benchmark.h>

namespace {

/// Fifty groups in ten namespaces, most of whose conditions must be looked at in vain, and each with a bound.
std::string fiftyRules() {
    constexpr std::array kConditions{"max_level_id", "inter_show_count", "launch_count", "play_time_sec", "login_day"};
    std::string groups;
    // Group 17, for example, lands in namespace n3 with priority 2 and asks for a launch_count of
    // at least 200000. Only the first group of each namespace has a threshold of 0.
    for (int i = 0; i < 50; ++i)
        groups += engine::format(R"(%s{"name": "g%d", "namespace": "n%d", "priority": %d, "ruleSets": ["bound"],
                                     "condition": {"type": "%s", "operator": "GE", "value": %d}})",
                                 i > 0 ? "," : "", i, i / 5, i % 5, kConditions[i % 5], i % 5 * 100000);
    return R"({"version": "1", "global_config": {}, "groups": [)" + groups + R"(], "ruleSet": {"bound": {"BoundPrice": [
        {"type": "ActiveDayFix", "target": {"adShowType": "INTERSTITIAL"}, "value": [{"activeDay": 0, "bound": 1}]}]}}})";
}

/// A hundred interstitial units in five pools, all loaded.
support::AdPhone& loadedPhone() {
    // Built on the first call and kept, since the library may run a benchmark function several
    // times.
    static auto* phone = [] {
        auto* made = new support::AdPhone;
        std::vector<std::string> ids;
        for (const std::string pool : {"admob", "unity", "fyber", "verve", "pangle"}) {
            support::AdPhone::Units units;
            for (int layer = 1; layer <= 20; ++layer)
                units.emplace_back(ids.emplace_back(pool + "_interstitial_" + std::to_string(layer)), layer);
            made->addPool("interstitials", pool, units, "Static", "Manual");
        }
        // Rules and network behaviour are set before the start; the units are reported as loaded
        // after it.
        made->assets.write("ad_rule.json", fiftyRules());
        made->network.setDefault({.silent = true});
        made->startAndLoad();
        for (const std::string& id : ids)
            made->report("nativeOnAdLoaded", {id});
        return made;
    }();
    return *phone;
}

/// From the game's request to the call into Java: rules, conditions, counters and the choice of the unit.
void adShowDecision(benchmark::State& state) {
    support::AdPhone& phone = loadedPhone();
    for (auto _ : state) {
        phone.interstitials().show("After", [] {});
        // The check and the clean-up below stay out of the measured time.
        state.PauseTiming();
        if (phone.java.calls("show").size() != 1)
            state.SkipWithError("no ad was shown");
        // Ends this show, and forgetting the calls lets the next check count from zero again.
        phone.interstitials().onIntersitialAdShowFailed("");
        phone.java.forgetCalls();
        state.ResumeTiming();
    }
}

void adIdleFrame(benchmark::State& state) {
    loadedPhone();
    for (auto _ : state)
        engine::Scheduler::getInstance()->update(support::frameTime);
}

BENCHMARK(adShowDecision)->Unit(benchmark::kMicrosecond);
// The fixed count makes each run cover the same stretch of scheduler time, so that rare timers
// weigh the same.
BENCHMARK(adIdleFrame)->Unit(benchmark::kMicrosecond)->Iterations(100'000);

} // namespace
