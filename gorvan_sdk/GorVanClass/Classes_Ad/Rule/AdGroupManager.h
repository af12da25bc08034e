#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Gives each user group its own ad configuration folder. Switched off: everybody has the packaged one.
class AdGroupManager : public gorvan::Singleton<AdGroupManager> {
public:
    void addAdSearchPathByUserGroup(int /*userGroup*/) {}
};

} // namespace ad
