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
    /// Without a positive price, at the eCPM known for the unit.
    void _recordTheAdShow(float price = -1);

    const std::string _adId;
    const AdType _kind;
    /// From a show until it is recorded.
    bool _awaitsPrice = false;
};

} // namespace ad
