/*
 * Performs one HTTP exchange with libcurl on the calling thread and blocks until it ends. `run`
 * alternates between driving the transfer, waiting briefly and asking `mayGoOn` about cancellation
 * and time-outs. Meanwhile libcurl calls back with header lines and body pieces, which go to a
 * `Reception`; the first failure recorded there becomes the result. `ExitGuard` counts the running
 * transfers, so that the end of the process can stop them and wait for them.
 */
#include "engine/net/Transfer.h"

#include "engine/base/Log.h"
#include "engine/base/Worker.h"
#include "engine/net/Reception.h"
#include "engine/net/Url.h"

#include <curl/curl.h>

#include <atomic>
#include <cmath>
#include <condition_variable>
#include <utility>

namespace engine {
namespace {

using Time = std::chrono::steady_clock;

// The longest wait between two looks at cancellation and time-outs, so either can take effect
// about this much late.
constexpr int kPollMilliseconds = 100;
constexpr long kMostRedirects = 10;
constexpr std::size_t kLongestHeaderLine = 16 << 10;
constexpr std::size_t kMostHeaderBytes = 128 << 10;

double secondsSince(Time::time_point start) {
    return std::chrono::duration<double>(Time::now() - start).count();
}

/// Holds back the end of the process for a moment: a transfer must not run on while the TLS library is torn down.
class ExitGuard {
public:
    ExitGuard() { change(+1); }
    ~ExitGuard() { change(-1); }

    static bool isExiting() { return all().exiting; }

private:
    struct All {
        std::mutex mutex;
        std::condition_variable changed;
        int count = 0;
        std::atomic<bool> exiting = false;
    };

    static All& all() {
        // Runs once, on first use. Exit handlers run in reverse order of registration, so `endAll`
        // comes before any that `curl_global_init` registers. The object is never deleted, as late
        // threads may still touch it.
        static auto* instance = (curl_global_init(CURL_GLOBAL_DEFAULT), std::atexit(endAll), new All);
        return *instance;
    }

    static void change(int step) {
        const std::lock_guard lock(all().mutex);
        all().count += step;
        all().changed.notify_all();
    }

    static void endAll() {
        constexpr std::chrono::seconds kPatience(1);
        std::unique_lock lock(all().mutex);
        // Running transfers see this in `mayGoOn`, within a poll interval or so, and leave. The
        // wait is bounded, so one that is stuck delays the exit by a second at most.
        all().exiting = true;
        all().changed.wait_for(lock, kPatience, [] { return all().count == 0; });
    }
};

/// Once a run: without the authorities, every server fails alike.
void warnOfDistrust(const char* url, const char* reason) {
    static std::atomic_flag hasWarned;
    if (!hasWarned.test_and_set())
        log::warn("%s is not trusted: %s. SSL_CERT_FILE must name a file with the authorities' certificates",
                  Url::parse(url).value_or(Url()).host.c_str(), reason);
}

class Transfer {
public:
    Transfer(const Exchange& terms, const HttpRequest& request, const Url& url) : _terms(terms), _reception(terms) {
        setRoute(url);
        setMessage(request);
        setCallbacks();
        curl_multi_add_handle(_multi, _easy);
    }

    // The header list goes last, because libcurl does not copy it and the easy handle refers to it
    // until its cleanup.
    ~Transfer() {
        curl_multi_remove_handle(_multi, _easy);
        curl_easy_cleanup(_easy);
        curl_multi_cleanup(_multi);
        curl_slist_free_all(_requestHeaders);
    }

    HttpResponse run() {
        for (int running = 1; running && mayGoOn();) {
            if (const auto result = curl_multi_perform(_multi, &running); result != CURLM_OK) {
                _reception.fail(curl_multi_strerror(result));
                break;
            }
            if (running)
                curl_multi_poll(_multi, nullptr, 0, kPollMilliseconds, nullptr);
            else
                judgeEnd();
        }
        return _reception.finish();
    }

private:
    // The option travels through a variadic C function that cannot convert it, so the value must
    // have the exact type libcurl expects, such as 1L and not 1.
    template <class Value>
    void set(CURLoption option, Value value) {
        curl_easy_setopt(_easy, option, value);
    }

    template <class Value>
    Value get(CURLINFO what) const {
        Value value{};
        curl_easy_getinfo(_easy, what, &value);
        return value;
    }

    // A connect time-out of 0 would select libcurl's own default, so anything that rounds to 0
    // becomes 1 ms: 0.0001 s gives 0.1, then 0, then 1. A POST stays a POST after a 301 or 302.
    void setRoute(const Url& url) {
        set(CURLOPT_URL, url.text().c_str());
        set(CURLOPT_PATH_AS_IS, 1L);
        set(CURLOPT_PROXY, "");
        set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, kMostRedirects);
        set(CURLOPT_POSTREDIR, long{CURL_REDIR_POST_301 | CURL_REDIR_POST_302});
        set(CURLOPT_REDIR_PROTOCOLS_STR, url.secure ? "https" : "http,https");
        set(CURLOPT_CONNECTTIMEOUT_MS, std::max(1L, std::lround(_terms.connectTimeout * 1000)));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L); // Or a name server that hangs would outlast the time-outs.
        if (const char* authorities = std::getenv("SSL_CERT_FILE"))
            set(CURLOPT_CAINFO, authorities);
    }

