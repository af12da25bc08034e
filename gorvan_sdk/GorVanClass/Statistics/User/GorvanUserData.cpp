/*
 * Answers questions about ad activity, level time and language that need more than a one-line
 * getter. Ad counts come from maps that live as long as the run, while the last preload's status
 * and eCPM go through Settings under one key per ad type.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace {

// The key holds the enum's number, so renumbering AdShowType would make a type read another one's
// values.
std::string requestStatusKey(ad::AdShowType type) {
    return "ad_rule_last_request_status_" + std::to_string(static_cast<int>(type));
}

std::string ecpmKey(ad::AdShowType type) {
    return "ad_rule_last_preload_success_ecpm_" + std::to_string(static_cast<int>(type));
}

} // namespace

int GorvanUserData::getLaunchAdRequestCount(ad::AdShowType type) const {
    // Looks before reading, since at() would throw for a type not yet counted.
    return _adRequests.contains(type) ? _adRequests.at(type) : 0;
}

int GorvanUserData::getLaunchAdShowCount(ad::AdShowType type) const {
    return _adShows.contains(type) ? _adShows.at(type) : 0;
}

void GorvanUserData::setLastAdRequestStatus(ad::AdShowType type, bool success) {
    // Stored as an int, which leaves -1 free to mean that nothing was stored yet.
    Settings::getInstance()->setInt(requestStatusKey(type), success);
}

int GorvanUserData::getLastAdRequestStatus(ad::AdShowType type) const {
    return Settings::getInstance()->getInt(requestStatusKey(type), -1);
}

void GorvanUserData::setLastAdPreloadSuccessEcpm(ad::AdShowType type, float ecpm) {
    Settings::getInstance()->setFloat(ecpmKey(type), ecpm);
}

float GorvanUserData::getLastAdPreloadSuccessEcpm(ad::AdShowType type) const {
    return Settings::getInstance()->getFloat(ecpmKey(type));
}

int GorvanUserData::getCurEnterLevelTimeSec() const {
    return GorvanLevelStatistics::getInstance()->getCurEnterLevelTimeSec();
}

std::string GorvanUserData::getCurrentLanguageCode() const {
    return GorvanTool::getCurrentLanguageCode();
}
