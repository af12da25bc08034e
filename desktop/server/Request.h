#pragma once

#include "engine/base/Json.h"
#include "engine/net/HttpMessage.h"

namespace standin {

using Method = engine::HttpRequest::Method;

/// How a request wraps what it has to say. That is the value of "data=" if it has one, and else its body.
enum class Form {
    Plain,
    Json,
    UrlEncoded, ///< JSON.
    Scrambled,  ///< JSON.
    Query,      ///< It is all in the parameters, which `json` has as an object of texts.
};

/// A request as the stand-in server saw it.
struct Request {
    /// The target is path and query as they are on the wire.
    Request(Method method, const std::string& target, engine::HttpHeaders headers, std::string body);

    /// Decoded; "" when missing. A body that begins with "act=" counts as the query.
    std::string parameter(const std::string& name) const;
    std::string header(std::string_view name) const { return engine::headerValue(headers, name); }

    /// Fills `payload` and `json`, and complains when the form is not kept.
    void unwrap(Form form);
    /// Notes that this request broke the contract. Tests assert that `Server::complaints` stays empty.
    void complain(std::string what) { complaints.push_back(std::move(what)); }
    /// Complains of each member that the object lacks.
    void require(const engine::Json& object, std::initializer_list<const char*> members);

    Method method;
    std::string path;
    std::string query;
    engine::HttpHeaders headers;
    std::string body;
    double time; ///< Of the wall clock.

    std::string payload; ///< Unwrapped.
    engine::Json json;   ///< The payload parsed. Where the data stands in brackets, this is an array.

    std::string route;       ///< Its name; "" when none matched.
    std::string description; ///< One line for a person to read.
    std::vector<std::string> complaints;

private:
    std::string_view fields() const;
    std::map<std::string, std::string> parameters() const;
    std::string data() const;
};

} // namespace standin
