#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanInterstitialAd.h"

#include <map>

/// The placements of full-screen house ads, by position. That of "0" answers for every position without one.
class GorvanAdController : public gorvan::Singleton<GorvanAdController> {
public:
    /// A position keeps its first placement.
    void addAdInit(const std::string& position, const std::string& placementId);
    /// Keeps the device id and asks for all lists with it; an empty one does nothing.
    void firstRequestAdMap(const std::string& deviceId);
    void requestAdMap();

    /// Callable from any thread.
    bool isHasAd(const std::string& position);
    HouseAdResourceData getValidAdResData(const std::string& position);
    /// Null where there is neither one of that position nor the default one.
    GorvanInterstitialAd* getGorvanInterstitialAd(const std::string& position);

    /// Those of the apps that were ever offered which the player has.
    engine::Json::Array getInstalledAdArray() const;

private:
    std::map<std::string, GorvanInterstitialAd> _placements;
    /// Held to add a placement, and to look one up.
    std::mutex _mutex;
};
