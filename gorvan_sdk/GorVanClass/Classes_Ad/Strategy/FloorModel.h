#pragma once

#include <memory>
#include <span>
#include <string>

namespace ad {

/// A model of boosted trees that tells how likely a request is to fill. The first one opens the library xgboost, which
/// a run without dynamic pricing never pays for. Failures are logged and thrown. Not for the main thread.
class FloorModel {
public:
    static constexpr std::size_t kColumns = 11;

    /// From a model of two classes, not filled and filled, saved as JSON.
    explicit FloorModel(const std::string& file);

    /// A feature of 0 counts as missing.
    float chanceOfFill(std::span<const float, kColumns> features) const;

private:
    using Handle = std::unique_ptr<void, int (*)(void*)>;

    Handle _booster{nullptr, nullptr};
};

} // namespace ad
