/*
 * Checks the text and byte codecs against known results and against input that has to be refused.
 * Base64 and inflate report a refusal as an empty result, which therefore looks the same as the
 * result for empty input.
 */
#include "engine/base/Codecs.h"

#include "engine/base/UrlEncodeHelper.h"

#include <gtest/gtest.h>
#include <zlib.h>

using namespace engine;

namespace {

Bytes compressed(const Bytes& data) {
    // The bound is enough for the worst case. The library then stores the true length in the same
    // variable, to which the buffer is cut.
    uLongf length = compressBound(data.size());
    Bytes packed(length);
    compress2(packed.data(), &length, data.data(), data.size(), Z_BEST_SPEED);
    packed.resize(length);
    return packed;
}

} // namespace

TEST(Codecs, Base64GoesBothWaysAndRefusesWhatIsNone) {
    // The last pair has bytes that need both '+' and '/', and its explicit length keeps the zeros.
    const std::pair<std::string, std::string> pairs[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\xfb\xff\0\0", 4), "+/8AAA=="}};
    for (const auto& [data, text] : pairs) {
        EXPECT_EQ(base64Encode(data), text);
        EXPECT_EQ(asText(base64Decode(text)), data);
    }
    // Line breaks are skipped, but below, padding followed by more text is refused.
    EXPECT_EQ(asText(base64Decode("Zm9v\nZg==\n")), "foof");
    for (const char* bad : {"Z", "Zg=a", "====", "Zm9*", "Zg==Zg=="})
        EXPECT_TRUE(base64Decode(bad).empty()) << bad;
}

TEST(Codecs, Md5IsWrittenWithItsLeadingZeros) {
    // The first byte is 0x0c, so a digit would be missing if bytes were written without padding.
    EXPECT_EQ(md5Hex("a"), "0cc175b9c0f1b6a831c399e269772661");
}

TEST(Codecs, InflateTakesGzipAndZlibButNothingBrokenOrEndless) {
    EXPECT_EQ(asText(engine::inflate(base64Decode("H4sIAAAAAAAAA8tIzcnJBwCGphA2BQAAAA=="))), "hello");
    const Bytes data(100'000, 'x');
    auto packed = compressed(data);
    EXPECT_TRUE(engine::inflate(packed) == data);
    // One byte of the closing checksum is gone. All the data could still be unpacked, yet nothing
    // is returned.
    packed.pop_back();
    EXPECT_TRUE(engine::inflate(packed).empty());
    EXPECT_TRUE(engine::inflate({}).empty());
    // 65 MiB of one letter pack into very little, so the limit has to apply to what comes out.
    EXPECT_TRUE(engine::inflate(compressed(toBytes(std::string(65 << 20, 'x')))).empty());
}

TEST(Codecs, UrlEncodingIsThatOfForms) {
    EXPECT_EQ(UrlEncodeHelper::url_encode("aZ9-_.~ /+\xE4"), "aZ9-_.~+%2F%2B%E4");
    EXPECT_EQ(UrlEncodeHelper::url_decode("a+%2f%E4"), "a /\xE4");
    // An escape without two digits behind it stays as it is.
    EXPECT_EQ(UrlEncodeHelper::url_decode("5%"), "5%");
    EXPECT_EQ(UrlEncodeHelper::url_decode("%4"), "%4");
}
