#include "gorvan_sdk/GorVanClass/HotUpdate/Instructions.h"

#include "engine/base/Clock.h"
#include "engine/base/Worker.h"
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <random>

using namespace engine;

namespace QZHotUpdate {
namespace {

constexpr int kOk = 200;
constexpr int kRolloutBuckets = 100;

} // namespace

int getRolloutID() {
    // A worker asks for it, who may outlive any static.
    const gorvan::Setting<int> rolloutId{kRolloutIDKey, -1};
    // No draw gives 100, but one that is stored holds.
    if (const int stored = rolloutId.get(); stored >= 0 && stored <= kRolloutBuckets)
        return stored;
    std::mt19937 generator(static_cast<std::uint32_t>(Clock::now()));
    const int drawn = std::uniform_int_distribution(0, kRolloutBuckets - 1)(generator);
    rolloutId.set(drawn);
    return drawn;
}

Json::Object describeClient() {
    return {
        {"package_name", GorvanPlatform::getPackageName()},
        {"version", GorvanPlatform::getAppVersion()},
        {"current_level", GorvanUserData::getInstance()->getCurLevel()},
        {"rollout_id", getRolloutID()},
        {"crash_times", GorvanFile::getInstance()->getCrashTimes()},
        {"client_group", std::to_string(GorvanSdk::getInstance()->getUserGroup())},
    };
}

Json::Object describeLocalState(const LocalState& localState) {
    Json::Array patches;
    for (const LocalPatchInfo& patch : localState.patches())
        patches.push_back(Json::Object{{"id", patch.patchname()}, {"ver", static_cast<int>(patch.version())}});
    Json::Array sets;
    for (const KVInfo& set : localState.kvinfos())
        sets.push_back(Json::Object{{"id", set.id()}});
    return {{"applied_hotfix_patch_info", patches}, {"applied_kv_update_info", sets}};
}

Json mergeJson(Json::Object a, const Json::Object& b) {
    for (const auto& [name, value] : b)
        a[name] = value;
    return a;
}

HttpResponse requestWithRetry(const std::string& host, const QZUtils::HttpRequestConfig& config) {
    const double timeout = config.timeout;
    const Exchange exchange{.connectTimeout = timeout, .silenceTimeout = timeout};
    HttpRequest request{HttpRequest::Method::Post, withScheme(host) + config.path, config.headers, config.body};
    request.headers.push_back("Content-Type: application/json");

    HttpResponse response;
    for (int attempt = 1, pause = config.firstPause; attempt <= config.attempts; ++attempt, pause *= 2) {
        response = exchange.run(request);
        if (response.status == kOk || attempt == config.attempts || !Worker::sleep(pause))
            break;
    }
    return response;
}

std::string withScheme(const std::string& address) {
    return address.find("://") == address.npos ? "http://" + address : address;
}

Json::Object getHotUpdateDefaultClientInfo(const LocalState& localState) {
    return mergeJson(describeClient(), describeLocalState(localState)).asObject();
}

} // namespace QZHotUpdate
