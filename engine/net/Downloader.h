#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace engine {

struct DownloadTask {
    std::string url;
    std::string storagePath;
    std::string identifier;
};

struct DownloadLimits {
    int tasksAtOnce = 6;
    double timeout = 60; ///< Seconds without a byte.
    std::string temporarySuffix = ".tmp";
    std::int64_t largestFile = 128 << 20;
};

/// Fetches files in the background; a file stands at its path only when it is complete. Used on the main thread, where
/// the callbacks come too. Destroying the object drops them and gives up its tasks.
class Downloader {
public:
    enum class Error { BadTask = -1, Storage = -2, Transfer = -3 };

    explicit Downloader(DownloadLimits limits = {});
    ~Downloader();
    Downloader(const Downloader&) = delete;
    Downloader& operator=(const Downloader&) = delete;

    void start(DownloadTask task);

    /// `expected` is 0 when the server does not say.
    std::function<void(const DownloadTask&, std::int64_t bytes, std::int64_t received, std::int64_t expected)>
        onProgress;
    std::function<void(const DownloadTask&)> onSuccess;
    /// `status` is the HTTP status, -1 without one.
    std::function<void(const DownloadTask&, Error error, int status, const std::string& reason)> onError;

private:
    class Queue;

    std::shared_ptr<Queue> _queue;
};

} // namespace engine
