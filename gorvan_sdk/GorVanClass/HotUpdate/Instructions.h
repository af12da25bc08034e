#pragma once

#include "engine/base/Json.h"
#include "engine/net/HttpMessage.h"

namespace QZUtils {

/// A POST of JSON, and how patiently it is sent.
struct HttpRequestConfig {
    explicit HttpRequestConfig(std::string path) : path(std::move(path)) {}

    std::string path;
    std::string body;
    engine::HttpHeaders headers{"Accept-Encoding: gzip, deflate", "Connection: keep-alive", "Accept: */*",
                                "User-Agent: GorvanSDK/1.0"};
    int attempts = 3;
    // Seconds. Each pause is twice the one before.
    int firstPause = 2;
    int timeout = 15;
};

} // namespace QZUtils

/// Asking the update server for its instructions.
namespace QZHotUpdate {

class LocalState;

inline constexpr char kRolloutIDKey[] = "hot_update_rollout_id";

/// Which hundredth of the players this installation belongs to; drawn once.
int getRolloutID();
/// What the server is told of the app and the player. Main thread.
engine::Json::Object describeClient();
/// What it is told of the patches and values that have been applied.
engine::Json::Object describeLocalState(const LocalState& localState);
/// Members of `b` win.
engine::Json mergeJson(engine::Json::Object a, const engine::Json::Object& b);

/// The first reply with status 200, or the outcome of the last attempt. Blocks the calling worker.
engine::HttpResponse requestWithRetry(const std::string& host, const QZUtils::HttpRequestConfig& config);
/// An address without a scheme means http.
std::string withScheme(const std::string& address);

// For callers outside this repository.
/// Both descriptions together. Main thread.
engine::Json::Object getHotUpdateDefaultClientInfo(const LocalState& localState);

} // namespace QZHotUpdate
