/*
 * Exercises how price floors are chosen for an ad pool, from the listing of candidate floors up to
 * a running SDK. Files written to the assets are loaded by initConfigFile, an algorithm turns them
 * and the user's history into ascending floors, and a strategy walks those floors, going up after
 * a fill and down after a miss. A pass returns the layers it asked for; the floors, features and
 * history behind it are read back from the strategy's request record, and failures from the
 * reported events. Files and static settings therefore have to be in place before a strategy is
 * built, and a file changed later has to be loaded again.
 */
#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/ADSAIterator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoDataCollection.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoReleaseCandidate.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "java/standin/RemoteConfig.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/RuledPhone.h"

#include <dlfcn.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace ad {
namespace {

using enum AdShowType;
using Layers = std::vector<int>;

// What the algorithms return when they can't work out floors of their own. The values are layer
// indexes, and the last three lie beyond a pool of twelve layers, so a walk over them also shows
// how requests are capped.
const Layers kFallback{4, 6, 8, 10, 15, 21, 27};
const std::string kModel = "dynamic_ad/xgb_inter_admob.txt";

struct DynamicPricing : support::RuledPhone {
    static StrategyConfigUtils& config() { return *StrategyConfigUtils::getInstance(); }
    static std::string read(const std::string& name) { return FileUtils::getInstance()->readText(name); }

    static RefPtr<PreloadStrategy> make(AdShowType format, const std::string& pool = "admob") {
        // Loads the configuration files as they are now, so a test has to write its own files
        // before it calls make. The pool then has layers 0 to 11.
        config().initConfigFile();
        return PreloadStrategy::createNamed("Dynamic", format, pool, layers(12));
    }

