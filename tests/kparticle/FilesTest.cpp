/*
 * Checks that a particle system's settings survive being written and read as JSON and as bytes,
 * and that bad input still gives a system that can be played. A single Transfer method serves both
 * directions: writers collect a system's settings through it, and readers fill a fresh system
 * through it. The early tests fix the exact layout of the two forms, the middle ones the repair of
 * bad values and the loading of scene properties. The last ones spoil good data or set extreme
 * values, then run the result on the stage to see that it still draws or stays within its limits.
 */
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/render/Texture.h"
#include "kparticle/files/JsonRead.h"
#include "kparticle/files/JsonWrite.h"
#include "kparticle/files/StreamedBinaryRead.h"
#include "kparticle/files/StreamedBinaryWrite.h"
#include "nimbrel/reader/KIVReader.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/kparticle/Effect.h"
#include "tools/scene/NodeClasses.h"
#include "tools/scene/SceneCompiler.h"

#include <gmock/gmock.h>
#include <rapidjson/reader.h>

#include <cstring>

using namespace engine;
using namespace KKP;
using testing::HasSubstr;

namespace {

// The fixed seed makes two systems with these settings draw the same random numbers, which the
// byte comparison of their quads relies on.
constexpr const char* kAttributes = "frame='dot' length='0.2' delay='0.01' seed='7' most='40' space='world'";
// A module left out of this text is compared only in its default state, so a new module or member
// needs an entry here to be covered by the round trip.
constexpr const char* kEveryModule = R"(
    <emit rate="0: 100; 1: 300" bursts="0: 5; 0.1: 3"/> <shape type="coneVolume" radius="4" angle="30" length="6"/>
    <start life="0.05 ~ 0.2" speed="0: 10 inf; 0.5: 20; repeat" size="3" rotation="1 ~ 9" color="0: #f00; 1: #00f" gravity="49"/>
    <overLife size="0: 1; 0.3: 2; 0.6: 1; 1: 0; pingPong" color="0: #fff; 1: #f000 ~ 0: #0f0; 0.5: #00f" spin="4 ~ 8"/>
    <bySpeed range="1 30" size="0: 1; 1: 2" color="0: #fff; 1: #f00" spin="0: 0; 1: 9"/>
    <velocity x="1 ~ 2" y="3"/> <force y="0: 1; 0.2: 3; 0.7: 2; 1: 0" space="world"/> <limit x="9" drag="2" dampen="0.5"/>
    <sheet across="2" down="3" row="1" cycles="2"/> <draw mode="stretched" sort="oldestFirst" scale="2"/>)";
constexpr const char* kSubEmitters = R"(
    <KParticleSystem frame="dot" most="30"> <subEmitter inherit="color size rotation life duration"/> <emit rate="50"/>
        <sheet prefix="dot" first="1" last="2"/> <limit speed="3"/> <shape type="circle" spread="1"/>
    </KParticleSystem>
    <KParticleSystem frame="dot" most="30"> <subEmitter on="death"/> <emit bursts="0: 2"/> <shape type="sphere"/>
        <draw sort="depth"/> </KParticleSystem>)";

/// Replaces a few of a scene file's floats, which are told by their wire type, 5, and their everyday size.
std::string withWildFloats(std::string file, Random& random) {
    // 1e-40 is subnormal, 3e38 lies just under the largest float so that doubling it gives
    // infinity, and NaN fails every ordered comparison, so a clamp built from < and > can let it
    // through.
    constexpr float kWild[] = {0, -1, 1e-40f, 1e9f, 3e38f, -3e38f, kInfinity, std::numeric_limits<float>::quiet_NaN()};
    // Only a replaced float counts as a hit, so the loop ends only if the file holds enough
    // fitting ones. Of the replacements, -1 alone still passes the size test and may be hit again.
    for (int hits = random.between(1, 6); hits > 0;) {
        // Leaves room for a tag byte and the four bytes after it, so the file must be longer than
        // five bytes.
        const int place = random.below(int(file.size()) - 5);
        float value;
        // The float can start at an odd address, so it is copied out rather than read in place.
        std::memcpy(&value, &file[place + 1], sizeof value);
        // In the protobuf encoding the low three bits of a tag hold the wire type: 0x0D is 8 + 5,
        // field 1 as a 32-bit value. The file is not parsed, so bytes that merely look like a tag
        // and a float can be hit as well.
        if ((file[place] & 7) == 5 && std::abs(value) > 0.001f && std::abs(value) < 1000) {
            std::memcpy(&file[place + 1], &kWild[random.below(std::size(kWild))], sizeof value);
            --hits;
        }
    }
    return file;
}

