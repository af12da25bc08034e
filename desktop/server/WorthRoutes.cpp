/*
 * Answers four requests about ad prices and the player's country with fixed replies that do not
 * depend on the values sent. Three of the handlers check the request's form before they answer,
 * and two routes describe themselves by the country asked for. Routes without a method keep the
 * default of the route type.
 */
#include "desktop/server/Server.h"
#include "engine/base/Codecs.h"

namespace standin {
namespace {

Reply answerPriceTable(Request& request) {
    request.require(request.json, {"packagename", "country"});
    return Reply::text("{}"); // The packaged prices hold.
}

Reply answerFloors(Request& request) {
    request.require(request.json, {"packagename", "country"});
    // The same empty object as in the price table, but here it goes out in base64.
    return Reply::text(engine::base64Encode("{}"));
}

Reply takeEncryptedCpm(Request& request) {
    request.require(request.json, {"cpm", "local_time", "pkg", "uuid"});
    // A complaint does not change the reply, which stays OK.
    if (request.header("Content-Type") != "application/json")
        request.complain("the body is not declared as JSON");
    return Reply::ok();
}

std::string forWhichCountry(const Request& request) {
    return "for " + request.json["country"].asString();
}

void addRoutes(Server& server) {
    server.addRoute({
        .name = "country",
        .path = "/adsaccount/www/getCountry.php",
        .answer = [](Request&) { return Reply::text("DE"); }, // One whose players are asked for their consent.
        .describe = [](const Request&) { return "where is this address?"; },
    });
    server.addRoute({
        .name = "price table",
        .path = "/ecpm/getecpm.php",
        .form = Form::Query,
        .answer = answerPriceTable,
        .describe = forWhichCountry,
    });
    server.addRoute({
        .name = "floors",
        .path = "/ecpm/getsmaatoecpm.php",
        .form = Form::Query,
        .answer = answerFloors,
        .describe = forWhichCountry,
    });
    server.addRoute({
        .name = "encrypted CPM",
        .method = Method::Post,
        .path = "/favr.log",
        .form = Form::Json,
        .answer = takeEncryptedCpm,
    });
}

// Its construction, during static initialisation, hands over addRoutes, which nothing else here
// calls.
const Service service(addRoutes);

} // namespace
} // namespace standin
