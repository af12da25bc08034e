#pragma once

#include "engine/net/Downloader.h"
#include "engine/net/HttpClient.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Net/NetAct.h"

#include <optional>
#include <span>

namespace gorvan {

/// Sends requests to the gateways of one table of routes, judges the replies and tries again. Every caller hears
/// exactly once, on the main thread and never inside the call: the accepted reply, or `kNetworkFail`.
class GatewaySender {
public:
    using Callback = std::function<void(const std::string& result)>;

    static constexpr const char* kNetworkFail = "NETWORK_FAIL";
    static constexpr const char* kDownloadSuccess = "DOWNLOAD_SCUESS";
    static constexpr const char* kDownloadFail = "DOWNLOAD_FAIL";

    /// Empty when this sender does not serve the act, or its host is not set. Nothing is sent then.
    std::string getUrl(NET_ACT act) const;
    bool checkResponeDataStatus(NET_ACT act, const std::string& body) const;

    /// A GET with the data, which must be safe inside a URL, appended.
    void sendHttp(NET_ACT act, std::string data, Callback onResult);

    // For callers outside this repository.
    /// With a patience of the caller's own. Delays are in seconds.
    void sendHttp(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay);
    /// The same after one retry delay.
    void sendHttpDyTime(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay);

protected:
    struct Route {
        NET_ACT act;
        Gateway gateway;
        int retries;
        int retryDelay; ///< In seconds.
        const char* path;
        bool needsStatus = false; ///< The reply is JSON whose "status" must be 1.
    };

    struct Request {
        engine::HttpRequest::Method method;
        NET_ACT act;
        std::string data;
        Callback onResult;
        int retries;
        int retryDelay;
    };

    explicit GatewaySender(std::span<const Route> routes);

    /// As patiently as the act's route says.
    void send(engine::HttpRequest::Method method, NET_ACT act, std::string data, Callback onResult);
    void send(Request request);
    void sendLater(Request request);
    /// False while that URL is being fetched already.
    bool download(const std::string& url, const std::string& storagePath, Callback onResult);
    void reportDownload(const std::string& url, const std::string& text) const;

    engine::Downloader _downloader;

private:
    const Route* routeOf(NET_ACT act) const;
    std::optional<std::string> accept(NET_ACT act, const engine::HttpResponse& response) const;
    void judge(Request request, const engine::HttpResponse& response);
    void finishDownload(const std::string& url, const char* result);

    std::span<const Route> _routes;
    std::map<std::string, Callback> _downloadCallbacks; ///< By URL, for as long as it is being fetched.
    unsigned _resends = 0;
};

} // namespace gorvan