    // Returns the record of the strategy's latest pass. Its floors are the ones the algorithm
    // chose, which can differ from the layers asked for: a floor of 15 stays 15 here, while the
    // request goes to layer 11.
    static RequestInfo recordOf(const PreloadStrategy& strategy) {
        RequestInfo info;
        strategy.makeRequestEndInfo(info);
        return info;
    }
};

// Takes the iterator by value, so a temporary can be passed and run to its end.
std::vector<Layers> candidatesOf(ADSAIterator iterator) {
    std::vector<Layers> all;
    while (iterator.hasNext())
        all.push_back(iterator.getNextVector());
    return all;
}

TEST_F(DynamicPricing, CandidatesAreListedOrDrawn) {
    // Six layers can't hold seven floors, so the one candidate is the whole range.
    EXPECT_THAT(candidatesOf({0, 5, 7, 1000}), ElementsAre(Layers{0, 1, 2, 3, 4, 5}));
    // A range whose low end is above its high end still gives one candidate, an empty one, so a
    // caller gets a vector from it in either case.
    EXPECT_THAT(candidatesOf({4, 2, 7, 1000}), ElementsAre(Layers{}));
    // Floors are kept at least two layers apart where the range has room for that. Seven such
    // floors span 2 * 6 + 1 = 13 layers, so 0 to 12 leaves exactly one choice.
    EXPECT_THAT(candidatesOf({0, 12, 7, 1000}), ElementsAre(Layers{0, 2, 4, 6, 8, 10, 12}));
    EXPECT_THAT(candidatesOf({3, 6, 2, 1000}), ElementsAre(Layers{3, 5}, Layers{3, 6}, Layers{4, 6}));
    // ADSAIterator_1 allows neighbouring floors, which gives 11 choose 7 = 330 candidates. This is
    // below the limit of 1000, so they are listed and not drawn.
    EXPECT_EQ(candidatesOf(ADSAIterator_1(0, 10, 7, 1000)).size(), 330u);

    // Nine layers are too few for gaps of two, so neighbours are allowed here as well: 9 choose 7
    // = 36 candidates, in ascending order and without repeats.
    const auto listed = candidatesOf({0, 8, 7, 1000});
    EXPECT_EQ(std::set(listed.begin(), listed.end()).size(), 36u);
    EXPECT_TRUE(std::ranges::is_sorted(listed));
    EXPECT_EQ(listed.back(), (Layers{2, 3, 4, 5, 6, 7, 8}));

    // Thirty layers have far more than 1000 combinations with either iterator (24 choose 7 =
    // 346104 even with gaps of two), so the candidates are drawn, and exactly as many as the limit
    // says.
    for (const bool spread : {true, false}) {
        const auto drawn = candidatesOf(spread ? ADSAIterator(0, 29, 7, 1000) : ADSAIterator_1(0, 29, 7, 1000));
        ASSERT_EQ(drawn.size(), 1000u);
        int narrowest = 99, highest = 0;
        for (const Layers& floors : drawn) {
            // Floors ascend, so the seventh is the highest of its candidate; at() also fails the
            // test if a drawn candidate is shorter than seven.
            highest = std::max(highest, floors.at(6));
            for (std::size_t i = 1; i < floors.size(); ++i)
                narrowest = std::min(narrowest, floors[i] - floors[i - 1]);
        }
        EXPECT_EQ(narrowest, spread ? 2 : 1);
        EXPECT_EQ(highest, spread ? 29 : 28);
    }
}

TEST_F(DynamicPricing, FloorsAreNormalisedAndWalkedFromTheMiddle) {
    // Repeated floors are pushed up ({5, 5, 5} becomes {5, 6, 7}) and floors above the range are
    // pulled down to its end. In {8, 9, 12} with a top of 9, the 12 becomes 9, which pushes the 9
    // to 8 and the 8 to 7. Four floors in the three layers 2 to 4 lose one. An empty list becomes
    // the fallback, even though that lies outside the given range.
    const struct {
        Layers floors;
        int low, high;
        Layers valid;
    } cases[] = {
        {{5, 5, 5}, 0, 10, {5, 6, 7}},   {{3, 9, 12}, 0, 10, {3, 9, 10}}, {{8, 9, 12}, 0, 9, {7, 8, 9}},
        {{1, 1, 1, 1}, 2, 4, {2, 3, 4}}, {{}, 0, 1, kFallback},
    };
    // The bindings are copies, since _genValidResult changes the vector in place and the table is
    // const.
    for (auto [floors, low, high, valid] : cases) {
        AlgoFloorSearch::_genValidResult(floors, low, high);
        EXPECT_EQ(floors, valid);
    }

    const auto algorithm = makeRef<AlgoDataCollection>(Video, "admob");
    Layers afterFill, afterNone;
    // Positions index the list of floors, not the layers. From the middle, 3, a fill leads to 5
    // and then 6, and a miss leads to 1 and then 0. After a fill, -1 ends the walk; position 0 has
    // nothing below it and stays at 0 after a miss.
    for (int position = 0; position < 7; ++position) {
        afterFill.push_back(algorithm->getNextIndexWithSuccess(position, 7));
        afterNone.push_back(algorithm->getNextIndexWithFailure(position, 7));
    }
    EXPECT_THAT(afterFill, ElementsAre(1, 2, -1, 5, 6, 6, -1));
    EXPECT_THAT(afterNone, ElementsAre(0, 0, 0, 1, 0, 4, 5));
    // The third chance is higher than the second, as a model may well say, yet the result doesn't
    // rise from one layer to the next.
    EXPECT_THAT(AlgoReleaseCandidate::_pdfTransform({0.9, 0.75, 0.85, 0.25}), ElementsAre(0.75, 0.75, 0.5, 0.25));
}

TEST_F(DynamicPricing, TheDistributionOfTheUsersRowPlacesTheFloors) {
    // Layers are ranked by price and not by name: z at 1 is layer 0 and a at 10 is layer 9.
    assets.write("dynamic_ad/config_channel_idx.json",
                 R"({"admob": {"z": 1, "b": 2, "c": 3, "d": 4, "e": 5, "f": 6, "g": 7, "h": 8, "i": 9, "a": 10}})");
    assets.write("dynamic_ad/config_dc.json", R"({"video": {"admob": {"Max_layer": 1, "Parameters": {
        "0": [3.1, 3.2, 3.3, 3.4, 3.5, 3.6, 3.7, 3.8, 3.9, 3.95],
        "1": [5.1, 5.2, 5.3, 5.4, 5.5, 5.6, 5.7, 5.8, 5.9, 5.95],
        "2": [5.1, 5.2, 5.3]}}}})");
    config().initConfigFile();
    const auto algorithm = makeRef<AlgoDataCollection>(Video, "admob");
    // One floor earns most just below where the offers lie.
    EXPECT_THAT(algorithm->getPreloadFloors({.maxFilled = 0}), ElementsAre(2));
    // The row for maxFilled 1 has its offers between 5.1 and 5.95. A floor of 5 lies below them
    // all and earns 5 on each, while a floor of 6 would fill nothing; 5 is the fifth price, hence
    // layer 4.
    EXPECT_THAT(algorithm->getPreloadFloors({.maxFilled = 1}), ElementsAre(4));
    EXPECT_THAT(algorithm->getPreloadFloors({.startPrice = 6.5f, .maxFilled = 0}), ElementsAre(7));
    // Row 2 has three values where the others have ten and lies above Max_layer, row 3 doesn't
    // exist, and -1 can't name a row. These cases start at layer 0 and count as normal, so the
    // next check finds no error.
    for (const int withoutARow : {2, 3, -1})
        EXPECT_THAT(algorithm->getPreloadFloors({.maxFilled = withoutARow}), ElementsAre(0));
    EXPECT_THAT(reported("Algorithm_Error_DC", "error"), IsEmpty());

    // Here the whole section for the format is absent from the file, which, unlike an absent row,
    // is reported and gives the fallback floors.
    EXPECT_EQ(makeRef<AlgoDataCollection>(Banner, "admob")->getPreloadFloors({}), kFallback);
    EXPECT_THAT(reported("Algorithm_Error_DC", "ad_showtype"), ElementsAre("0"));
}

