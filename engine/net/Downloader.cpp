#include "engine/net/Downloader.h"

#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"
#include "engine/net/Exchange.h"
#include "engine/net/Url.h"

#include <atomic>
#include <deque>
#include <fstream>
#include <set>
#include <thread>

namespace engine {
namespace {

struct Failure {
    Downloader::Error error;
    int status;
    std::string reason;
};

bool isSuccess(int status) {
    return status / 100 == 2;
}

} // namespace

/// What outlives the downloader while its threads end. Only `fetch` and `transfer` run off the main thread.
class Downloader::Queue : public std::enable_shared_from_this<Queue> {
public:
    Queue(Downloader* owner, DownloadLimits limits) : _owner(owner), _limits(std::move(limits)) {}

    void abandon() { _owner = nullptr; }

    void add(DownloadTask task) {
        _waiting.push_back(std::move(task));
        startWhatFits();
    }

private:
    /// Tasks for one path share a temporary file, so they run one after the other.
    void startWhatFits() {
        for (auto task = _waiting.begin();
             task != _waiting.end() && std::ssize(_busyPaths) < std::max(_limits.tasksAtOnce, 1);) {
            if (!_busyPaths.insert(task->storagePath).second) {
                ++task;
                continue;
            }
            std::thread([self = shared_from_this(), task = *task] {
                postToMainThread([self, task, failure = self->fetch(task)] { self->finish(task, failure); });
            }).detach();
            task = _waiting.erase(task);
        }
    }

    std::optional<Failure> fetch(const DownloadTask& task) {
        if (task.storagePath.empty() || !Url::parse(task.url))
            return Failure{Error::BadTask, HttpResponse::kNoStatus, "it needs an http or https address and a path"};
        const auto* files = FileUtils::getInstance();
        const auto temporary = task.storagePath + _limits.temporarySuffix;
        files->createFolder(folderOf(temporary));
        auto failure = transfer(task, temporary);
        if (!failure && !files->rename(temporary, task.storagePath))
            failure = {Error::Storage, HttpResponse::kNoStatus, "cannot replace " + task.storagePath};
        if (failure)
            files->removeFile(temporary);
        return failure;
    }

    std::optional<Failure> transfer(const DownloadTask& task, const std::string& path) {
        std::ofstream file(path, std::ios::binary);
        std::int64_t received = 0;
        const auto receive = [&](std::string_view piece, std::int64_t expected) {
            received += std::ssize(piece);
            postToMainThread([=, self = shared_from_this(), bytes = std::ssize(piece)] {
                self->tell(&Downloader::onProgress, task, bytes, received, expected);
            });
            return file.write(piece.data(), std::ssize(piece)) && _owner;
        };
        const auto response = Exchange{_limits.timeout, _limits.timeout, {}, receive}.run({.url = task.url});
        file.close();
        if (!file)
            return Failure{Error::Storage, response.status, "cannot write " + path};
        if (!isSuccess(response.status))
            return Failure{Error::Transfer, response.status,
                           response.succeeded ? "the server refused" : response.error};
        return std::nullopt;
    }

    void finish(const DownloadTask& task, const std::optional<Failure>& failure) {
        _busyPaths.erase(task.storagePath);
        if (failure)
            tell(&Downloader::onError, task, failure->error, failure->status, failure->reason);
        else
            tell(&Downloader::onSuccess, task);
        if (_owner)
            startWhatFits();
    }

    /// Calls a copy: a callback may replace itself or destroy the downloader.
    template <class Callback, class... Args>
    void tell(Callback Downloader::*member, const Args&... args) {
        if (const auto callback = _owner ? _owner.load()->*member : Callback())
            callback(args...);
    }

    std::atomic<Downloader*> _owner;
    const DownloadLimits _limits;
    std::deque<DownloadTask> _waiting;
    std::set<std::string> _busyPaths;
};

Downloader::Downloader(DownloadLimits limits) : _queue(std::make_shared<Queue>(this, std::move(limits))) {}

Downloader::~Downloader() {
    _queue->abandon();
}

void Downloader::start(DownloadTask task) {
    _queue->add(std::move(task));
}

} // namespace engine
