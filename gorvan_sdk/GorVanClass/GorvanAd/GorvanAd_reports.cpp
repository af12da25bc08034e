#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAd.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAdController.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace {

constexpr int kSdkVersion = 2;

int launchDay() {
    constexpr int kMinutesADay = 24 * 60;
    return GorvanTool::getIntervalMinForFirstLaunch() / kMinutesADay + 1;
}

/// Adds what every request says of the player, and scrambles it.
std::string requestData(const std::string& placementId, const std::string& deviceId, Json::Object fields) {
    fields.insert({
        {"placementId", placementId},
        {"country", GorvanPlatform::getCountryCode()},
        {"lan", GorvanTool::getCurrentLanguageCode()},
        {"DeviceID", deviceId},
        {"launchDay", launchDay()},
        {"maxLevel", GorvanFile::getInstance()->getMaxLevel()},
    });
    return GorvanTool::getInstance()->encrypt(Json(std::move(fields)).dump(Json::Layout::Spaced));
}

void report(NET_ACT act, std::string data) {
    GorvanNet::getInstance()->sendHttp(act, std::move(data), nullptr);
}

} // namespace

std::string GorvanAd::getRequestAdUrl(const std::string& placementId, const std::string& screen,
                                      const std::string& deviceId) {
    const Json installed = GorvanAdController::getInstance()->getInstalledAdArray();
    return requestData(placementId, deviceId,
                       {{"screen", screen}, {"adPList", installed}, {"sdkVersion", kSdkVersion}});
}

std::string GorvanAd::getShowAdUrl(const std::string& placementId, const std::string& deviceId,
                                   const std::string& adsId) {
    return requestData(placementId, deviceId, {{"cmd", "Impressions"}, {"adsId", adsId}});
}

std::string GorvanAd::getClickAdUrl(const std::string& placementId, const std::string& deviceId,
                                    const std::string& adsId) {
    return requestData(placementId, deviceId, {{"cmd", "Click"}, {"adsId", adsId}});
}

// Not a `Query`: the tracker takes the values as they stand, without decoding.
std::string GorvanAd::getClickAdUrl_s2s(const std::string& productId, const std::string& placementId,
                                        const std::string& deviceId, const std::string& adsId) {
    return "dd=" + GorvanTool::getInstance()->encrypt(deviceId) + "&placementId=" + placementId + "&adsId=" + adsId +
           "&pn=" + productId + "&lan=" + GorvanTool::getCurrentLanguageCode() +
           "&country=" + GorvanPlatform::getCountryCode() + "&launchDay=" + std::to_string(launchDay()) +
           "&maxLevel=" + std::to_string(GorvanFile::getInstance()->getMaxLevel());
}

void GorvanAd::showAd(int index) const {
    if (const HouseAdEntry* ad = entryAt(index))
        report(NET_ACT::HouseAdShow, getShowAdUrl(_placementId, _deviceId, ad->adsId));
}

void GorvanAd::clickAd(int index) const {
    const HouseAdEntry* ad = entryAt(index);
    if (!ad)
        return;
    report(NET_ACT::HouseAdClick, getClickAdUrl(_placementId, _deviceId, ad->adsId));
    report(NET_ACT::HouseAdTracking, getClickAdUrl_s2s(ad->productId, _placementId, _deviceId, ad->adsId));
    GorvanPlatform::showMarketForGorvan(ad->productId);
}