// Eight layers have prices, while the pools have twelve or three, so neither list may be used to
// index the other unchecked.
TEST_F(DynamicPricing, PriceFileAndPoolMayEachLackWhatTheOtherHas) {
    assets.write("dynamic_ad/config_channel_idx.json",
                 R"({"admob": {"a": 1, "b": 2, "c": 3, "d": 4, "e": 5, "f": 6, "g": 7, "h": 8}})");
    assets.write("dynamic_ad/config_dc.json", R"({"video": {"admob": {"Max_layer": 1, "Parameters": {
        "0": [5.1, 5.2, 5.3, 5.4, 5.5, 5.6, 5.7, 5.8, 5.9, 5.95]}}}})");
    config().initConfigFile();
    const auto requestsOf = [this](const std::string& pool, int layerCount) {
        // With -1 nothing fills, so the pass shows the whole way down from the first floor.
        return pass(*PreloadStrategy::createNamed("Dynamic", Video, pool, layers(layerCount)), -1);
    };
    EXPECT_THAT(requestsOf("admob", 12), ElementsAre(4)) << "of the layers that have a price, the best";
    EXPECT_THAT(requestsOf("admob", 3), ElementsAre(2)) << "or the nearest one that the pool has";
    EXPECT_THAT(requestsOf("stranger", 12), ElementsAre(0)) << "without prices, all that fills is as good";
    EXPECT_THAT(reported("Algorithm_Error_DC", "error"), IsEmpty());
    // With no section for videos left, position 3 of the fallback is asked first (10), then
    // position 1 (6), then position 0 (4).
    assets.write("dynamic_ad/config_dc.json", "{}");
    config().initConfigFile();
    EXPECT_THAT(requestsOf("stranger", 12), ElementsAre(10, 6, 4)) << "the fallback floors, from their middle down";
}

TEST_F(DynamicPricing, APoolsHistoryIsKeptAndGivenToTheAlgorithm) {
    const auto first = make(Video);
    // Layers up to 4 fill: 3 does, so the walk goes up to 5, which doesn't, and comes back to 4.
    EXPECT_THAT(pass(*first, 4), ElementsAre(3, 5, 4));
    EXPECT_THAT(recordOf(*first).floors, ElementsAre(0, 1, 2, 3, 4, 5)) << "five layers above the best so far";
    EXPECT_THAT(recordOf(*first).history, ElementsAre(3, 5, 4));
    EXPECT_EQ(config().getMaxFloor(Video), 5);

    // A new strategy object for the same pool has to find what the first one stored, so the
    // history can't live in the object.
    const auto next = make(Video);
    pass(*next, -1);
    // The first pass had two fills and one miss, hence the rate of 2 / 3; the best and the latest
    // fill are both layer 4.
    EXPECT_THAT(recordOf(*next).features, ElementsAre(-1, 0, 1, 1, 2, 2, 1, 4, 4, 2.0f / 3, -1));
    pass(*next, -1);
    // The pass in between added three misses: the count of misses goes from 1 to 4, the rate falls
    // to 2 / 6, and the latest fill becomes -1 while the best stays 4.
    EXPECT_THAT(recordOf(*next).features, ElementsAre(-1, 0, 1, 2, 3, 2, 4, 4, -1, 1.0f / 3, -1));
    // One miss from the first pass and three from each of the two later ones: 1 + 3 + 3 = 7. The
    // pass just made is therefore already counted, although its features were taken before it.
    EXPECT_EQ(gorvan::Setting<int>{"ps_preload_fail_count_admob_2"}.get(), 7);

    // This pool is asked at layer 0 alone, even though layers up to 11 would fill.
    const auto house = make(Interstitial, "gorvan");
    EXPECT_THAT(pass(*house, 11), ElementsAre(0));
    EXPECT_FALSE(house->isNeedSubThread());
}

