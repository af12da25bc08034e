#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

namespace ad {

/// Chooses the ad configuration and manages the player's consent. With ads switched off there is one file, and nothing
/// to consent to.
class AdConfig : public gorvan::Singleton<AdConfig> {
public:
    void initAdConfig() {}
    std::string getAdConfigFileName() const { return "ad.json"; }
    /// Stops the app when the file was made for another one.
    void checkAdConfigPackageName(const std::string& package, const std::string& fileName) const;

    void initGDPR() {}
    void autoCheckPrivacyBanner(int /*level*/) {}
    void manualShowGDPRBanner() {}
    bool shouldShowGDPR() const { return false; }
};

} // namespace ad
