/*
 * Checks how a text or font is chosen for a language, from GetText's tables and from two kinds of
 * plist read through GameLocalizer. The language reaches the code through shared singletons, so
 * each test sets it before it asks. The helpers build plists whose texts are language codes, which
 * lets an expected value name the language that won.
 */
#include "Classes/Tool/GameLocalizer.h"
#include "Classes/Tool/GetText.h"
#include "engine/base/Device.h"
#include "tests/support/engine/AssetFolder.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;

namespace {

/// An entry whose text in each language is that language's code.
std::string entry(const std::string& key, std::initializer_list<std::string> codes) {
    std::string xml = "<key>" + key + "</key><dict>";
    for (const std::string& code : codes)
        xml += "<key>" + code + "</key><string>" + code + "</string>";
    return xml + "</dict>";
}

std::string plist(const std::string& entries) {
    return "<plist><dict>" + entries + "</dict></plist>";
}

} // namespace

TEST(Texts, EveryLanguageHasItsOwnTable) {
    GetText& texts = *GetText::Shared();
    // Before the first updateSearchPaths() the id has no table and comes back as itself, which is
    // how the loop tells a found text from a missing one.
    EXPECT_EQ(texts.getStr("1116"), "1116");
    std::set<std::string> tips;
    for (const char* code :
         {"zh-cn", "de", "ru", "fr", "tl", "ko", "ms", "pt-br", "ja", "th", "es", "it", "hi", "in", "vi", "ar", "no"}) {
        Device::current().fullLanguageCode = code;
        texts.updateSearchPaths();
        EXPECT_NE(texts.getStr("1116"), "1116") << code;
        tips.insert(texts.getStr("1116"));
    }
    // A set drops equal tips, so 17 entries for 17 codes mean that no language borrowed another's
    // text.
    EXPECT_THAT(tips, SizeIs(17));
    EXPECT_EQ(texts.getLanguage(), "English");
    EXPECT_EQ(texts.getStr("no such id"), "no such id");
}

TEST(Texts, EachGenerationFallsBackInItsOwnWay) {
    const support::AssetFolder assets;
    const std::string many = entry("many", {"en", "pt", "zh-cn"});
    const std::string french = entry("french", {"fr"});
    assets.write("first.plist", plist(many + french));
    assets.write("second.plist",
                 plist("<key>lans</key><array><string>en</string></array><key>localization</key><array><dict>" + many +
                       "</dict><dict/><dict>" + french + "</dict></array>"));
    const LocalizationModel first{.localized = true, .useCustomFile = true, .customFilePath = "first.plist"};
    const LocalizationModelV2 second{.localized = true, .lanFile = "second.plist"};
    const GameLocalizer localizer;

    // For "zh-tw" the first kind tries the exact code, then "zh", then "en"; the second also
    // accepts "zh-cn", which shares the part before the dash. When none of these has a text the
    // key comes back, as "french" does under "de".
    const struct {
        const char *language, *key, *byFirst, *bySecond;
    } cases[] = {{"zh-cn", "many", "zh-cn", "zh-cn"}, {"zh-tw", "many", "en", "zh-cn"},
                 {"zh", "many", "en", "zh-cn"},       {"pt-br", "many", "pt", "pt"},
                 {"de", "many", "en", "en"},          {"de", "french", "french", "french"},
                 {"en", "absent", "absent", "absent"}};
    for (const auto& test : cases) {
        LocalizationMgr::getInstance()->setCurrentLanguageCode(test.language);
        LocalizationMgrV2::getInstance()->setCurrentLanguageCode(test.language);
        EXPECT_EQ(localizer.getString(test.key, first), test.byFirst) << test.language;
        EXPECT_EQ(localizer.getString(test.key, second), test.bySecond) << test.language;
    }
    EXPECT_THAT(LocalizationMgrV2::getInstance()->getLocalizationKeys(second), ElementsAre("many", "french"));
    EXPECT_EQ(localizer.getString("many", LocalizationModelV2{.lanFile = "second.plist"}), "many");
    // This file has no "localization" array, so the second kind finds no text in it.
    EXPECT_EQ(localizer.getString("many", LocalizationModelV2{.localized = true, .lanFile = "first.plist"}), "many");
}

TEST(Texts, AFontNeedsALocalizedLabelAndTheExactLanguage) {
    Device::current().fullLanguageCode = "zh-cn";
    const GameLocalizer localizer;
    const LocalizationModel localized{.localized = true};
    EXPECT_EQ(localizer.getFontPath("default", {true, {{"zh-cn", "own"}}}, {}, localized), "own");
    // Fonts have no fallback: an entry for "zh" does not serve "zh-cn".
    EXPECT_EQ(localizer.getFontPath("default", {true, {{"zh", "own"}}}, {}, localized), "default");
    EXPECT_EQ(localizer.getFontPath("default", {true, {{"zh-cn", "own"}}}, {.localized = true}, {}), "default");
}
