#pragma once

#include "gorvan_sdk/GorVanClass/Net/GatewaySender.h"

/// The sender of house-ad requests, reports and the server configuration.
class GorvanNet : public gorvan::Singleton<GorvanNet>, public gorvan::GatewaySender {
public:
    GorvanNet();

    /// A POST of the data up to its first zero byte.
    void post(NET_ACT act, std::string data, Callback onResult);

    /// Reports "DOWNLOAD_PROGRESS" with a percentage, then `kDownloadSuccess` or `kDownloadFail`. False while that URL
    /// is being fetched already.
    bool downloadFile(const std::string& url, const std::string& storagePath, Callback onProgress,
                      const std::string& /*unused*/ = {}) {
        return download(url, storagePath, std::move(onProgress));
    }

    // For callers outside this repository.
    /// With a patience of the caller's own.
    void post(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay);
    /// The same after one retry delay.
    void postDelayTime(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay);

private:
    static std::span<const Route> routes();
};
