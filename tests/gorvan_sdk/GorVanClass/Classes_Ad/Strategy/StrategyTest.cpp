/*
 * Checks which ad layers the preload strategies ask for, in what order, and what they report about
 * it. Most tests build a strategy over numbered ad keys, load a rule set if the strategy reads
 * one, and let pass() answer the requests: layers up to a given highest one fill, and -1 lets none
 * fill. Higher layers are worth more, so the order of requests shows how a strategy searches for a
 * good price. Country tables and bid identifiers are tested on their own. The last test runs
 * strategies through the started SDK and also checks when the Java calls are made.
 */
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/CountryPriceUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/GBidRequestIdentifierGenerator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyReduce.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "java/standin/AdNetwork.h"
#include "tests/support/gorvan_sdk/RuledPhone.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace ad {
namespace {

using enum AdShowType;
using Layers = std::vector<int>;

struct Strategies : support::RuledPhone {
    /// Layer n is worth n + 1.
    static RefPtr<PreloadStrategy> make(const char* name, int count, AdShowType format = Video) {
        // The price depends on the layer alone, so calling make() again with another count in the
        // same test never contradicts the prices reported before.
        for (int layer = 0; layer < count; ++layer)
            AdWorthUtils::getInstance()->gotRealEcpm(std::to_string(layer), static_cast<float>(layer + 1));
        return PreloadStrategy::createNamed(name, format, "admob", layers(count));
    }
};

// Static starts in the middle, at (count - 1) / 2, and moves one layer at a time: up while layers
// fill, down while they fail, until the result changes or the layers end. With 5 layers of which 0
// to 2 fill, it asks for 2, which fills, then for 3, which fails, and stops.
TEST_F(Strategies, StaticAndBinaryWalkTheLayers) {
    // Binary halves the interval between the lowest and the highest layer until no new midpoint is
    // left. With 12 layers of which 0 to 6 fill, 0 and 11 give 5, which fills; 5 and 11 give 8,
    // which fails; 5 and 8 give 6, and 6 and 8 give 7. A single layer leaves no interval, so
    // nothing is requested.
    const struct {
        const char* name;
        int count, highestFilling;
        Layers requested;
    } cases[] = {
        {"Static", 0, 9, {}},      {"Static", 1, 9, {0}},           {"Static", 5, 9, {2, 3, 4}},
        {"Static", 5, 2, {2, 3}},  {"Static", 5, 1, {2, 1}},        {"Static", 6, -1, {2, 1, 0}},
        {"Binary", 1, 9, {}},      {"Binary", 2, 9, {0}},           {"Binary", 5, 9, {2, 3}},
        {"Binary", 5, -1, {2, 1}}, {"Binary", 12, 6, {5, 8, 6, 7}},
    };
    for (const auto& [name, count, highestFilling, requested] : cases) {
        const auto strategy = make(name, count);
        // The second round shows that a finished pass leaves no position behind in the strategy.
        for (int again = 0; again < 2; ++again)
            EXPECT_EQ(pass(*strategy, highestFilling), requested) << name << count << " up to " << highestFilling;
    }
    // Names are matched with their case, and an unknown one gives null instead of some default
    // strategy.
    EXPECT_EQ(make("static", 3), nullptr);

    // Key "0" stands at two places, so a walk that finds its position by key can go round between
    // "0" and "1". A plain descent from the middle, index 3, would take four requests; the pass is
    // expected to end after seven, one for each place in the list.
    const PreloadStrategy::AdKeys ring{"0", "1", "0", "3", "4", "5", "6"};
    EXPECT_EQ(pass(*PreloadStrategy::createNamed("Static", Video, "admob", ring), -1).size(), ring.size());
}

// A pass goes down from the start layer by the step until a layer fills. In these rows only a
// banner of the admob pool climbs when its start fills: from 2 by 3, with 0 to 6 filling, it asks
// for 2, 5 and 8 and ends because 8 fails. If its start fails, it descends like the others, as
// from 8 to 5.
TEST_F(Strategies, ReduceDescendsAndOnlyAdMobsBannersClimb) {
    const struct {
        AdShowType format;
        const char* pool;
        // A start of 0 means the top layer, a start beyond the end is brought back to the top, and
        // a step of 0 works as 1. The last step down is cut short at layer 0, so 8, 5, 2 is
        // followed by 0.
        int step, start, highestFilling;
        // The -1 in one row is a request beyond the end: from 2 by 4 the climb reaches 6 and then
        // 10, but ten layers end at 9.
        Layers requested;
    } cases[] = {
        {Video, "admob", 3, 0, -1, {9, 6, 3, 0}}, {Video, "admob", 3, 8, -1, {8, 5, 2, 0}},
        {Video, "admob", 3, 99, 6, {9, 6}},       {Video, "admob", 0, 2, -1, {2, 1, 0}},
        {Video, "admob", 3, 2, 9, {2}},           {Banner, "unity", 3, 2, 9, {2}},
        {Banner, "admob", 3, 2, 6, {2, 5, 8}},    {Banner, "admob", 4, 2, 9, {2, 6, -1}},
        {Banner, "admob", 3, 8, 6, {8, 5}},
    };
    for (const auto& [format, pool, step, start, highestFilling, requested] : cases)
        EXPECT_EQ(pass(*makeRef<PreloadStrategyReduce>(format, pool, layers(10), step, start), highestFilling),
                  requested)
            << pool << " from " << start << " by " << step;
}

// Rule values count layers from 1 and requests from 0, so a value of 5 asks for layer 4. The
// values are tried in the order listed until one fills. A pass without a request reports nothing,
// which is why four passes leave two entries for each property.
TEST_F(Strategies, GroupingRequestsWhatTheRulesNameUntilOneFills) {
    const std::string event = "Ad_Request_Analytics_Grouping";
    const std::string group =
        R"("SetUserGroup": {"adShowType": ["VIDEO"], "groups": [{"group": "g", "ecpm": 0, "value": [5, 3, 1]}]})";
    const auto strategy = make("Grouping", 5);
    // The first three shows have a maximum of 4 and the whole history one of 9, which keeps the
    // two reported maxima apart.
    record(Video, {2, 4, 3, 9});

    loadRuleSet("{}");
    EXPECT_THAT(pass(*strategy, 9), IsEmpty());
    // Values that name none of the five layers are passed over, here 0, 9, a word and a number too
    // large for an int. What is left is 2, which is layer 1.
    loadRuleSet(R"({"SetPiece": {"value": ["0", 9, "x", "99999999999", 2]}})");
    EXPECT_THAT(pass(*strategy, -1), ElementsAre(1));
    loadRuleSet("{" + group + "}");
    EXPECT_THAT(pass(*strategy, 2), ElementsAre(4, 2));
    // An empty SetPiece still goes before the user group, so the group's layers are not tried.
    loadRuleSet(R"({"SetPiece": {"value": []}, )" + group + "}");
    EXPECT_THAT(pass(*strategy, 9), IsEmpty());

    // The layers are reported as the rule writes them, unusable values included, and the ad keys
    // as they were requested. The group's value 1 is absent because layer 2 had already filled.
    EXPECT_THAT(reported(event, "involved_layers"), ElementsAre("0,9,x,99999999999,2", "5,3"));
    EXPECT_THAT(reported(event, "involved_ad_keys"), ElementsAre("1", "4,2"));
    EXPECT_THAT(reported(event, "request_result"), ElementsAre("failed", "success"));
    EXPECT_THAT(reported(event, "user_group"), ElementsAre("null", "g"));
    // The last request of the first pass was layer 1, worth 2, and that of the second was layer 2,
    // worth 3.
    EXPECT_THAT(reported(event, "last_request_real_ecpm"), ElementsAre("2.000000", "3.000000"));
    for (const auto& [property, value] : std::map<std::string, std::string>{{"show_count", "4"},
                                                                            {"country", "US"},
                                                                            {"top_three_max_ecpm", "4.000000"},
                                                                            {"history_max_ecpm", "9.000000"},
                                                                            {"ad_show_type", "VIDEO"},
                                                                            {"platform", "admob"},
                                                                            {"active_day", "1"}})
        EXPECT_THAT(reported(event, property), testing::Each(value)) << property;
}

// Stages run in order and hand on what they found: a reduce stage leaves the layer that filled and
// the last one that failed, and a binary stage can take these as its bounds. Bounds written as
// numbers count from 0, while the reported layers count from 1.
TEST_F(Strategies, CombinationRunsItsStagesFromWhatIsKnownOfTheUser) {
    // No layer is worth exactly 7.5, so a start at this price is rounded up to layer 7, worth 8.
    assets.write("Country_75ecpm_video.json", R"([{"system_country": "US", "真实p75_ecpm": 7.5}])");
    record(Video, {3});
    // The day between the shows makes today differ from the whole history. The first three shows
    // ever are 3, 2 and 1, with a maximum of 3; the first three of today are 2, 1 and 5, with a
    // maximum of 5.
    Clock::advance(86'400);
    record(Video, {2, 1, 5, 6});
    GorvanUserData::getInstance()->setLastAdPreloadSuccessEcpm(Video, 7);
    const auto strategy = make("Combination", 12);

    // The start names a price, and the adjustment changes it before a layer is chosen. 3
    // multiplied by 1.6 is 4.8, which gives layer 4, worth 5. Without an operation the value is
    // added, so 5 + 2 = 7 gives layer 6. With an unknown name the twelve layers are entered at 10.
    const auto reduce = [](const std::string& from, const std::string& adjustment = "{}") {
        return R"({"subStrategy": "reduce", "step_reduce": 3, "start_layer": ")" + from + R"(", "layer_adjustment": )" +
               adjustment + "}";
    };
    // As the first stage, the bounds 2 and 5 give 3, 4 and 5 when all of them fill. After another
    // stage, even one that requested nothing, the same bounds give only 3 and 4.
    const auto binary = [](const std::string& bottom, const std::string& top) {
        return R"({"subStrategy": "binary", "bottom": ")" + bottom + R"(", "top": ")" + top + R"("})";
    };
    // With 0 to 6 filling, reduce asks for 7, which fails, and 4, which fills, and binary then
    // tries 5 and 6 between them. If 7 fills at once, no failed layer bounds the search and it
    // goes on upwards with 9 and 10. If nothing fills, binary has no lower bound and adds no
    // request.
    const std::string narrowing =
        reduce("country_start_price") + "," + binary("reduce_success_layer", "last_fail_reduce_layer");
    const struct {
        std::string stages;
        int highestFilling;
        Layers requested;
        // Holds the layers, a status for each request and the final result. That result follows
        // the last request, so a pass in which layer 4 filled and 5 then failed reports a failure.
        // An unknown bound still sends an event with empty lists, while an unknown stage or none
        // at all sends no event.
        std::string report;
    } cases[] = {
        {narrowing, 6, {7, 4, 5, 6}, "8,5,6,7 0,1,1,1 success"},
        {narrowing, 4, {7, 4, 5}, "8,5,6 0,1,0 failed"},
        {narrowing, 11, {7, 9, 10}, "8,10,11 1,1,1 success"},
        {narrowing, -1, {7, 4, 1, 0}, "8,5,2,1 0,0,0,0 failed"},
        {reduce("abc"), 11, {10}, "11 1 success"},
        {reduce("history_first_three_max_ecpm", R"({"operation": "multiply", "value": 1.6})"), 11, {4}, "5 1 success"},
        {reduce("today_first_three_max_ecpm", R"({"value": 2})"), 11, {6}, "7 1 success"},
        {reduce("abc", R"({"operation": "fixed", "value": -2})"), 11, {11}, "12 1 success"},
        {binary("2", "5"), 11, {3, 4, 5}, "4,5,6 1,1,1 success"},
        {binary("5", "5") + "," + binary("2", "5"), 11, {3, 4}, "4,5 1,1 success"},
        {binary("last_success_max_layer", ""), -1, {8, 6}, "9,7 0,0 failed"},
        {binary("what", "3"), 11, {}, "  success"},
        {R"({"subStrategy": "other"})", 11, {}, ""},
        {"", 11, {}, ""},
    };
    const std::string event = "Ad_Request_Analytics_Combination";
    for (const auto& [stages, highestFilling, requested, report] : cases) {
        loadRuleSet(R"({"CombinationStrategy": [)" + stages + "]}");
        // Without this, reported() would find the events of earlier cases too and their values
        // would run into this report.
        java.forgetCalls();
        EXPECT_EQ(pass(*strategy, highestFilling), requested) << stages;
        std::string sent;
        for (const char* property : {"involved_layers", "involved_layer_status", "final_request_result"})
            for (const std::string& value : reported(event, property))
                sent += " " + value;
        // Takes off the leading space. If no event was sent the string is empty, and erasing from
        // position 0 leaves it so.
        EXPECT_EQ(sent.erase(0, 1), report) << stages;
    }
}

TEST_F(Strategies, EachFormatRunsTheCombinationOfItsOwnNamespace) {
    const std::tuple<AdShowType, std::string, int> cases[] = {
        {Banner, "combination_strategy_banner", 2},
        {Interstitial, "combination_strategy_interstitial", 4},
        {Video, "combination_strategy_video", 6},
    };
    Json::Object ruleSets;
    Json::Array groups;
    // A first binary stage over two neighbouring layers asks for both when they fill, so the pair
    // that comes back tells which namespace was used.
    const auto addGroup = [&](const std::string& space, int layer) {
        const Json stage = Json::Object{
            {"subStrategy", "binary"}, {"bottom", std::to_string(layer)}, {"top", std::to_string(layer + 1)}};
        ruleSets[space] = Json::Object{{"CombinationStrategy", Json::Array{stage}}};
        groups.push_back(Json::Object{{"name", space}, {"namespace", space}, {"ruleSets", Json::Array{space}}});
    };
    // This group stands first and belongs to no format. A format that took it instead of its own
    // would ask for layers 0 and 1.
    addGroup("another", 0);
    for (const auto& [format, space, layer] : cases)
        addGroup(space, layer);
    loadRules(Json(Json::Object{
                       {"version", "1"}, {"global_config", Json::Object()}, {"groups", groups}, {"ruleSet", ruleSets}})
                  .dump());
    for (const auto& [format, space, layer] : cases)
        EXPECT_THAT(pass(*make("Combination", 12, format), 11), ElementsAre(layer, layer + 1)) << space;
}

TEST_F(Strategies, CountryTablesKeepWhatABrokenFileCannotReplace) {
    assets.write("Country_75ecpm_banner.json",
                 R"([{"system_country": "US"}, 5, {"system_country": "DE", "v1": 2, "真实p75_ecpm": 3}])");
    // The usable table has to be read before the next line overwrites the file. The reload then
    // meets an object where an array is expected and keeps the prices it had.
    auto* prices = CountryPriceUtils::getInstance();
    assets.write("Country_75ecpm_banner.json", "{}");
    prices->reloadConfig();
    // An entry without a price counts as 0, and the bare 5 beside it does not stop DE from being
    // read.
    EXPECT_EQ(prices->getCountryRealP75Ecpm("US", Banner), 0);
    EXPECT_EQ(prices->getCountryRealP75Ecpm("DE", Banner), 3);
    EXPECT_EQ(prices->getCountryPrice("DE", Banner), 2);
    // Country codes are matched with their case, and an unknown one is priced at 10.
    EXPECT_EQ(prices->getCountryPrice("de", Banner), 10);
}

TEST_F(Strategies, ABidsIdentifierIsHandedOutOnce) {
    const std::string identifier = GBidRequestIdentifierGenerator::generateIdentifier(Video);
    EXPECT_THAT(identifier, testing::MatchesRegex(".{50}1750075200[0-9]{3}video[a-z0-9]{4}"));
    // Asking for a format without an identifier gives an empty string and leaves the video's
    // alone. The first request for the video uses its identifier up, so the order of these three
    // checks matters.
    EXPECT_EQ(GBidRequestIdentifierGenerator::getPoolIDentifier(Banner), "");
    EXPECT_EQ(GBidRequestIdentifierGenerator::getPoolIDentifier(Video), identifier);
    EXPECT_EQ(GBidRequestIdentifierGenerator::getPoolIDentifier(Video), "");
}

struct Cycle {
    const char* strategy;
    /// 0 without dynamic pricing.
    int algorithm;
    Layers requested;
};

struct StrategyCycle : support::RuledPhone, testing::WithParamInterface<Cycle> {};

/// Twelve interstitials, of which those up to layer 6 fill; the network answers after a second.
TEST_P(StrategyCycle, ReachesJavaInItsOrderAndOnTime) {
    configure("ad_init", "use_dy_pricing", GetParam().algorithm ? "true" : "false");
    const Json none = Json::parse(R"({"pools": {}, "pages": {"banner": {"ctrl": {}, "pools": []}}})");
    const Json pool = Json::Object{{"preload_strategy", GetParam().strategy}, {"ad_unit_list", layers(12)}};
    Json::Object config = Json::parse(FileUtils::getInstance()->readText("ad.json")).asObject();
    Json::Object ads = config["ad"].asObject();
    // Without pools for the other two formats, no banner or video request can mix with the
    // recorded ones.
    ads["banners"] = ads["videos"] = none;
    ads["interstitials"] = Json::Object{{"pools", Json::Object{{"admob", pool}}}, {"pages", Json::Object{}}};
    config["ad"] = ads;
    assets.write("ad.json", Json(config).dump());
    // One rule set serves two strategies. Grouping reads 12, 9 and 4 as layers 11, 8 and 3 and
    // stops at 3, the first that fills. Combination goes down by threes through 10, 7 and 4 and
    // then tries 5 and 6 between the last two.
    loadRuleSet(R"({"SetPiece": {"value": [12, 9, 4, 1]}, "CombinationStrategy": [
        {"subStrategy": "reduce", "step_reduce": 3}, {"subStrategy": "binary", "bottom": "reduce_success_layer",
         "top": "last_fail_reduce_layer"}]})");
    gorvan::Setting<int>{"KivDypricingAlgoType"}.set(GetParam().algorithm);
    gorvan::Setting<int>{"KivDypricingAlgoRunType"}.set(2);

