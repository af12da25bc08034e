/*
 * Takes a request apart. The constructor splits the target, `unwrap` finds the data, undoes the
 * form that the route names and parses the result into `json`, and `require` checks that members
 * are there. Faults become complaints and do not stop the request, so a handler still runs after
 * data that did not parse.
 */
#include "desktop/server/Request.h"

#include "engine/base/Clock.h"
#include "engine/base/UrlEncodeHelper.h"
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"

using namespace engine;

namespace standin {
namespace {

/// Undoes only what the client did to get the text into a request line: a "+" stays.
std::string percentDecoded(std::string_view text) {
    std::string guarded;
    // The decoder would turn "+" into a blank, so it is encoded first: "a+b%3D" becomes "a%2Bb%3D"
    // and then "a+b=".
    for (const char c : text)
        guarded += c == '+' ? "%2B" : std::string(1, c);
    return UrlEncodeHelper::url_decode(guarded);
}

} // namespace

// `query` is computed from `path`, so `path` must stay declared before it. "/a?x=1" gives "/a" and
// "x=1"; without a "?" the `min` makes the query empty.
Request::Request(Method method, const std::string& target, HttpHeaders headers, std::string body)
    : method(method), path(target.substr(0, target.find('?'))),
      query(target.substr(std::min(path.size() + 1, target.size()))), headers(std::move(headers)),
      body(std::move(body)), time(Clock::wallSeconds()) {}

std::string_view Request::fields() const {
    return body.starts_with("act=") ? body : query;
}

std::map<std::string, std::string> Request::parameters() const {
    std::map<std::string, std::string> all;
    for (std::string_view rest = fields(); !rest.empty();) {
        const std::string field(rest.substr(0, rest.find('&')));
        const std::string name = field.substr(0, field.find('='));
        // Of two fields with the same name `emplace` keeps the first. A field without "=" gets "".
        all.emplace(name, UrlEncodeHelper::url_decode(field.substr(std::min(name.size() + 1, field.size()))));
        rest.remove_prefix(std::min(field.size() + 1, rest.size()));
    }
    return all;
}

std::string Request::parameter(const std::string& name) const {
    return parameters()[name];
}

/// Cut out by hand, because the data may hold "=" and "&".
std::string Request::data() const {
    // "act=105&data=a=b&c&test=1" gives "a=b&c". The opening includes the "&", so a "data=" that
    // comes first of all is not found and the body is taken instead.
    constexpr std::string_view kOpening = "&data=";
    constexpr std::string_view kClosing = "&test=1";
    std::string_view text = fields();
    if (text.find(kOpening) == text.npos)
        return body;
    text.remove_prefix(text.find(kOpening) + kOpening.size());
    return std::string(text.substr(0, text.ends_with(kClosing) ? text.size() - kClosing.size() : text.npos));
}

void Request::unwrap(Form form) {
    switch (form) {
    // This returns instead of breaking, so the payload is not parsed and `json` keeps its default.
    case Form::Plain: payload = data(); return;
    // Percent-encoding is undone for a Get alone; the data of a Post is taken as it came.
    case Form::Json: payload = method == Method::Get ? percentDecoded(data()) : data(); break;
    case Form::UrlEncoded: payload = UrlEncodeHelper::url_decode(data()); break;
    case Form::Scrambled: payload = gorvan::scrambler::unscramble(percentDecoded(data())); break;
    case Form::Query: payload = Json(parameters()).dump(); break;
    }
    std::string error;
    json = Json::parse(payload, &error);
    if (!error.empty())
        complain("its data does not unwrap to JSON");
}

void Request::require(const Json& object, std::initializer_list<const char*> members) {
    for (const std::string member : members)
        if (!object.contains(member))
            complain('"' + member + "\" is missing");
}

} // namespace standin
