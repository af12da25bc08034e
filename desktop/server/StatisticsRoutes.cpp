/*
 * Checks the reports on players, levels, ads and retention that the game sends to the statistics
 * gateways. Each kind of report is described as a list of Fields, names with a rule for their
 * values, and `checking` turns such a list into a handler. `check` complains of members that are
 * missing, malformed or unexpected, but the reply does not depend on it. Five functions add the
 * routes by subject, and the Service at the end registers them all.
 */
#include "desktop/server/Server.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace standin {
namespace {

constexpr char kOtherGateway[] = "/other/www/wwwroot/gateway.php";
constexpr char kLevelGateway[] = "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php";
constexpr char kRetentionGateway[] = "/remain/www/wwwroot/gateway.php";
constexpr char kStatisticsGateway[] = "/statistics/www/wwwroot/gateway.php";

/// What a value must be.
using Rule = std::function<bool(const Json&)>;

// An optional field may be absent, but when it is there its value must still keep the rule.
struct Field {
    /// Several, with blanks between them, when they follow one rule.
    std::string names;
    Rule rule;
    bool isOptional = false;
};
using Fields = std::vector<Field>;
constexpr bool kOptional = true;

bool isText(const Json& value) {
    return value.isString();
}

bool isNumber(const Json& value) {
    return value.isNumber();
}

// 3 and 3.0 pass, 3.5 does not, and neither does the text "3".
bool isInteger(const Json& value) {
    return value.isNumber() && value.asDouble() == value.asInt();
}

bool isPacked(const Json& value) {
    return !gorvan::scrambler::unpack(value.asString()).empty();
}

// Holds when the text survives the way to a number and back, so "7" passes, while "07", "+7" and
// "" do not.
bool isDecimal(const std::string& text) {
    return text == std::to_string(string2Int(text));
}

bool isOfKind(char kind, const Json& value) {
    switch (kind) {
    case 't': return isText(value);
    case 'i': return isInteger(value);
    case 'n': return isNumber(value);
    // The letter in use here is '0', for a place that must hold zero.
    default: return value == 0;
    }
}

/// An array with a letter for each place: text, integer, any number, or 0.
Rule places(std::string kinds) {
    // `equal` also compares the lengths, so an array with a place too many or too few fails.
    return [kinds](const Json& array) { return std::ranges::equal(kinds, array.asArray(), isOfKind); };
}

/// A text of so many integers and commas; what stands before its last "@" is free.
Rule integers(std::size_t count) {
    return [count](const Json& value) {
        // For `integers(3)`, "a,b@1,2,3" is cut to "1,2,3" and passes. Without an "@" `rfind`
        // gives npos, and adding 1 wraps to 0, so the whole text is taken.
        const auto parts = split1(value.asString().substr(value.asString().rfind('@') + 1), ",");
        return parts.size() == count && std::ranges::all_of(parts, isDecimal);
    };
}

/// "N", or items with "|" between them, each of so many parts with "*" between them.
bool isList(const std::string& text, std::size_t parts) {
    // With 3 parts, "1*2*3|4*5*6" passes and "1*2" does not.
    return text == "N" || std::ranges::all_of(split1(text, "|"), [&](const std::string& item) {
               return split1(item, "*").size() == parts;
           });
}

bool areDays(const Json& days) {
    return days.isObject() && std::ranges::all_of(days.asObject(), [](const auto& day) {
               const auto fields = split1(day.second.asString(), ",");
               // The size is tested before the places 11 to 13 are read. Each key must be a
               // decimal number, and each value has 14 parts between commas, the first of them
               // "1".
               return isDecimal(day.first) && fields.size() == 14 && fields[0] == "1" && isList(fields[11], 3) &&
                      isList(fields[12], 6) && isList(fields[13], 2);
           });
}

bool areIndexes(const Json& array) {
    // An empty array passes.
    return array.isArray() && std::ranges::all_of(array.asArray(), isInteger);
}

// `others` starts as a copy of all members and loses each one that a field names; what is left at
// the end is unexpected.
void check(Request& request, const Json& object, const Fields& fields) {
    Json::Object others = object.asObject();
    for (const Field& field : fields)
        for (const std::string& name : split1(field.names, " ")) {
            if (!field.isOptional)
                request.require(object, {name.c_str()});
            // The erasing comes first in the condition, so a malformed member is not reported as
            // unexpected too. A missing one erases nothing, so its rule is not tried and it is
            // complained of just once, by `require`.
            if (others.erase(name) > 0 && !field.rule(object[name]))
                request.complain('"' + name + "\" has not the right form: " + object[name].dump());
        }
    for (const auto& other : others)
        request.complain('"' + other.first + "\" is not expected");
}

/// Without the brackets that some reports stand in.
const Json& recordOf(const Request& request) {
    // Of an array only the first element is looked at. The reference points into the request and
    // lives no longer than its `json`.
    return request.json.isArray() ? request.json[0] : request.json;
}

Handler checking(Fields fields, Reply reply = Reply::ok()) {
    // Fields and reply are copied into the handler, which gives the same reply whether or not the
    // check found faults.
    return [=](Request& request) {
        check(request, recordOf(request), fields);
        return reply;
    };
}

/// Props and purchases differ in one field.
Handler checkingQueue(const Field& amount) {
    // The capture copies the Field that `amount` refers to, so the handler does not depend on the
    // temporary that callers pass. The batch is checked as a whole first, then each record in
    // "props" on its own.
    return [=](Request& request) {
        check(request, request.json, {{"pck", isText}, {"props", &Json::isArray}});
        for (const Json& record : request.json["props"].asArray())
            check(request, record,
                  {amount,
                   {"pltid pid lsl ci1 ci2 cdi cml flt ptm lth pt ai", isInteger},
                   {"gais", areIndexes},
                   {"deviceId randomUUID", isText}});
        return Reply::ok().gzipped();
    };
}

std::string countRecords(const Request& request) {
    return format("%zu in the batch", request.json["props"].asArray().size());
}

std::string describeLevel(const Request& request) {
    constexpr const char* kStates[] = {"started", "won", "failed", "given up", "replayed"};
    const Json& level = recordOf(request)["f"];
    // The description is made before the handler checks the form, so the state may be any number
    // here and the clamp keeps the index within the array: 3 gives "failed", 0 gives "started" and
    // 9 "replayed".
    return format("%d %s", level[0].asInt(), kStates[std::clamp(level[3].asInt(), 1, 5) - 1]);
}

void addBehaviourRoutes(Server& server) {
    const auto add = [&](const char* name, const char* act, Fields fields) {
        // Members common to the three reports are added here, so the calls below list just what
        // differs.
        fields.insert(fields.end(), {{"createTime", isInteger}, {"uuid packname", isText}});
        server.addRoute(
            {.name = name, .path = kOtherGateway, .act = act, .form = Form::Scrambled, .answer = checking(fields)});
    };
    add("user info", "501", {{"firstVersion", isInteger}, {"usInfo", integers(7)}, {"deviceInfo", isText, kOptional}});
    add("game out", "502", {{"loginId", isInteger}, {"loginInfo", integers(5)}});
    add("level play", "503", {{"lvId playId loginId", isInteger}, {"lvInfo", integers(5)}});
}

void addAdRoutes(Server& server) {
    server.addRoute({.name = "keen clicker",
                     .path = kOtherGateway,
                     .act = "301",
                     .form = Form::Scrambled,
                     .answer = checking({{"pn gghm", isText}})});
    server.addRoute({.name = "ad position",
                     .path = "/other/www/wwwroot/testAdPos.php",
                     .form = Form::Query,
                     .answer = checking({{"packname pos", isText}}),
                     .describe = [](const Request& request) { return request.parameter("pos"); }});
    // Parameters arrive as texts, so numbers are checked with `integers(1)` and not with
    // `isInteger`. The reply is the bare text "1", not the usual JSON envelope.
    server.addRoute({.name = "ads of a day",
                     .path = "/other/www/wwwroot/testAdPosDay.php",
                     .form = Form::Query,
                     .answer = checking({{"packname", isText}, {"times spareDay", integers(1)}}, Reply::text("1"))});
}

void addLevelRoutes(Server& server) {
    // The rules fix the length of each array: "f" has 15 + 5 + 10 = 30 places, "g" has 8 + 11 + 5
    // = 24.
    server.addRoute({.name = "level",
                     .method = Method::Post,
                     .path = kLevelGateway,
                     .act = "203",
                     .form = Form::UrlEncoded,
                     .answer = checking({{"p", isText},
                                         {"f", places(std::string(15, 'i') + "0i000" + std::string(10, 'i'))},
                                         {"g", places("tiiiiii0" + std::string(11, 'i') + "niii0")},
                                         {"h", places("ttttt"), kOptional},
                                         {"r", isPacked, kOptional},
                                         {"rl", isInteger}}),
                     .describe = describeLevel});
    // Act 301 also belongs to "keen clicker", but on another path, so the two do not collide.
    server.addRoute({.name = "replay",
                     .method = Method::Post,
                     .path = kLevelGateway,
                     .act = "301",
                     .form = Form::UrlEncoded,
                     .answer = checking({{"p r", isText}, {"p_i", places("nt" + std::string(12, 'i'))}})});
}

void addRetentionRoutes(Server& server) {
    // These 2 + 12 + 10 + 2 = 26 places open the array "i" of the retention report; with 11 zeros
    // and 39 integers after them it must have 76.
    const std::string user = "tn" + std::string(12, 'i') + std::string(10, 't') + "nt";
    server.addRoute({.name = "retention date", .path = kRetentionGateway, .act = "303", .answer = [](Request& request) {
                         // The data is the time at which the request was made, cut to whole
                         // seconds. No form is given, so nothing is parsed or checked.
                         return Reply::ok(std::floor(request.time));
                     }});
    server.addRoute(
        {.name = "retention",
         .method = Method::Post,
         .path = kRetentionGateway,
         .act = "304",
         .form = Form::UrlEncoded,
         .answer = checking({{"p", isText}, {"i", places(user + std::string(11, '0') + std::string(39, 'i'))}})});
    server.addRoute(
        {.name = "last day",
         .path = kRetentionGateway,
         .act = "305",
         .form = Form::Json,
         .answer = checking({{"p", isText}, {"i", places("iniii")}}),
         .describe = [](const Request& request) { return format("%d s of use", recordOf(request)["i"][2].asInt()); }});
}

void addUserRoutes(Server& server) {
    // "v" must be exactly 203, so a game that sends another value there draws a complaint with
    // each record.
    Fields record{{"days", areDays},
                  {"pps dcl di ruid lg cnt pck device screen osVersion channel sc dbg", isText},
                  {"flt llt lv up fst lst md tuc tas tpc fpl gc tcg", isInteger},
                  {"tm tp", isNumber},
                  {"v", [](const Json& version) { return version == 203; }}};
    // Adds "ci1" to "ci75", all of them required.
    for (int slot = 1; slot <= 75; ++slot)
        record.push_back({"ci" + std::to_string(slot), isInteger});
    const auto add = [&](const char* name, const char* act, Handler answer, const auto& describe) {
        // The values are given by position, so they must follow the order of the members in Route.
        server.addRoute({name, Method::Get, kStatisticsGateway, act, Form::Scrambled, std::move(answer), describe});
    };
    add("user record", "113", checking(record, Reply::ok().gzipped()), [](const Request& request) {
        return format("day %d, %.0f minutes in all", request.json["md"].asInt(), request.json["tm"].asDouble());
    });
    // Here the amount "pc" must be whole, while "pm" in the purchases may have a fraction.
    add("props", "111", checkingQueue({"pc", isInteger}), countRecords);
    add("purchases", "114", checkingQueue({"pm", isNumber}), countRecords);
    // The probe looks at nothing in the request and answers in gzip, like the other routes of this
    // gateway.
    server.addRoute({.name = "statistics probe", .path = kStatisticsGateway, .act = "115", .answer = [](Request&) {
                         return Reply::ok().gzipped();
                     }});
}

void addRoutes(Server& server) {
    addBehaviourRoutes(server);
    addAdRoutes(server);
    addLevelRoutes(server);
    addRetentionRoutes(server);
    addUserRoutes(server);
}

// Constructing this only notes the function; the routes are added when the server is first asked
// for.
const Service service(addRoutes);

} // namespace
} // namespace standin
