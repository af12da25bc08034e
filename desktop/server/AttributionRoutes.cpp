/*
 * Answers the game's requests about where an install came from, what time it is, and which
 * conversions and campaign events it reports. Each handler compares the request with the exact
 * members and values expected, complains about every difference it finds, and then gives a fixed
 * reply that depends at most on the request's time. Nothing is kept between requests. addRoutes
 * ties the handlers to their paths, and the Service object at the end passes it on.
 */
#include "desktop/server/Server.h"

#include <algorithm>

using namespace engine;

namespace standin {
namespace {

// Two routes share this path and differ in their `act`.
constexpr char kTrackingGateway[] = "/adtrack/www/wwwroot/gateway.php";
/// From the range that is set aside for examples.
constexpr char kPublicAddress[] = "203.0.113.7";

/// The object has these members and no others, and each is a text that says something.
void requireTexts(Request& request, const Json& object, const std::vector<std::string>& members) {
    // Two passes are needed: this one finds what is lacking, the next one what is too much. With
    // the list {"a", "b"}, an object with "a" and "c" draws two complaints, for "b" and for "c".
    for (const std::string& member : members)
        if (object[member].asString().empty())
            request.complain('"' + member + "\" is missing or empty");
    for (const auto& [member, value] : object.asObject())
        if (std::ranges::find(members, member) == members.end())
            request.complain('"' + member + "\" does not belong");
}

void requireValue(Request& request, const std::string& parameter, const std::string& value) {
    if (request.parameter(parameter) != value)
        request.complain('"' + parameter + "\" is not \"" + value + '"');
}

/// The gateways take one object in brackets.
const Json& recordOf(Request& request) {
    requireValue(request, "test", "1");
    if (request.json.asArray().size() != 1)
        request.complain("its data is not one record");
    return request.json[0];
}

/// The install came from a sample campaign, which turns the launch and revenue events on.
Reply answerMatch(Request& request) {
    // recordOf runs before requireTexts is entered, so the `test` parameter and the record count
    // are looked at before the members.
    requireTexts(request, recordOf(request), {"ia", "pn", "ud"});
    const std::string now = std::to_string(static_cast<std::int64_t>(request.time));
    // An array without names, so the order of the six values matters. The time goes last, as text
    // and without its fraction.
    return Reply::ok(Json::Array{"unityads", "sample-publisher", "sample-campaign", "sample-rid", "sample-game", now});
}

Reply answerIgnore(Request& request) {
    requireTexts(request, recordOf(request), {"cn", "ia", "pn"});
    return Reply::ok();
}

Reply answerSources(Request& request) {
    constexpr std::string_view kColumns = "nttttttntttttttnttttntttntttnt"; // Numbers and texts.
    const Json& record = recordOf(request);
    request.require(record, {"i", "p"});
    // One letter a column: a number and two texts give "ntt", and a value of another kind gives
    // "?". Comparing the whole string catches a wrong count, order or type at once, and the
    // complaint shows what came.
    std::string columns;
    for (const Json& column : record["i"].asArray())
        columns += column.isNumber() ? 'n' : column.isString() ? 't' : '?';
    if (columns != kColumns)
        request.complain("its columns are " + columns);
    return Reply::ok();
}

// Makes a handler for both time routes, which differ only in their member names. The pointers are
// copied, not the texts, so pass string literals or others that last as long as the route.
Handler tellsTime(const char* addressMember, const char* timeMember) {
    return [=](Request& request) {
        return Reply::json(
            Json::Object{{addressMember, kPublicAddress}, {timeMember, static_cast<std::int64_t>(request.time)}});
    };
}

Reply answerConversion(Request& request) {
    // These are wanted for any type of event. The branches below add to them before the one call
    // to requireTexts, which would otherwise report the additions as not belonging.
    std::vector<std::string> parameters{"dev_token", "link_id",     "app_event_type", "rdid",        "id_type",
                                        "lat",       "app_version", "os_version",     "sdk_version", "timestamp"};
    const std::string type = request.parameter("app_event_type");
    if (type == "custom")
        parameters.push_back("app_event_name");
    // Only a purchase has a price, so a `value` with another type draws a complaint.
    if (type == "in_app_purchase") {
        parameters.insert(parameters.end(), {"value", "currency_code"});
        requireValue(request, "currency_code", "USD");
    }
    // A copy, so that the erase leaves the request's own JSON as it came.
    Json::Object given = request.json.asObject();
    given.erase(""); // A custom event has "&&".
    requireTexts(request, given, parameters);
    requireValue(request, "id_type", "advertisingid");
    requireValue(request, "lat", "0");
    requireValue(request, "sdk_version", request.parameter("app_version"));
    // The event is sent by POST but has everything in its query, so a body of any length draws a
    // complaint.
    if (!request.parameter("timestamp").ends_with(".123456") || !request.body.empty())
        request.complain("its timestamp lacks the fraction, or it has a body");
    return Reply::text(R"({"ad_events":[],"errors":[],"attributed":false})");
}

Reply answerCampaignEvent(Request& request) {
    std::vector<std::string> parameters{
        "aid",        "tracking_enabled",          "campaign_id", "game_id", "platform", "store_id", "event", "ts",
        "install_ts", "was_conversion_attributed", "gamer_id"};
    // Whatever is not a session is held to the rules for revenue. An unknown event thus draws a
    // complaint about its name, and also about `value` and `currency` if it lacks them.
    if (request.parameter("event") != "session") {
        parameters.insert(parameters.end(), {"value", "currency"});
        requireValue(request, "event", "ad_revenue");
        requireValue(request, "currency", "USD");
    }
    // A session must have exactly the 11 parameters listed first, and a revenue event 13.
    requireTexts(request, request.json, parameters);
    requireValue(request, "platform", "android");
    return Reply::text("{}");
}

void addRoutes(Server& server) {
    server.addSetting({"deployment", "deep_link_host", "bubble"});
    server.addRoute({
        .name = "install match",
        .path = kTrackingGateway,
        .act = "114",
        .form = Form::Json,
        .answer = answerMatch,
        .describe = [](const Request& request) { return "who brought " + request.json[0]["ia"].asString() + '?'; },
    });
    server.addRoute({
        .name = "ignore match",
        .path = kTrackingGateway,
        .act = "112",
        .form = Form::Json,
        .answer = answerIgnore,
        .describe = [](const Request& request) { return request.json[0]["cn"].asString() + " is outranked"; },
    });
    server.addRoute({
        .name = "install sources",
        .path = "/remain/www/wwwroot/gateway.php",
        .act = "307",
        .form = Form::Json,
        .answer = answerSources,
        .describe = [](const Request& request) { return request.json[0]["i"][3].asString() + " counts"; },
    });
    server.addRoute({.name = "time by IP", .path = "/api/ip", .answer = tellsTime("client_ip", "unixtime")});
    server.addRoute(
        {.name = "gateway time", .path = "/adtrack/www/wwwroot/getip.php", .answer = tellsTime("ip", "time")});
    server.addRoute({
        .name = "conversion",
        .method = Method::Post,
        .path = "/pagead/conversion/app/1.0",
        .form = Form::Query,
        .answer = answerConversion,
        .describe = [](const Request& request) { return request.parameter("app_event_type"); },
    });
    server.addRoute({
        .name = "campaign event",
        .path = "/v1/events",
        .form = Form::Query,
        .answer = answerCampaignEvent,
        .describe = [](const Request& request) { return request.parameter("event"); },
    });
}

// Built during static initialization. The names here are local to the file, so this object is what
// brings addRoutes to the server.
const Service service(addRoutes);

} // namespace
} // namespace standin
