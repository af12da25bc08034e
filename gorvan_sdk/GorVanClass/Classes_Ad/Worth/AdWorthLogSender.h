#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

namespace ad {

/// Hears of every step in an ad's life. It keeps no log of them: all that it remembers is the last country.
class AdWorthLogSender : public gorvan::Singleton<AdWorthLogSender> {
public:
    void onAdWorthCountryGot(const std::string& country);

    void onAppPause() {}
    void onAppResume() {}
    void onLevelStart(int /*level*/) {}
    void onAdLoadSuccessed(const std::string& /*adId*/) {}
    void onAdLoadFailed(const std::string& /*adId*/, bool /*isNoFill*/, const std::string& /*message*/) {}
    void onAdShouldShow_Banner() {}
    void onAdShouldShow_Interstitial() {}
    void onAdShow(const std::string& /*adId*/) {}
    void onAdClicked(const std::string& /*adId*/) {}
    void onAdSourceGot(const std::string& /*api*/, const std::string& /*channel*/,
                       const std::string& /*subChannelFrom*/, const std::string& /*subChannelCreative*/,
                       const std::string& /*country*/, float /*price*/, const std::string& /*info*/) {}
};

} // namespace ad
