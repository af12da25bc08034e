#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

/// The packaged ad configuration, and the parameters in it that the server may replace: sampling rates and updates.
class GorvanServerConfig : public gorvan::Singleton<GorvanServerConfig> {
public:
    /// Reads the packaged file and applies its parameters.
    void init(int adTestValue);
    void reloadConfig() { init(_adTestValue); }

    engine::Json getJsonServerConfig() const { return _config; }
    /// Empty when the parameter is absent or no text.
    std::string getParametersForKey(const std::string& key) const { return _parameters[key].asString(); }

    /// Takes the parameters of a configuration that the server sent.
    void updateJsonParameters(const std::string& text);
    void setServerConfig(const std::string& text);
    std::string getServerConfig() const;

    /// Whether a newer version of the app is announced, and can be fetched now.
    bool isGameUpdatePrompt() const;
    void gameUpdateToStore() const;

private:
    void readPackagedConfig();
    void takeParameters(const engine::Json& config);
    bool drawSample(const std::string& rateKey) const;
    void forceUpdateWhenAsked() const;

    int _adTestValue = 0;
    engine::Json _config = "";
    engine::Json _parameters;
};
