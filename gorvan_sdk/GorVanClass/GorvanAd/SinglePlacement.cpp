#include "gorvan_sdk/GorVanClass/GorvanAd/SinglePlacement.h"

#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

void SinglePlacement::init(const std::string& placementId) {
    _placements.emplace_back(placementId).requestIfDeviceIsKnown();
}

void SinglePlacement::firstRequestAd(const std::string& deviceId) {
    if (deviceId.empty() || !placement())
        return;
    GorvanFile::getInstance()->setDeviceId(deviceId);
    placement()->requestAdArray(deviceId);
}
