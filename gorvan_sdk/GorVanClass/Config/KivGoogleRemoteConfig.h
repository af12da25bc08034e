#pragma once

#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

namespace kivgoogle {

/// The values that the platform's analytics service hands out. Creating it starts the first fetch.
class KivGoogleRemoteConfig : public gorvan::Singleton<KivGoogleRemoteConfig> {
public:
    using Callback = std::function<void()>;

    /// Starts a fetch.
    void _init() override;
    /// Calls back when the running fetch has finished; at once when none runs.
    void registeFetchCallBack(Callback callback);
    void callbackWithFetchActiveFinished();

    std::string getString(const std::string& key) const { return GorvanPlatform::getGoogleRemoteConfigString(key); }
    bool getBool(const std::string& key) const { return GorvanPlatform::getGoogleRemoteConfigBool(key); }
    double getDouble(const std::string& key) const { return GorvanPlatform::getGoogleRemoteConfigDouble(key); }
    /// Returns why the value is no JSON; empty when it is.
    std::string getJson(const std::string& key, engine::Json& json) const;

    // For callers outside this repository.
    /// Starts a fetch and calls back when it has finished.
    void forchFetchAndActive(Callback callback);
    std::int64_t getLong(const std::string& key) const { return GorvanPlatform::getGoogleRemoteConfigLong(key); }

private:
    bool _fetchFinished = false;
    std::vector<Callback> _callbacks;
};

} // namespace kivgoogle
