/*
 * Sends requests to the simulated server and checks what it answers, what it records and what it
 * complains about. The parameterised tests run twice, once through a real socket and once with the
 * server taking over the network inside the process, and both must give the same results. The
 * server is a singleton: routes, offered files and ordered faults are set on it first, then
 * requests use them up. One further test lets the SDK itself send the request.
 */
#include "desktop/server/Server.h"
#include "desktop/server/Socket.h"
#include "engine/base/UrlEncodeHelper.h"
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace standin;
using namespace testing;

namespace {

/// The parameter tells whether it stands behind a socket or behind the seam.
struct StandInServer : TestWithParam<bool> {
    Server& server = *Server::getInstance();
    // Filled just for the socket variant, and kept as a member so that it stays open for the whole
    // test.
    std::optional<Socket> socket;

    StandInServer() {
        if (GetParam())
            socket.emplace();
        else
            server.takeOverNetwork();
    }

    // The body decides the method: an empty one makes a GET, anything else a POST.
    HttpResponse send(const std::string& target, const std::string& body = {}) const {
        return Exchange().run({body.empty() ? Method::Get : Method::Post, server.address() + target, {}, body});
    }
};

INSTANTIATE_TEST_SUITE_P(, StandInServer, Bool(), [](auto info) { return info.param ? "Socket" : "Seam"; });

} // namespace

TEST_P(StandInServer, RoutesByPathAndActAndUnwrapsEveryForm) {
    const std::string text = R"({"a":"x+y &=é"})";
    const std::string encoded = UrlEncodeHelper::url_encode(text);
    // Routes may share a path and differ by act, and "/below/" also takes what lies beneath it. In
    // the Json case data is not escaped, so the & and = inside the text must not end it, while the
    // &test=1 after it must be left out. In the Query case x%2By+%26%3D%C3%A9 becomes "x+y &=é",
    // as %2B is a plus and a bare plus is a space.
    const struct {
        Route route;
        std::string target;
        std::string body;
    } cases[] = {
        {{"s", Method::Get, "/one", "1", Form::Scrambled}, "/one?act=1&data=" + scrambled(text) + "&test=1"},
        {{"u", Method::Get, "/one", "2", Form::UrlEncoded}, "/one?act=2&data=" + encoded},
        {{"j", Method::Get, "/two", "1", Form::Json}, "/two?act=1&data=" + text + "&test=1"},
        {{"posted u", Method::Post, "/two", "1", Form::UrlEncoded}, "/two", "act=1&data=" + encoded + "&test=1"},
        {{"posted j", Method::Post, "/below/", "", Form::Json}, "/below/it", text},
        {{"query", Method::Get, "/three", "", Form::Query}, "/three?a=x%2By+%26%3D%C3%A9"},
    };
    for (const auto& test : cases)
        server.addRoute(test.route);
    for (const auto& test : cases) {
        EXPECT_EQ(send(test.target, test.body).body, R"({"status":1})") << test.route.name;
        EXPECT_THAT(server.requests(test.route.name), ElementsAre(Field(&Request::payload, text))) << test.route.name;
    }
    EXPECT_THAT(server.complaints(), IsEmpty());

    EXPECT_EQ(send("/one?act=3").status, 404);
    send("/one?act=1&data=rubbish");
    // The uid is left out on purpose. The request is complained about but still recorded, as its
    // description below shows.
    send(R"(/adsaccount/www/gateway.php?act=105&data={"sdkVersion":1,"appVersion":1,"adVersion":1,"packname":"p"})");
    EXPECT_THAT(server.complaints(),
                ElementsAre(HasSubstr("no route"), StartsWith("s: "), "configuration: \"uid\" is missing"));
    EXPECT_EQ(server.requests().back().description, "configuration: any news for p?");
}

TEST(StandInServerSettings, LeadTheSdksOwnRequestToItsRoute) {
    support::freshStage();
    const support::JavaSide java;
    Server& server = *Server::getInstance();
    server.takeOverNetwork();
    for (const auto& [section, key, value] : server.settings())
        GorvanAppConfig::overrideSetting(section, key, value);
    // One refusal makes the SDK ask again 5 seconds later. The 20 seconds below leave room for a
    // third request, which must not come once the second is answered.
    server.refuse("configuration", 1);

    GorvanSdk::getInstance()->requestConfigDataFromServer();
    support::runFor(20);
    const auto requests = server.requests("configuration");
    ASSERT_THAT(requests, SizeIs(2));
    EXPECT_NEAR(requests[1].time - requests[0].time, 5, 0.1);
    EXPECT_THAT(server.complaints(), IsEmpty());
}

TEST_P(StandInServer, ServesFilesInPartsAndPacked) {
    const std::string url = server.offerFile("a b.zip", "0123456789");
    const auto fetch = [&](const std::string& header) {
        const auto response = Exchange().run({.url = url, .headers = {header}});
        return std::to_string(response.status) + ' ' + response.body + headerValue(response.headers, "Content-Range");
    };
    EXPECT_EQ(fetch("Accept-Encoding: gzip"), "200 0123456789");
    // Offsets count from 0, so bytes=7- gives the last three of ten bytes. An offset of 10 is
    // already past the end and gets a 416 with the total size.
    EXPECT_EQ(fetch("Range: bytes=7-"), "206 789bytes 7-9/10");
    EXPECT_EQ(fetch("Range: bytes=10-"), "416 bytes */10");
    server.answerWith("file", Reply::text("packed").gzipEncoded());
    EXPECT_EQ(fetch("Accept-Encoding: gzip"), "200 packed");
}

TEST_P(StandInServer, MisbehavesAsOftenAsItIsTold) {
    server.offerFile("f", "sound");
    server.refuse("configuration");
    // The faults are used up one per request: the first fails, the second gets the 503 meant for
    // whichever route comes next, the third is garbled and the fourth is sound. The refusal of
    // "configuration" above has no count and must not touch the file route.
    server.refuse("file", 1);
    server.refuse(Server::kEveryRoute, 1, 503);
    server.garble("file", 1);
    EXPECT_FALSE(send("/files/f").succeeded);
    EXPECT_EQ(send("/files/f").status, 503);
    EXPECT_THAT(send("/files/f").body, HasSubstr("\xFF"));
    EXPECT_EQ(send("/files/f").body, "sound");
    EXPECT_THAT(server.requests("file"), SizeIs(4));
    EXPECT_THROW(server.refuse("misspelt"), std::invalid_argument);

    support::freshStage();
    server.delay("file", 1000);
    std::string error;
    // The Exchange is a temporary that is gone after this statement, while the request goes on.
    // The callback writes to error, which therefore has to live until the wait below is over.
    Exchange{.totalTimeout = 0.2}.start(
        {.url = server.address() + "/files/f", .callback = [&](const auto& response) { error = response.error; }});
    support::runUntil([&] { return !error.empty(); }, 1e7);
    EXPECT_EQ(error, "timed out");
}
