#include "gorvan_sdk/GorVanClass/Config/Deployment.h"

#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"

namespace {

std::string setting(const char* key) {
    return GorvanAppConfig::getInstance()->getConfigStringValue("deployment", key);
}

} // namespace

gorvan::Deployment::Deployment()
    : hosts{{Gateway::HouseAd, setting("house_ad_host")},
            {Gateway::AdTracking, setting("ad_tracking_host")},
            {Gateway::OtherServices, setting("other_services_host")},
            {Gateway::AdsAccount, setting("ads_account_host")},
            {Gateway::AppFloor, setting("app_floor_host")},
            {Gateway::Retention, setting("retention_host")},
            {Gateway::Statistics, setting("statistics_host")}},
      timeServer(setting("time_server")), webSite(setting("web_site")) {}
