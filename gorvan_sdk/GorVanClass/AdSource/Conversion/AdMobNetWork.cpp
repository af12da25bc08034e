#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobNetWork.h"

#include "engine/base/MainThread.h"
#include "engine/base/Strings.h"
#include "engine/net/HttpClient.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"

using namespace engine;
using gorvan::Deployment;
using gorvan::Query;

struct AdMobNetWork::TimeSource {
    std::string url;
    const char* ipMember;
    const char* timeMember;
};

std::vector<AdMobNetWork::TimeSource> AdMobNetWork::timeSources() {
    auto* deployment = Deployment::getInstance();
    std::vector<TimeSource> sources;
    if (!deployment->ipTimeHost.empty())
        sources.push_back({deployment->ipTimeHost + "/api/ip", "client_ip", "unixtime"});
    if (const std::string& gateway = deployment->hosts[gorvan::Gateway::AdTracking]; !gateway.empty())
        sources.push_back({gateway + "/adtrack/www/wwwroot/getip.php", "ip", "time"});
    return sources;
}

struct AdMobNetWork::Conversion {
    AdMobRequestEvent event;
    std::string appVersion;
    std::string osVersion;
    std::string advertisingId;
    AdMobResultCallback onResult;

    void end(const AdMobResponseEvent& result) const {
        if (onResult)
            onResult(&result);
    }
};

AdMobNetWork* AdMobNetWork::getInstance(const std::string& devToken, const std::string& linkId) {
    static auto* instance = new AdMobNetWork(devToken, linkId);
    return instance;
}

void AdMobNetWork::SendAdMobEvent(const AdMobRequestEvent& event, const std::string& appVersion,
                                  const std::string& osVersion, const std::string& advertisingId,
                                  AdMobResultCallback onResult) const {
    GetUnixTimeAndIP({event, appVersion, osVersion, advertisingId, std::move(onResult)}, 0);
}

void AdMobNetWork::GetUnixTimeAndIP(const Conversion& conversion, std::size_t source) const {
    const std::vector<TimeSource> sources = timeSources();
    if (source >= sources.size())
        return postToMainThread([conversion] { conversion.end(AdMobResponseEvent::failure("[err 5]: ip time")); });

    const auto onReply = [this, conversion, source, asked = sources[source]](const HttpResponse& response) {
        if (!response.isOk() || !PaseTimeSeverData(response.body, asked, conversion))
            GetUnixTimeAndIP(conversion, source + 1);
    };
    HttpClient::getInstance()->send({.url = sources[source].url, .callback = onReply});
}

bool AdMobNetWork::PaseTimeSeverData(const std::string& body, const TimeSource& source,
                                     const Conversion& conversion) const {
    std::string error;
    const Json reply = Json::parse(body, &error);
    if (!error.empty())
        return false;
    const Json& time = reply[source.timeMember];
    kivAnalytics::KivGoogleAnalytics::getInstance()->onGotIPAndServerTime(reply[source.ipMember].asString(),
                                                                          time.asInt());
    SendS2SRequest(conversion, time.asInt64());
    return true;
}

void AdMobNetWork::SendS2SRequest(const Conversion& conversion, std::int64_t serverTime) const {
    HttpClient::getInstance()->send({
        .method = HttpRequest::Method::Post,
        .url =
            Deployment::getInstance()->googleAdsHost + "/pagead/conversion/app/1.0?" + queryOf(conversion, serverTime),
        .callback =
            [conversion](const HttpResponse& response) {
                conversion.end(response.isOk() ? AdMobResponseEvent::fromReply(response.body)
                                               : AdMobResponseEvent::failure("[err 4]:" + response.body));
            },
    });
}

std::string AdMobNetWork::queryOf(const Conversion& conversion, std::int64_t serverTime) const {
    const AdMobRequestEvent& event = conversion.event;
    const bool isCustom = event.GetEventType() == CUSTOME_TYPE;
    Query query;
    query.add("app_event_type", isCustom ? "custom" : event.GetEventName());
    if (isCustom)
        query.add("app_event_name", event.GetEventName());
    query.add("rdid", conversion.advertisingId).add("id_type", "advertisingid").add("lat", 0);
    query.add("app_version", conversion.appVersion).add("os_version", conversion.osVersion);
    query.add("sdk_version", conversion.appVersion).add("timestamp", std::to_string(serverTime) + ".123456");
    if (event.GetEventType() == IN_APP_PURCHASE)
        query.add("value", format("%0.4f", event.GetEventParam1Float())).add("currency_code", "USD");
    // Custom events have always gone with an empty parameter behind the account.
    return Query().add("dev_token", _devToken).add("link_id", _linkId).text() + (isCustom ? "&&" : "&") + query.text();
}
