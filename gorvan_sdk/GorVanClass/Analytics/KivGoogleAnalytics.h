#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace kivAnalytics {

/// The front of the analytics events. Switched off: it sends none.
class KivGoogleAnalytics : public gorvan::Singleton<KivGoogleAnalytics> {
public:
    void onAppPause() {}
    void onAppResume() {}
};

} // namespace kivAnalytics
