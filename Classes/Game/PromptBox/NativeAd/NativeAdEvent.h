#pragma once

#include "Classes/Tool/NativeUtils.h"

/// What the Java side is told about the native ad of a placement.
enum class NativeAdEvent { Built = 0, Destroyed = 1, Click = 2, Reload = 3, AdChoices = 4 };

inline void reportNativeAd(NativeAdEvent event, const std::string& placement, int index = 0) {
    callFacebookAdPos(static_cast<int>(event), index, placement);
}
