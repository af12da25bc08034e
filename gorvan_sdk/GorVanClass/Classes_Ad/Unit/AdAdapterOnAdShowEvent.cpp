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
    if (_awaitsPrice)
        _recordTheAdShow(_ecpm);
    _ecpm = AdWorthUtils::getInstance()->getEcpmForAdKey(_adId);
    if (!isAdTypeAdmobAd(_kind) || !AdConfig::isAdmobMediation())
        return _recordTheAdShow(_ecpm);
    _awaitsPrice = true;
    Scheduler::getInstance()->schedule(this, &AdAdapterOnAdShowEvent::onAdShowDelayRecordTimer,
                                       Timing::once(kPriceWait));
}

void AdAdapterOnAdShowEvent::onAdShowDelayRecordTimer(float) {
    _recordTheAdShow(_ecpm);
}

void AdAdapterOnAdShowEvent::sdkCallbackOnAdmobPaidEvent(float value) {
    if (_awaitsPrice)
        _recordTheAdShow(value > 0 && isPrice(value) ? value : _ecpm);
}

void AdAdapterOnAdShowEvent::_recordTheAdShow(float price) {
    _awaitsPrice = false;
    Scheduler::getInstance()->unschedule(this, &AdAdapterOnAdShowEvent::onAdShowDelayRecordTimer);
    AdWorthUtils::getInstance()->hasDisplayPlacementWithPrice(_adId, _kind, reportedName(_kind), price);
}

} // namespace ad
