#pragma once

#include "engine/base/Ref.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

namespace ad {

/// Records each impression of a unit with its worth, once. Where the network may name the price, it waits a moment for
/// that.
class AdAdapterOnAdShowEvent : public engine::Ref {
public:
    AdAdapterOnAdShowEvent(std::string adId, AdType kind) : _adId(std::move(adId)), _kind(kind) {}

    void sdkCallbackOnAdShow();
    void sdkCallbackOnAdmobPaidEvent(float value);

private:
    void onAdShowDelayRecordTimer(float);
    void _recordTheAdShow(float price);

    const std::string _adId;
    const AdType _kind;
    /// From a show until it is recorded.
    bool _awaitsPrice = false;
    /// Of the last show, as it was known then: the unit's next bid replaces it.
    float _ecpm = 0;
};

} // namespace ad