// Fixture whose helpers turn a system into a string and back, so that two systems can be compared
// by comparing strings.
struct Files : support::Effect, testing::Test {
    static std::string jsonOf(KParticleSystem& system) {
        JsonWrite writer;
        system.Transfer(writer);
        return writer.text();
    }
    static std::string bytesOf(KParticleSystem& system) {
        StreamedBinaryWrite writer;
        system.Transfer(writer);
        return std::string(asText(writer.bytes()));
    }
    static KParticleSystem& fromJson(const std::string& text) {
        KParticleSystem* system = KParticleSystem::create();
        JsonRead reader(Json::parse(text));
        system->Transfer(reader);
        return *system;
    }
    static KParticleSystem& fromBytes(const std::string& text) {
        KParticleSystem* system = KParticleSystem::create();
        // Held in a local, so that the bytes live until the reader built on them is done.
        const Bytes bytes = toBytes(text);
        StreamedBinaryRead reader(bytes);
        system->Transfer(reader);
        return *system;
    }

    /// True when something was drawn.
    bool exercise(Node& node) {
        stage->addChild(&node);
        bool drawn = false;
        // The steps of 0 and 0.00005 put divisions by the step's length to the test, in between
        // ordinary steps.
        for (const float dt : {0.0f, 0.02f, 0.04f, 0.00005f, 0.1f}) {
            // The movement gives distance-based emission and world-space particles something to
            // react to. In the first step the node moves while no time passes.
            node.setPositionX(node.getPositionX() + 3);
            step(dt);
            drawn |= !quads().empty();
        }
        // Taken off the stage so that its quads are not counted with those of the next node.
        node.removeFromParent();
        return drawn;
    }
};

// Each form is read back and then written in the other one. A setting that one form drops on the
// way therefore shows up as a difference, even where that form would still agree with itself.
TEST_F(Files, BothFormsCarryEverySetting) {
    KParticleSystem& original = play(kAttributes, kEveryModule);
    const std::string json = jsonOf(original);
    const std::string bytes = bytesOf(original);
    EXPECT_EQ(bytesOf(fromJson(json)), bytes);
    EXPECT_EQ(jsonOf(fromBytes(bytes)), json);

    // The copy must also run alike, which shows that what is derived from the settings was rebuilt.
    KParticleSystem& copy = fromJson(json);
    // Neither form holds the texture, so the copy must be given one before its quads can match.
    copy.setTexture(original.getTexture());
    stage->addChild(&copy);
    step(0.02f, 8);
    const std::vector<Quad> drawn = quads();
    // Keeps two nearly empty halves from passing as equal.
    ASSERT_GT(drawn.size(), 20u);
    // One quad is drawn for each particle, and both systems must hold equally many. The original's
    // quads come first and the copy's after them, so the first half is compared with the second.
    ASSERT_EQ(drawn.size(), 2 * copy.GetParticleCount());
    EXPECT_EQ(std::memcmp(drawn.data(), &drawn[drawn.size() / 2], drawn.size() / 2 * sizeof(Quad)), 0);
}

