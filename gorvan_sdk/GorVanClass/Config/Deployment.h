#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <map>
#include <string>

namespace gorvan {

enum class Gateway { HouseAd, AdTracking, OtherServices, AdsAccount, AppFloor, Retention, Statistics };

/// The servers that this build talks to, from the section [deployment] of "app.txt". All are empty unless they are set
/// there, and nothing is sent to an empty one.
struct Deployment : Singleton<Deployment> {
    Deployment();

    /// Scheme and host, such as "https://gateway.example".
    std::map<Gateway, std::string> hosts;
    /// What `NTP_SERVER` points to from the SDK's start on.
    std::string timeServer;
    /// Where the house ads' link leads.
    std::string webSite;
    /// Host and folder of the price tables.
    std::string ecpmService;
    std::string cpmLogHost;
    std::string eventLogHost;
    std::string ipTimeHost;
    std::string googleAdsHost;
    std::string unityAdsHost;
    /// The host that the app's deep links name.
    std::string deepLinkHost;

    // Secrets: they never reach a log.
    std::string bidCheckTemplate;
    std::string eventLogSalt;
    /// Names a PEM file with the private key that opens the event log's token.
    std::string eventLogKeyFile;
};

} // namespace gorvan
