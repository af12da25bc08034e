/*
 * Trains one small XGBoost classifier for each table under "floors" and emits it as JSON text.
 * Each row is split into a player and fill rates by layer, and each rate becomes two weighted
 * samples, one filled and one not. Samples collects them for the whole table before train sees
 * them. A fault is thrown as BadValue and passes through located, which is given the row or the
 * file it belongs to.
 */
#include "tools/builder/FloorModels.h"

#include "tools/source/Words.h"

#include <xgboost/c_api.h>

namespace tools {

namespace {

/// The columns that describe a player; the layer follows them.
constexpr size_t kPlayerColumns = 10;
constexpr size_t kMostLayers = 100;
constexpr int kRounds = 16;
// With multi:softprob the model gives a probability for each of the two classes, and the labels 0
// and 1 are the class numbers.
constexpr std::pair<const char*, const char*> kParameters[] = {
    {"objective", "multi:softprob"}, {"num_class", "2"}, {"max_depth", "4"}, {"eta", "0.5"}, {"nthread", "1"},
};

// The three vectors run in step: sample i has 11 floats from features[11 * i] on, one label and
// one weight.
struct Samples {
    std::vector<float> features;
    std::vector<float> labels;
    std::vector<float> weights;

    void add(const std::vector<double>& player, size_t layer, bool filled, double requests) {
        features.insert(features.end(), player.begin(), player.end());
        features.push_back(float(layer));
        labels.push_back(filled);
        weights.push_back(float(requests));
    }
};

void readRow(std::string_view line, Samples& samples) {
    const auto halves = cut(line, '|');
    if (!halves)
        throw BadValue("a row needs a \"|\" between the player and the fill rates");
    const std::vector<double> player = toNumbers(halves->first, kPlayerColumns, kPlayerColumns);
    const std::vector<double> percents = toNumbers(halves->second, 2, kMostLayers);
    for (size_t layer = 0; layer < percents.size(); ++layer) {
        if (percents[layer] < 0 || percents[layer] > 100)
            throw BadValue("a fill rate lies between 0 and 100");
        // A rate of 30 on layer 2 gives a filled sample of weight 30 and an unfilled one of weight
        // 70, so each layer of a row weighs 100 in total.
        samples.add(player, layer, true, percents[layer]);
        samples.add(player, layer, false, 100 - percents[layer]);
    }
}

// XGBoost calls return 0 on success and otherwise leave their message in XGBGetLastError.
void check(int result) {
    if (result != 0)
        throw BadValue(XGBGetLastError());
}

std::string train(const Samples& samples) {
    using Owner = std::unique_ptr<void, int (*)(void*)>;
    const size_t count = samples.labels.size();
    if (count == 0)
        throw BadValue("the table has no rows");

    DMatrixHandle table = nullptr;
    // The argument 0 is the value that XGBoost takes as missing, so a feature of exactly 0, as in
    // the first layer's column, follows the default branch of a split.
    check(XGDMatrixCreateFromMat(samples.features.data(), count, kPlayerColumns + 1, 0, &table));
    const Owner tableOwner(table, XGDMatrixFree);
    check(XGDMatrixSetFloatInfo(table, "label", samples.labels.data(), count));
    check(XGDMatrixSetFloatInfo(table, "weight", samples.weights.data(), count));

    BoosterHandle booster = nullptr;
    check(XGBoosterCreate(&table, 1, &booster));
    // Declared after tableOwner, so the booster is freed before the table it was trained on.
    const Owner boosterOwner(booster, XGBoosterFree);
    for (const auto& [name, value] : kParameters)
        check(XGBoosterSetParam(booster, name, value));
    for (int round = 0; round < kRounds; ++round)
        check(XGBoosterUpdateOneIter(booster, round, table));

    bst_ulong size = 0;
    const char* text = nullptr;
    check(XGBoosterSaveModelToBuffer(booster, R"({"format": "json"})", &size, &text));
    // The buffer belongs to the booster, so the text is copied into the result before boosterOwner
    // frees it.
    return {text, size};
}

} // namespace

void buildFloorModels(Build& build) {
    build.forEach(build.sources.under("floors", ".txt"), [&](const Source* source) {
        Samples samples;
        for (const SourceFile::Line& line : source->lines())
            located(line.where, [&] { readRow(line.text, samples); });
        const Location where = Location::startOf(source->name);
        const auto make = [&] { return located(where, [&] { return train(samples); }); };
        // Only the file name is kept: floors/a.txt becomes dynamic_ad/xgb_a.txt, and subfolders do
        // not show in it.
        build.emit("dynamic_ad/xgb_" + source->path.filename().string(),
                   build.cache.get(build.cache.keyOf(source->text), make), where);
    });
}

} // namespace tools
