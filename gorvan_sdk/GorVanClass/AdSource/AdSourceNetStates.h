#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <map>

namespace adsource {

enum ADSOURCE_NET_TYPE : int {
    NET_GOOGLE_REFERRER_API,
    NET_FACEBOOK_API,
    NET_S2S,
    NET_IGNORE_S2S,
    NET_SEND_LOG,
    NET_GOOGLE_S2S
};
enum ADSOURCE_NET_STATE : int { NET_STATE_IDLE, NET_STATE_DONE, NET_STATE_SENDING, NET_STATE_FAILED };

/// Keeps each of attribution's requests from being sent while it is under way. For this run only.
class AdSourceNetStates : public gorvan::Singleton<AdSourceNetStates> {
public:
    bool isNetNeedSend(ADSOURCE_NET_TYPE type) { return _states[type] != NET_STATE_SENDING; }
    void onNetStateChanged(ADSOURCE_NET_TYPE type, ADSOURCE_NET_STATE state) { _states[type] = state; }

private:
    std::map<ADSOURCE_NET_TYPE, ADSOURCE_NET_STATE> _states;
};

} // namespace adsource
