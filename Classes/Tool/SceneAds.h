#pragma once

#include "nimbrel/host/KivAd.h"

/// Gives the scripts of scene files the SDK's ads. A script is answered once, also when no ad comes. Nothing needs
/// cancelling: a script's callbacks end with it, and the SDK's pending one may be the game's own.
class SceneAds : public kivprotocol::KivAdImpl {
public:
    void show(const std::string& placement, const kivprotocol::AdCallback& onClosed) override;
    bool hasVideo(const std::string& placement) override;
    void showVideo(const std::string& placement, const kivprotocol::AdCallback& onRewarded,
                   const kivprotocol::AdCallback& onNotRewarded) override;
};
