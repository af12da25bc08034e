#pragma once

#include "engine/base/Ref.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

#include <deque>
#include <optional>

namespace ad {

/// Records each impression of a unit with its worth, once. Where the network may name the price, it waits a moment for
/// that.
class AdAdapterOnAdShowEvent : public engine::Ref {
public:
    AdAdapterOnAdShowEvent(std::string adId, AdType kind) : _adId(std::move(adId)), _kind(kind) {}

    /// Without a bid it is worth what its unit is when it is recorded, unless the network names its price.
    void sdkCallbackOnAdShow(std::optional<float> bid);
    /// Of the oldest impression that still waits for it.
    void sdkCallbackOnAdmobPaidEvent(float value);

private:
    std::string timerOf(int impression) const { return std::to_string(impression); }
    void onAdShowDelayRecordTimer() { recordOldest(_waiting.front()); }
    void recordOldest(std::optional<float> price);
    void _recordTheAdShow(std::optional<float> price) const;

    const std::string _adId;
    const AdType _kind;
    /// The bids of those that wait for a price, oldest first.
    std::deque<std::optional<float>> _waiting;
    /// The number of the oldest of them.
    int _oldest = 0;
};

} // namespace ad
