#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogTokenHandle.h"

#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/net/HttpClient.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventLogger.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/RsaKey.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

using namespace engine;

namespace kivlog {
namespace {

constexpr std::size_t kSaltLength = 3;
/// In bytes. Each block costs the main thread a private-key operation, and a real reply has a dozen.
constexpr std::size_t kLargestReply = 32 << 10;

struct TokenServer {
    std::string url;
    std::string userId;
    std::string salt;
    RsaKey key;
};

/// In seconds of this run, which no token outlives.
struct Token {
    std::string text;
    std::int64_t prepareTime = 0; ///< From this second on the next one is asked for.
    std::int64_t expiration = 0;  ///< Its last second.
};

/// Set before any other thread gets here, and never destroyed.
const TokenServer* server = nullptr;
std::atomic<bool> isRequesting = false;
std::mutex tokenMutex;
Token& token = *new Token;

std::string _makePostData() {
    const std::string now = std::to_string(Clock::now());
    const std::string& salt = server->salt;
    const std::string validation = md5Hex(salt[0] + server->userId + salt[1] + now + salt[2]);
    return Json(Json::Object{{"timestamp", now}, {"user_id", server->userId}, {"validation", validation}}).dump();
}

std::string _decryptData(const std::string& body) {
    return body.size() > kLargestReply ? "" : server->key.decrypt(asText(base64Decode(body.c_str())));
}

std::optional<Token> tokenIn(const HttpResponse& response, int secondOfRequest) {
    if (!response.isOk())
        return std::nullopt;
    const Json reply = Json::parse(_decryptData(response.body));
    for (const char* member : {"access_token", "timestamp_expire", "timestamp_get", "expires_in"})
        if (!reply.contains(member))
            return std::nullopt;
    // It goes into a header, which a line break would end.
    const std::string& text = reply["access_token"].asString();
    if (std::ranges::any_of(text, [](unsigned char byte) { return byte < ' '; }))
        return std::nullopt;
    // The server's clock and the device's may differ, and the device's may be set. The reply may have waited long for
    // the player to come back.
    const auto afterRequest = [=](double seconds) {
        return gorvan::truncated<std::int64_t>(secondOfRequest + seconds);
    };
    return Token{text, afterRequest(reply["timestamp_expire"].asDouble() - reply["timestamp_get"].asDouble()),
                 afterRequest(reply["expires_in"].asDouble())};
}

/// Whether there was none before.
bool replaceToken(Token next) {
    const std::lock_guard lock(tokenMutex);
    return std::exchange(token, std::move(next)).text.empty();
}

// The flush comes while the request still counts as running, or a token that is due at once would ask for ever.
void _onRequestComleted(const HttpResponse& response, int secondOfRequest) {
    if (const auto next = tokenIn(response, secondOfRequest); next && replaceToken(*next))
        KivEventLogger::getInstance()->forcedFlush();
    isRequesting = false;
}

void _sendRequest() {
    if (!server || isRequesting || !GorvanPlatform::isNetworkAvailable() || isRequesting.exchange(true))
        return;
    HttpClient::getInstance()->send({.method = HttpRequest::Method::Post,
                                     .url = server->url,
                                     .headers = {"Content-Type: text/plain"},
                                     .body = _makePostData(),
                                     .tag = "kivlogtoken",
                                     .callback = [second = gorvan::secondOfRun()](const HttpResponse& response) {
                                         _onRequestComleted(response, second);
                                     }});
}

/// Drops the token when it has expired.
bool isNextTokenDue() {
    const int now = gorvan::secondOfRun();
    const std::lock_guard lock(tokenMutex);
    if (token.expiration < now)
        token.text.clear();
    return token.expiration < now || token.prepareTime <= now;
}

} // namespace

void KivLogTokenHandle::initInSingleThread() {
    const auto* config = GorvanAppConfig::getInstance();
    const auto* deployment = gorvan::Deployment::getInstance();
    const std::string url = config->getLoggingTokenUrl();
    QZASSERT(!url.empty(), "url不可以为空! 请检查app.txt");
    QZASSERT(url.find('#') == url.npos, "url有误,注释和代码不可以写在同一行");
    if (url.empty() || config->getLoggingProjectId().empty() || deployment->eventLogHost.empty() ||
        deployment->eventLogSalt.empty() || deployment->eventLogKeyFile.empty())
        return;

    const RsaKey key(FileUtils::getInstance()->readText(deployment->eventLogKeyFile));
    if (!key || deployment->eventLogSalt.size() != kSaltLength)
        return log::error("Events are not uploaded: in app.txt, event_log_key_file must name a private key in PEM "
                          "and event_log_salt must have three characters");
    server = new TokenServer{url, GorvanFile::getInstance()->getRandomUUID(), deployment->eventLogSalt, key};
    updateToken();
}

void KivLogTokenHandle::updateToken() {
    if (isNextTokenDue())
        _sendRequest();
}

std::string KivLogTokenHandle::getToken() {
    updateToken();
    const std::lock_guard lock(tokenMutex);
    return token.text;
}

} // namespace kivlog
