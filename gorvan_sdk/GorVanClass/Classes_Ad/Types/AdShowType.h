#pragma once

#include "gorvan_sdk/GorVanClass/Base/NameTable.h"

#include <array>
#include <string>

namespace ad {

/// An ad's format. App-open and house ads count as interstitials.
enum class AdShowType { Banner = 0, Interstitial = 1, Video = 2, Unknown = 999 };

inline constexpr std::array kAdShowTypes{AdShowType::Banner, AdShowType::Interstitial, AdShowType::Video};

/// As the rule file and the strategies' events name the formats.
inline const gorvan::NameTable<AdShowType> kAdShowTypeNames{
    {"BANNER", AdShowType::Banner},
    {"INTERSTITIAL", AdShowType::Interstitial},
    {"VIDEO", AdShowType::Video},
    {"Unknown", AdShowType::Unknown},
};

/// The short word of file names, keys and event properties.
inline std::string getAdshowTypeString(AdShowType format) {
    switch (format) {
    case AdShowType::Banner: return "banner";
    case AdShowType::Interstitial: return "inter";
    case AdShowType::Video: return "video";
    default: return "unknown";
    }
}

} // namespace ad