TEST_F(DynamicPricing, TheTrainedModelAsksMoreOfAUserWhoseAdsFillHigh) {
    const FloorModel model(read(kModel));
    // Two cells of the table that it was trained on.
    EXPECT_NEAR(model.chanceOfFill(std::array<float, 11>{1.79f, 0, 1, 1, 1, 0, 0, 0, -1, 1, 2}), 0.90, 0.07);
    EXPECT_NEAR(model.chanceOfFill(std::array<float, 11>{1.79f, 0, 1, 1, 1, 0, 0, 0, -1, 1, 9}), 0.09, 0.07);

    config().initConfigFile();
    for (const int runType : {1, 2, 3}) {
        const auto algorithm = makeRef<AlgoReleaseCandidate>(Interstitial, "admob", runType);
        const Layers poor = algorithm->getPreloadFloors({0, 1, 3, 2, 12, 14, 20, 2, 1});
        const Layers rich = algorithm->getPreloadFloors({0, 10, 25, 3, 150, 330, 110, 9, 8});
        ASSERT_EQ(poor.size(), 7u);
        ASSERT_EQ(rich.size(), 7u);
        EXPECT_LT(poor.front(), rich.front()) << runType;
        EXPECT_LE(rich.back(), 11);
        // The vector holds the features of the latest getPreloadFloors call, so it has to be read
        // before the next one. The rate is derived from the input: 330 / (330 + 110) = 0.75.
        EXPECT_THAT(algorithm->getFeaturesVector(),
                    ElementsAre(std::log(6.0f), 10, 25, 3, 150, 330, 110, 9, 8, 0.75, 11, 1));
        // A high start price leaves three layers, fewer than the seven floors wanted, so the whole
        // rest of the range is returned whatever the model says.
        EXPECT_THAT(algorithm->getPreloadFloors({.startPrice = 31}), ElementsAre(9, 10, 11));
    }
    EXPECT_THAT(reported("Algorithm_Error_RC", "error"), IsEmpty());
}

TEST_F(DynamicPricing, AStartPriceIsRoundedToALayerBetweenTheLeastAndTheTopPrice) {
    // Layer n costs 10 (n + 1).
    assets.write("dynamic_ad/config_channel_idx.json",
                 R"({"wide": {"a": 10, "b": 20, "c": 30, "d": 40, "e": 50, "f": 60, "g": 70, "h": 80, "i": 90,
                     "j": 100, "k": 110, "l": 120}})");
    assets.write("dynamic_ad/config_rc.json", R"({"inter": {"wide": {"All": {"ecpm_unset": 59, "ecpm_avg": 6}}}})");
    assets.write("dynamic_ad/config_dc.json", R"({"video": {"wide": {"Max_layer": 3, "Parameters": {}}}})");
    // The model file is looked up by the pool's name, so the new pool needs its own copy.
    assets.write("dynamic_ad/xgb_inter_wide.txt", read(kModel));
    config().initConfigFile();
    // The ranges stay below seven layers, so the floors are the whole range and show where it
    // starts, whatever the model predicts. Interstitials take the nearest layer: 64 goes to 60
    // (layer 5) and 65 to 70 (layer 6), while 0 and 55 are lifted to the same least start. 106
    // goes to layer 10, above the last one searched, 9, and the empty range gives the fallback.
    // Videos round up instead: 61 already starts at 70.
    const struct {
        AdShowType format;
        float startPrice;
        Layers floors;
    } cases[] = {
        {Interstitial, 0, {4, 5, 6, 7, 8, 9}},
        {Interstitial, 55, {4, 5, 6, 7, 8, 9}},
        {Interstitial, 64, {5, 6, 7, 8, 9}},
        {Interstitial, 65, {6, 7, 8, 9}},
        {Interstitial, 104, {9}},
        {Interstitial, 106, kFallback},
        {Video, 60, {5, 6, 7, 8, 9}},
        {Video, 61, {6, 7, 8, 9}},
    };
    for (const auto& [format, startPrice, floors] : cases) {
        const auto strategy = PreloadStrategy::createNamed("Dynamic", format, "wide", layers(12));
        pass(*strategy, -1, startPrice);
        EXPECT_EQ(recordOf(*strategy).floors, floors) << startPrice;
    }
}

