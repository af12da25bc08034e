/*
 * Lays text out with a bitmap font of plain squares, with styles and with the system's faces, and
 * checks lines, glyphs, colours and localization. Tests that need only numbers go through
 * TextBlock or Paragraph, the others put a Label on stage and read the screen or the last frame.
 * The fixture writes the fonts before the first label is made. With squares of 10 most expected
 * sizes can be worked out by counting characters. The last test feeds damaged fonts and texts to
 * the same paths.
 */
#include "engine/text/Label.h"

#include "engine/base/Random.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/text/Paragraph.h"
#include "engine/text/TextBlock.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;

namespace {

/// Every character is a square of one em.
constexpr std::string_view squareFont = R"(info face="Two words" size=-10
common lineHeight=10
page id=0 file="squares.png"
char id=32 letter=" " xadvance=10
char id=97 letter=""" x=0 y=0 width=10 height=10 xadvance=10
char id=98 x=10 y=0 width=10 height=10 xadvance=10 letter="="
char id=98 and nothing more
kerning first=98 second=98 amount=-2
)";

// Green, red and blue keep the three layers apart on the screen. The shadow's negative y moves it
// down.
constexpr std::string_view outlinedStyle = R"(info size=100
fill color=00ff00
outline width=10 color=ff0000
shadow x=0 y=-30 color=0000ff
)";

class LabelTest : public testing::Test {
protected:
    LabelTest() {
        folder.addSystemFont();
        folder.write("squares.fnt", squareFont);
        folder.write("squares.png", pictureOf({"rg"}));
        folder.write("outlined.font", outlinedStyle);
    }
    // The installed Localizer lives on a test's stack, so no later test may find it still in
    // place.
    ~LabelTest() override { Localizer::install(nullptr); }

    // Laid out at size 10, which is the size squares.fnt is made for, so its squares are not
    // scaled.
    static TextLayout layoutOf(const std::string& text, TextBox box = {}, const char* font = "fonts/default.font") {
        return TextBlock(text, *Font::load(font), 10, box).getLayout();
    }

    // A size of 0 leaves it to the font file: 10 for squares.fnt and 100 for outlined.font.
    Label* show(const std::string& text, const std::string& font, float size = 0) {
        auto* label = create<Label>(text, font, size);
        label->setAnchorPoint({});
        scene->addChild(label);
        return label;
    }

    AssetFolder folder;
    Scene* scene = freshStage();
};

TEST_F(LabelTest, WrapsAndShrinksToFit) {
    struct Case {
        std::string text;
        TextBox box;
        size_t lines;
        float fontSize;
        Size size;
    };
    // Five characters are 50 wide, but the kerned pair "bb" takes 2 off. Three lines with a
    // spacing of 2 are 34 high, and "\r\n" is one break. A word of five shrinks to 8 to fit into
    // 40 rather than being cut. Ten characters in 30 would have to shrink to 3, so they are cut
    // into two lines of five at size 6. Blanks at the end count: "aa" and eight of them do shrink
    // to 3.
    const Case cases[] = {
        {"aa bb", {}, 1, 10, {48, 10}},
        {"aa\r\n\na", {.lineSpacing = 2}, 3, 10, {20, 34}},
        {"aa aa aa", {.dimensions = {50, 0}}, 2, 10, {50, 20}},
        {"aa aa aa", {.dimensions = {40, 0}, .wrap = false}, 1, 5, {40, 5}},
        {"aa aa aa", {.maxWidth = 40}, 1, 5, {40, 5}},
        {"aaaaa", {.dimensions = {40, 0}}, 1, 8, {40, 8}},
        {"aa aa aa aa", {.dimensions = {50, 16}}, 2, 8, {50, 16}},
        {"aaaaaaaaaa", {.dimensions = {30, 0}}, 2, 6, {30, 12}},
        {std::string(400, 'a'), {.dimensions = {1200, 0}}, 2, 6, {1200, 12}},
        {"aa        ", {.dimensions = {30, 0}}, 1, 3, {30, 3}},
        {"aaa Éaa", {.dimensions = {30, 0}}, 2, 10, {30, 20}}, // The font has no "É".
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        const TextLayout layout = layoutOf(c.text, c.box, "squares.fnt");
        EXPECT_EQ(layout.baselines.size(), c.lines);
        EXPECT_NEAR(layout.fontSize, c.fontSize, 0.01);
        EXPECT_NEAR(layout.size.width, c.size.width, 0.01);
        EXPECT_NEAR(layout.size.height, c.size.height, 0.01);
    }
}

TEST_F(LabelTest, EveryScriptFindsItsGlyphsAndBreaksWithoutBlanks) {
    for (const char* text : {"Größe", "Уровень", "Cấp độ", "مستوى", "ระดับ", "स्तर", "关卡", "レベル", "레벨"}) {
        // Glyph 0 is what a font shows for a character it lacks.
        for (const Glyph& glyph : layoutOf(text).glyphs)
            EXPECT_NE(glyph.id, 0u) << text;
    }
    // Four characters fit into 41, but the full stop would then begin the second line. So the
    // fourth character, at index 3, moves down with it, and the size need not shrink.
    const TextLayout chinese = layoutOf("消除所有。泡泡", {.dimensions = {41, 0}});
    EXPECT_EQ(chinese.fontSize, 10);
    EXPECT_EQ(chinese.glyphs[3].position.y, chinese.baselines.at(1)) << "a full stop takes a character along";
}

TEST_F(LabelTest, LinesAreEvenAndEndWhereAReaderPauses) {
    struct Case {
        std::u32string text;
        float width;
        std::u32string broken;
    };
    // Widths are in ems, so 7.1 holds seven full characters with a little to spare. Filling lines
    // greedily would leave a single character of the eight in the fourth case alone on a line,
    // where an even break gives four and four. Words, a number with its noun, and a dash with the
    // word before it stay together. The combining accent must not be parted from the blank it sits
    // on.
    const Case cases[] = {
        {U"壁でバブルをはね返そう", 5.1, U"壁で/バブルを/はね返そう"},
        {U"壁でバブルをはね返そう", 7.1, U"壁でバブルを/はね返そう"},
        {U"ファイアボールは", 4.1, U"ファイア/ボールは"},
        {U"消除所有白色云朵", 7.1, U"消除所有/白色云朵"},
        {U"打中就行！任何颜色都行", 7.1, U"打中就行！/任何颜色都行"},
        {U"这次能消除很多泡泡", 8.1, U"这次能消除/很多泡泡"},
        {U"这次打中10个泡泡", 5.6, U"这次打中/10个泡泡"},
        {U"It takes 3 hits", 5.5, U"It takes/3 hits"},
        {U"Да — нет", 3.5, U"Да —/нет"},
        {U"ab \u0301cd ef", 3.5, U"ab \u0301cd/ef"},
        {U"Chin up! You'll get it next time.", 13, U"Chin up!/You'll get it next time."},
        {U"用任何颜色击中挂锁就能打开它。", 10.1, U"用任何颜色击中/挂锁就能打开它。"},
    };
    for (const Case& c : cases) {
        const Paragraph paragraph(c.text, *Font::load("fonts/default.font"));
        std::u32string broken;
        // Lines are ranges of characters in the text. The blank at a break belongs to neither
        // line, so it is missing from the joined result.
        for (const Paragraph::Line& line : paragraph.breakLines(c.width, false))
            broken += (broken.empty() ? U"" : U"/") + c.text.substr(line.begin, line.end - line.begin);
        EXPECT_EQ(broken, c.broken) << &c - cases;
    }
}

TEST_F(LabelTest, FacesForOtherLanguagesAreAskedLast) {
    folder.write("fonts/choice.font", "face file=system/opentype/noto/NotoSansCJK-Bold.ttc language=ja\n"
                                      "face file=system/truetype/noto/NotoSans-Bold.ttf language=en");
    // Faces are numbered as listed. The Japanese one comes first and has an "a" too, yet the
    // second is chosen.
    EXPECT_EQ(layoutOf("a", {}, "fonts/choice.font").glyphs.at(0).face, 1u);
}

TEST_F(LabelTest, ArabicJoinsAndRunsFromRightToLeftAroundNumbers) {
    std::vector<uint32_t> leftToRight;
    const TextLayout layout = layoutOf("سلم 12 م");
    for (const Glyph& glyph : layout.glyphs)
        leftToRight.push_back(glyph.cluster);
    // Clusters are indices into the text. The line starts at the right with 0, so the last letter,
    // 7, is leftmost, while the digits at 4 and 5 keep their order from left to right.
    EXPECT_THAT(leftToRight, ElementsAre(7, 6, 4, 5, 3, 2, 1, 0));
    // Glyph 0 is the lone letter at index 7 and glyph 5 the one at index 2, which ends the first
    // word and is joined to it.
    EXPECT_NE(layout.glyphs[0].id, layout.glyphs[5].id) << "the same letter, alone and at the end of a word";
}

TEST_F(LabelTest, BitmapTextIsAlignedInItsDimensions) {
    Screen screen;
    Label* label = show("ab\na", "squares.fnt");
    label->setDimensions(100, 60);
    label->setAlignment(TextHAlignment::Right, TextVAlignment::Center);
    screen.shoot();
    // Two lines of 10 centred in 60 cover 20 to 40 in height. Aligned right, "ab" covers 80 to 100
    // in the upper one, and the single "a" below covers 90 to 100, which leaves 85 black.
    EXPECT_TRUE(screen.shows({85, 35}, red));
    EXPECT_TRUE(screen.shows({95, 35}, green));
    EXPECT_TRUE(screen.shows({95, 25}, red));
    EXPECT_TRUE(screen.shows({85, 25}, black));

    label->setString("");
    // Given dimensions hold even for an empty text. Without them it has no size.
    EXPECT_EQ(label->getContentSize(), Size(100, 60));
    label->setDimensions(0, 0);
    EXPECT_EQ(label->getContentSize(), Size());
}

TEST_F(LabelTest, AStylePaintsFillOutlineAndShadowAtTheScreensDensity) {
    Label* label = show("l", "outlined.font");
    label->setPosition(100, 100);
    // Reads the last frame, so it tells something only after a shot.
    const auto pixelsHigh = [] {
        return Director::getInstance()->getRenderer().getLastFrame().calls.at(0).texture->getPixelsHigh();
    };
    const float stem = 100 + label->getContentSize().width / 2;
    const float baseline = 124;

    std::vector<int> heights;
    for (const Viewport viewport : {Viewport{0, 0, 320, 568}, Viewport{0, 0, 640, 1136}}) {
        Screen screen(viewport);
        screen.shoot();
        EXPECT_TRUE(screen.shows({stem, baseline + 30}, green));
        // The outline reaches 10 below the foot of the letter and lies over the shadow. The shadow
        // is a copy of letter and outline moved down by 30, so it ends at 40 below the baseline,
        // and 45 is black again.
        EXPECT_TRUE(screen.shows({stem, baseline - 5}, red));
        EXPECT_TRUE(screen.shows({stem, baseline - 30}, blue));
        EXPECT_TRUE(screen.shows({stem, baseline - 45}, black));
        heights.push_back(pixelsHigh());
    }
    // Twice the pixels a point need a glyph texture twice as high, painted anew and not stretched.
    // The tolerance is in pixels.
    EXPECT_NEAR(heights[1], 2 * heights[0], 8);
}

TEST_F(LabelTest, AThickOutlineClosesTheCountersOfAGlyph) {
    folder.write("thick.font", "info size=100\noutline width=14");
    TextBlock eight("8", *Font::load("thick.font"), 100, {});
    const Image& image = eight.getSprites(1).front().texture->getImage();
    // Walks down the middle column, through both holes of the 8, which the outline has to fill
    // completely. The outer eighths are left out, as the picture's rim need not be opaque.
    for (int y = image.getHeight() / 8; y < image.getHeight() * 7 / 8; ++y)
        EXPECT_EQ(image.at(image.getWidth() / 2, y).a, 255) << y;
}

TEST_F(LabelTest, LocalizesTextPlaceholdersAndFont) {
    struct German : Localizer {
        std::string getString(const std::string& key, const LocalizationModel& model) const override {
            // Only this overload knows "red" and only the next one knows "pop", so the results
            // show which model a text went through: contents of placeholders use this one, the
            // label's own string the other.
            return model.localized && key == "red" ? "rot" : key;
        }
        std::string getString(const std::string& key, const LocalizationModelV2&) const override {
            return key == "pop" ? "#!2 #!1 #!1" : key;
        }
        std::string getFontPath(const std::string& defaultFont, const LocalizationFonts& fonts,
                                const LocalizationModelV2& model, const LocalizationModel&) const override {
            return model.localized && fonts.localized ? fonts.fonts.at("de") : defaultFont;
        }
    } german;
    Localizer::install(&german);

    Label* label = Label::create();
    label->setLocalizationFonts({true, {{"de", "squares.fnt"}}});
    label->setDefaultFont("outlined.font");
    // The size comes from the style file, as none was set on the label.
    EXPECT_EQ(label->getFontSize(), 100);
    label->setLocalizationModel({.localized = true});
    label->setLocalizationModelV2({.localized = true});
    EXPECT_EQ(label->getBMFontFilePath(), "squares.fnt");

    label->setLocalizationString("pop");
    label->updatePlaceHolderContent("red", "3");
    // The arguments fill #!1 and #!2 in turn, the first one translated. Only the first #!1 is
    // replaced, the second stays as it is.
    EXPECT_EQ(label->getString(), "3 rot #!1");
    label->updatePlaceHolderContent("blue", "4");
    // Filling starts from the template again. Going on from "3 rot #!1" would have put "blue" into
    // the placeholder that was left.
    EXPECT_EQ(label->getString(), "4 blue #!1");
}

TEST_F(LabelTest, DamagedFontsAndTextsAreBorne) {
    LogCapture log;
    folder.write("bad.fnt", "page id=0 file=gone.png");
    // Ends in the middle of the kerning line, right after the word "amount".
    folder.write("cut.fnt", squareFont.substr(0, squareFont.size() - 4));
    // 0xff cannot occur in UTF-8, and 0xc3 starts a character whose second byte is missing.
    // Neither takes up any width.
    Label* label = show("a\xff\xc3", "squares.fnt");
    for (const char* font : {"", "gone.fnt", "bad.fnt", "cut.fnt"})
        EXPECT_FALSE(label->setBMFontFilePath(font));
    // A refused font leaves the former one in use, so the "a" still measures 10 by 10.
    EXPECT_EQ(label->getContentSize(), Size(10, 10));

    folder.write("bad.ttf", "no font");
    EXPECT_GT(show("a", "bad.ttf", 20)->getContentSize().width, 0) << "the system's faces stand in";
    EXPECT_EQ(log.countOf("bad.ttf"), 1);

    Random random(1);
    // Odd runs damage the bitmap font and even ones the style, and the file's ending follows the
    // same rule.
    for (int run = longRun(60, 3000); run > 0; --run) {
        std::string text(run % 2 ? squareFont : outlinedStyle);
        for (int i = 0; i < 4; ++i)
            text.insert(random.below(text.size()), 1, "9-e.\"= \n"[random.below(8)]);
        // A name of its own for each run makes sure that the text just written is loaded, whatever
        // is kept of earlier files.
        const std::string file = std::to_string(run) + (run % 2 ? ".fnt" : ".font");
        folder.write(file, text);
        // The result does not matter, since a damaged font may still load. What counts is that the
        // next frame can be drawn.
        label->setBMFontFilePath(file, 12);
        tick();
        // Damaged sizes must not leave a texture whose idea of its width differs from the image
        // behind it.
        for (const DrawCall& call : Director::getInstance()->getRenderer().getLastFrame().calls)
            EXPECT_EQ(call.texture->getImage().getWidth(), call.texture->getPixelsWide());
    }
}

} // namespace
