/*
 * Loads a boosted tree model through xgboost, which is opened at run time, and asks it for the
 * chance of a fill one row at a time. The constructor checks the structure of the JSON before the
 * library sees it, then creates a booster and loads the text into it. Each prediction wraps the
 * features in a matrix of one row and reads the second class. Every library call goes through
 * Library::check, which turns an error code into a logged exception.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/FloorModel.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <dlfcn.h>
#include <xgboost/c_api.h>

using engine::Json;

namespace ad {
namespace {

// An iteration range from 0 to 0 uses all the trees. Without the strict shape, the result for two
// classes has two dimensions, rows and classes, as chanceOfFill expects.
constexpr char kPredictConfig[] =
    R"({"type": 0,"training": false,"iteration_begin": 0,"iteration_end": 0,"strict_shape": false})";

/// A step as the error reports name it. They are grouped by this line and text, so both stay as they are.
struct Step {
    int line;
    const char* text;
};
constexpr Step kCreate{83, "XGBoosterCreate(NULL, 0, &_booster)"};
constexpr Step kLoad{88, "XGBoosterLoadModelFromBuffer(_booster, (void*)fileContent.data(), fileContent.size())"};
constexpr Step kMakeRow{126, "XGDMatrixCreateFromMat(_featureVector.data(), 1, 11, 0.0, &_dmat)"};
constexpr Step kPredict{
    127, "XGBoosterPredictFromDMatrix(_booster, _dmat, _predictConfig.c_str(), &_outShape, &_outLen, &_outResult)"};

// Never returns, so callers may go on as if their check had passed. The place and the reason are
// joined into the text of the exception.
[[noreturn]] void fail(const Step& step, const char* reason) {
    const std::string place = engine::format("%s:%d: error in %s:", __FILE_NAME__, step.line, step.text);
    engine::log::error("%s %s", place.c_str(), reason);
    QZASSERT(false, "【StrategyAlgorithmRC】计算出错");
    throw std::runtime_error(place + reason);
}

/// The library's functions. It is never closed again.
class Library {
    static void* open() {
        void* library = dlopen("libxgboost.so.0", RTLD_LAZY);
        if (!library)
            fail(kCreate, dlerror());
        return library;
    }

    template <class Function>
    Function* find(const char* name) const {
        void* function = dlsym(_handle, name);
        if (!function)
            fail(kCreate, dlerror());
        return reinterpret_cast<Function*>(function);
    }

    // Must stay above the function pointers: members are initialised in the order of their
    // declaration, and find needs the handle.
    void* _handle = open();

public:
    static const Library& get() {
        // Opened by the first call, even if several threads race for it. If the constructor
        // throws, the static stays unmade and the next call tries again.
        static const Library library;
        return library;
    }

    void check(int result, const Step& step) const {
        if (result != 0)
            fail(step, XGBGetLastError());
    }

// Takes only the type from the xgboost header and looks the address up by the same name, so a
// misspelt function does not compile.
#define LIBRARY_FUNCTION(name) decltype(::name)* const name = find<decltype(::name)>(#name)
    LIBRARY_FUNCTION(XGBGetLastError);
    LIBRARY_FUNCTION(XGBoosterCreate);
    LIBRARY_FUNCTION(XGBoosterFree);
    LIBRARY_FUNCTION(XGBoosterLoadModelFromBuffer);
    LIBRARY_FUNCTION(XGBoosterPredictFromDMatrix);
    LIBRARY_FUNCTION(XGDMatrixCreateFromMat);
    LIBRARY_FUNCTION(XGDMatrixFree);
#undef LIBRARY_FUNCTION
    /// For what the calling thread starts from then on.
    void (*const setThreadCount)(int) = find<void(int)>("omp_set_num_threads");
};

// The range includes `from` and excludes `end`.
bool isWithin(const Json& number, std::ptrdiff_t from, std::ptrdiff_t end) {
    return number.isNumber() && number.asInt64() >= from && number.asInt64() < end;
}

/// Children come after their parents, so every walk ends at a leaf.
bool isSoundNode(const Json& tree, std::size_t node, std::ptrdiff_t nodeCount) {
    const auto index = static_cast<std::ptrdiff_t>(node);
    // The root is exempt, as it has no parent to point to.
    if (node > 0 && !isWithin(tree["parents"][node], 0, index))
        return false;
    // A left child of -1 marks a leaf, whose other columns are not looked at here. For a split,
    // both children must fit: in a tree of 3 nodes the root can only have 1 and 2.
    const Json& left = tree["left_children"][node];
    if (left == Json(-1))
        return true;
    // The library takes the right child to follow the left one.
    return isWithin(left, index + 1, nodeCount - 1) && tree["right_children"][node] == Json(left.asInt64() + 1) &&
           isWithin(tree["split_indices"][node], 0, FloorModel::kColumns);
}

bool isSoundTree(const Json& tree, std::size_t id) {
    const auto nodeCount = std::ssize(tree["parents"].asArray());
    if (nodeCount == 0 || tree["id"] != Json(id) || tree["tree_param"]["num_nodes"] != Json(std::to_string(nodeCount)))
        return false;
    // Older releases of the library write 0 and do not use it.
    if (const std::string leafSize = tree["tree_param"]["size_leaf_vector"].asString();
        !leafSize.empty() && leafSize != "0" && leafSize != "1")
        return false;
    // Columns of equal length let one node number index all of them.
    for (const char* column : {"left_children", "right_children", "split_indices", "split_conditions", "default_left",
                               "split_type", "base_weights", "loss_changes", "sum_hessian"})
        if (std::ssize(tree[column].asArray()) != nodeCount)
            return false;
    // Only numeric splits are accepted, so the arrays for categories must be empty and each split
    // type must be 0.
    for (const char* column : {"categories", "categories_nodes", "categories_segments", "categories_sizes"})
        if (!tree[column].asArray().empty())
            return false;
    for (std::size_t node = 0; node < tree["parents"].asArray().size(); ++node)
        if (tree["split_type"][node] != Json(0) || !isSoundNode(tree, node, nodeCount))
            return false;
    return true;
}

/// The library trusts every count and index of a file, and a wrong one takes the process down.
bool isSoundModel(const std::string& file) {
    // Any other beginning makes it read one of its binary forms.
    if (!file.starts_with("{\""))
        return false;
    const Json learner = Json::parse(file)["learner"];
    const Json& shape = learner["learner_model_param"];
    const Json& booster = learner["gradient_booster"];
    const Json& counts = booster["model"]["gbtree_model_param"];
    const Json::Array& trees = booster["model"]["trees"].asArray();
    const Json::Array& classes = booster["model"]["tree_info"].asArray();

    // The parameters are compared as text, because the format saves these numbers as strings. The
    // stated number of trees must match the trees that are really listed.
    const std::pair<const Json&, std::string> expectations[] = {
        {booster["name"], "gbtree"},
        {learner["objective"]["name"], "multi:softprob"},
        {learner["objective"]["softmax_multiclass_param"]["num_class"], "2"},
        {shape["num_class"], "2"},
        {shape["num_feature"], std::to_string(FloorModel::kColumns)},
        {counts["num_trees"], std::to_string(trees.size())},
    };
    for (const auto& [value, expected] : expectations)
        if (value.asString() != expected)
            return false;
    // The size is tested before classes[id] is read, so a short list is refused; the comparison
    // after the loop refuses one that is too long.
    for (std::size_t id = 0; id < trees.size(); ++id)
        if (id >= classes.size() || !isWithin(classes[id], 0, 2) || !isSoundTree(trees[id], id))
            return false;
    return classes.size() == trees.size();
}

} // namespace

FloorModel::FloorModel(const std::string& file) {
    // Comes before Library::get, so an unsound file is refused without opening the library.
    if (!isSoundModel(file))
        fail(kLoad, "this is no sound model of two classes in JSON");
    const Library& library = Library::get();
    // One row at a time is too little work to share among threads.
    library.setThreadCount(1);
    BoosterHandle booster = nullptr;
    library.check(library.XGBoosterCreate(nullptr, 0, &booster), kCreate);
    // Owned before the load is checked: if that check throws, the member is destroyed and frees
    // the booster.
    _booster = Handle(booster, library.XGBoosterFree);
    library.check(library.XGBoosterLoadModelFromBuffer(booster, file.data(), file.size()), kLoad);
}

float FloorModel::chanceOfFill(std::span<const float, kColumns> features) const {
    const Library& library = Library::get();
    DMatrixHandle row = nullptr;
    library.check(library.XGDMatrixCreateFromMat(features.data(), 1, kColumns, 0, &row), kMakeRow);
    // Frees the row on every way out, including the exceptions below.
    const Handle owner(row, library.XGDMatrixFree);

    // The shape and the chances will point into memory that the library owns, so the value is
    // copied out before the next prediction and neither is freed here.
    const bst_ulong* shape = nullptr;
    bst_ulong dimensions = 0;
    const float* chances = nullptr;
    library.check(
        library.XGBoosterPredictFromDMatrix(_booster.get(), row, kPredictConfig, &shape, &dimensions, &chances),
        kPredict);
    // The order matters: the shape is read only when it has two dimensions, and the second chance
    // only when there are two classes. A value that is not finite would spoil every comparison of
    // costs.
    if (dimensions != 2 || shape[1] < 2 || !std::isfinite(chances[1]))
        fail(kPredict, "the model gives no chance of a fill");
    return chances[1];
}

} // namespace ad
