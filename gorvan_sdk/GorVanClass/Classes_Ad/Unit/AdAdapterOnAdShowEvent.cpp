/*
 * Reports impressions to AdWorthUtils, either at once or after waiting up to kPriceWait seconds
 * for a paid event. Those that wait form a queue, each with its own timer, and leave it through
 * recordOldest. All wait equally long, so the timer that fires is taken to be that of the front.
 */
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

void AdAdapterOnAdShowEvent::sdkCallbackOnAdShow(std::optional<float> bid) {
    if (!isAdTypeAdmobAd(_kind) || !AdConfig::isAdmobMediation())
        return _recordTheAdShow(bid);
    // Taken before the push: with _oldest at 4 and two waiting, the new one is 6. Once number 4 is
    // recorded, the next is still 7.
    const int impression = _oldest + static_cast<int>(_waiting.size());
    _waiting.push_back(bid);
    Scheduler::getInstance()->schedule(
        this, timerOf(impression), [this](float) { onAdShowDelayRecordTimer(); }, Timing::once(kPriceWait));
}

void AdAdapterOnAdShowEvent::sdkCallbackOnAdmobPaidEvent(float value) {
    // With nothing waiting the event is dropped; an unusable value falls back to the bid.
    if (!_waiting.empty())
        recordOldest(value > 0 && isPrice(value) ? value : _waiting.front());
}

void AdAdapterOnAdShowEvent::recordOldest(std::optional<float> price) {
    _waiting.pop_front();
    Scheduler::getInstance()->unschedule(this, timerOf(_oldest++));
    _recordTheAdShow(price);
}

void AdAdapterOnAdShowEvent::_recordTheAdShow(std::optional<float> price) const {
    auto* worth = AdWorthUtils::getInstance();
    if (price)
        worth->hasDisplayPlacementWithPrice(_adId, _kind, reportedName(_kind), *price);
    else
        worth->hasDisplayPlacement(_adId, _kind, reportedName(_kind));
}

} // namespace ad