TEST_F(Files, TheFormsHaveTheirFixedLayout) {
    KParticleSystem& fresh = *KParticleSystem::create();
    const std::string bytes = bytesOf(fresh);
    // Little-endian, in the order of the JSON below: 00 00 A0 40 is the length 5.0, then delay
    // 0.0, speed 1.0, seed 0 and four one-byte flags, 20 bytes in all. Then come the first
    // module's switch, the scalar 1.0, the key count 2 and the first key's time. The explicit
    // length 33 is needed because a plain literal would end at its first zero byte.
    EXPECT_EQ(bytes.substr(0, 33), std::string("\0\0\xA0\x40\0\0\0\0\0\0\x80\x3F\0\0\0\0\1\0\1\1"
                                               "\1\0\0\x80\x3F\2\0\0\0\0\0\0\0",
                                               33));
    // The system's own, 21 curves, 3 colours, 16 switches, and the numbers and flags of the modules.
    EXPECT_EQ(bytes.size(), 20u + 21 * 102 + 3 * 142 + 16 + (12 + 33 + 29 + 21 + 1 + 2 + 4 + 8 + 24 + 1 + 4 + 36));

    const std::string json = jsonOf(fresh);
    EXPECT_THAT(json,
                testing::StartsWith(
                    R"({"lengthInSec":5.0,"startDelay":0.0,"speed":1.0,"randomSeed":0,"looping":true,"prewarm":false,)"
                    R"("playOnAwake":true,"moveWithTransform":true,"InitialModule":{"enabled":true,"startLifetime":)"
                    R"({"scalar":1.0,"maxCurve":{"m_Curve":[{"data":{"time":0.0,"value":1.0,"inSlope":0.0,)"));
    EXPECT_THAT(json, HasSubstr(R"("maxGradient":{"key0":{"r":255,"g":255,"b":255,"a":255},"key1")"));
    EXPECT_THAT(json, HasSubstr(R"("CollisionModule":{"enabled":false,"TODO: CollisionModule::Transfer":true},"Sub)"));
}

// The binary form has no names, so this order is all that tells its values apart.
TEST_F(Files, ModulesAndTheirMembersComeInTheirFixedOrder) {
    // A rapidjson event handler that notes keys by nesting depth. Each callback returns true,
    // since false would stop the parser; EndObject tests the depth before lowering it, so the
    // outermost brace passes too.
    struct Outline : rapidjson::BaseReaderHandler<> {
        bool StartObject() { return ++depth > 0; }
        bool EndObject(size_t) { return depth-- > 0; }
        bool Key(const char* name, size_t, bool) {
            // At depth 1 stand the system's own keys, marked with a bar, and at depth 2 the
            // members of a module, set off by a space. Deeper keys, such as those inside a curve,
            // are left out.
            if (depth <= 2)
                text += (depth == 1 ? "|" : " ") + std::string(name);
            return true;
        }
        int depth = 0;
        std::string text;
    } outline;
    const std::string json = jsonOf(*KParticleSystem::create());
    // The stream keeps only a pointer to the text, so json must outlive the parse.
    rapidjson::StringStream stream(json.c_str());
    rapidjson::Reader().Parse(stream, outline);
    // Starts at the first module and so skips the system's plain settings. If no key began with
    // Initial, find would give npos and substr would throw.
    EXPECT_EQ(outline.text.substr(outline.text.find("|Initial")),
              "|InitialModule enabled startLifetime startSpeed startColor startSize startRotation gravityModifier"
              " inheritVelocity maxNumParticles"
              "|ShapeModule enabled type radius radiusThickness angle length boxX boxY boxZ randomDirection"
              "|EmissionModule enabled m_Type rate cnt0 cnt1 cnt2 cnt3 time0 time1 time2 time3 m_BurstCount"
              "|SizeModule enabled curve|RotationModule enabled curve|ColorModule enabled gradient"
              "|UVModule enabled frameOverTime tilesX tilesY animationType rowIndex cycles randomRow"
              "|VelocityModule enabled x y z inWorldSpace|ForceModule enabled x y z inWorldSpace randomizePerFrame"
              "|ExternalForcesModule enabled multiplier"
              "|ClampVelocityModule enabled x y z magnitude separateAxis inWorldSpace multiplyDragByParticleSize"
              " multiplyDragByParticleVelocity dampen drag"
              "|SizeBySpeedModule enabled curve range|RotationBySpeedModule enabled curve range"
              "|ColorBySpeedModule enabled gradient range|CollisionModule enabled TODO: CollisionModule::Transfer"
              "|SubEmitterModule enabled subEmitterType"
              "|ParticleSystemRenderer m_Scale m_RenderMode m_MaxParticleSize m_CameraVelocityScale m_VelocityScale"
              " m_LengthScale m_SortingFudge m_NormalDirection m_SortMode");
}

TEST_F(Files, WhatIsMissingIsZeroAndWhatIsOutOfRangeIsRepaired) {
    // The text is read into a system and written out again, so the expected values are those after
    // the repair. Most members are absent, and ColorModule has the wrong kind, an array.
    const Json read =
        Json::parse(jsonOf(fromJson(R"({"lengthInSec": 0.01, "speed": -2, "looping": 1, "randomSeed": 1e30,
        "InitialModule": {"maxNumParticles": -5}, "ShapeModule": {"type": 12, "angle": 120},
        "EmissionModule": {"m_BurstCount": 200, "time0": -1}, "UVModule": {"cycles": 2.7, "rowIndex": 5, "tilesY": 3},
        "SizeBySpeedModule": {"range": {"x": 2, "y": 1}}, "RotationBySpeedModule": {"range": {"x": 5, "y": 5}},
        "ClampVelocityModule": {"dampen": 3}, "ColorModule": []})")));
    // Some repairs depend on a second value: row 5 of 3 becomes the last row, 2, and a range of 2
    // to 1 has its lower end set just below the upper, to 0.999. The missing lifetime would be 0
    // and is raised to 0.05, and 1e30 stops at the largest 32-bit seed.
    const std::pair<Json, double> cases[] = {
        {read["lengthInSec"], 0.1},
        {read["speed"], 0},
        {read["randomSeed"], 4294967295},
        {read["InitialModule"]["maxNumParticles"], 0},
        {read["InitialModule"]["startLifetime"]["scalar"], 0.05},
        {read["ShapeModule"]["type"], 11},
        {read["ShapeModule"]["angle"], 90},
        {read["EmissionModule"]["m_BurstCount"], 4},
        {read["EmissionModule"]["time0"], 0},
        {read["UVModule"]["cycles"], 2},
        {read["UVModule"]["rowIndex"], 2},
        {read["SizeBySpeedModule"]["range"]["x"], 0.999},
        {read["RotationBySpeedModule"]["range"]["y"], 5.001},
        {read["ClampVelocityModule"]["dampen"], 1},
        {read["ColorModule"]["gradient"]["maxGradient"]["m_NumAlphaKeys"], 2},
        {read["ColorModule"]["gradient"]["maxColor"]["a"], 0},
    };
    for (const auto& [value, expected] : cases) {
        // Several cases expect 0, so this makes sure that a number was really written.
        EXPECT_TRUE(value.isNumber());
        EXPECT_NEAR(value.asDouble(), expected, 1e-6);
    }
    // The 1 given for looping is a number and not a boolean, so it reads as false. The first
    // module counts as enabled although its switch is missing.
    EXPECT_EQ(std::pair(read["looping"], read["InitialModule"]["enabled"]), std::pair(Json(false), Json(true)));
}

TEST_F(Files, TheLoaderKnowsEveryPropertyThatTheBuilderWritesAndDropsOnesOfAnotherKind) {
    using enum nimbrel::PropertyType;
    // One valid text for each kind of property; kinds without an entry are skipped when the
    // attributes are built.
    const std::map<nimbrel::PropertyType, const char*> samples{{Check, "true"},
                                                               {Float, "3"},
                                                               {Integer, "-1"},
                                                               {MinMaxCurveData, "2"},
                                                               {MinMaxGradientData, "#f00"},
                                                               {EmissionData, "0: 1"},
                                                               {FloatXY, "1 2"},
                                                               {FloatXYZ, "1 2 3"},
                                                               {String, "text"}};
    std::string attributes;
    for (const tools::PropertySpec& spec : *tools::propertiesOfClass("KParticleSystem")) {
        // Takes only names with a capital first letter, so inherited ones such as tag are not set
        // here.
        if (std::isupper(spec.name.front()) && samples.contains(spec.type))
            attributes += format("%s='%s' ", spec.name.c_str(), samples.at(spec.type));
    }
    // Must exist before the scene is played, because the message comes while it loads.
    const support::LogCapture log;
    // LengthInSec already arrives as a Float through the attributes and comes again here as a
    // Check, which has to be dropped. The labelled integer for tag is a different kind too, but
    // one that is accepted.
    KParticleSystem& it = play(attributes, "<property name='LengthInSec' type='Check' value='true'/>"
                                           "<property name='tag' type='IntegerLabeled' value='4'/>");
    // Exactly one line may be logged, so every property set through the attributes must have been
    // accepted without a message.
    EXPECT_THAT(log.lines(), testing::ElementsAre(HasSubstr("Unexpected property: 'LengthInSec'")));
    EXPECT_EQ(std::tuple(it.GetLengthInSec(), it.getTag(), it.getRotation3D()), std::tuple(3, 4, Vec3{1, 2, 3}));
    // The sample -1 wraps round to the largest unsigned 32-bit seed.
    EXPECT_THAT(jsonOf(it), HasSubstr(R"("randomSeed":4294967295)"));
}

TEST_F(Files, DamagedJsonAndBytesAreReadPlayedAndDrawn) {
    KParticleSystem& original = play(kAttributes, kEveryModule);
    const std::string json = jsonOf(original);
    const std::string bytes = bytesOf(original);
    // Keeps the texture alive after the original has left the stage, for use by every damaged
    // copy.
    const RefPtr<Texture> texture = original.getTexture();
    original.removeFromParent();

    Random random(5);
    const int rounds = support::longRun(40, 3000);
    int drawn = 0;
    for (int round = 0; round < rounds; ++round) {
        const std::string wildBytes = support::damaged(bytes, random);
        // Every eighth round damages the JSON text itself; the others keep to wild numbers, so
        // that most rounds get past the parser and reach the settings.
        const std::string wildJson =
            round % 8 ? support::withWildNumbers(json, random) : support::damaged(json, random);
        // The references in the list keep both systems alive while exercise adds them to the stage
        // and removes them again.
        for (const RefPtr<KParticleSystem>& system : {RefPtr(&fromBytes(wildBytes)), RefPtr(&fromJson(wildJson))}) {
            system->setTexture(texture);
            drawn += exercise(*system);
        }
    }
    // Each round adds up to 2, so at least a quarter of the systems must still draw. Without this,
    // a reader that turned all damage into empty systems would pass.
    EXPECT_GT(drawn, rounds / 2);
}

TEST_F(Files, ScenesWithExtremeSettingsArePlayedAndDrawn) {
    const std::string good = tools::compileScene(
        format("<KParticleSystem %s>%s%s</KParticleSystem>", kAttributes, kEveryModule, kSubEmitters));
    // Swallows the messages that broken scenes would otherwise print in every round.
    log::setSink([](log::Level, std::string_view, std::string_view) {});
    Random random(9);
    const int rounds = support::longRun(60, 4000);
    int drawn = 0;
    for (int round = 0; round < rounds; ++round) {
        // Every fourth round damages arbitrary bytes, while the others change only floats, so that
        // the scene mostly still loads.
        addFile("Wild.nimbrel", round % 4 ? withWildFloats(good, random) : support::damaged(good, random));
        // A scene too broken to load gives null and counts as not drawn.
        if (Node* node = nimbrel::KIVReader(library).readNodeGraphFromFile("Wild"))
            drawn += exercise(*node);
    }
    EXPECT_GT(drawn, rounds / 3);
}

TEST_F(Files, NoSettingMakesASystemGrowOrRunWithoutEnd) {
    // The last case asks for frames up to the largest int, where a loop over all names would
    // hardly end and one more would overflow.
    const std::string wild[] = {
        "most='-1'",
        "length='0'",
        "pace='1e38' most='3'",
        "pace='-1'",
        "ScalingMode='7' scale='0'",
        "UVModuleEnabled='true' UVModuleMode='1' UVModuleFrameNamePrefix='x' UVModuleFrameEndIndex='2147483647'"};
    for (const std::string& attributes : wild) {
        const KParticleSystem& it =
            play("frame='dot' " + attributes, "<emit rate='1e38' bursts='0: 65535'/> <start life='1e38'/>");
        step(0.02f, 2);
        // The rate and the endless lifetime would fill any space, so only the system's own limit
        // holds the count down.
        EXPECT_LE(it.GetParticleCount(), 1000u) << attributes;
    }
    // Four bursts ask for 4 * 65535 = 262140 particles at once and the setting allows more, so the
    // count stops at the fixed cap.
    const KParticleSystem& it =
        play("most='2147483647' ShapeModuleEnabled='false'", "<emit bursts='0: 65535; 0: 65535; 0: 65535; 0: 65535'/>");
    step(0.02f);
    EXPECT_EQ(it.GetParticleCount(), KParticleSystem::kMostParticles);
}

} // namespace
