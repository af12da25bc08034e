/*
 * Answers the game's house-ad requests: the list of ads with their archives, the report of an
 * impression or a click, and the tracking call. The handlers note what a request lacks as
 * complaints on it and reply with status 1 all the same, so a breach shows in `Server::complaints`
 * and not in the reply. List and report share one path and are told apart by their act. The
 * Service at the end hands the routes to the server.
 */
#include "desktop/server/Server.h"
#include "engine/files/FileUtils.h"

using namespace engine;

namespace standin {
namespace {

constexpr char kGateway[] = "/newPush/www/wwwroot/gateway.php";
/// Made of "assets/archives/samples.xml".
constexpr const char* kSampleApps[] = {"skyward_buddy", "petal_lagoon"};

void requirePlayer(Request& request) {
    request.require(request.json, {"placementId", "country", "lan", "DeviceID", "launchDay", "maxLevel"});
    if (request.json["launchDay"].asInt() < 1)
        request.complain("days count from 1");
}

/// Every placement gets both samples.
Reply answerList(Request& request) {
    requirePlayer(request);
    request.require(request.json, {"screen", "adPList", "sdkVersion"});
    Json::Array ads;
    for (const std::string app : kSampleApps) {
        const std::string archive = FileUtils::getInstance()->readText("samples/" + app + ".zip");
        // The size is read before the new ad goes in, so the ids are "1" and "2". Offering an
        // archive again replaces the contents under the same path. The call back into the server
        // works from a handler because the server's mutex is recursive.
        ads.emplace_back(Json::Object{{"productId", "org.example." + app},
                                      {"adsId", std::to_string(ads.size() + 1)},
                                      {"Path", Server::getInstance()->offerFile(app + ".zip", archive)}});
    }
    // "data" is thus one scrambled text inside a plain JSON reply, not an array.
    return Reply::ok(scrambled(Json(ads).dump()));
}

Reply answerReport(Request& request) {
    requirePlayer(request);
    request.require(request.json, {"adsId"});
    if (request.json["cmd"] != "Impressions" && request.json["cmd"] != "Click")
        request.complain("\"cmd\" is neither an impression nor a click");
    return Reply::ok();
}

Reply answerTracking(Request& request) {
    request.require(request.json, {"dd", "placementId", "adsId", "pn", "lan", "country", "launchDay", "maxLevel"});
    return Reply::ok();
}

std::string placementOf(const Request& request) {
    return "placement " + request.json["placementId"].asString();
}

void addRoutes(Server& server) {
    server.addRoute({
        .name = "house-ad list",
        .path = kGateway,
        .act = "106",
        .form = Form::Scrambled,
        .answer = answerList,
        .describe = placementOf,
    });
    server.addRoute({
        .name = "house-ad report",
        .path = kGateway,
        .act = "105",
        .form = Form::Scrambled,
        .answer = answerReport,
        .describe =
            [](const Request& request) {
                return request.json["cmd"].asString() + " of ad " + request.json["adsId"].asString() + " in " +
                       placementOf(request);
            },
    });
    // With no act given, path and method alone select this route.
    server.addRoute({
        .name = "house-ad tracking",
        .path = "/adtrack/www/wwwroot/push/tracking.php",
        .form = Form::Query,
        .answer = answerTracking,
        .describe = [](const Request& request) { return "sent to the store for " + request.json["pn"].asString(); },
    });
}

const Service service(addRoutes);

} // namespace
} // namespace standin
