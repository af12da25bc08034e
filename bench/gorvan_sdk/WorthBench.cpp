/*
 * Measures what many conditional events cost the SDK, once for a step of the game and once for an
 * ad impression. Both benchmarks share one phone, which the first call sets up with a written
 * event file and a hundred recorded impressions.
 */
#include "engine/base/Strings.h"
#include "java/standin/MethodTable.h"
#include "tests/support/gorvan_sdk/Impressions.h"
#include "tests/support/gorvan_sdk/Phone.h"

#include <benchmark/benchmark.h>

namespace {

/// The SDK with 200 events on 20 worth keys and 100 ad ids that have been shown. Only its last condition keeps an event
/// from being sent, and every tenth asks the database.
void startWithManyEvents() {
    // The SDK starts once in a process, while a benchmark function may be called more than once.
    // Later calls keep the phone of the first, with all that has been recorded on it.
    static support::Phone* phone = nullptr;
    if (phone)
        return;
    phone = new support::Phone;
    java::MethodTable::getInstance()->setCallListener({});
    const char* query = R"("avgInterEcpm":{"count":20,"relp":"GT","value":0},)";
    std::string events;
    // Every event but the first brings its own comma. Number 30, for example, has the query and
    // worth key 10.
    for (int number = 0; number < 200; ++number)
        events += engine::format(R"(%s"%d":{"sendPlatform":{},"conditions":{%s"hasBeenSent":{"value":false},
            "maxLevel":{"relp":"LT","value":50},"todayInRange":{"start":0,"end":7},"totalLoginDay":{"relp":"GE","value":0},
            "worthInterval":{"key":%d,"relp":"GE","value":1e9}}})",
                                 number ? "," : "", number, number % 10 ? "" : query, number % 20);
    phone->assets.write("ad_worth_event.json", R"({"events":{)" + events + "}}");
    phone->startSdk();
    for (int id = 0; id < 100; ++id)
        support::recordImpression("unit" + std::to_string(id), ad::AdType_Interstitial_Admob, 1.1f, id);
}

void worthTick(benchmark::State& state) {
    startWithManyEvents();
    for (auto _ : state)
        support::step(3);
}

void worthImpression(benchmark::State& state) {
    startWithManyEvents();
    for (auto _ : state)
        support::recordImpression("unit7", ad::AdType_Interstitial_Admob, 1.1f);
}

} // namespace

BENCHMARK(worthTick)->Unit(benchmark::kMillisecond)->Iterations(2000);
BENCHMARK(worthImpression)->Unit(benchmark::kMillisecond)->Iterations(2000);
