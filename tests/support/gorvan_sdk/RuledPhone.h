#pragma once

#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

namespace support {

/// A phone in the United States on which the ad rules and the strategies are used alone, with their events switched on.
struct RuledPhone : testing::Test, Phone {
    RuledPhone() {
        assets.write("sdk_event.json", R"({"activated": {"UpdateAdRuleGroups": true, "Algorithm_Error_RC": true,
            "Algorithm_Error_DC": true, "Ad_Request_Analytics_Grouping": true, "Ad_Request_Analytics_Combination": true}})");
        gorvan::Setting<std::string>{"awu_2oi2_ci1"}.set("US");
        gorvan::PlatformValue<int>{"Kiv_Ad_Static_forever"}.set(2);
    }

    ad::AdRule& loadRules(const std::string& file) const {
        assets.write("ad_rule.json", file);
        ad::AdRule::getInstance()->init();
        return *ad::AdRule::getInstance();
    }

    /// A file of one rule set, which always applies.
    ad::AdRule& loadRuleSet(const std::string& ruleSet, const std::string& global = "{}") const {
        return loadRules(R"({"version": "1", "groups": [{"name": "all", "ruleSets": ["r"], "condition": {}}],)"
                         R"("global_config": )" +
                         global + R"(, "ruleSet": {"r": )" + ruleSet + "}}");
    }

    /// Puts shows of these worths into the history, a second apart.
    static void record(ad::AdShowType format, const std::vector<float>& worths) {
        ad::AdWorthStatistic::getInstance()->insertValueToMap("shown", {"shown", format, ad::AdType_Unknown, "admob"});
        for (const float worth : worths) {
            engine::Clock::advance(1);
            GorvanAdStatistics::getInstance()->recordAdShow("shown", false, worth);
        }
    }

    /// That property of each event of the name.
    std::vector<std::string> reported(const std::string& event, const std::string& property) const {
        std::vector<std::string> values;
        for (const engine::Json& properties : analyticsEvents(*this, event))
            values.push_back(properties["kivctm_" + property].asString());
        return values;
    }

    /// The keys "0", "1" and so on.
    static ad::PreloadStrategy::AdKeys layers(int count) {
        ad::PreloadStrategy::AdKeys keys;
        for (int layer = 0; layer < count; ++layer)
            keys.push_back(std::to_string(layer));
        return keys;
    }

    /// The layers that one pass requests when those up to `highestFilling` fill; -1 stands for the empty key.
    static std::vector<int> pass(ad::PreloadStrategy& strategy, int highestFilling, float startPrice = 0) {
        constexpr std::size_t kEndless = 1000;
        std::vector<int> requested;
        strategy.saveDataBeforeStart();
        strategy.start(startPrice);
        while (strategy.hasNext() && requested.size() < kEndless) {
            const std::string key = strategy.getCurrentAdKey();
            requested.push_back(key.empty() ? -1 : std::stoi(key));
            if (!key.empty() && requested.back() <= highestFilling)
                strategy.onAdPreloadSuccess(key);
            else
                strategy.onAdPreloadFailed(key);
        }
        EXPECT_FALSE(strategy.hasNext()) << "the pass does not end";
        return requested;
    }
};

} // namespace support
