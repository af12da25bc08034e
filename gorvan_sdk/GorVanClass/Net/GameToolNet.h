#pragma once

#include "engine/base/Bytes.h"
#include "gorvan_sdk/GorVanClass/Net/GatewaySender.h"
#include "gorvan_sdk/GorVanClass/Tool/SdkRandom.h"

/// The sender of the per-user statistics and the attribution, with the payload forms that those use.
class GameToolNet : public gorvan::Singleton<GameToolNet>, public gorvan::GatewaySender, public gorvan::SdkRandom {
public:
    GameToolNet() : GatewaySender(routes()) {}

    /// Reports only `kDownloadSuccess` or `kDownloadFail`; a URL that is being fetched already is ignored.
    void downloadFile(const std::string& url, const std::string& storagePath, Callback onResult,
                      const std::string& /*unused*/ = {}) {
        download(url, storagePath, std::move(onResult));
    }

    /// Letters of both cases and digits.
    static std::string randomString(int length);

    /// The scrambled form of `GorvanTool`, with fillers from this class's alphabet.
    static std::string encrypt(const std::string& text);
    static std::string decrypt(const std::string& text);
    /// Of the text up to its first zero byte.
    static std::string gzip(const std::string& text);

    // For callers outside this repository.
    static std::string UnGzip(const std::string& data);
    static engine::Bytes zip(const std::string& text) { return engine::toBytes(gzip(text)); }

private:
    static std::span<const Route> routes();
};
