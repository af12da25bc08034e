#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAdController.h"

#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

using namespace engine;

namespace {

constexpr const char* kDefaultPosition = "0";

} // namespace

void GorvanAdController::addAdInit(const std::string& position, const std::string& placementId) {
    std::unique_lock lock(_mutex);
    const auto [entry, isNew] = _placements.try_emplace(position, placementId);
    lock.unlock();
    if (isNew)
        entry->second.requestIfDeviceIsKnown();
}

void GorvanAdController::firstRequestAdMap(const std::string& deviceId) {
    if (deviceId.empty())
        return;
    GorvanFile::getInstance()->setDeviceId(deviceId);
    requestAdMap();
}

void GorvanAdController::requestAdMap() {
    for (auto& [position, placement] : _placements)
        placement.requestIfDeviceIsKnown();
}

bool GorvanAdController::isHasAd(const std::string& position) {
    if (isMainThread())
        return !getValidAdResData(position).isNull();
    const GorvanInterstitialAd* placement = getGorvanInterstitialAd(position);
    return placement && placement->hasAnyLayerFile();
}

HouseAdResourceData GorvanAdController::getValidAdResData(const std::string& position) {
    GorvanInterstitialAd* placement = getGorvanInterstitialAd(position);
    return placement ? placement->getValidAdResData() : Json();
}

GorvanInterstitialAd* GorvanAdController::getGorvanInterstitialAd(const std::string& position) {
    const std::lock_guard lock(_mutex);
    const auto found = _placements.find(_placements.contains(position) ? position : kDefaultPosition);
    return found == _placements.end() ? nullptr : &found->second;
}

Json::Array GorvanAdController::getInstalledAdArray() const {
    Json::Array packages = Json::parse(GorvanFile::getInstance()->getAdPackageSet()).asArray();
    std::erase_if(packages, [](const Json& package) { return !GorvanPlatform::isInstalledApp(package.asString()); });
    return packages;
}
