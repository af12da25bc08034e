/*
 * Keeps remote configuration values in a map behind a mutex and answers the game's typed lookups
 * from it. A value set at any time shows in the next lookup. A fetch changes nothing and just
 * reports its completion to the game through a native. Registering the methods also empties the
 * map, so values have to be set after that.
 */
#include "java/standin/RemoteConfig.h"

#include "java/standin/JavaClasses.h"

#include <map>

namespace java {
namespace {

struct RemoteValues {
    std::mutex mutex;
    std::map<std::string, JavaValue> byKey;
};

// Made on first use and not destroyed, so a thread that still asks during exit finds a live mutex.
RemoteValues& remoteValues() {
    static auto* instance = new RemoteValues;
    return *instance;
}

template <class T>
JavaValue remoteValue(const Arguments& arguments) {
    const std::lock_guard lock(remoteValues().mutex);
    // operator[] adds an empty value for an unknown key, so even a lookup writes to the map and
    // needs the lock.
    return remoteValues().byKey[arguments[0].as<std::string>()].as<T>();
}

} // namespace

void setRemoteValue(const std::string& key, JavaValue value) {
    const std::lock_guard lock(remoteValues().mutex);
    remoteValues().byKey[key] = std::move(value);
}

void standin::defineRemoteConfig() {
    const std::vector<MethodTable::Row> methods = {
        {"getGoogleRemoteConfigString", "(Ljava/lang/String;)Ljava/lang/String;", remoteValue<std::string>},
        {"getGoogleRemoteConfigBool", "(Ljava/lang/String;)Z", remoteValue<bool>},
        {"getGoogleRemoteConfigLong", "(Ljava/lang/String;)J", remoteValue<std::int64_t>},
        {"getGoogleRemoteConfigDouble", "(Ljava/lang/String;)D", remoteValue<double>},
        {"remoteConfigFetchAndActivate", "()V", answersWith("nativeRemoteConfigFetchComplete")},
    };
    MethodTable::getInstance()->define(kPlatformClass, methods);
    const std::lock_guard lock(remoteValues().mutex);
    remoteValues().byKey.clear();
}

} // namespace java
