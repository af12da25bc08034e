/*
 * Runs download tasks a few at a time, writing each body to a temporary file that is renamed to
 * its storage path at the end. A task waits until a slot and its path are free, goes out as an
 * `Exchange` and comes back to `finish` on the main thread, which reports it and starts what fits
 * next. Running exchanges share ownership of the queue, so it can outlive the downloader; a null
 * `_owner` then makes them give up.
 */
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

namespace engine {
namespace {

struct Failure {
    Downloader::Error error;
    int status;
    std::string reason;
};

struct Fetching {
    DownloadTask task;
    std::ofstream file;
    std::int64_t received = 0;
    std::optional<int> refusal;

    // Keeps the status of a refusal, because an exchange that is given up reports none: 404 / 100
    // is 4, so 404 is stored and the error page stays out of the file, while 206 / 100 is 2 and
    // passes.
    bool accept(int status) {
        if (status / 100 != 2)
            refusal = status;
        return !refusal;
    }
};

} // namespace

/// What outlives the downloader while its exchanges end. Only `receive` runs off the main thread.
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
        // With two slots and waiting paths A, A, B, the first A starts, the second is passed over
        // and B takes the other slot. A limit of zero or less counts as one, or nothing would
        // start.
        for (auto task = _waiting.begin();
             task != _waiting.end() && std::ssize(_busyPaths) < std::max(_limits.tasksAtOnce, 1);) {
            if (!_busyPaths.insert(task->storagePath).second) {
                ++task;
                continue;
            }
            fetch(*task);
            task = _waiting.erase(task);
        }
    }

    std::string temporaryPathOf(const DownloadTask& task) const { return task.storagePath + _limits.temporarySuffix; }

    void fetch(const DownloadTask& task) {
        // Posted, not called: `finish` runs callbacks and `startWhatFits`, which would change
        // `_waiting` under the loop that called `fetch`.
        const auto refuse = [&](Error error, std::string reason) {
            postToMainThread(std::bind_front(&Queue::finish, shared_from_this(), task,
                                             Failure{error, HttpResponse::kNoStatus, std::move(reason)}));
        };
        if (task.storagePath.empty() || !Url::parse(task.url))
            return refuse(Error::BadTask, "it needs an http or https address and a path");
        const auto path = temporaryPathOf(task);
        FileUtils::getInstance()->createFolder(folderOf(path));
        const auto fetching = std::make_shared<Fetching>(Fetching{task, std::ofstream(path, std::ios::binary)});
        if (!fetching->file)
            return refuse(Error::Storage, "cannot write " + path);

        const auto self = shared_from_this();
        // There is no total time-out, so a long download may go on as long as bytes keep coming.
        const Exchange exchange{
            .connectTimeout = _limits.timeout,
            .silenceTimeout = _limits.timeout,
            .sizeLimit = _limits.largestFile,
            .begin = [fetching](const HttpResponse& head) { return fetching->accept(head.status); },
            .receive = std::bind_front(&Queue::receive, self, fetching),
            .isCancelled = [self] { return !self->_owner; },
        };
        exchange.start({.url = task.url, .callback = [self, fetching](const HttpResponse& response) {
                            self->finish(fetching->task, self->store(*fetching, response));
                        }});
    }

    bool receive(const std::shared_ptr<Fetching>& fetching, std::string_view piece, std::int64_t expected) {
        const std::int64_t bytes = std::ssize(piece);
        // The running total is captured by value, so each report keeps its own number though later
        // pieces raise the count.
        runOnMainThread([=, self = shared_from_this(), received = fetching->received += bytes] {
            self->tell(&Downloader::onProgress, fetching->task, bytes, received, expected);
        });
        return fetching->file.write(piece.data(), bytes) && _owner;
    }

    std::optional<Failure> store(Fetching& fetching, const HttpResponse& response) const {
        const auto* files = FileUtils::getInstance();
        const auto temporary = temporaryPathOf(fetching.task);
        // Closing flushes the last bytes, so it must precede both the check of the stream and the
        // rename.
        fetching.file.close();
        if (fetching.file && response.succeeded && files->rename(temporary, fetching.task.storagePath))
            return std::nullopt;
        files->removeFile(temporary);
        if (fetching.refusal)
            return Failure{Error::Transfer, *fetching.refusal, "the server refused"};
        if (fetching.file && !response.succeeded)
            return Failure{Error::Transfer, response.status, response.error};
        // A failed write also ends the exchange, so the state of the file, not the response, tells
        // a storage error from a transfer error.
        return Failure{Error::Storage, response.status, "cannot write " + fetching.task.storagePath};
    }

    void finish(const DownloadTask& task, const std::optional<Failure>& failure) {
        // Freed before the callbacks, so that one of them can start a task for the same path at
        // once.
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
    // Holds one path for each running task, so its size is also the number of slots in use.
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
