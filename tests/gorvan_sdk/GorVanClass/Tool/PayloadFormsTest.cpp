/*
 * Checks the scrambled text form shared by GorvanTool and GameToolNet, inflating into a fixed
 * buffer, and the edge cases of the text and random helpers. Scrambling packs a text and puts a
 * filler character before every ten characters; damaged input must give an empty text, not a wrong
 * one.
 */
#include "engine/base/Random.h"
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Net/GameToolNet.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

#include <climits>

using namespace testing;
using namespace std::string_literals;

TEST(PayloadForms, ReadsWhatAnotherProgramScrambled) {
    const std::string fromPeer = "!4HIsAAAAAA!CA6AWtkytk!8SR1js0Il0!KH8SNxbVSJ!re5ZRIZD92!pUQ1AIyken!BGA8AA=A";
    auto* tool = GorvanTool::getInstance();
    EXPECT_EQ(tool->decrypt(fromPeer), R"({"level":12,"name":"泡泡?>~"})");
    // Without one character, all later fillers stand in the wrong place.
    EXPECT_EQ(tool->decrypt(fromPeer.substr(0, 30) + fromPeer.substr(31)), "");
    // The text ends at its zero byte, so this is the empty text: 20 bytes of gzip, 28 characters
    // of Base64 and three fillers, 31 in all.
    EXPECT_THAT(tool->encrypt("\0cut"s), MatchesRegex("[a-z0-9]4HIsAAAAAA.{20}"));
}

TEST(PayloadForms, AnyTextComesBackAndNoDamageDoesHarm) {
    auto* tool = GorvanTool::getInstance();
    engine::Random random(1);
    for (int round = 0; round < support::longRun(200, 5000); ++round) {
        std::string text(random.below(200), ' ');
        // Zero is left out because encrypt() stops there; compress() does not, as the check with a
        // leading zero shows.
        std::ranges::generate(text, [&] { return static_cast<char>(random.between(1, 255)); });
        std::string scrambled = tool->encrypt(text);
        ASSERT_EQ(scrambled.find_first_of("+/"), std::string::npos);
        ASSERT_EQ(GameToolNet::decrypt(scrambled), text);
        ASSERT_EQ(tool->decrypt(GameToolNet::encrypt(text)), text);
        ASSERT_EQ(tool->decompress(tool->compress("\0"s + text)), "\0"s + text);

        // The new byte may equal the old one or hit a filler, and then the text still comes back.
        scrambled[random.below(static_cast<int>(scrambled.size()))] = static_cast<char>(random.below(256));
        ASSERT_THAT(tool->decrypt(scrambled), AnyOf(text, ""));
    }
}

TEST(PayloadForms, InflatingIntoABufferStaysInsideIt) {
    const std::string packed = GameToolNet::gzip("twelve bytes");
    std::string buffer(12, ' ');
    // Six bytes of room take "twelve"; the negative result reports the overflow, and the rest
    // stays untouched.
    EXPECT_LT(gzDecompress(packed.data(), static_cast<int>(packed.size()), buffer.data(), 6), 0);
    EXPECT_EQ(buffer, "twelve      ");
    EXPECT_EQ(gzDecompress(packed.data(), static_cast<int>(packed.size()), buffer.data(), 12), 1);
}

TEST(TextUtils, SplitAndReplaceKeepTheirEdges) {
    // The second argument is a set of separators, so ",|" splits twice and leaves an empty part.
    EXPECT_THAT(split1("a,|b,", ",|"), ElementsAre("a", "", "b", ""));
    EXPECT_THAT(split1("", ","), ElementsAre(""));
    EXPECT_THAT(split1("a,b", ""), ElementsAre("a,b"));
    // Replacing goes on behind the inserted text, but deleting repeats: "aabb" becomes "ab" and
    // then nothing.
    EXPECT_EQ(replaceString("aaaaa", "aa", "ba"), "babaa");
    EXPECT_EQ(GTReplace("a,b,,", ",", "|"), "a|b||");
    EXPECT_EQ(deleteSubString("aabb", "ab"), "");
    EXPECT_EQ(replaceString("text", "", "x") + deleteSubString("text", ""), "texttext");
    EXPECT_EQ(string2Int(" -12x"), -12);
    EXPECT_EQ(string2Int("99999999999999999999"), INT_MAX);
}

TEST(SdkRandom, BearsEmptyAndHugeRanges) {
    EXPECT_EQ(GorvanTool::randomInt(5, 4), 5);
    EXPECT_EQ(GorvanTool::getInstance()->randomIntEx(5, 4), 5);
    // The width of this range does not fit into an int, and the upper bound is never returned.
    EXPECT_LT(GorvanTool::randomInt(INT_MIN, INT_MAX), INT_MAX);
    // Distinct values with both bounds included; places that the range cannot fill become 0.
    EXPECT_THAT(GorvanTool::randomIntVector(1, 3, 5), UnorderedElementsAre(1, 2, 3, 0, 0));
    EXPECT_THAT(GorvanTool::randomIntVector(5, 1, 2), ElementsAre(0, 0));
}
