/*
 * Checks the plist reader with good, broken and randomly altered input. A well-formed document
 * must come back as nested values of matching types, while a broken file must read as empty and be
 * named once in the log. The tests start from one shared sample and differ in what they do to it.
 */
#include "engine/files/Plist.h"

#include "engine/base/Random.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

const std::string sample = R"(<?xml version="1.0" encoding="UTF-8"?>
<plist version="1.0"><dict>
  <key>name</key> <!-- a comment --> <string>a &amp; ü</string>
  <key>forgotten</key>
  <key>blank</key><string> </string>
  <key>list</key><array><integer>-3</integer><real>1.5</real><true/><dict><key>off</key><false/></dict></array>
</dict></plist>)";

} // namespace

TEST(Plist, ReadsNestedValuesWithTheirTypes) {
    // "forgotten" is followed by another key instead of a value, so it is dropped and does not
    // take the next key's value. The single space of "blank" is kept, and the comment between a
    // key and its string is skipped.
    const Value expected =
        ValueMap{{"name", "a & ü"}, {"blank", " "}, {"list", ValueVector{-3, 1.5, true, ValueMap{{"off", false}}}}};
    EXPECT_TRUE(parsePlist(sample) == expected);
    EXPECT_TRUE(readPlist("missing.plist").isEmpty());
}

TEST(Plist, WhatIsBrokenIsEmptyAndNamedInTheLog) {
    const support::AssetFolder folder;
    // 20,000 opening tags followed by as many closing ones: the nesting is balanced, so its depth
    // is what has to be refused.
    std::string deep;
    for (const char* tag : {"<array>", "</array>"})
        for (int i = 0; i < 20'000; ++i)
            deep += tag;
    for (const auto& text : {std::string(), sample.substr(0, 150), std::string("<plist><true/></plist>"), deep}) {
        const support::LogCapture log;
        folder.write("bad.plist", text);
        EXPECT_TRUE(readPlist("bad.plist").isEmpty());
        EXPECT_EQ(log.countOf("bad.plist"), 1);
    }
}

TEST(Plist, SurvivesMutations) {
    Random random(7);
    for (int run = support::longRun(300, 30'000); run > 0; --run) {
        auto text = sample;
        text[random.below(text.size())] = static_cast<char>(random.next());
        // A std::logic_error is an accepted answer to broken text. Another exception or a crash
        // fails the test.
        try {
            parsePlist(text);
        } catch (const std::logic_error&) {
        }
    }
}
