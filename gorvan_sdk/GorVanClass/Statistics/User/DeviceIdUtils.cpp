#include "gorvan_sdk/GorVanClass/Statistics/User/DeviceIdUtils.h"

#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

namespace {

/// An id of this length is a random text, which stands in where the device gave none.
constexpr std::size_t kRandomIdLength = 50;

const gorvan::Setting<std::string> kSettledId{"diu_did_21038"};

} // namespace

std::string DeviceIdUtils::getDeviceId() {
    if (std::string settled = kSettledId.get(); !settled.empty())
        return settled;
    const std::string id = GorvanFile::getInstance()->getDeviceId();
    if (id.size() == kRandomIdLength)
        return GorvanPlatform::getLocalSharedDeviceId();
    if (!id.empty())
        kSettledId.set(id);
    return id;
}
