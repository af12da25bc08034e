#include "tools/level/LevelCompiler.h"

#include "engine/files/Plist.h"
#include "tests/support/tools/Faults.h"
#include "tools/source/Words.h"

namespace tools {
namespace {

std::string level(int number, const std::string& more = "") {
    return "level " + std::to_string(number) + "\nsteps 5\nstars 10 20\n1\n" + more;
}

TEST(Levels, AGridBecomesTheTextThatTheGameReads) {
    // Rows start at cells 11 and 22, so the sixth cell of the first row is 16, whose digit is G.
    EXPECT_EQ(compileLevel("steps 35\nstars 2001 5000\n. . . . . 2"), "^WH1Ie0Z@@0G02");
    // Cell 22 is the first of the second row, 61 is the last number of one digit.
    EXPECT_EQ(compileLevel("legend B 10\nlegend iron 102\ntype 3\nsteps 61\nstars 1 62\nqueue 2 iron\n"
                           "0 # a comment\n B3 . iron"),
              "3^101^z02@1e@@0B#M0D0O1e");
}

TEST(Levels, AreSpreadOverFilesOfAHundred) {
    std::string first;
    for (int number = 1; number <= 100; ++number)
        first += level(number);
    // Handed over out of order: level 101 can only follow level 100 if a.txt counts before b.txt.
    // Its B2 needs the legend at the end of a.txt and means 10 + 2 = 12.
    const auto files = compileLevels({{"b.txt", level(101, "kind 2\nB2\n")}, {"a.txt", first + "legend B 10"}});

    EXPECT_EQ(split(files.at("level1.txt"), '=').size(), 100u);
    EXPECT_EQ(files.at("level2.txt"), "#A^K05@@0B010M0C");
    EXPECT_EQ(files.at("levelType.txt"), "************$2");
}

TEST(Levels, OpenWithTheirCardsOneAfterAnother) {
    const auto files = compileLevels({{"a.txt", "item 3 rainbow\n" + level(1) + level(2, "cards ice stone")}});
    const engine::Value tutorials = engine::parsePlist(files.at("GuideLevel.plist"));
    const auto timelinesOf = [&](const char* key) {
        std::string timelines;
        for (const auto& [step, entry] : tutorials[key].asValueMap())
            timelines += entry["anim"].asString() + " " + entry["actionType"].asString() + ", ";
        return timelines;
    };
    // Level 2 has the key 10000 + 2 and item 3 the key 20000 + 3. A level without cards gives no
    // steps.
    EXPECT_EQ(timelinesOf("10001"), "");
    EXPECT_EQ(timelinesOf("10002"),
              "ice_in animNext, ice clickNext, stone_next animNext, stone clickNext, stone_out animClose, ");
    EXPECT_EQ(timelinesOf("20003"), "rainbow_in animNext, rainbow clickNext, rainbow_out animClose, ");
}

TEST(Levels, NameTheLineOfAFault) {
    // 3844 is 62 * 62, the first number that two digits cannot hold. A fault of a level as a whole
    // is told at the level's own first line.
    const support::Fault faults[] = {
        {"1 1 1", 1, "must come first"},
        {level(1) + level(3), 5, "level 2 should come next"},
        {level(1) + level(1), 5, "already"},
        {"level 1\nsteps 5\n1", 1, "needs steps, stars"},
        {level(1, "1 1 1 1 1 1 1 1 1 1 1"), 5, "room for 10"},
        {level(1, "1 rock"), 5, "not in the legend"},
        {level(1, "3844"), 5, "beyond"},
        {level(1, "stars 20 10"), 5, "higher"},
        {level(1, "type 1"), 1, "no cells"},
        {"item rainbow", 1, "number and a card"},
    };
    support::expectRefused(faults, [](const std::string& text) { compileLevels({{"levels.txt", text}}); });
}

} // namespace
} // namespace tools
