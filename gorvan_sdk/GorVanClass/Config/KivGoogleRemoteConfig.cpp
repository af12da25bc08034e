#include "gorvan_sdk/GorVanClass/Config/KivGoogleRemoteConfig.h"

#include <utility>

namespace kivgoogle {

void KivGoogleRemoteConfig::_init() {
    _fetchFinished = false;
    GorvanPlatform::remoteConfigFetchAndActivate();
}

void KivGoogleRemoteConfig::registeFetchCallBack(Callback callback) {
    if (!_fetchFinished)
        _callbacks.push_back(std::move(callback));
    else if (callback)
        callback();
}

void KivGoogleRemoteConfig::forchFetchAndActive(Callback callback) {
    _callbacks.push_back(std::move(callback));
    _init();
}

void KivGoogleRemoteConfig::callbackWithFetchActiveFinished() {
    _fetchFinished = true;
    // A callback may start the next fetch, whose callbacks must wait for that one.
    for (const Callback& callback : std::exchange(_callbacks, {}))
        if (callback)
            callback();
}

std::string KivGoogleRemoteConfig::getJson(const std::string& key, engine::Json& json) const {
    std::string error;
    json = engine::Json::parse(getString(key), &error);
    return error;
}

} // namespace kivgoogle
