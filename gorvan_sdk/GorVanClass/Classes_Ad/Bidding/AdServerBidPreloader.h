#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

namespace ad {

class AdServerBidder;

/// Gathers the server bidders' tokens and asks the bid server. Switched off: it asks nobody, and nobody waits for it.
class AdServerBidPreloader : public gorvan::Singleton<AdServerBidPreloader> {
public:
    void addAdServerBidder(AdServerBidder*) {}
    void startRequest() {}
    void notifyAdShow(AdShowType) {}
    void notifyAdShowFailed(AdShowType) {}
    bool isFirstServerBidAfterShowCompleted(AdShowType) const { return true; }
    void nativeOnGotQueryInfo(const std::string& /*adId*/, const std::string& /*token*/) {}
    void nativeOnGotQueryInfoFailed(const std::string& /*adId*/) {}
};

} // namespace ad
