/*
 * Holds readNumber to the behaviour of std::from_chars in value, end position and error code, for
 * good, partly good and bad text.
 */
#include "engine/base/Numbers.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Numbers, AreReadAsByTheStandardLibrary) {
    for (const std::string_view text : {"12", "-0.5x", ".5", "1.", "1e3", "1e999", "-1e999", "inf", "+1", "x", ""}) {
        double expected = 7;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), expected);
        // Both start at 7, so the comparison also shows whether a failure leaves the number
        // untouched, as the library does for "x".
        double number = 7;
        const auto result = readNumber(text, number);
        EXPECT_EQ(number, expected) << text;
        EXPECT_EQ(result.ptr, end) << text;
        EXPECT_EQ(result.ec, error) << text;
    }
}
