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
      timeServer(setting("time_server")), webSite(setting("web_site")), ecpmService(setting("ecpm_service")),
      cpmLogHost(setting("cpm_log_host")), eventLogHost(setting("event_log_host")), ipTimeHost(setting("ip_time_host")),
      googleAdsHost(setting("google_ads_host")), unityAdsHost(setting("unity_ads_host")),
      deepLinkHost(setting("deep_link_host")), bidCheckTemplate(setting("bid_check_template")),
      eventLogSalt(setting("event_log_salt")), eventLogKeyFile(setting("event_log_key_file")) {}
