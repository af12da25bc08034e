/*
 * Tests the HTTP client against local servers, plain and encrypted: what goes out, what comes
 * back, and which exchanges have to fail. Most tests go through one helper, which sends a request
 * and waits until its single answer has arrived on the main thread. An echoing handler lets them
 * compare the request as the server saw it. The client is a singleton, so a test that changes its
 * timeouts must set them again.
 */
#include "engine/net/HttpClient.h"

#include "engine/files/FileUtils.h"
#include "engine/net/Url.h"
#include "tests/support/engine/LocalServer.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/SelfSigned.h"

#include <gtest/gtest.h>

#include <latch>

using namespace engine;

namespace {

HttpResponse fetch(HttpRequest request) {
    std::vector<HttpResponse> responses;
    request.callback = [&](const HttpResponse& response) {
        EXPECT_TRUE(isMainThread());
        responses.push_back(response);
    };
    HttpClient::getInstance()->send(std::move(request));
    // The callback must not run inside send, so a caller can finish its own work first.
    EXPECT_TRUE(responses.empty());
    EXPECT_TRUE(support::receiveUntil([&] { return responses.size() == 1; }));
    // Without an answer, at() throws and the test fails cleanly instead of reading past the end.
    return responses.at(0);
}

// Puts method, target, key header and body into the reply, with a blank after the first two. That
// is why the expected texts below end in a blank when key and body are empty.
void echo(const httplib::Request& request, httplib::Response& response) {
    response.status = request.has_param("refuse") ? 401 : 200;
    response.body = request.method + ' ' + request.target + ' ' + request.get_header_value("X-Key") + request.body;
}

} // namespace

