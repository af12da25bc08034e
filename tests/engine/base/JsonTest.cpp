/*
 * Pins down the JSON reader and writer: the exact text for each kind of value, mild reading of
 * missing or mistyped members, and strict refusal of bad text. Reading through a chain of keys
 * does not fail but ends in null, zero or an empty text, whereas parsing gives null and a reason.
 */
#include "engine/base/Json.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

using engine::Json;
using namespace std::string_literals;

TEST(Json, WritesTheOneFormThatPeersKnow) {
    // The integer is 2^53 + 1, which a double cannot hold, so integers must not pass through one.
    // A float is widened first and shows its true digits. Keys are sorted by their bytes, so "B"
    // comes before "b".
    const std::pair<Json, const char*> cases[] = {
        {5.0, "5"},
        {0.1, "0.10000000000000001"},
        {0.1f, "0.10000000149011612"},
        {1e21, "1e+21"},
        {9007199254740993LL, "9007199254740993"},
        {Json::Array{NAN, INFINITY, nullptr, true}, "[null,null,null,true]"},
        {"a\"\\\n\x01/é", R"("a\"\\\n\u0001/é")"},
        {Json::Object{{"b", 1}, {"é", 2}, {"B", std::vector{1, 2}}}, R"({"B":[1,2],"b":1,"é":2})"},
    };
    for (const auto& [value, text] : cases)
        EXPECT_EQ(value.dump(), text);
    // A whole number loses its ".0" on the way.
    EXPECT_EQ(Json::parse(R"({"b":[1,2.0],"a":{}})").dump(Json::Layout::Spaced), R"({"a": {}, "b": [1, 2]})");
}

TEST(Json, WritesBrokenCharactersSoThatTheRestReadsBack) {
    // Cut off, followed by a quote, never valid, too long a form, half a surrogate pair, and
    // beyond the last code point. In the second case the writer must not swallow the quote, or the
    // text would run on into the next value.
    for (const std::string broken : {"\xE6\xB3", "\xE6\"", "\xFF", "\xC0\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80"}) {
        const Json read = Json::parse(Json(Json::Array{"泡" + broken, Json::Object{{broken, 1}}, "sound"}).dump());
        EXPECT_TRUE(read[0].asString().starts_with("泡\uFFFD"));
        EXPECT_EQ(read[2], "sound");
    }
}

TEST(Json, ReadsWhatIsMissingOrMistypedAsEmpty) {
    const auto json = Json::parse(R"({"n": 12.7, "s": "13", "list": [{"on": true}], "huge": 1e300, "low": -5e9})");
    EXPECT_EQ(json["n"].asInt(), 12);
    EXPECT_TRUE(json["list"][0]["on"].asBool());
    // Text is not turned into a number here, and a number is neither text nor a flag.
    EXPECT_EQ(json["s"].asInt(), 0);
    EXPECT_EQ(json["n"].asString(), "");
    EXPECT_FALSE(json["n"].asBool());
    EXPECT_TRUE(json["list"][1]["x"][7].isNull());
    // Numbers too large for an int stop at its limits instead of wrapping.
    EXPECT_EQ(json["huge"].asInt(), INT_MAX);
    EXPECT_EQ(json["low"].asInt(), INT_MIN);
    EXPECT_EQ(Json::parse("[5]"), Json::parse("[5.0]"));
    EXPECT_NE(Json::parse("[5]"), Json::parse("[5.5]"));
}

TEST(Json, RefusesBadTextWithAReason) {
    // Every bracket is closed, so only its depth can be the reason for refusing it.
    const std::string deep = std::string(50'000, '[') + std::string(50'000, ']');
    const std::string endless(16 << 20, '['); // Stopped at once, or it would take a gigabyte.
    for (const std::string& text : {""s, "{"s, "[1,]"s, "{} x"s, "// c\n1"s, "1e999"s, deep, endless}) {
        std::string error;
        EXPECT_TRUE(Json::parse(text, &error).isNull());
        EXPECT_NE(error, "") << text.substr(0, 10);
    }
}