    void setMessage(const HttpRequest& request) {
        const auto add = [this](const char* line) { _requestHeaders = curl_slist_append(_requestHeaders, line); };
        for (const auto& line : request.headers)
            add(line.c_str());
        // libcurl keeps only a pointer to the body, so the request must outlive the transfer. The
        // explicit size lets the body hold zero bytes.
        if (request.method == HttpRequest::Method::Post) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.data());
            // A name without a value removes the header, so libcurl does not hold a large body
            // back to wait for "100 Continue".
            add("Expect:");
            // Otherwise libcurl would label the body as a URL-encoded form.
            if (headerValue(request.headers, "Content-Type").empty())
                add("Content-Type: text/plain");
        }
        set(CURLOPT_HTTPHEADER, _requestHeaders);
    }

    // Adapts a member function to libcurl's C callback. Any result other than `size` aborts the
    // transfer, and exceptions are turned into failures here because they must not unwind through
    // C code.
    template <bool (Transfer::*take)(std::string_view)>
    static std::size_t deliver(char* bytes, std::size_t, std::size_t size, void* self) {
        auto* transfer = static_cast<Transfer*>(self);
        try {
            return (transfer->*take)({bytes, size}) ? size : CURL_WRITEFUNC_ERROR;
        } catch (const std::exception& failure) {
            transfer->_reception.fail(failure.what());
            return CURL_WRITEFUNC_ERROR;
        }
    }

    // Called once a connection stands and before the request is sent. This starts the silence
    // clock; until then the connect time-out rules.
    static int onConnected(void* self, char*, char*, int, int) {
        static_cast<Transfer*>(self)->_heardAt = Time::now();
        return CURL_PREREQFUNC_OK;
    }

    void setCallbacks() {
        set(CURLOPT_PREREQFUNCTION, &onConnected);
        set(CURLOPT_HEADERFUNCTION, &deliver<&Transfer::takeHeaderLine>);
        set(CURLOPT_WRITEFUNCTION, &deliver<&Transfer::takePiece>);
        for (const auto option : {CURLOPT_PREREQDATA, CURLOPT_HEADERDATA, CURLOPT_WRITEDATA})
            set(option, this);
    }

    // Gets one line per call, including the blank one that closes a head. Each status line starts
    // a new head, so after a redirect or an interim reply only the headers of the latest one
    // remain. The byte count is not reset and covers all heads together.
    bool takeHeaderLine(std::string_view line) {
        if (line.size() > kLongestHeaderLine || (_headerBytes += line.size()) > kMostHeaderBytes)
            return _reception.fail("the reply's headers are too long");
        line = line.substr(0, line.find_first_of("\r\n"));
        if (line.starts_with("HTTP/"))
            _replyHeaders.clear();
        else if (!line.empty())
            _replyHeaders.emplace_back(line);
        _headIsWhole = line.empty();
        return true;
    }

    // Put off until the first piece of the body, or the end if there is none, when the head is
    // complete. An unknown length comes as -1 and is passed on as 0.
    bool begin() {
        return _reception.hasBegun() ||
               _reception.begin(static_cast<int>(get<long>(CURLINFO_RESPONSE_CODE)), _replyHeaders,
                                std::max<curl_off_t>(get<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T), 0));
    }

    bool takePiece(std::string_view piece) {
        _heardAt = Time::now();
        return begin() && _reception.take(piece);
    }

    bool mayGoOn() {
        // Uploaded bytes count as signs of life too: when the count grows from 0 to 4096, the
        // silence clock starts afresh.
        if (const auto sent = get<curl_off_t>(CURLINFO_SIZE_UPLOAD_T); std::exchange(_sent, sent) < sent)
            _heardAt = Time::now();
        if (ExitGuard::isExiting() || Worker::isEnding() || (_terms.isCancelled && _terms.isCancelled()))
            return _reception.fail("cancelled");
        if ((_heardAt && secondsSince(*_heardAt) >= _terms.silenceTimeout) ||
            (_terms.totalTimeout && secondsSince(_startedAt) >= *_terms.totalTimeout))
            return _reception.fail("timed out");
        return true;
    }

    void judgeEnd() {
        int unread = 0;
        const CURLMsg* end = curl_multi_info_read(_multi, &unread);
        // A transfer that ended without a message is taken as a failure, not a success.
        const CURLcode result = end ? end->data.result : CURLE_FAILED_INIT;
        if (result == CURLE_PEER_FAILED_VERIFICATION || result == CURLE_SSL_CACERT_BADFILE)
            warnOfDistrust(get<char*>(CURLINFO_EFFECTIVE_URL), curl_easy_strerror(result));
        // After a callback has refused data, this is only a general write error; the reason
        // recorded earlier stands.
        if (result != CURLE_OK)
            _reception.fail(curl_easy_strerror(result));
        else if (!_reception.hasBegun() && !_headIsWhole)
            _reception.fail("the reply is cut short");
        else
            begin();
    }

    const Exchange& _terms;
    Reception _reception;
    CURLM* const _multi = curl_multi_init();
    CURL* const _easy = curl_easy_init();
    curl_slist* _requestHeaders = nullptr;
    HttpHeaders _replyHeaders;
    std::size_t _headerBytes = 0;
    bool _headIsWhole = false;
    curl_off_t _sent = 0;
    // Set before connecting, so the total time-out covers the connection as well.
    const Time::time_point _startedAt = Time::now();
    std::optional<Time::time_point> _heardAt; ///< Empty until the first connection stands.
};

} // namespace

HttpResponse transfer(const Exchange& terms, const HttpRequest& request, const Url& url) {
    // Counted before the check: either the end of the process waits for this transfer, or the
    // check sees that it has begun. The guard also outlives the `Transfer` below, so the handles
    // are cleaned up before the count drops.
    const ExitGuard guard;
    if (ExitGuard::isExiting())
        return {.error = "cancelled"};
    return Transfer(terms, request, url).run();
}

} // namespace engine