TEST_F(DynamicPricing, EachRunTypeSearchesItsOwnFloors) {
    Json::Object prices;
    // Thirteen layers are the fewest that hold seven floors with gaps of two, so these two sizes
    // stand on either side of that border.
    for (const int count : {12, 13}) {
        const std::string pool = std::to_string(count);
        Json::Object layerPrices;
        for (int layer = 0; layer < count; ++layer)
            layerPrices[std::to_string(layer)] = 7 * (layer + 1);
        prices[pool] = layerPrices;
        assets.write("dynamic_ad/xgb_inter_" + pool + ".txt", read(kModel));
    }
    assets.write("dynamic_ad/config_channel_idx.json", Json(prices).dump());
    config().initConfigFile();
    const auto floorsOf = [](int runType, int count) {
        // The run type is a static setting and has to be set before the strategy is created; the
        // record then confirms that the pass used it.
        AdConfig::_dyPricingAlgoRunType = runType;
        const auto strategy =
            PreloadStrategy::createNamed("Dynamic", Interstitial, std::to_string(count), layers(count));
        pass(*strategy, -1);
        EXPECT_EQ(recordOf(*strategy).runType, runType);
        return recordOf(*strategy).floors;
    };
    const Layers spread{0, 2, 4, 6, 8, 10, 12};
    // With 13 layers there is a single spread candidate, so this result is known without asking
    // the model.
    EXPECT_EQ(floorsOf(1, 13), spread);
    EXPECT_NE(floorsOf(2, 13), spread) << "it allows neighbours";
    EXPECT_EQ(floorsOf(2, 12), floorsOf(1, 12)) << "too few layers to spread seven floors";
    EXPECT_NE(floorsOf(3, 12), floorsOf(2, 12)) << "it halves the range again and again";
}

TEST_F(DynamicPricing, ABrokenModelLeadsToTheFallbackFloorsUntilAGoodOneIsLoaded) {
    const support::LogCapture log;
    const std::string good = read(kModel);
    // Half of the file is still text of the right kind, but it breaks off in the middle of the
    // model.
    assets.write(kModel, good.substr(0, good.size() / 2));
    const auto strategy = make(Interstitial);
    EXPECT_TRUE(strategy->isNeedSubThread());
    // The walk goes through positions 3, 5 and 6 of the fallback, that is 10, 21 and 27. The pool
    // ends at layer 11, so the last two requests both go there.
    EXPECT_THAT(pass(*strategy, 11, 2.5f), ElementsAre(10, 11, 11)) << "floors beyond the pool are its last layer";
    EXPECT_EQ(recordOf(*strategy).floors, kFallback);
    EXPECT_THAT(reported("Algorithm_Error_RC", "error"), ElementsAre("unexpected error"));
    EXPECT_THAT(reported("Algorithm_Error_RC", "input_price"), ElementsAre("2.5"));

    assets.write(kModel, good);
    // The same strategy object has to recover: it is told to read the file again and isn't
    // rebuilt.
    strategy->reloadModel();
    support::tick();
    pass(*strategy, 11);
    EXPECT_NE(recordOf(*strategy).floors, kFallback);
}

