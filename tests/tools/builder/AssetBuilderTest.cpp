/*
 * Runs the asset builder on small sources written by each test, then reads the output back, often
 * through the engine as the game would, or checks the errors reported. The fixture keeps one
 * folder with sources and output; build() adds files to the sources and builds them all, so
 * successive calls in a test work on what the earlier ones left. The packer is tested alone,
 * without files.
 */
#include "tools/builder/AssetBuilder.h"

#include "engine/files/FileUtils.h"
#include "engine/files/Plist.h"
#include "engine/render/Image.h"
#include "engine/render/SpriteFrameCache.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "tools/builder/Disk.h"
#include "tools/builder/picture/Packer.h"

#include <gmock/gmock.h>
#include <sndfile.h>

#include <random>

namespace tools {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Sources = std::map<std::string, std::string>;

/// Builds in a folder of its own, whose output the engine reads as the app's package.
class AssetBuilder : public testing::Test {
protected:
    // Files given here join or replace those of earlier calls in the same test; to take one away,
    // removeSource() is needed. Without sources it simply builds again.
    BuildReport build(const Sources& sources = {}, const std::string& package = "org.test") {
        for (const auto& [name, text] : sources)
            writeFile(_folder / "sources" / name, text);
        engine::FileUtils::getInstance()->setPackageFolder(output(""));
        return buildAssets(_folder / "sources", _folder / "out", package);
    }

    Path output(const std::string& name) const { return _folder / "out" / name; }
    void removeSource(const std::string& name) const { remove_all(_folder / "sources" / name); }

