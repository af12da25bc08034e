#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <map>

/// Spaces out the uploads of two reports, the more the older the install is.
class ServerSendController : public gorvan::Singleton<ServerSendController> {
public:
    enum class SERVER_TYPE { Retention = 0, DailyRecord = 1 };

    bool isSendCheckOk(SERVER_TYPE type) const;
    /// The rule itself. `lastSendSec` is 0 when nothing has been sent.
    bool isSendCheckOk(int lastSendSec, int, int firstLaunchDay, int nowSec) const;
    void onSendSuccess(SERVER_TYPE type);
    /// Lets the next uploads go at once, unless the pause is only an ad's.
    void resetAllOnPause();

private:
    std::map<SERVER_TYPE, int> _lastSendSec;
};
