#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterOnAdShowEvent.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

using namespace engine;

namespace ad {
namespace {

constexpr float kPriceWait = 3;

/// Reports know two kinds otherwise than configuration files do.
std::string reportedName(AdType kind) {
    switch (kind) {
    case AdType_Video_Facebook_Bid: return "AdType_Video_Facebook";
    case AdType_AppOpenAds_Admob: return "";
    default: return getAdTypeName(kind);
    }
}

} // namespace

void AdAdapterOnAdShowEvent::sdkCallbackOnAdShow() {
    if (!isAdTypeAdmobAd(_kind) || !AdConfig::isAdmobMediation())
        return _recordTheAdShow();
    _awaitsPrice = true;
    Scheduler::getInstance()->schedule(this, &AdAdapterOnAdShowEvent::onAdShowDelayRecordTimer,
                                       Timing::once(kPriceWait));
}

void AdAdapterOnAdShowEvent::onAdShowDelayRecordTimer(float) {
    _recordTheAdShow();
}

void AdAdapterOnAdShowEvent::sdkCallbackOnAdmobPaidEvent(float value) {
    Scheduler::getInstance()->unschedule(this, &AdAdapterOnAdShowEvent::onAdShowDelayRecordTimer);
    if (_awaitsPrice)
        _recordTheAdShow(value);
}

void AdAdapterOnAdShowEvent::_recordTheAdShow(float price) {
    _awaitsPrice = false;
    if (price > 0)
        AdWorthUtils::getInstance()->hasDisplayPlacementWithPrice(_adId, _kind, reportedName(_kind), price);
    else
        AdWorthUtils::getInstance()->hasDisplayPlacement(_adId, _kind, reportedName(_kind));
}

} // namespace ad
