#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

namespace ad {

/// One value for each of the three formats.
template <class T>
struct PerFormat {
    T banner{};
    T interstitial{};
    T video{};

    /// Null for a format that is none of them.
    T* find(AdShowType format) {
        switch (format) {
        case AdShowType::Banner: return &banner;
        case AdShowType::Interstitial: return &interstitial;
        case AdShowType::Video: return &video;
        default: return nullptr;
        }
    }
    const T* find(AdShowType format) const { return const_cast<PerFormat*>(this)->find(format); }
};

} // namespace ad
