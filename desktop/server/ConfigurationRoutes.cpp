/*
 * Checks that a configuration request has its five expected members and answers with a bare ok,
 * whatever versions the request names, so its replies don't depend on the game's version or on
 * earlier requests.
 */
#include "desktop/server/Server.h"

namespace standin {
namespace {

/// There is no configuration newer than the packaged one.
Reply answerConfiguration(Request& request) {
    request.require(request.json, {"sdkVersion", "appVersion", "adVersion", "packname", "uid"});
    return Reply::ok();
}

void addRoutes(Server& server) {
    server.addRoute({
        .name = "configuration",
        .path = "/adsaccount/www/gateway.php",
        .act = "105",
        .form = Form::UrlEncoded,
        .answer = answerConfiguration,
        .describe = [](const Request& request) { return "any news for " + request.json["packname"].asString() + '?'; },
    });
}

const Service service(addRoutes);

} // namespace
} // namespace standin
