#pragma once

#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobRequestEvent.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobResponseEvent.h"

#include <cstdint>
#include <vector>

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
    struct TimeSource;

    AdMobNetWork(std::string devToken, std::string linkId)
        : _devToken(std::move(devToken)), _linkId(std::move(linkId)) {}

    /// The public service, then our own gateway; as far as they are set.
    static std::vector<TimeSource> timeSources();
    /// Asks that source of the time, and those after it until one answers.
    void GetUnixTimeAndIP(const Conversion& conversion, std::size_t source) const;
    /// Sends the conversion with the time of that reply; false when it is no JSON.
    bool PaseTimeSeverData(const std::string& body, const TimeSource& source, const Conversion& conversion) const;
    void SendS2SRequest(const Conversion& conversion, std::int64_t serverTime) const;
    std::string queryOf(const Conversion& conversion, std::int64_t serverTime) const;

    const std::string _devToken;
    const std::string _linkId;
};
