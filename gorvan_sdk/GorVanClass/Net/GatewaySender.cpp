#include "gorvan_sdk/GorVanClass/Net/GatewaySender.h"

#include "engine/base/Json.h"
#include "engine/base/MainThread.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"

#include <algorithm>

using namespace engine;

namespace gorvan {
namespace {

std::string gunzippedText(const std::string& body) {
    constexpr std::string_view kGzipMagic = "\x1F\x8B";
    return body.starts_with(kGzipMagic) ? scrambler::inflate(body).c_str() : "";
}

} // namespace

GatewaySender::GatewaySender(std::span<const Route> routes) : _routes(routes) {
    _downloader.onSuccess = [this](const DownloadTask& task) { finishDownload(task.url, kDownloadSuccess); };
    _downloader.onError = [this](const DownloadTask& task, auto&&...) { finishDownload(task.url, kDownloadFail); };
}

const GatewaySender::Route* GatewaySender::routeOf(NET_ACT act) const {
    const auto route = std::ranges::find(_routes, act, &Route::act);
    return route == _routes.end() ? nullptr : &*route;
}

std::string GatewaySender::getUrl(NET_ACT act) const {
    const Route* route = routeOf(act);
    const std::string host = route ? Deployment::getInstance()->hosts[route->gateway] : "";
    return host.empty() ? host : host + route->path;
}

bool GatewaySender::checkResponeDataStatus(NET_ACT act, const std::string& body) const {
    const Route* route = routeOf(act);
    return !route || !route->needsStatus || isAcknowledged(body);
}

void GatewaySender::sendHttp(NET_ACT act, std::string data, Callback onResult) {
    send(HttpRequest::Method::Get, act, std::move(data), std::move(onResult));
}

void GatewaySender::sendHttp(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay) {
    send({HttpRequest::Method::Get, act, std::move(data), std::move(onResult), retries, retryDelay});
}

void GatewaySender::sendHttpDyTime(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay) {
    sendLater({HttpRequest::Method::Get, act, std::move(data), std::move(onResult), retries, retryDelay});
}

void GatewaySender::send(HttpRequest::Method method, NET_ACT act, std::string data, Callback onResult) {
    const Route* route = routeOf(act);
    send(
        {method, act, std::move(data), std::move(onResult), route ? route->retries : 0, route ? route->retryDelay : 0});
}

void GatewaySender::send(Request request) {
    HttpRequest http;
    http.method = request.method;
    http.url = getUrl(request.act);
    if (http.url.empty()) {
        if (request.onResult)
            postToMainThread(std::bind_front(request.onResult, kNetworkFail));
        return;
    }
    if (request.method == HttpRequest::Method::Get)
        http.url += request.data;
    else
        http.body = request.data.c_str();
    http.callback = std::bind_front(&GatewaySender::judge, this, std::move(request));
    HttpClient::getInstance()->send(std::move(http));
}

void GatewaySender::sendLater(Request request) {
    // Numbered, because a timer of the same key would replace this one and its caller would never hear.
    const std::string key = format("%d_%05u", static_cast<int>(request.act), ++_resends);
    const auto timing = Timing::once(static_cast<float>(request.retryDelay));
    const auto resend = [this, request = std::move(request)](float) { send(request); };
    Scheduler::getInstance()->schedule(this, key, resend, timing);
}

std::optional<std::string> GatewaySender::accept(NET_ACT act, const HttpResponse& response) const {
    constexpr int kHttpOk = 200;
    if (!response.succeeded || response.status != kHttpOk)
        return std::nullopt;
    const bool isPacked = routeOf(act)->gateway == Gateway::Statistics;
    const std::string text = isPacked ? gunzippedText(response.body) : response.body;
    const bool isSound = text.size() <= HttpClient::kLargestReply && checkResponeDataStatus(act, text);
    return isSound ? std::optional(text) : std::nullopt;
}

void GatewaySender::judge(Request request, const HttpResponse& response) {
    const auto reply = accept(request.act, response);
    if (!reply && request.retries > 0) {
        --request.retries;
        sendLater(std::move(request));
    } else if (request.onResult) {
        request.onResult(reply.value_or(kNetworkFail));
    }
}

bool GatewaySender::download(const std::string& url, const std::string& storagePath, Callback onResult) {
    if (!_downloadCallbacks.try_emplace(url, std::move(onResult)).second)
        return false;
    _downloader.start({.url = url, .storagePath = storagePath, .identifier = url});
    return true;
}

void GatewaySender::reportDownload(const std::string& url, const std::string& text) const {
    if (const auto entry = _downloadCallbacks.find(url); entry != _downloadCallbacks.end() && entry->second)
        entry->second(text);
}

// The URL is free again before its caller hears, who may well try once more.
void GatewaySender::finishDownload(const std::string& url, const char* result) {
    if (const auto finished = _downloadCallbacks.extract(url); finished && finished.mapped())
        finished.mapped()(result);
}

} // namespace gorvan
