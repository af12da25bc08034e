#pragma once

#include "desktop/server/Server.h"
#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/gorvan_sdk/Phone.h"

#include <gmock/gmock.h>

#include <cstdlib>

namespace support {

/// Leads the four gateways of the reports to the stand-in server, and samples the user for all reports.
inline standin::Server& connectReportGateways() {
    standin::Server& server = *standin::Server::getInstance();
    server.takeOverNetwork();
    for (const char* host : {"other_services_host", "app_floor_host", "retention_host", "statistics_host"})
        Phone::configure("deployment", host, server.address());
    GorvanFile::getInstance()->setLevelStatisticsUser(true);
    GorvanFile::getInstance()->setGTStatisticsUser(true);
    return server;
}

inline void useTimeZone(const char* zone) {
    setenv("TZ", zone, true);
    tzset();
}

/// A phone in UTC whose reports reach the stand-in server, which must find nothing wrong with any of them.
struct ReportTest : testing::Test {
    ReportTest() {
        useTimeZone("UTC0");
        Phone::configure("is_test_open", "log_custom_for_gt_use_count", "false");
    }
    ~ReportTest() override { EXPECT_THAT(server.complaints(), testing::IsEmpty()); }

    /// Until the replies, and the replies to what those have caused, are in.
    static void settle() {
        for (int frame = 0; frame < 8; ++frame)
            step(0);
    }
    /// Long enough for every retry.
    static void giveUp() { skip(25); }
    void start(int levelType = Phone::kLevelType) {
        phone.startSdk(levelType);
        settle();
    }

    std::size_t count(const std::string& route) const { return server.requests(route).size(); }
    /// Without its brackets.
    engine::Json last(const std::string& route) const {
        const auto requests = server.requests(route);
        const engine::Json json = requests.empty() ? engine::Json() : requests.back().json;
        return json.isArray() ? json[0] : json;
    }

    Phone phone;
    standin::Server& server = connectReportGateways();
};

} // namespace support
