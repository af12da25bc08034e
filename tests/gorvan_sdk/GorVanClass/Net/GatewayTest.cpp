#include "engine/base/Scheduler.h"
#include "engine/files/FileUtils.h"
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/Net/GameToolNet.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "tests/support/engine/LocalServer.h"

#include <gmock/gmock.h>

#include <latch>

using namespace engine;
using namespace testing;
using namespace std::string_literals;

namespace {

const std::string kFail = "NETWORK_FAIL";
const std::string kAccepted = R"({"status":1})";

using Answer = std::function<void(httplib::Response&)>;

Answer says(std::string body, int status = 200) {
    return [=](httplib::Response& response) {
        response.status = status;
        response.body = body;
    };
}

void breaksOff(httplib::Response& response) {
    response.set_content_provider(100, "text/plain", [](auto, auto, httplib::DataSink& sink) {
        sink.write(kAccepted.data(), kAccepted.size());
        return false;
    });
}

/// Every gateway is one local server, which gives the queued answers in turn.
struct Gateway : Test {
    Gateway() {
        const auto serve = [this](const httplib::Request& request, httplib::Response& response) {
            takeAnswer(request)(response);
        };
        server.Get(".*", serve).Post(".*", serve);
        url = "http://" + server.start();
        setHosts(url);
    }

    static void setHosts(const std::string& host) {
        for (auto& [gateway, setting] : gorvan::Deployment::getInstance()->hosts)
            setting = host;
    }

    Answer takeAnswer(const httplib::Request& request) {
        const std::lock_guard lock(mutex);
        taken.push_back(request.method + " " + request.target + " " + request.body);
        return taken.size() <= answers.size() ? answers[taken.size() - 1] : says("unexpected", 500);
    }

    void serve(std::vector<Answer> next) {
        const std::lock_guard lock(mutex);
        answers = std::move(next);
        taken.clear();
        heard.clear();
    }

    std::vector<std::string> requests() {
        const std::lock_guard lock(mutex);
        return taken;
    }

    /// Lets game time race until the callers have heard, and then a while longer.
    const std::vector<std::string>& await(std::size_t callers = 1) {
        EXPECT_TRUE(support::receiveUntil([&] {
            Scheduler::getInstance()->update(1);
            return heard.size() >= callers;
        }));
        for (int second = 0; second < 60; ++second)
            Scheduler::getInstance()->update(1);
        return heard;
    }

    std::mutex mutex;
    std::vector<Answer> answers;
    std::vector<std::string> taken;
    std::vector<std::string> heard;
    const GorvanNet::Callback hear = [this](const std::string& result) { heard.push_back(result); };
    GorvanNet& net = *GorvanNet::getInstance();
    std::latch released{1};
    support::LocalServer<> server;
    std::string url;
};

} // namespace

TEST_F(Gateway, TriesAgainUntilAReplyIsAcceptedOrTheRetriesAreUsedUp) {
    const std::string huge = kAccepted + std::string(HttpClient::kLargestReply, ' ');
    const struct {
        const char* name;
        NET_ACT act;
        std::vector<Answer> answers;
        std::string result;
    } cases[] = {
        {"at once", NET_ACT::HouseAdClick, {says(kAccepted)}, kAccepted},
        {"server errors", NET_ACT::UserInfo, {says("", 500), says("", 404), says("", 503)}, kFail},
        {"nonsense", NET_ACT::HouseAdList, {says("<html>"), says("{}"), says("")}, kFail},
        {"no 1", NET_ACT::HouseAdList, {says(R"({"status":"1"})"), says(R"({"status":1.9})"), says("1")}, kFail},
        {"cut short, too large", NET_ACT::HouseAdList, {breaksOff, says(huge), says(kAccepted)}, kAccepted},
        {"any body will do", NET_ACT::UserInfo, {says("")}, ""},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        serve(test.answers);
        net.sendHttp(test.act, "d", hear, 2, 5);
        EXPECT_THAT(await(), ElementsAre(test.result));
        EXPECT_THAT(requests(), SizeIs(test.answers.size()));
    }
    EXPECT_THAT(requests(), ElementsAre("GET /other/www/wwwroot/gateway.php?act=501&data=d "));
}

TEST_F(Gateway, APostIsRepeatedAsAPost) {
    serve({says("", 500), says("thanks")});
    net.post(NET_ACT::Retention, "a=1\0hidden"s, hear, 1, 5);
    EXPECT_THAT(await(), ElementsAre("thanks"));
    EXPECT_THAT(requests(), AllOf(SizeIs(2), Each("POST /remain/www/wwwroot/gateway.php a=1")));
}

