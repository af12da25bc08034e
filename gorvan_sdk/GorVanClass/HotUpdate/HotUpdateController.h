#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "runtimes/ObserverList.h"

#include <string>

namespace QZHotUpdate {

struct AskForUpdateConfig {
    bool is_force = false;
    std::string url;
    std::string title;
    std::string msg;
};

/// Fetches and applies patches. Switched off: it never checks for one.
class HotUpdateController : public gorvan::Singleton<HotUpdateController> {
public:
    void onResume() {}
    /// Told, on any thread, when the server asks for a newer app.
    runtimes::ObserverList<AskForUpdateConfig> askUpgradeObservers;
};

} // namespace QZHotUpdate
