#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

namespace gtuser2 {

/// The per-user daily record. Switched off: it counts and sends nothing.
class GTUser : public gorvan::Singleton<GTUser> {
public:
    void setup(int /*userGroup*/) {}
    void onPause() {}
    void onResume() {}
    void shouldDisplayPlacement(const std::string& /*placement*/) {}
    void hasDisplayPlacement(const std::string& /*placement*/, bool /*houseAd*/, const std::string& /*detail*/) {}
    void clickPlacement(const std::string& /*placement*/) {}
};

} // namespace gtuser2