    /// The left channel.
    std::vector<float> samplesOf(const std::string& name) const {
        SF_INFO format{};
        SNDFILE* file = sf_open(output(name).c_str(), SFM_READ, &format);
        std::vector<float> samples;
        // The buffer holds one frame of two channels, so the sound must be stereo. A file that
        // can't be opened yields no samples.
        for (float frame[2]; file && sf_readf_float(file, frame, 1) == 1;)
            samples.push_back(frame[0]);
        sf_close(file);
        return samples;
    }

private:
    Path _folder = engine::FileUtils::getInstance()->makeTemporaryFolder();
};

TEST_F(AssetBuilder, PacksTrimmedFramesThatTheEnginePutsBackInPlace) {
    ASSERT_THAT(
        build({{"pictures/inks.lib.xml", "<library><defs><rect id='dot' width='4' height='6'/></defs></library>"},
               {"pictures/ui/dots.svg", R"svg(<pictures><for n="dot panel"><svg name="{n}" size="40 20">
                            <use href="#dot" x="10" y="-8" fill="linear(90, #f00 0.5, #00f 0.5)"/></svg></for></pictures>)svg"},
               {"scenes/A.xml", "<scene><NineSliceSprite frame='panel'/></scene>"}})
            .errors,
        IsEmpty());

    auto* frames = engine::SpriteFrameCache::getInstance();
    frames->addSpriteFramesWithFile("ui.plist");
    const engine::SpriteFrame* dot = frames->getSpriteFrameByName("dot.png");
    ASSERT_TRUE(dot);
    EXPECT_EQ(dot->getOriginalSize(), engine::Size(40, 20));
    // The origin is the middle of the 40 x 20 picture, so the 4 x 6 dot covers x 30 to 34 and,
    // from the top, y 2 to 8. Counted upwards that is 12 to 18; one clear pixel on each side gives
    // 29, 11, 6, 8.
    EXPECT_EQ(dot->getTrimmedBox(), engine::Rect(29, 11, 6, 8)) << "with a clear pixel all round, y up";
    // Both pictures come from one template, but the scene shows "panel" in a NineSliceSprite, and
    // such a picture must stay untrimmed.
    EXPECT_EQ(frames->getSpriteFrameByName("panel.png")->getTrimmedBox(), engine::Rect(0, 0, 40, 20));

    engine::Image sheet;
    ASSERT_TRUE(sheet.initWithFile("ui.png"));
    const auto [x, y] = dot->getRect().origin;
    // The clear pixel moves the dot to offsets 1 to 4 across and 1 to 6 down. Two opposite corners
    // are checked: red above and blue below the sharp change at the half.
    EXPECT_EQ(sheet.at(x + 1, y + 1), engine::Color4B(255, 0, 0, 255));
    EXPECT_EQ(sheet.at(x + 4, y + 6), engine::Color4B(0, 0, 255, 255));

    engine::Image dense;
    ASSERT_TRUE(dense.initWithFile("ui@2x.png"));
    EXPECT_EQ(dense.getWidth(), 2 * sheet.getWidth());
    // At twice the size the clear edge is 2 pixels thick and the dot covers offsets 2 to 9 across
    // and 2 to 13 down, so offset 1 is still clear.
    EXPECT_EQ(dense.at(2 * x + 1, 2 * y + 1).a, 0);
    EXPECT_EQ(dense.at(2 * x + 2, 2 * y + 2), engine::Color4B(255, 0, 0, 255));
    EXPECT_EQ(dense.at(2 * x + 9, 2 * y + 13), engine::Color4B(0, 0, 255, 255));
}

TEST(Packer, KeepsBoxesApartAndWastesLittle) {
    // The fixed seed gives the same boxes in every run, with sides from 1 to 120.
    std::mt19937 chance(3);
    std::vector<Box> boxes(200);
    int area = 0;
    for (Box& box : boxes) {
        box = {0, 0, int(chance() % 120) + 1, int(chance() % 120) + 1};
        area += box.width * box.height;
    }
    const auto sheet = pack(boxes, 2048);
    ASSERT_TRUE(sheet);
    EXPECT_LT(sheet->width * sheet->height, area * 1.2);
    for (const Box& a : boxes) {
        EXPECT_TRUE(a.x + a.width <= sheet->width && a.y + a.height <= sheet->height);
        const auto overlaps = [&](const Box& b) {
            return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
        };
        // A box overlaps itself, so 1 means that no other does; the strict comparisons let edges
        // touch.
        EXPECT_EQ(std::ranges::count_if(boxes, overlaps), 1);
    }
    // Sides average about 60, so 200 boxes need some 700,000 pixels, while 512 x 512 has only
    // 262,144: pack() must give nothing.
    EXPECT_FALSE(pack(boxes, 512));
}

TEST_F(AssetBuilder, WritesTextsAndConfiguration) {
    ASSERT_THAT(build({{"texts/a.txt", "[7]\nen Cats & <dogs>\nin Kucing"},
                       {"files/ad.json", R"({"package": "@PACKAGE@"})"},
                       {"files/Guide.plist.json", R"({"1": {"steps": 2, "on": true}})"}})
                    .errors,
                IsEmpty());
    EXPECT_EQ(engine::readPlist("text_Indonesian.plist")["7"].asString(), "Kucing");
    // Thai has no line of its own and so falls back to the English text, whose "&" and "<" must
    // come through the plist unchanged.
    EXPECT_EQ(engine::readPlist("text_Thai.plist")["7"].asString(), "Cats & <dogs>");
    EXPECT_EQ(engine::readPlist("KivLocalization.plist")["7"]["id"].asString(), "Kucing");
    EXPECT_EQ(engine::readPlist("Guide.plist")["1"]["steps"].asInt(), 2);
    EXPECT_EQ(readFile(output("ad.json")), R"({"package": "org.test"})");
}

TEST_F(AssetBuilder, SynthesisesNotesAtTheirPitchAndLoudnessAndWrapsMusicRound) {
    ASSERT_THAT(build({{"sounds/a.xml", R"(<sounds><instrument name="sine"><voice release="0.5"/></instrument>
                          <sound name="tone" loudness="-20"><play instrument="sine">B5</play></sound>
                          <sound name="music" tempo="120" loop="4"><play instrument="sine">. . . A4</play></sound>
                        </sounds>)"}})
                    .errors,
                IsEmpty());
    const std::vector<float> tone = samplesOf("tone.ogg");
    int periods = 0;
    // Counts the rises through zero in 22,050 samples, half a second at 44,100 a second, away from
    // the start of the note. B5 is about 988 Hz, which makes 494 periods.
    for (size_t i = 11025; i < 33075; ++i)
        periods += tone.at(i) < 0 && tone.at(i + 1) >= 0;
    EXPECT_NEAR(periods, 988 / 2, 1);
    // Near 1 kHz, a sine on both sides is as many LUFS loud as its peak is decibels.
    EXPECT_NEAR(20 * std::log10(std::ranges::max(tone)), -20, 0.7);

    const std::vector<float> music = samplesOf("music.ogg");
    // At tempo 120 a beat lasts half a second, so a loop of 4 is exactly 2 seconds long, though
    // the last note's release goes on past it.
    ASSERT_EQ(music.size(), 2 * 44100u);
    // 200 samples hold about two periods of A4 (440 Hz, about 100 samples each), enough to catch a
    // peak. Without the wrapped release the start would be silent, as the tune opens with three
    // rests.
    const auto peakFrom = [&](size_t start) { return std::ranges::max(std::span(music).subspan(start, 200)); };
    EXPECT_NEAR(peakFrom(0) / peakFrom(music.size() - 200), 1, 0.15) << "the last note rings into the start";
}

TEST_F(AssetBuilder, MakesAgainOnlyWhatChangedAndRemovesOnlyItsOwn) {
    const auto counts = [](const BuildReport& report) { return std::pair(report.written, report.removed); };
    // Two files for each picture and one for the text make 5.
    EXPECT_EQ(counts(build({{"ink.lib.xml", "<library><let ink='#f00'/></library>"},
                            {"pictures/single/a.svg", "<svg size='4'><circle r='2' fill='{ink}'/></svg>"},
                            {"pictures/single/b.svg", "<svg size='4'/>"},
                            {"files/p.txt", "@PACKAGE@"}})),
              std::pair(5, 0));
    EXPECT_EQ(counts(build()), std::pair(0, 0));
    // Only a.svg uses the ink, so its two files alone are written again.
    EXPECT_EQ(counts(build({{"ink.lib.xml", "<library><let ink='#0f0'/></library>"}})), std::pair(2, 0));
    remove(output("a.png"));
    EXPECT_EQ(counts(build()), std::pair(1, 0));
    // Of these sources only p.txt holds the package name.
    EXPECT_EQ(counts(build({}, "org.other")), std::pair(1, 0));

    writeFile(output("foreign.txt"), "");
    removeSource("pictures/single/b.svg");
    // b.svg is gone by now, yet b.png must stay until a build succeeds, so the broken JSON has to
    // keep this one from removing anything.
    EXPECT_THAT(build({{"files/bad.json", "{"}}).errors, testing::SizeIs(1));
    EXPECT_TRUE(exists(output("b.png"))) << "a failed build leaves the last good one";
    removeSource("files/bad.json");
    build();
    EXPECT_FALSE(exists(output("b.png")));
    EXPECT_TRUE(exists(output("foreign.txt")));
}

TEST_F(AssetBuilder, MovesOutputsIntoArchives) {
    const auto archiveOf = [](const std::string& file) {
        return Sources{{"files/a.txt", "text"},
                       {"archives/ad.xml", "<archive>\n<file name='" + file + "' as='ad/b.txt'/></archive>"}};
    };
    EXPECT_THAT(build(archiveOf("c.txt")).errors, ElementsAre(AllOf(HasSubstr("ad.xml:2"), HasSubstr("c.txt"))));
    ASSERT_THAT(build(archiveOf("a.txt")).errors, IsEmpty());
    EXPECT_FALSE(exists(output("a.txt")));
    ASSERT_FALSE(gorvan::archive::unpackFile(output("ad.zip"), output("unpacked")));
    EXPECT_EQ(readFile(output("unpacked/ad/b.txt")), "text");
}

TEST_F(AssetBuilder, RefusesWhatTheGameCouldNotUseWithFileAndLine) {
    struct Case {
        Sources sources;
        std::string place;
        std::string message;
    };
    const auto scene = [](const std::string& xml) { return Sources{{"scenes/A.xml", "<scene>\n" + xml + "</scene>"}}; };
    const auto sound = [](const std::string& xml) { return Sources{{"sounds/a.xml", "<sound>\n" + xml + "</sound>"}}; };
    const auto tree = [](const std::string& xml) {
        return Sources{
            {"scripts/a.xml", "<tree><sequence><do call='LogMessage'><v>1\n2</v></do>\n" + xml + "</sequence></tree>"}};
    };
    const std::string dot = "<svg size='4'/>";
    const std::string face = "<faces><face name='a.ttf' family='Quicksand' style='Bold'/></faces>";
    // Each case must report one error and no other, so it brings along whatever else it needs: the
    // bake that asks for "purr" has its skeleton and atlas, for instance. In "C4 - | C4" the first
    // bar has 2 steps and the second 1; in the floor table it is the 101 that is refused.
    const Case cases[] = {
        {scene("<Sprite frame='gone'/>"), "A.xml:2", "no picture \"gone.png\""},
        {{{"floors/inter_a.txt", "# A table\n1 2 3 4 5 6 7 8 9 10 | 50 101"}}, "inter_a.txt:2", "between 0 and 100"},
        {scene("<LabelTTF font='gone'/>"), "A.xml:2", "fonts/gone.font"},
        {scene("<LabelTTF textKey='gone'/>"), "A.xml:2", "no text"},
        {scene("<script tree='gone' on='btn' key='a'/><Node/>"), "A.xml:2", "no tree \"gone\""},
        {scene("<script tree='a' on='click' key='a'/><Node/>"), "A.xml:2", "none of: btn, msg, func"},
        {scene("<script for='i in 1..2' tree='a' on='btn' key='{i}'/><Node/>"), "A.xml:2", "only one trigger"},
        {tree("<do call='shownode'/>"), "a.xml:3", "no method \"shownode\""},
        {tree("<do call='showNode'><v>star</v></do>"), "a.xml:3", "takes 2 values, not 1"},
        {tree("<do call='kivProgressBar'><v/><v/>\n<v>half</v></do>"), "a.xml:4", "not a number"},
        {scene("<KIVFile file='Gone'/>"), "A.xml:2", "no scene"},
        {scene("<Node><KIVFile file='A'/></Node>"), "A.xml:2", "embeds itself"},
        {{{"scenes/A.xml",
           "<scenes><scene name='B'><timeline name='idle'/><Node/></scene><scene name='A'>"
           "<timeline name='t'/><Node>\n<KIVFile file='B' animation.t='0: run'/></Node></scene></scenes>"}},
         "A.xml:2",
         "none of: idle"},
        {{{"scenes/A.xml", "<scene name='../A'><Node/></scene>"}}, "A.xml:1", "inside the asset folder"},
        {{{"scenes/A.xml", "<scene sheets='false'><Sprite frame='a'/></scene>"}, {"pictures/ui/a.svg", dot}},
         "A.xml:1",
         "without sheets"},
        {{{"pictures/ads/a.svg", dot}, {"pictures/ui/a.svg", dot}}, "ui/a.svg:1", "ads/a.svg:1"},
        {{{"pictures/single/a.svg", "<svg size='4096 2100'/>"}}, "a.svg:1", "more pixels than the game reads"},
        {{{"pictures/ui/a.svg", "<svg size='4'>\n<Star/></svg>"}}, "a.svg:2", "neither SVG nor a template"},
        {{{"pictures/ui/a.svg", "<svg size='4'>\n<g fill='url(#gone)'/></svg>"}}, "a.svg:2", "nothing has the id"},
        {{{"bakes/cat.xml", "\n<bake skeleton='cat.skel'/>"}}, "cat.xml:2", "cat.atlas"},
        {{{"bakes/cat.xml", "\n<bake skeleton='cat.skel'><event in='purr' name='x'/></bake>"},
          {"files/cat.skel", R"({"bones": [], "animations": {"sit": {}}})"},
          {"pictures/cat.atlas/paw.svg", "<svg size='4 4'/>"}},
         "cat.xml:2",
         "no animation \"purr\""},
        {scene("<Sprite materialBall='gone.material'/>"), "A.xml:2", "gone.material"},
        {{{"files/a.tri.json", R"({"points": [[0, 0]], "triangles": [[0, 0, 1]]})"}}, "a.tri.json:1", "no point 1"},
        {{{"files/a.tri.json", R"({"points": [[0]], "triangles": []})"}}, "a.tri.json:1", "out of range"},
        {{{"files/a.skel", "{\n]"}}, "a.skel:2", "syntax error"},
        {{{"files/a.json", "{\n\"a\": ,\n}"}}, "a.json:2", "syntax error"},
        {{{"texts/a.txt", "[a]\nen A\n[b]\nde B"}}, "a.txt:3", "no English"},
        {{{"texts/a.txt", "[a]\nen A\nth ก"}, {"fonts/faces.xml", face}}, "a.txt:3", "U+0E01"},
        {sound("<play notes='C4 H4'><voice/></play>"), "a.xml:2", "no note"},
        {sound("<play notes='C4 - | C4'><voice/></play>"), "a.xml:2", "should have 2 steps"},
        {{{"sounds/a.xml", "<sound loudness='0'><play notes='C4'><voice/></play></sound>"}}, "a.xml:1", "clip"},
    };
    for (const Case& fault : cases) {
        // An empty name removes the whole sources folder; files of the case before would otherwise
        // report their fault again.
        removeSource("");
        EXPECT_THAT(build(fault.sources).errors,
                    ElementsAre(AllOf(HasSubstr(fault.place + ": "), HasSubstr(fault.message))));
    }
}

} // namespace
} // namespace tools
