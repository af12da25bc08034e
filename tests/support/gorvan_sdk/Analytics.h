#pragma once

#include "desktop/server/Server.h"
#include "tests/support/gorvan_sdk/Phone.h"

namespace engine {
inline void PrintTo(const Json& value, std::ostream* out) {
    *out << value.dump();
}
} // namespace engine

namespace support {

/// Leads every host of the settings to the stand-in server, on game time. Before anything reads "app.txt".
inline standin::Server& connectToStandInServer() {
    standin::Server& server = *standin::Server::getInstance();
    server.takeOverNetwork();
    for (const auto& [section, key, value] : server.settings())
        Phone::configure(section, key, value);
    return server;
}

/// The properties of each event of that name that the Java side's analytics service has got.
inline engine::Json::Array analyticsEvents(const Phone& phone, const std::string& name) {
    engine::Json::Array events;
    for (const java::Arguments& call : phone.java.calls("SendGoogleAnalyticsEventLog"))
        if (call[0].as<std::string>() == name)
            events.push_back(engine::Json::parse(call[1].as<std::string>()));
    return events;
}

} // namespace support
