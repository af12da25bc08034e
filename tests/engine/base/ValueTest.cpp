/*
 * Fixes how a Value converts when it is read as another type, and that missing entries read as
 * empty at any depth. Unlike the JSON class, it also reads numbers out of text.
 */
#include "engine/base/Value.h"

#include <gtest/gtest.h>

#include <climits>

using namespace engine;

TEST(Value, EveryReadConverts) {
    // The text "true" is a true flag but the number 0, and -0.5 is true although it becomes 0.
    // Numbers beyond an int stop at its limit.
    const struct {
        Value value;
        bool flag;
        int number;
        std::string text;
    } cases[] = {
        {{}, false, 0, ""},        {12.7f, true, 12, "12.7"}, {"13", true, 13, "13"},
        {"true", true, 0, "true"}, {"0", false, 0, "0"},      {"no", false, 0, "no"},
        {true, true, 1, "true"},   {-0.5, true, 0, "-0.5"},   {"1e40", true, INT_MAX, "1e40"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.text);
        EXPECT_EQ(each.value.asBool(), each.flag);
        EXPECT_EQ(each.value.asInt(), each.number);
        EXPECT_EQ(each.value.asString(), each.text);
    }
    // A byte wraps instead: 300 - 256 is 44.
    EXPECT_EQ(Value(300).asByte(), 44);
}

TEST(Value, WhatIsAbsentReadsAsEmpty) {
    const Value table = ValueMap{{"list", ValueVector{1, "two"}}, {"blank", ""}};
    EXPECT_EQ(table["list"][1].asString(), "two");
    EXPECT_TRUE(table["list"][2].isEmpty());
    EXPECT_TRUE(table["missing"]["deeper"][0].isEmpty());
    // An entry with an empty text is there, and so does not count as empty.
    EXPECT_FALSE(table["blank"].isEmpty());
}