TEST_F(Gateway, AnAnswerThatComesAfterTheTimeOutIsNotHeard) {
    HttpClient::getInstance()->setTimeouts(5, 0.3);
    std::atomic<bool> answeredLate = false;
    serve({[&](httplib::Response& response) {
        released.wait();
        response.body = "late";
        answeredLate = true;
    }});
    net.sendHttp(NET_ACT::UserInfo, "", hear, 0, 5);
    await();
    released.count_down();
    ASSERT_TRUE(support::receiveUntil([&] { return answeredLate.load(); }));
    EXPECT_THAT(await(), ElementsAre(kFail));
}

TEST_F(Gateway, ASlowAnswerIsWaitedForWhileOthersOvertakeIt) {
    std::atomic<bool> arrived = false;
    const Answer slow = [&](httplib::Response& response) {
        arrived = true;
        released.wait();
        response.body = "slow";
    };
    serve({slow, says("fast")});
    net.sendHttp(NET_ACT::UserInfo, "", hear, 3, 5);
    ASSERT_TRUE(support::receiveUntil([&] { return arrived.load(); }));
    net.sendHttp(NET_ACT::UserInfo, "", hear, 3, 5);
    await();
    released.count_down();
    EXPECT_THAT(await(2), ElementsAre("fast", "slow"));
}

TEST_F(Gateway, EachOfManyCallersHearsOnceThatTheServerRefuses) {
    constexpr int kCallers = 40;
    server.stop();
    for (int caller = 0; caller < kCallers; ++caller)
        net.sendHttp(NET_ACT::UserInfo, "", hear, 2, 5);
    net.sendHttp(NET_ACT::UserInfo, "", {}, 2, 5);
    EXPECT_THAT(await(kCallers), AllOf(SizeIs(kCallers), Each(kFail)));
}

TEST_F(Gateway, ARouteSaysHowOftenAndAfterWhatDelayItIsTriedAgain) {
    int attempts = 0;
    Exchange::setTransport([&](const HttpRequest&) {
        ++attempts;
        return HttpResponse();
    });
    net.sendHttp(NET_ACT::RetentionTime, "", hear);
    Scheduler::getInstance()->update(0);
    Scheduler::getInstance()->update(2.9f);
    EXPECT_EQ(attempts, 1);
    Scheduler::getInstance()->update(0.2f);
    EXPECT_EQ(attempts, 2);
    await();
    EXPECT_EQ(attempts, 2);
}

TEST_F(Gateway, WithoutAHostOrARouteNothingIsSentAndTheCallerHearsNextFrame) {
    net.sendHttp(NET_ACT::DailyRecord, url, hear, 3, 5);
    setHosts("");
    net.post(NET_ACT::Retention, url, hear, 3, 5);
    EXPECT_THAT(heard, IsEmpty());
    runPostedFunctions();
    EXPECT_THAT(heard, ElementsAre(kFail, kFail));
    EXPECT_THAT(await(), SizeIs(2));
    EXPECT_THAT(requests(), IsEmpty());
}

TEST_F(Gateway, StatisticsRepliesAreInflatedWhole) {
    const std::string wellPacked = R"({"status":1,"pad":")" + std::string(500, 'x') + "\"}";
    const std::tuple<NET_ACT, std::string, std::string> cases[] = {
        {NET_ACT::DailyRecord, GameToolNet::gzip(wellPacked), wellPacked},
        {NET_ACT::DailyRecord, kAccepted, kFail},
        {NET_ACT::Props, "not packed", ""},
        {NET_ACT::Attribution, "plain", "plain"},
    };
    for (const auto& [act, body, result] : cases) {
        serve({says(body)});
        GameToolNet::getInstance()->sendHttp(act, "", hear, 0, 5);
        EXPECT_THAT(await(), ElementsAre(result));
    }
}

TEST_F(Gateway, AUrlIsDownloadedOnceAtATime) {
    const std::string path = FileUtils::getInstance()->makeTemporaryFolder() + "/file";
    const auto finish = [&] {
        return support::receiveUntil([&] { return !heard.empty() && !heard.back().starts_with("DOWNLOAD_PROGRESS"); });
    };
    serve({says("", 404)});
    EXPECT_TRUE(net.downloadFile(url + "/file", path, hear));
    EXPECT_FALSE(net.downloadFile(url + "/file", path, hear));
    ASSERT_TRUE(finish());
    EXPECT_EQ(heard.back(), "DOWNLOAD_FAIL");

    serve({says("contents")});
    EXPECT_TRUE(net.downloadFile(url + "/file", path, hear));
    ASSERT_TRUE(finish());
    EXPECT_THAT(heard, ElementsAre("DOWNLOAD_PROGRESS100.00", "DOWNLOAD_SCUESS"));
    EXPECT_EQ(FileUtils::getInstance()->readText(path), "contents");
}
