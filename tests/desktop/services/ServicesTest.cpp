#include "desktop/server/Server.h"
#include "engine/base/Worker.h"
#include "engine/net/Exchange.h"
#include "engine/net/HttpClient.h"
#include "java/standin/AdNetwork.h"
#include "tests/support/desktop/ScriptedApp.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <thread>

using namespace engine;
using namespace testing;

namespace {

// Atomic because libraries may open sockets on threads of their own.
std::atomic<int> internetSockets = 0;

constexpr const char* kToTheTitle = "until sbxQCoreBtn\n wait 2";
constexpr const char* kIntoTheFirstLevel = "tap sbxQCoreBtn\n until efx_ReadyGo";
constexpr const char* kToTheWin = "play end\n until MGameOverLayer\n wait 2";

standin::Server& server() {
    return *standin::Server::getInstance();
}

/// Since the last call, in the order of sending.
std::vector<std::string> takeRoutes() {
    // Complaints are checked at each reading, so a malformed request is reported with the step
    // that sent it.
    EXPECT_THAT(server().complaints(), IsEmpty());
    std::vector<std::string> routes;
    for (const standin::Request& request : server().requests())
        routes.push_back(request.route);
    server().forgetRequests();
    return routes;
}

/// Real time, for real sockets.
bool waitFor(const std::function<bool()>& condition, const std::function<void()>& tick) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(120);
    // The condition is tested before the first tick, so one that already holds costs no frame.
    // Yielding gives the socket threads a chance to run.
    for (; !condition() && std::chrono::steady_clock::now() < end; std::this_thread::yield())
        tick();
    return condition();
}

} // namespace

/// Takes the C library's place for every library in this program.
extern "C" [[gnu::visibility("default")]] int socket(int family, int type, int protocol) {
    // A comparison adds 0 or 1, so local sockets such as AF_UNIX are passed on without being
    // counted.
    internetSockets += family == AF_INET || family == AF_INET6;
    // Goes straight to the kernel, because a call to socket() would come back to this function. On
    // failure syscall also returns -1 and sets errno, as callers expect.
    return static_cast<int>(syscall(SYS_socket, family, type, protocol));
}

TEST(PlainPlay, OpensNoConnectionShowsNoAdAndWritesNoWarning) {
    // Created before the game and destroyed after it, so launch and shutdown are captured too.
    const support::LogCapture log;
    support::ScriptedApp game;
    EXPECT_THAT(server().requests(), IsEmpty());
    Exchange::setTransport({});
    for (const char* lines :
         {kToTheTitle, kIntoTheFirstLevel, kToTheWin, "background\n clock +90000\n foreground\n wait 25",
          "level 4\n play end\n wait 12\n back\n wait 3"}) {
        // Each script goes on from where the last one stopped, so the first failure ends the test.
        ASSERT_EQ(game.play(lines), "");
        EXPECT_FALSE(java::AdNetwork::getInstance()->fullScreenAd() || java::AdNetwork::getInstance()->banner());
    }
    EXPECT_THAT(log.lines(), IsEmpty());
    EXPECT_EQ(internetSockets, 0);

    // The counter is put to the proof: a deliberate connection must raise it, otherwise the zero
    // above could just mean that the hook was never reached.
    HttpClient::getInstance()->send({.url = "http://127.0.0.1:1/"});
    EXPECT_TRUE(waitFor([] { return internetSockets > 0; }, game.ticker())) << "a connection would have been seen";
}

TEST(Services, SendTheirRequestsInTheirOrder) {
    support::ScriptedApp game({.hasServices = true});
    const auto sentDuring = [&](const char* lines) {
        EXPECT_EQ(game.play(lines), "");
        // Without this wait, a request still being prepared by a worker could slip into the next
        // step's list.
        Worker::waitUntilAllIdle();
        return takeRoutes();
    };

    std::vector<std::string> atLaunch = sentDuring("");
    // Removing it, while insisting that it was there exactly once, lets the remaining routes be
    // compared in strict order.
    EXPECT_EQ(std::erase(atLaunch, "hot update"), 1u) << "it goes from a thread of its own, at no fixed place";
    EXPECT_THAT(atLaunch, ElementsAre("country", "time by IP", "token", "install match", // The first stage.
                                      "retention date", "user record", "level", "configuration"));
    // What the replies lead to. The files are a patch, the floor models and two house ads.
    EXPECT_THAT(sentDuring(kToTheTitle),
                UnorderedElementsAre("price table", "conversion", "events", "retention", "campaign event", "retention",
                                     "install sources", "house-ad list", "house-ad list", "file", "file", "file",
                                     "file"));
    EXPECT_THAT(sentDuring(kIntoTheFirstLevel), ElementsAre("retention", "user record", "level"));
    EXPECT_THAT(sentDuring(kToTheWin), ElementsAre("retention", "user record", "level"));
    // Ads wait for consent. The last is the revenue of the first banner.
    EXPECT_THAT(sentDuring("tap btnConsent\n wait 8"),
                ElementsAre("country", "house-ad list", "bids", "loss notice", "campaign event"));
    EXPECT_THAT(sentDuring("background"), ElementsAre("retention", "user record", "retention", "events"));
}

TEST(Services, ReachTheStandInServerThroughItsSocket) {
    desktop::App app({.hasServices = true}, desktop::App::Mode::Live);
    app.launch();
    // Only asks that each route has been seen at least once. Order and number are left to the
    // scripted test.
    const auto haveAllArrived = [] {
        return std::ranges::none_of(std::array{"events", "conversion", "retention", "user record", "level",
                                               "price table", "install sources", "file"},
                                    [](const char* route) { return server().requests(route).empty(); });
    };
    // On failure the message lists the routes that did arrive.
    EXPECT_TRUE(waitFor(haveAllArrived, [&] { app.tick(0.001f); })) << PrintToString(takeRoutes());
    EXPECT_THAT(server().address(), StartsWith("http://127.0.0.1:"));
    EXPECT_THAT(server().complaints(), IsEmpty());
    app.shutDown();
}
