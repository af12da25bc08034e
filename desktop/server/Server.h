#pragma once

#include "desktop/server/Reply.h"

#include <climits>
#include <list>
#include <mutex>

namespace standin {

/// May complain of the request. Handlers run one at a time, on whichever thread sent it, and may call the server.
using Handler = std::function<Reply(Request&)>;

struct Route {
    std::string name; ///< In words, such as "configuration". Tests and the printed requests call it so.
    Method method = Method::Get;
    std::string path; ///< One that ends in "/" takes every path below it.
    std::string act;  ///< The parameter of that name; "" for any.
    Form form = Form::Plain;
    Handler answer = [](Request&) { return Reply::ok(); };
    /// Optional: what this request says, in a few words.
    std::function<std::string(const Request&)> describe;
};

struct Setting {
    std::string section;
    std::string key;
    std::string value;
};

/// Stands in for every server that the SDK talks to: one function from request to reply, which keeps a record and can
/// be made to misbehave. It answers behind the seam of `Exchange` (`takeOverNetwork`) or behind a `Socket`. Any thread.
///
/// Each service brings its routes in a file of its own; ConfigurationRoutes.cpp is the example.
class Server {
public:
    static constexpr int kAlways = INT_MAX;
    /// In place of a route's name.
    static constexpr char kEveryRoute[] = "*";

    static Server* getInstance();

    Reply answer(Request request);
    /// From now on every request of this process comes here, whatever its host, and is answered on game time.
    void takeOverNetwork();

    /// Scheme, host and port. Ask after a `Socket` was made.
    std::string address() const;
    /// What "app.txt" must say for every host to be this server. The bids' path is "/bids/<project>", the token's
    /// "/token", the folder of the price tables "/ecpm". The time server is not among them: it does not speak HTTP.
    std::vector<Setting> settings() const;

    void addRoute(Route route);
    /// For what else a service must be told to work with this server, such as a shared secret.
    void addSetting(Setting setting);
    /// Serves the contents, with ranges, on the route "file"; gives the URL.
    std::string offerFile(const std::string& name, std::string contents);

    /// In the order of arrival, the refused ones too. Of thousands only the newest, and those with a complaint.
    std::vector<Request> requests(const std::string& route = kEveryRoute) const;
    /// Every breach of a contract so far, as "route: what". A request without a route is one.
    std::vector<std::string> complaints() const;
    void forgetRequests();
    /// Hears of each request once it is recorded, like a handler.
    void setObserver(std::function<void(const Request&)> observer);

    // Each holds for the next `times` requests of a route. Of two that replace the reply, the earlier is used up first.
    // A name that no route has throws.
    void answerWith(const std::string& route, Handler handler, int times = kAlways);
    void answerWith(const std::string& route, Reply reply, int times = kAlways);
    void refuse(const std::string& route, int times = kAlways, int status = Reply::kNoConnection);
    /// Status 200, and bytes that are no JSON, base64 or gzip.
    void garble(const std::string& route, int times = kAlways);
    void delay(const std::string& route, double seconds, int times = kAlways);
    /// Ends all of the above.
    void behave();

private:
    friend class Socket;

    struct Deviation {
        std::string route;
        int times;
        Handler replacement;
        double delay = 0;
    };

    Server();

    void setAddress(std::string address);
    void forgetOldRequests();
    const Route* routeOf(const Request& request) const;
    Reply follow(const Route& route, Request& request);
    void deviate(Deviation deviation);

    mutable std::recursive_mutex _mutex;
    std::string _address = "http://stand-in.invalid";
    std::list<Route> _routes;
    std::vector<Setting> _settings;
    std::map<std::string, std::string> _files; ///< By path.
    std::vector<Deviation> _deviations;
    std::vector<Request> _requests;
    std::function<void(const Request&)> _observer;
};

/// Defined at namespace scope, it adds a service's routes when the server is first asked for:
///
///     const Service service(addRoutes);
struct Service {
    explicit Service(void (*addRoutes)(Server&));
};

} // namespace standin
