#pragma once

#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

namespace gorvan {

/// The Java side's store through those "long" accessors that carry 32 bits.
struct PlatformLongStore {
    template <std::same_as<int> T>
    static T read(const std::string& key, T fallback) {
        return GorvanPlatform::getLongForKey(key, fallback);
    }
    template <std::same_as<int> T>
    static void write(const std::string& key, T value) {
        GorvanPlatform::setLongForKey(key, value);
    }
};

using PlatformLong = Stored<PlatformLongStore, int>;

} // namespace gorvan
