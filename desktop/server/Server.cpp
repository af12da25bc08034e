/*
 * Turns requests into replies and keeps the record that tests read. `answer` picks a route,
 * `follow` unwraps the request, applies the deviations that tests have set and calls a handler,
 * and the finished request is then recorded and shown to the observer. Services register
 * themselves during static initialisation and add their routes when the server is first
 * constructed. One recursive mutex guards all state and is held while a handler or the observer
 * runs, so either may call back into the server on the same thread.
 */
#include "desktop/server/Server.h"

#include "engine/net/Exchange.h"
#include "engine/net/Url.h"

#include <stdexcept>

using namespace engine;

namespace standin {
namespace {

constexpr int kOk = 200;
constexpr int kNotFound = 404;
constexpr char kFilesPath[] = "/files/";

// A static inside the function exists as soon as the first Service asks for it, in whatever order
// the files' globals are initialised.
std::vector<void (*)(Server&)>& services() {
    static std::vector<void (*)(Server&)> all;
    return all;
}

bool isMeant(const std::string& wanted, const std::string& route) {
    return wanted == Server::kEveryRoute || wanted == route;
}

std::string outcomeOf(const Reply& reply) {
    if (reply.status == Reply::kNoConnection)
        return " (no connection)";
    // Compares the hundreds only: 206 counts as a success, 404 and 416 as refused.
    return reply.status / 100 == kOk / 100 ? "" : " (refused)";
}

} // namespace

// This must run before the first `Server::getInstance`, because the constructor goes through the
// list just once.
Service::Service(void (*addRoutes)(Server&)) {
    services().push_back(addRoutes);
}

// The instance is never deleted, so callbacks that hold its pointer stay valid until the process
// ends.
Server* Server::getInstance() {
    static auto* instance = new Server;
    return instance;
}

Server::Server() {
    addRoute({
        .name = "file",
        .path = kFilesPath,
        .answer =
            [this](Request& request) {
                // The keys are whole paths, with "/files/" in front, as `offerFile` stores them.
                // For the description the size less one leaves out the terminating zero:
                // "/files/a.zip" becomes "a.zip".
                const auto file = _files.find(request.path);
                return file == _files.end() ? Reply{kNotFound} : Reply::file(request, file->second);
            },
        .describe = [](const Request& request) { return request.path.substr(std::size(kFilesPath) - 1); },
    });
    // An addRoutes function must use the reference it is given. Calling `getInstance` from it
    // would enter the initialisation of the static instance a second time, which the language
    // leaves undefined.
    for (const auto addRoutes : services())
        addRoutes(*this);
}

Reply Server::answer(Request request) {
    const std::lock_guard lock(_mutex);
    Reply reply{kNotFound};
    if (const Route* route = routeOf(request)) {
        reply = follow(*route, request);
    } else {
        request.description = "unknown: " + request.path;
        request.complain("no route takes " + request.path + " with act \"" + request.parameter("act") + '"');
    }
    request.description += outcomeOf(reply);
    // Recorded after the handler has run, so that the copy holds its complaints and the outcome. A
    // handler that calls `requests` does not find its own request yet.
    _requests.push_back(request);
    forgetOldRequests();
    if (_observer)
        _observer(request);
    return reply;
}

/// A game may be left open for days.
void Server::forgetOldRequests() {
    // Trimming starts at twice the number kept, so that blameless traffic is sifted once in a
    // thousand requests and not each time. With 2000 records and 3 complaints among the older
    // 1000, 1003 remain, still in order.
    constexpr int kKept = 1000;
    if (std::ssize(_requests) < 2 * kKept)
        return;
    const auto newest = _requests.end() - kKept;
    const auto isBlameless = [](const Request& request) { return request.complaints.empty(); };
    _requests.erase(std::remove_if(_requests.begin(), newest, isBlameless), newest);
}

const Route* Server::routeOf(const Request& request) const {
    const std::string act = request.parameter("act");
    // The first match in order of registration wins, so a route without an act hides later ones
    // with the same path and method. The pointer outlives routes that a handler adds, because a
    // list does not move its elements.
    const auto route = std::ranges::find_if(_routes, [&](const Route& route) {
        return (route.path.ends_with('/') ? request.path.starts_with(route.path) : request.path == route.path) &&
               (route.act.empty() || route.act == act) && route.method == request.method;
    });
    return route == _routes.end() ? nullptr : &*route;
}

Reply Server::follow(const Route& route, Request& request) {
    request.route = route.name;
    // Unwrapping comes first because both the description and the handler read `json`.
    request.unwrap(route.form);
    request.description = route.describe ? route.name + ": " + route.describe(request) : route.name;

    Handler replacement;
    double delay = 0;
    // The first matching replacement wins, and later ones are passed over without using up their
    // count, while delays add up. After a refusal for 2 requests, a garbling for 1 and a delay of
    // 1 s for 1, the first request is refused after 1 s, the second refused at once and the third
    // garbled.
    for (auto& deviation : _deviations) {
        if (!isMeant(deviation.route, route.name) || (replacement && deviation.replacement))
            continue;
        if (deviation.replacement)
            replacement = deviation.replacement;
        delay += deviation.delay;
        --deviation.times;
    }
    // Spent deviations go before the handler is called, and `replacement` is a copy, so a handler
    // may itself call `behave` or `answerWith`.
    std::erase_if(_deviations, [](const Deviation& deviation) { return deviation.times <= 0; });

    // A replacement also skips the checks that the route's own handler would make; complaints from
    // unwrapping remain.
    Reply reply = replacement ? replacement(request) : route.answer(request);
    reply.delay += delay;
    return reply;
}

void Server::takeOverNetwork() {
    Exchange::setTransport([this](const HttpRequest& sent) {
        Reply reply = answer({sent.method, Url::parse(sent.url)->target, sent.headers, sent.body});
        // The delay is handed to Exchange and not waited for here, so the mutex is free meanwhile.
        if (reply.status == Reply::kNoConnection)
            return Exchange::Answer({.error = "the stand-in server refuses the connection"}, reply.delay);
        return Exchange::Answer({true, reply.status, std::move(reply.body), {}, std::move(reply.headers)}, reply.delay);
    });
}

std::string Server::address() const {
    const std::lock_guard lock(_mutex);
    return _address;
}

void Server::setAddress(std::string address) {
    const std::lock_guard lock(_mutex);
    _address = std::move(address);
}

std::vector<Setting> Server::settings() const {
    const std::lock_guard lock(_mutex);
    // The values hold the address of this moment, so settings taken before a Socket is made do not
    // name its port. Those that services added come last.
    std::vector<Setting> all{
        {"deployment", "ecpm_service", _address + "/ecpm"},
        {"s2s_bidding", "kiv_server_host", _address},
        {"s2s_bidding", "s2s_bidding_path", "/bids"},
        {"KivGoolgLog", "token_url", _address + "/token"},
        {"hot_update", "host", _address},
    };
    for (const char* key : {"house_ad_host", "ad_tracking_host", "other_services_host", "ads_account_host",
                            "app_floor_host", "retention_host", "statistics_host", "cpm_log_host", "event_log_host",
                            "ip_time_host", "google_ads_host", "unity_ads_host"})
        all.push_back({"deployment", key, _address});
    all.insert(all.end(), _settings.begin(), _settings.end());
    return all;
}

void Server::addRoute(Route route) {
    const std::lock_guard lock(_mutex);
    _routes.push_back(std::move(route));
}

void Server::addSetting(Setting setting) {
    const std::lock_guard lock(_mutex);
    _settings.push_back(std::move(setting));
}

std::string Server::offerFile(const std::string& name, std::string contents) {
    const std::lock_guard lock(_mutex);
    const std::string url = _address + kFilesPath + name;
    // The key is the target without the host, so a file offered before the address changed is
    // still found afterwards.
    _files[Url::parse(url)->target] = std::move(contents);
    return url;
}

std::vector<Request> Server::requests(const std::string& route) const {
    const std::lock_guard lock(_mutex);
    std::vector<Request> found;
    std::ranges::copy_if(_requests, std::back_inserter(found),
                         [&](const Request& request) { return isMeant(route, request.route); });
    return found;
}

std::vector<std::string> Server::complaints() const {
    const std::lock_guard lock(_mutex);
    std::vector<std::string> all;
    // Complaints live in the recorded requests, so `forgetRequests` drops them too.
    for (const auto& request : _requests)
        for (const auto& complaint : request.complaints)
            all.push_back(request.route.empty() ? complaint : request.route + ": " + complaint);
    return all;
}

void Server::forgetRequests() {
    const std::lock_guard lock(_mutex);
    _requests.clear();
}

void Server::setObserver(std::function<void(const Request&)> observer) {
    const std::lock_guard lock(_mutex);
    _observer = std::move(observer);
}

void Server::deviate(Deviation deviation) {
    const std::lock_guard lock(_mutex);
    // The name is checked before the count, so an unknown route throws even when `times` is 0.
    if (std::ranges::none_of(_routes, [&](const Route& route) { return isMeant(deviation.route, route.name); }))
        throw std::invalid_argument("the stand-in server has no route \"" + deviation.route + '"');
    if (deviation.times > 0)
        _deviations.push_back(std::move(deviation));
}

void Server::answerWith(const std::string& route, Handler handler, int times) {
    deviate({route, times, std::move(handler)});
}

void Server::answerWith(const std::string& route, Reply reply, int times) {
    deviate({route, times, [reply = std::move(reply)](Request&) { return reply; }});
}

void Server::refuse(const std::string& route, int times, int status) {
    answerWith(route, Reply{status}, times);
}

void Server::garble(const std::string& route, int times) {
    answerWith(route, Reply::text("\x1F\x8B{\"status\":\xFF<html>"), times);
}

void Server::delay(const std::string& route, double seconds, int times) {
    // The replacement stays empty, so the route still gives its own answer, only later.
    deviate({.route = route, .times = times, .delay = seconds});
}

void Server::behave() {
    const std::lock_guard lock(_mutex);
    // Routes, files, settings and recorded requests stay.
    _deviations.clear();
}

} // namespace standin