    auto* network = java::AdNetwork::getInstance();
    for (int layer = 0; layer < 12; ++layer)
        network->set(std::to_string(layer), {.fills = layer <= 6, .delay = 1});
    Layers requested;
    std::vector<double> times;
    // Notes the key and the time of a request and passes it to the fake network, whose answer lets
    // the strategy choose its next layer.
    java.answerBy("preload", [&](const java::Arguments& call) {
        const auto id = call[0].as<std::string>();
        requested.push_back(std::stoi(id));
        times.push_back(Clock::wallSeconds() - support::kSomeNoon);
        network->load(id);
        return java::JavaValue();
    });
    startSdk();
    // The latest expected call comes at 15 + 5 + 0.6 + 2 * 1.6 = 23.8 s, so the run is long enough
    // to reveal a request too many.
    support::runFor(40);
    EXPECT_EQ(requested, GetParam().requested);
    // A first run with dynamic pricing waits 15 s for news. The cycle begins after 5 s, and each call waits 0.6 s.
    double due = (GetParam().algorithm ? 15 : 0) + 5 + 0.6;
    for (const double time : times) {
        EXPECT_NEAR(time, due, 0.15);
        // Counts on from the measured time, not the expected one, so that small delays do not add
        // up: one second for the answer and 0.6 s for the next call's wait.
        due = time + 1 + 0.6;
    }
    EXPECT_THAT(reported("Algorithm_Error_RC", "error"), IsEmpty());
}

// The algorithm is part of the test name because Dynamic appears twice and names within a suite
// must differ.
INSTANTIATE_TEST_SUITE_P(, StrategyCycle,
                         testing::Values(Cycle{"Static", 0, {5, 6, 7}}, Cycle{"Binary", 0, {5, 8, 6, 7}},
                                         Cycle{"Grouping", 0, {11, 8, 3}}, Cycle{"Combination", 0, {10, 7, 4, 5, 6}},
                                         Cycle{"Dynamic", 1, {3, 5}}, Cycle{"Dynamic", 2, {7, 5, 6}}),
                         [](const auto& test) { return test.param.strategy + std::to_string(test.param.algorithm); });

} // namespace
} // namespace ad
