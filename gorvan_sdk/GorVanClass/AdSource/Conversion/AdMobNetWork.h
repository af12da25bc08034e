#pragma once

#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobRequestEvent.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobResponseEvent.h"

/// The client of the Google Ads conversion endpoint. A conversion is dated by a server, since the device's clock may be
/// wrong, so each one first asks for the time. Any number may be under way; each is answered exactly once.
class AdMobNetWork {
public:
    /// The first call's account stays for the whole run.
    static AdMobNetWork* getInstance(const std::string& devToken, const std::string& linkId);

    void SendAdMobEvent(const AdMobRequestEvent& event, const std::string& appVersion, const std::string& osVersion,
                        const std::string& advertisingId, AdMobResultCallback onResult) const;

private:
    struct Conversion;

    AdMobNetWork(std::string devToken, std::string linkId)
        : _devToken(std::move(devToken)), _linkId(std::move(linkId)) {}

    /// Asks that source of the time, and those after it until one answers.
    void GetUnixTimeAndIP(const Conversion& conversion, std::size_t source) const;
    void SendS2SRequest(const Conversion& conversion, int serverTime) const;
    std::string queryOf(const Conversion& conversion, int serverTime) const;

    const std::string _devToken;
    const std::string _linkId;
};
