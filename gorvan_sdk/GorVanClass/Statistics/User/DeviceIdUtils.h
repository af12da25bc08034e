#pragma once

#include <string>

/// The device's id in reports and block lists.
class DeviceIdUtils {
public:
    /// Empty while none is known. The first real id stays the answer for good.
    static std::string getDeviceId();
};
