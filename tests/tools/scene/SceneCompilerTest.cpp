/*
 * Compiles small scenes from XML and compares the message read back from the bytes with what the
 * source asks for. One animated scene serves the tests of timelines and tracks and is also what
 * the last test damages, so a change to it shifts expected values in several places. Single values
 * go through a node with one property. Faults go through the strict path, where the source is
 * parsed under a file name and expanded before it is compiled.
 */
#include "tools/scene/SceneCompiler.h"

#include "nimbrel/schema/nimbrel_info.pb.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/tools/Faults.h"
#include "tools/source/Expander.h"

#include <random>

namespace tools {
namespace {

using testing::ElementsAre;
using testing::Pair;

NimbrelInfo::KivFile compiled(const std::string& xml) {
    NimbrelInfo::KivFile file;
    EXPECT_TRUE(file.ParseFromString(compileScene(xml)));
    return file;
}

// The text lands between single quotes in the XML, so it must not contain one, nor a bare < or &.
NimbrelInfo::Value valueOf(const std::string& type, const std::string& text) {
    return compiled("<Node><property name='p' type='" + type + "' value='" + text + "'/></Node>")
        .root()
        .properties(0)
        .value();
}

void compileStrictly(const std::string& xml) {
    compileScene(expand(parseXml({"test.xml", "<scene>" + xml + "</scene>"})), {.strict = true});
}

// Timelines are numbered in the order written: idle is 0, open1 is 1 and open2 is 2. The track's
// open* matches both open timelines, so the star ends up with three animated lists, the one for
// idle first.
const std::string kAnimated = R"(<scene>
  <timeline name="idle" length="2" loop="true"/>
  <timeline name="open1" autoplay="true" next="idle"> <shake at="0.2" value="3 4"/> <callback at="0.1" name="event:go"/> </timeline>
  <timeline name="open2"/>
  <Layer class="Screen">
    <Sprite name="owner:star" at="10 20" opacity.idle="0: 9 hold; 1: 200 elasticOut(0.5); 2: 0">
      <track in="open*" delay="0.5" ease="quadIn" move="0: 0 0 arc(50 100); 0.25: 100 0"/>
    </Sprite>
  </Layer>
</scene>)";

TEST(SceneCompiler, WritesTimelinesWithTheirLengthsAndFollowers) {
    const auto file = compiled(kAnimated);
    EXPECT_EQ(file.stringcache(0), "");
    EXPECT_EQ(file.autoplaysequenceid(), 1);
    std::vector<std::pair<float, int>> timelines;
    for (const auto& sequence : file.sequences())
        timelines.emplace_back(sequence.duration(), sequence.chainedsequenceid());
    // Without a length of its own a timeline lasts until its last key: 0.5 of delay + 0.25 = 0.75,
    // past the shake at 0.2 and the callback at 0.1. The loop makes idle its own follower, open1
    // goes on to idle, and -1 means that nothing follows.
    EXPECT_THAT(timelines, ElementsAre(Pair(2, 0), Pair(0.75, 0), Pair(0.75, -1)));
    EXPECT_EQ(file.sequences(1).callbackkeyframes(0).targettype(), 3);
    EXPECT_EQ(file.sequences(1).shakekeyframes(0).vibrateb(), 4);
    EXPECT_EQ(file.stringcache(file.root().fallbackclassname()), "Layer");
    EXPECT_EQ(compiled("<Node/>").autoplaysequenceid(), -1);
}

TEST(SceneCompiler, WritesTracksAsThePlayerNeedsThem) {
    const auto file = compiled(kAnimated);
    const auto& star = file.root().children(0);
    ASSERT_EQ(star.animatedproperties_size(), 3);
    EXPECT_EQ(star.properties(1).value().intvalue(), 255) << "the opacity that other timelines go back to";

    std::vector<std::tuple<float, int, int>> fade;
    for (const auto& key : star.animatedproperties(0).properties(0).keyframes())
        fade.emplace_back(key.time(), key.value().intvalue(), key.easing().type());
    // Three keys become four. To hold 9 until second 1, it is written again at time 1 with easing
    // type 0, directly before the 200 that takes over at the same moment.
    EXPECT_THAT(fade,
                ElementsAre(std::tuple(0, 9, 1), std::tuple(1, 9, 0), std::tuple(1, 200, 6), std::tuple(2, 0, 1)));
    EXPECT_EQ(star.animatedproperties(0).properties(0).keyframes(2).easing().opt().easing1fopt().param(), 0.5f);

    // The track in open2. Its first key is at 0 + 0.5 because of the delay, and a move of 0 0
    // leaves the star at its own height of 20.
    const auto& leap = star.animatedproperties(2).properties(0).keyframes(0);
    // A curve from 0 0 to 100 0 that is pulled towards 50 100 passes 50 50 halfway. The move
    // counts from the star's place, 10 20, which gives 60 70.
    const auto& top = leap.equalpoints(leap.equalpoints_size() / 2);
    EXPECT_EQ(std::tuple(leap.time(), leap.easing().type(), leap.value().vec2().y()), std::tuple(0.5f, 23, 20.f));
    EXPECT_EQ(std::pair(top.x(), top.y()), std::pair(60.f, 70.f));
}

TEST(SceneCompiler, ReadsUnitsCurvesAndGradients) {
    const auto position = valueOf("Position", "5s 50% topRight").position();
    EXPECT_EQ(std::tuple(position.xunit(), position.yunit(), position.referencecorner()), std::tuple(1, 2, 2));
    // A share less a fixed amount has a unit of its own, 3 where a plain share has 2, and keeps
    // the 40 as its number.
    const auto size = valueOf("Size", "100%-40 100%").size();
    EXPECT_EQ(std::tuple(size.width(), size.widthunit(), size.heightunit()), std::tuple(40.f, 3, 2));
    // A lone number leaves the second part at 0 here, but in a scale it counts for both axes.
    EXPECT_EQ(valueOf("FloatVar", "3").vec2().y(), 0);
    EXPECT_EQ(valueOf("ScaleLock", "3").vec2().y(), 3);
    // The second color names no alpha, which is read as 0 here and not as opaque.
    EXPECT_EQ(valueOf("Color4FVar", "#fff #f00").color4fvar().avar(), 0);
    // An empty name between the commas keeps its place in the list and points to string 0, the
    // empty one.
    EXPECT_EQ(valueOf("FrameSet", "a, , c").frameset().frames(1).framename(), 0);
    EXPECT_EQ(valueOf("FontI18n", "en=a.font").fonti18n().value().size(), 1u);

    const auto between = valueOf("MinMaxCurveData", "2 ~ 8").minmaxcurvedata();
    EXPECT_EQ(std::tuple(between.minmaxstate(), between.scalar(), between.mincurve().curve(0).value()),
              std::tuple(3, 1.f, 2.f));
    // The slope into the second key is (1 - 0) / (0.5 - 0) = 2 and not 80, so the factor 40 stays
    // out of the curve's keys.
    const auto curve = valueOf("MinMaxCurveData", "40 * 0: 0; 0.5: 1; repeat").minmaxcurvedata();
    EXPECT_EQ(std::tuple(curve.minmaxstate(), curve.maxcurve().postinfinity(), curve.maxcurve().curve(1).inslope()),
              std::tuple(1, 2, 2.f));
    const auto fading =
        valueOf("MinMaxGradientData", "0: #fff; 1: #f008").minmaxgradientdata().maxgradient().alphakeys(1);
    // The time 1 is stored as 65535, the end of a 16-bit range, and the single alpha digit 8
    // doubles to 0x88.
    EXPECT_EQ(std::pair(fading.time(), fading.alpha()), std::pair(65535u, 0x88u));
}

TEST(SceneCompiler, NamesTheLineOfAFault) {
    const std::string open = "<timeline name='open' length='1'/><Node>\n";
    std::string deep = "<Node/>";
    // A hundred wrappers around the inner node make 101 levels.
    for (int i = 0; i < 100; ++i)
        deep = "<Node>" + deep + "</Node>";
    // In the last case at and move count as two tracks of one property, because both set the
    // position.
    const support::Fault faults[] = {
        {"", 1, "no root"},
        {"<Node/>\n<Node/>", 2, "one root"},
        {deep, 1, "deeper"},
        {"<Node>\n<Spirte/></Node>", 2, "neither a node class"},
        {"<Node at='0 0'\n frame='a'/>", 2, "no property \"frame\""},
        {"<Node at='0 0' position='0 0'/>", 1, "twice"},
        {"<Node opacity='256'/>", 1, "0 and 255"},
        {"<LayerColor color='#0008'/>", 1, "no opacity of its own"},
        {"<ParticleSystemQuad/>", 1, "needs \"frame\""},
        {"<KParticleSystem>\n<emit raet='1'/></KParticleSystem>", 2, "rate"},
        {"<KParticleSystem>\n<shape type='ball'/></KParticleSystem>", 2, "sphere"},
        {"<KParticleSystem Looping='true'\n loop='true'/>", 2, "twice"},
        {"<KParticleSystem>\n<limit speed='1' x='1'/></KParticleSystem>", 2, "either"},
        {"<Node name='a'>\n<Node name='a'/></Node>", 2, "taken at test.xml:1"},
        {"<timeline name='a'/>\n<timeline name='a'/><Node/>", 2, "already"},
        {"<timeline name='a' loop='true'/><Node/>", 1, "length above 0"},
        {"<timeline name='a'/>\n<Node scale.a='0: 1'/>", 2, "root cannot be animated"},
        {open + "<Node scale.close='0: 1'/></Node>", 2, "no timeline \"close\""},
        {open + "<sound in='close' file='a'/></Node>", 2, "no timeline \"close\""},
        {open + "<Node scale.open='1: 1; 0: 2'/></Node>", 2, "ascend"},
        {open + "<Node scale.open='0: 1; 2: 2'/></Node>", 2, "after the end"},
        {open + "<Node size.open='0: 1 1'/></Node>", 2, "cannot animate"},
        {open + "<Node at='50% 0' at.open='0: 10 0'/></Node>", 2, "units"},
        {open + "<Node at.open='0: 0 0' move.open='0: 0 0'/></Node>", 2, "two tracks"},
    };
    support::expectRefused(faults, compileStrictly);
}

TEST(SceneCompiler, AnswersADamagedSourceWithAnErrorOrAReadableFile) {
    constexpr std::string_view kSigns = "{}()<>\"':;,.*%#-~ 019ex";
    // The fixed seed lets a failure come back when the same program runs again.
    std::mt19937 chance(7);
    for (int run = 0; run < support::longRun(1000, 50'000); ++run) {
        std::string source = kAnimated;
        // Takes out 0, 1 or 2 characters and puts one in, so a run inserts, replaces or shortens.
        // Each run damages a fresh copy in one place, and the remainder keeps that place inside
        // the text.
        source.replace(chance() % source.size(), chance() % 3, 1, kSigns[chance() % kSigns.size()]);
        SCOPED_TRACE(source);
        // SourceError is the one accepted refusal. Another exception escapes and fails the test,
        // and so do bytes that cannot be parsed back.
        try {
            compiled(source);
        } catch (const SourceError&) {
        }
    }
}

} // namespace
} // namespace tools