TEST(HttpClient, RequestsGoOutAsGivenAndComeBackWithTheirAnswer) {
    support::LocalServer server;
    server.Get("/echo", echo).Post("/echo", echo);
    const auto url = "http://" + server.start() + "/echo";

    // Brackets, quotes, blanks, '|' and the two bytes of 'é' are escaped, while "%2F" is not
    // escaped a second time and "+,;" stay as they are. The part from '#' on is not sent.
    EXPECT_EQ(fetch({.url = url + "?data=[{\"a\": \"é|\"}]&b=%2F+,;#place"}).body,
              "GET /echo?data=%5B%7B%22a%22:%20%22%C3%A9%7C%22%7D%5D&b=%2F+,; ");
    EXPECT_EQ(fetch({HttpRequest::Method::Post, url}).body, "POST /echo ");

    const std::string binary("a\0b", 3);
    const auto refused = fetch({HttpRequest::Method::Post, url + "?refuse=1", {"X-Key: k:1"}, binary, "tag", 42});
    // A refusal by the server is still a completed exchange: "succeeded" is about getting an
    // answer, and the status tells which.
    EXPECT_TRUE(refused.succeeded);
    EXPECT_EQ(refused.status, 401);
    EXPECT_EQ(refused.body, "POST /echo?refuse=1 k:1" + binary);
    EXPECT_EQ(refused.request.tag, "tag");
    EXPECT_EQ(refused.request.userData, 42);

    // This server's limit, not the client's: the long line went out.
    EXPECT_EQ(fetch({.url = url + '?' + std::string(20'000, 'x')}).status, 414);
}

TEST(HttpClient, EveryFailureGetsItsOneAnswer) {
    // Declared before the server, so it still exists while the server shuts down with a handler
    // waiting on it.
    std::latch done(1);
    support::LocalServer server;
    server.Get("/silent", [&](const auto&, auto&) { done.wait(); });
    // Keeps sending, so it never falls silent, and the client must give up for another reason.
    server.Get("/endless", [](const auto&, httplib::Response& response) {
        response.set_chunked_content_provider("text/plain",
                                              [](auto, httplib::DataSink& sink) { return sink.write(".", 1); });
    });
    const auto url = "http://" + server.start();
    HttpClient::getInstance()->setTimeouts(0.1, 0.1);

    // An empty address, a server that does not answer, one that does not stop, and a port where no
    // server is expected.
    for (const auto& bad : {std::string(), url + "/silent", url + "/endless", std::string("http://127.0.0.1:1/")}) {
        const auto response = fetch({.url = bad});
        EXPECT_FALSE(response.succeeded) << bad;
        EXPECT_EQ(response.status, HttpResponse::kNoStatus);
        EXPECT_NE(response.error, "");
    }
    // Later tests would otherwise run with 0.1 seconds. The latch is released after that, or the
    // silent handler would keep the server from ending.
    HttpClient::getInstance()->setTimeouts(30, 60);
    done.count_down();
}

TEST(HttpClient, AReplyThatIsTooLongToKeepIsAFailure) {
    support::LocalServer server;
    // The number in the path is the length of the reply, which lets the test hit the limit
    // exactly: a reply of the largest size passes, one byte more fails.
    server.Get(R"(/(\d+))", [](const httplib::Request& request, httplib::Response& response) {
        response.body.resize(std::stoi(request.matches[1]), '.');
    });
    const auto url = "http://" + server.start() + '/';
    EXPECT_TRUE(fetch({.url = url + std::to_string(HttpClient::kLargestReply)}).isOk());
    EXPECT_FALSE(fetch({.url = url + std::to_string(HttpClient::kLargestReply + 1)}).succeeded);
}

TEST(HttpClient, ACertificateMustBeTrustedAndNameTheHost) {
    const auto reaches = [](const char* certifiedHost, bool trusted) {
        const support::SelfSigned identity(certifiedHost);
        if (trusted)
            identity.trust();
        support::LocalServer<httplib::SSLServer> server(identity.certificate.get(), identity.key.get());
        server.Get("/", echo);
        return fetch({.url = "https://" + server.start()}).succeeded;
    };
    const support::LogCapture log;
    EXPECT_FALSE(reaches("127.0.0.1", false));
    EXPECT_FALSE(reaches("other.example", true));
    // Two requests were refused, but the log names the host only once.
    EXPECT_EQ(log.countOf("127.0.0.1 is not trusted"), 1) << "a run";
    EXPECT_TRUE(reaches("127.0.0.1", true));
}

TEST(HttpClient, ARedirectNeverSendsASecretBodyInTheClear) {
    support::LocalServer plain;
    plain.Post("/", echo);
    const auto plainUrl = "http://" + plain.start();
    const support::SelfSigned identity("127.0.0.1");
    identity.trust();
    support::LocalServer<httplib::SSLServer> secure(identity.certificate.get(), identity.key.get());
    secure.Post("/", echo);
    secure.Post("/within", [](const auto&, auto& response) { response.set_redirect("/", 307); });
    // Status 307 keeps the method and the body, so following it to the plain server would send the
    // secret unencrypted. The same status within the encrypted server is followed, body included.
    secure.Post("/out", [&](const auto&, auto& response) { response.set_redirect(plainUrl, 307); });
    const auto url = "https://" + secure.start();

    EXPECT_EQ(fetch({HttpRequest::Method::Post, url + "/within", {}, "secret"}).body, "POST / secret");
    EXPECT_FALSE(fetch({HttpRequest::Method::Post, url + "/out", {}, "secret"}).succeeded);
}

TEST(Url, OnlyWellFormedWebAddressesAreTaken) {
    // Besides other schemes and a missing host, an empty port, a port above 65535 and a line break
    // inside the host are refused.
    for (const char* bad :
         {"ftp://a/", "file:///etc/hosts", "http://", "http://a:/", "http://a:99999", "http://a\r\nb/"})
        EXPECT_FALSE(Url::parse(bad)) << bad;
    const auto url = Url::parse("https://[::1]?a\r\n").value();
    // The brackets are taken off the host, the port follows from https, a '/' is put before the
    // bare query, and the line break in the query is escaped, so it cannot end the request line.
    EXPECT_EQ(std::tie(url.host, url.port, url.target), std::tuple("::1", 443, "/?a%0D%0A"));
}
