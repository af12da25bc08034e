#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/SinglePlacement.h"

/// The placement of the icon on the map, whose ads take turns.
class GorvanIconAdController : public gorvan::Singleton<GorvanIconAdController>, public SinglePlacement {
public:
    void init(const std::string& placementId);
    /// Null before `init`.
    GorvanAd* getGorvanAd() { return placement(); }

    /// Moves on to the next ad that has an icon; the empty record when none has.
    IconSbxiPathData getNextIconPath();
    // Of the icon that was given last.
    int getCurShowAdIndex() const { return _index; }
    HouseAdResourceData getAdResData();
    void showAd();
    void clickAd();

    // For callers outside this repository.
    void closeAd() {}

private:
    int _index = IconSbxiPathData::kNoIndex;
};
