#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/SinglePlacement.h"

/// The placement of the strip of icons at a level's end.
class GorvanTableViewAdController : public gorvan::Singleton<GorvanTableViewAdController>, public SinglePlacement {
public:
    /// Null before `init`.
    GorvanAd* getGorvan() { return placement(); }
};
