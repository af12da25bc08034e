/*
 * Carries out a request either over the network or with the answer of an installed transport. Both
 * `run` and `start` first ask `answerAtHand`, which settles malformed requests and transport
 * answers; what is left goes to `transfer`, on the calling thread for `run` and on a new one for
 * `start`. A transport's reply passes through `Reception` like one from the network, so the same
 * limits and callbacks apply.
 */
#include "engine/net/Exchange.h"

#include "engine/base/Scheduler.h"
#include "engine/base/Worker.h"
#include "engine/net/Reception.h"
#include "engine/net/Transfer.h"
#include "engine/net/Url.h"

#include <thread>

namespace engine {
namespace {

struct Seam {
    std::mutex mutex;
    Exchange::Transport transport;
};

// The instance is never destroyed, so detached threads can still use it while the process ends.
Seam& seam() {
    static auto* instance = new Seam;
    return *instance;
}

bool breaksItsLine(const std::string& header) {
    return header.find_first_of("\r\n") != header.npos;
}

/// The answer of a request that does not get as far as the network: it is malformed, or a transport takes it.
std::optional<Exchange::Answer> answerAtHand(const Exchange& terms, const HttpRequest& request) {
    // Checked ahead of any transport; `run` and `start` rely on it when they dereference the
    // parsed address unasked.
    if (!Url::parse(request.url))
        return HttpResponse{.error = "not an http or https address"};
    if (std::ranges::any_of(request.headers, breaksItsLine))
        return HttpResponse{.error = "a header holds a line break"};
    // The transport is copied under the lock but called without it, so it may itself start an
    // exchange or replace the transport without a deadlock.
    std::unique_lock lock(seam().mutex);
    const auto transport = seam().transport;
    lock.unlock();
    if (!transport)
        return std::nullopt;
    // With a silence time-out of 60 and a total of 15, an answer delayed by 20 seconds becomes a
    // failure after 15.
    const double patience = std::min(terms.silenceTimeout, terms.totalTimeout.value_or(terms.silenceTimeout));
    auto answer = transport(request);
    return answer.delay < patience ? std::move(answer) : Exchange::Answer({.error = "timed out"}, patience);
}

HttpResponse receiveWhole(const Exchange& terms, const HttpResponse& reply) {
    if (terms.isCancelled && terms.isCancelled())
        return {.error = "cancelled"};
    if (!reply.succeeded)
        return {.error = reply.error};
    Reception reception(terms);
    if (reception.begin(reply.status, reply.headers, std::ssize(reply.body)))
        reception.take(reply.body);
    return reception.finish();
}

/// An exchange in the background. It moves along as a pointer, so that what its callbacks hold is released on the main
/// thread only.
struct Errand {
    Exchange terms;
    HttpRequest request;

    void finish(HttpResponse response) {
        // The request moves into the response first, so the callback has to be called from its new
        // place.
        response.request = std::move(request);
        if (response.request.callback)
            response.request.callback(response);
    }
};

void finishAfterDelay(std::shared_ptr<Errand> errand, Exchange::Answer answer) {
    // Taken before the move empties `errand`. It only serves as the key of the schedule; the
    // closure keeps the object alive.
    const Errand* target = errand.get();
    auto finish = [errand = std::move(errand), reply = std::move(answer.response)](auto...) {
        errand->finish(receiveWhole(errand->terms, reply));
    };
    if (answer.delay > 0)
        Scheduler::getInstance()->schedule(target, "reply", std::move(finish),
                                           Timing::once(static_cast<float>(answer.delay)));
    else
        postToMainThread(std::move(finish));
}

} // namespace

HttpResponse Exchange::run(const HttpRequest& request) const {
    const auto answer = answerAtHand(*this, request);
    if (!answer)
        return transfer(*this, request, *Url::parse(request.url));
    if (answer->delay > 0 && !Worker::sleep(answer->delay))
        return {.error = "cancelled"};
    return receiveWhole(*this, answer->response);
}

void Exchange::start(HttpRequest request) const {
    auto errand = std::make_shared<Errand>(Errand{*this, std::move(request)});
    if (auto answer = answerAtHand(*this, errand->request))
        return finishAfterDelay(std::move(errand), std::move(*answer));
    // Not a worker: nobody can wait for a real peer on fixed time.
    std::thread([errand = std::move(errand)]() mutable {
        auto response = transfer(errand->terms, errand->request, *Url::parse(errand->request.url));
        // The thread hands over its own reference too, so the last one is dropped on the main
        // thread.
        postToMainThread([errand = std::move(errand), response = std::move(response)]() mutable {
            errand->finish(std::move(response));
        });
    }).detach();
}

void Exchange::setTransport(Transport transport) {
    const std::lock_guard lock(seam().mutex);
    seam().transport = std::move(transport);
}

} // namespace engine