TEST_F(DynamicPricing, SurvivesDamagedModels) {
    const support::LogCapture log;
    // Two trees are enough, and leave the file's counts and indexes a fair share of the damage.
    std::string good = read(kModel);
    // Replaces from the given position up to, but not including, the next upTo, so the closing
    // bracket or brace found there stays in place.
    const auto replace = [&](std::size_t from, const char* upTo, const std::string& text) {
        good.replace(from, good.find(upTo, from) - from, text);
    };
    const char* const nextTree = R"(,{"base_weights")";
    // The second separator stands before the third tree, so this cuts out everything from there to
    // the end of the list. The tree_info list and num_trees are then changed to match, as they
    // have to agree with the number of trees.
    replace(good.find(nextTree, good.find(nextTree) + 1), R"(]},"name")", "");
    replace(good.find("tree_info"), "]", R"(tree_info":[0,1)");
    replace(good.find("num_trees"), "}", R"(num_trees":"2")");
    // The brace that closes the object with num_trees; text inserted before it becomes one more
    // key of that object.
    const std::size_t endOfCounts = good.find('}', good.find("num_trees"));
    // Current releases of the library write this.
    if (const auto rounds = good.find("iteration_indptr"); rounds != good.npos)
        replace(rounds, "]", R"(iteration_indptr":[0,2)");

    // Older ones write this, and do not trust it.
    for (const char* const outdated : {"", R"(,"size_leaf_vector":"7")"})
        EXPECT_NO_THROW(FloorModel{std::string(good).insert(endOfCounts, outdated)}) << outdated;

    // The library itself would take these, and then circle for ever or read outside its tables.
    const std::pair<std::string, std::string> traps[] = {
        {R"("left_children":[1)", R"("left_children":[0)"},
        {R"("right_children":[2)", R"("right_children":[99999)"},
        {R"("split_indices":[10)", R"("split_indices":[99999)"},
        {R"("id":1)", R"("id":0)"},
        {R"("tree_info":[0)", R"("tree_info":[7)"},
        {R"("size_leaf_vector":")", R"("size_leaf_vector":"-)"},
    };
    // Should a sound text no longer occur in the file, replace throws std::out_of_range. That
    // isn't a std::runtime_error, so the assertion fails and a trap that was not set can't pass
    // unnoticed.
    for (const auto& [sound, trap] : traps)
        ASSERT_THROW(FloorModel(std::string(good).replace(good.find(sound), sound.size(), trap)), std::runtime_error)
            << trap;

    // A fixed seed, so a failing round can be repeated.
    Random random(14);
    int refused = 0, used = 0;
    for (int round = 0; round < support::longRun(300, 10'000); ++round) {
        try {
            // Two rounds in three change numbers, which leaves the text readable and gets further
            // into the model's checks than general damage does.
            const FloorModel damaged(round % 3 ? support::withWildNumbers(good, random)
                                               : support::damaged(good, random));
            for (float x = -1; x < 12; x += 4)
                EXPECT_LE(damaged.chanceOfFill(std::array<float, 11>{x, x, x, x, x, x, x, x, x, x, 11 - x}), 1);
            // Counted after the predictions, so a model that loads but throws on use is counted as
            // refused. A result that isn't a number fails the comparison above, and an exception
            // of another type fails the test.
            ++used;
        } catch (const std::runtime_error&) {
            ++refused;
        }
    }
    // Both outcomes have to occur, or the loop would prove nothing: if every model were refused,
    // no prediction would run at all.
    EXPECT_GT(used, 10);
    EXPECT_GT(refused, 10);
}

TEST_F(DynamicPricing, SurvivesDamagedPriceFiles) {
    const support::LogCapture log;
    const std::string parameters[] = {"dynamic_ad/config_dc.json", "dynamic_ad/config_rc.json"};
    // Read before the loop, since the rounds overwrite these files; damage thus doesn't pile up
    // from round to round.
    const std::string good[] = {read(parameters[0]), read(parameters[1])};
    const std::string prices = Json::parse(read("dynamic_ad/config_channel_idx.json"))["admob"].dump();
    AdConfig::_dyPricingAlgoRunType = 3;
    Random random(105);
    const auto spoiled = [&](const std::string& text) {
        return random.below(4) ? support::withWildNumbers(text, random) : support::damaged(text, random);
    };
    for (int round = 0; round < support::longRun(20, 200); ++round) {
        // A pool's prices are read only once, so each round has a pool of its own.
        const std::string pool = "pool" + std::to_string(round);
        assets.write("dynamic_ad/config_channel_idx.json", R"({")" + pool + R"(": )" + spoiled(prices) + "}");
        // Even rounds spoil the file for videos and odd rounds the one for interstitials, matching
        // the format that make gets below.
        assets.write(parameters[round % 2], spoiled(good[round % 2]));
        assets.write("dynamic_ad/xgb_inter_" + pool + ".txt", read(kModel));
        const auto strategy = make(round % 2 ? Interstitial : Video, pool);
        // Damaged input may lead to poor floors, but a pass still ends after at most three
        // requests and doesn't ask for a negative layer.
        EXPECT_THAT(pass(*strategy, round % 12, static_cast<float>(round % 5)),
                    testing::AllOf(testing::SizeIs(testing::Le(3)), testing::Each(testing::Ge(0))));
    }
}

TEST_F(DynamicPricing, OnlyAWholeAndGenuineArchiveReplacesTheFiles) {
    const support::LogCapture log;
    standin::Server& server = support::connectToStandInServer();
    // Runs one download to its end and checks that the callback came exactly once, for failures
    // too.
    const auto download = [&](const std::string& archive, const std::string& md5) {
        std::vector<bool> results;
        config().startDownloadRCConfigFile(server.offerFile("rc_config.zip", archive), md5,
                                           [&](bool ok) { results.push_back(ok); });
        support::runFor(1);
        EXPECT_EQ(results.size(), 1u);
        return results == std::vector{true};
    };
    // The contents of config_rc.json tell which archive was unpacked last, as the second entry
    // holds the same text in all of them.
    const auto pack = [](const std::string& secondName, const std::string& contents) {
        return gorvan::archive::pack({{"config_rc.json", contents}, {secondName, "0123456789"}}).value();
    };
    const std::string good = pack("xgb_inter_admob.txt", "good");
    EXPECT_FALSE(config().isDownLoadConfigExisting(md5Hex(good)));
    EXPECT_TRUE(download(good, md5Hex(good)));
    EXPECT_TRUE(config().isDownLoadConfigExisting(md5Hex(good)));
    EXPECT_EQ(read(kModel), "0123456789");

    const std::string other = pack("xgb_inter_admob.txt", "other");
    std::string lastEntryDamaged = other;
    // The name has 19 characters, so this flips a bit in the fourth byte after it, within the last
    // entry. The first entry stays whole, which shows whether files are replaced before the entire
    // archive has been checked.
    lastEntryDamaged.at(other.find("xgb_inter_admob.txt") + 22) ^= 1;
    EXPECT_FALSE(download(other, md5Hex(good))) << "forged";
    EXPECT_FALSE(download(other, ""));
    // These come with their correct checksum, so the refusal has to come from the archive itself:
    // one cut short, one with a changed entry, and three whose names lead out of the folder.
    for (const std::string& bad : {other.substr(0, other.size() - 30), lastEntryDamaged, pack("../outside", "other"),
                                   pack("x/../../outside", "other"), pack("/outside", "other")})
        EXPECT_FALSE(download(bad, md5Hex(bad)));
    server.refuse("file");
    EXPECT_FALSE(download(other, md5Hex(other)));

    // The first entry of the refused archives says "other", so this would show a partial
    // replacement.
    EXPECT_EQ(read("dynamic_ad/config_rc.json"), "good");
    EXPECT_EQ(read(kModel), "0123456789");
    const auto* files = FileUtils::getInstance();
    EXPECT_FALSE(files->fileExists("outside"));
    EXPECT_EQ(files->listFolder(files->getWritablePath() + "dynamic_ad").size(), 3u) << "the two, and the archive";
}

TEST_F(DynamicPricing, SessionsVersionsAndTheHighestFloorAreKept) {
    configure("DyPricing", "model_ver", "7");
    gorvan::Setting<int>{"ad_strategy_v5_session_num"}.set(4);
    // A break of 1800 seconds starts a new session and one of 1799 doesn't.
    for (const auto& [away, session] : {std::pair(1799, 5), std::pair(1800, 6)}) {
        StrategyConfigUtils::onPause();
        Clock::advance(away);
        // The wall clock goes back an hour during the break. Measured by it, 1800 seconds away
        // would come out as -1800, so the length has to come from a clock that the user can't set.
        Clock::shiftWall(-3600);
        StrategyConfigUtils::onResume();
        EXPECT_EQ(gorvan::Setting<int>{"ad_strategy_v5_session_num"}.get(), session);
        EXPECT_EQ(StrategyConfigUtils::_isNewSession, session == 6);
    }

    // The new version is only noted at first; 7 stays current until updateModelCurVersion is
    // called.
    StrategyConfigUtils::setModelConfigVersion(9);
    EXPECT_EQ(StrategyConfigUtils::getModelCurVersion(), 7);
    StrategyConfigUtils::updateModelCurVersion();
    EXPECT_EQ(StrategyConfigUtils::getModelCurVersion(), 9);

    config().updateMaxFloor(Interstitial, 8);
    // A lower floor doesn't replace a higher one, so 8 remains stored.
    config().updateMaxFloor(Interstitial, 5);
    EXPECT_EQ(gorvan::PlatformValue<int>{"interMaxOutputFloor"}.get(), 8);
}

TEST_F(DynamicPricing, NeitherTheStartNorTheMainThreadPaysForTheModels) {
    configure("ad_init", "file_path", "ad_dynamic.json");
    configure("ad_init", "use_dy_pricing", "true");
    // A model that is missing shows in the log where it was to be loaded.
    assets.write(kModel, "");
    std::vector<bool> onMainThread;
    log::setSink([&](log::Level, std::string_view, std::string_view text) {
        if (text.starts_with("xgb_"))
            onMainThread.push_back(isMainThread());
    });
    // RTLD_NOLOAD asks whether the library is in the process without loading it. The answer covers
    // the whole process, so the first check below holds only if nothing there has opened it
    // before.
    const auto isLibraryOpen = [] { return dlopen("libxgboost.so.0", RTLD_LAZY | RTLD_NOLOAD) != nullptr; };
    startSdk();
    // The library is still closed 18 seconds after the start and open by 23, so loading is put off
    // until well after it.
    support::skip(18);
    EXPECT_FALSE(isLibraryOpen());
    support::skip(5);
    EXPECT_TRUE(isLibraryOpen());
    // The sink refers to a local vector and has to be gone before the test returns.
    log::setSink({});
    // Exactly one attempt to load a model, and not on the main thread.
    EXPECT_THAT(onMainThread, ElementsAre(false));
    EXPECT_THAT(reported("Algorithm_Error_RC", "platform"), ElementsAre("admob"));
}

TEST_F(DynamicPricing, AModelThatTheRemoteConfigurationNamesIsDownloadedAndUsedInTheSameRun) {
    const support::LogCapture log;
    const std::string archive = gorvan::archive::pack({{"xgb_inter_admob.txt", read(kModel)}}).value();
    const std::string url = support::connectToStandInServer().offerFile("rc_config.zip", archive);
    assets.write(kModel, "");
    configure("ad_init", "file_path", "ad_dynamic.json");
    configure("ad_init", "use_dy_pricing", "true");
    startSdk();
    const auto nextFloors = [] {
        AdPreloader::shared(Interstitial)->preloadAllAd();
        support::skip(30, 0.5f);
        return AdFlowLogHandle::share(Interstitial)->getAdPlatformRequestInfo("admob").floors;
    };
    support::skip(16);
    // The empty model gives the fallback first, so the different floors at the end can only come
    // from the downloaded one.
    EXPECT_EQ(nextFloors(), kFallback);

    const Json files = Json::Object{{"url", url}, {"md5", md5Hex(archive)}, {"ver", 99}};
    java::setRemoteValue("DyPricingConfig",
                         Json(Json::Object{{"RCFiles", files}, {"2", Json::Object{{"strategy", "rc"}}}}).dump());
    // Reads the remote values again within the same run; the second that follows lets the download
    // finish and its version become current.
    AdConfig::initAdConfig();
    support::runFor(1);
    EXPECT_EQ(StrategyConfigUtils::getModelCurVersion(), 99);
    EXPECT_THAT(nextFloors(), testing::AllOf(testing::SizeIs(7), testing::Ne(kFallback)));
}

TEST_F(DynamicPricing, ThePackagedConfigurationLoadsEveryPoolWithoutAnError) {
    configure("ad_init", "file_path", "ad_dynamic.json");
    configure("ad_init", "use_dy_pricing", "true");
    startSdk();
    support::skip(90, 0.2f);
    std::set<std::string> pools;
    // The first argument ends in an underscore and a last part that is cut off here, so the
    // requests of one pool fall together in the set, which is also sorted for the comparison.
    for (const java::Arguments& call : java.calls("preload"))
        pools.insert(call[0].as<std::string>().substr(0, call[0].as<std::string>().rfind('_')));
    EXPECT_THAT(pools, ElementsAre("banner_admob", "inter_admob", "inter_ironsource", "inter_unity", "video_admob",
                                   "video_ironsource", "video_unity"));
    EXPECT_THAT(AdConfig::_nowAdStrategyStr, testing::StartsWith("dynamic_rc_"));
    EXPECT_THAT(reported("Algorithm_Error_RC", "error"), IsEmpty());
    EXPECT_THAT(reported("Algorithm_Error_DC", "error"), IsEmpty());
}

} // namespace
} // namespace ad
