#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

#include <cmath>

using engine::Settings;
using std::is_same_v;

namespace gorvan {

template <class T>
T SettingsStore::read(const std::string& key, const T& fallback) {
    const auto* settings = Settings::getInstance();
    if constexpr (is_same_v<T, bool>)
        return settings->getBool(key, fallback);
    else if constexpr (is_same_v<T, int>)
        return settings->getInt(key, fallback);
    else if constexpr (is_same_v<T, std::string>)
        return settings->getString(key, fallback);
    else {
        // A sum that was once endless would stay so.
        const auto number = static_cast<T>(settings->getDouble(key, fallback));
        return std::isfinite(number) ? number : fallback;
    }
}

template <class T>
void SettingsStore::write(const std::string& key, const T& value) {
    auto* settings = Settings::getInstance();
    if constexpr (is_same_v<T, bool>)
        settings->setBool(key, value);
    else if constexpr (is_same_v<T, int>)
        settings->setInt(key, value);
    else if constexpr (is_same_v<T, float>)
        settings->setFloat(key, value);
    else if constexpr (is_same_v<T, double>)
        settings->setDouble(key, value);
    else
        settings->setString(key, value);
}

bool SettingsStore::contains(const std::string& key) {
    return Settings::getInstance()->contains(key);
}

void SettingsStore::remove(const std::string& key) {
    Settings::getInstance()->remove(key);
}

template <class T>
T PlatformStore::read(const std::string& key, [[maybe_unused]] const T& fallback) {
    if constexpr (is_same_v<T, bool>)
        return GorvanPlatform::getBoolForKey(key);
    else if constexpr (is_same_v<T, int>)
        return GorvanPlatform::getIntForKey(key, fallback);
    else if constexpr (is_same_v<T, std::int64_t>)
        return GorvanPlatform::getLongForKey(key);
    else
        return GorvanPlatform::getStringForKey(key);
}

template <class T>
void PlatformStore::write(const std::string& key, const T& value) {
    if constexpr (is_same_v<T, bool>)
        GorvanPlatform::setBoolForKey(key, value);
    else if constexpr (is_same_v<T, int>)
        GorvanPlatform::setIntForKey(key, value);
    else if constexpr (is_same_v<T, std::int64_t>)
        GorvanPlatform::setLongForKey(key, value);
    else
        GorvanPlatform::setStringForKey(key, value);
}

#define STORE_HOLDS(Store, T)                                                                                          \
    template T Store::read(const std::string&, const T&);                                                              \
    template void Store::write(const std::string&, const T&)

STORE_HOLDS(SettingsStore, bool);
STORE_HOLDS(SettingsStore, int);
STORE_HOLDS(SettingsStore, float);
STORE_HOLDS(SettingsStore, double);
STORE_HOLDS(SettingsStore, std::string);
STORE_HOLDS(PlatformStore, bool);
STORE_HOLDS(PlatformStore, int);
STORE_HOLDS(PlatformStore, std::int64_t);
STORE_HOLDS(PlatformStore, std::string);

} // namespace gorvan
