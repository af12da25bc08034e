/*
 * Checks two agreements on which scene files rest: that the schema reads bytes from another
 * program, and that the loaders accept each plain property the compiler's table offers for the
 * listed classes. The second test walks that table, writes one scene per class with a sample value
 * for each property, and reads it back. A mismatch in name or type then shows up as a log line.
 */
#include "engine/scene/Node.h"
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/reader/NodeLoaderLibrary.h"
#include "nimbrel/schema/nimbrel_info.pb.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tools/scene/NodeClasses.h"
#include "tools/scene/SceneCompiler.h"

#include <gmock/gmock.h>

namespace nimbrel {
namespace {

using namespace std::string_literals;

TEST(Schema, ReadsAFileThatAnotherProgramWrote) {
    // The s suffix covers the whole joined literal and keeps the zero byte inside it. When
    // editing, mind that a hex escape swallows any hex digits that follow it.
    const std::string bytes = "\x12\x00\x12\x04Node"                         // two strings
                              "\x20\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01" // nothing plays by itself
                              "\x2a\x13\x08\x01\x38\x05"                     // the root, with an unknown field 7
                              "\xaa\x06\x0c\x2a\x0a\x10\x32"                 // a child with a property of type 50
                              "\x1a\x06\xe2\x01\x03red"s;
    NimbrelInfo::KivFile file;
    ASSERT_TRUE(file.ParseFromString(bytes));
    EXPECT_EQ(file.autoplaysequenceid(), kNoSequence);
    EXPECT_EQ(file.stringcache(file.root().classname()), "Node");
    const auto& property = file.root().children(0).properties(0);
    EXPECT_EQ(PropertyType(property.type()), PropertyType::SpineSkin);
    EXPECT_EQ(property.value().stringvalue(), "red");
}

// Gives text that the compiler can turn into a value of the type. The names dot and Inner must
// match the files written by the test below, and a new type that cannot be written as a single
// number needs a case of its own.
std::string sampleOf(PropertyType type) {
    using enum PropertyType;
    switch (type) {
    case Position:
    case Size:
    case BlendFunc: return "1 1";
    case Color3:
    case Color4:
    case Color4FVar: return "#fff";
    case SpriteFrame:
    case Texture: return "dot";
    case FrameSet: return "dot, dot, dot";
    case SpriteFrameI18n:
    case FontI18n: return "en=dot";
    case Flip: return "x";
    case Wise: return "bank event";
    case KIVFile:
    case TableviewKivFile: return "Inner";
    case PolygonVerts: return "0 0, 9 0, 0 9";
    default: return "1";
    }
}

// The compiler's table and the loaders are written apart, and a name or type that differs would only reach the log.
TEST(Schema, TheLoadersTakeEveryPropertyThatTheCompilerOffers) {
    // There is no fixture here, so the stage has to be set up by hand before nodes are made.
    support::freshStage();
    const support::AssetFolder assets;
    assets.addSystemFont();
    assets.write("dot.png", support::pictureOf({"w"}));
    assets.write("Inner.nimbrel", tools::compileScene("<Node/>"));

    for (
        const std::string& key : tools::words(
            "Node Layer LayerColor LayerGradient BlockTouchLayer KivSafeAreaLayer Menu MenuItemImage Sprite SpriteI18n "
            "DrulmFrameActionSprite TiledPolygonSprite NineSliceSprite ProgressTimer LabelTTF LabelBitmapFont KivLabel "
            "ControlButton KIVNodeButton ParticleSystemQuad KIVFile ScrollView TableView SkeletonAnimation "
            "SkeletonAnimation4 CheckBox Slider EditBox KIVPolygonClippingNode MatteNode MatteRenderNode")) {
        std::string properties;
        // The result is dereferenced at once, so each word in the list must be a class that the
        // compiler's table knows.
        for (const tools::PropertySpec& spec : *tools::propertiesOfClass(key)) {
            // TrackOnly entries are skipped because they are not offered as plain properties.
            if (!spec.is(tools::PropertySpec::TrackOnly))
                properties += "<property name='" + spec.name + "' value='" + sampleOf(spec.type) + "'/>";
        }
        assets.write(key + ".nimbrel",
                     tools::compileScene("<Node><" + key + ">" + properties + "</" + key + "></Node>"));

        const support::LogCapture log;
        const engine::Node* root = KIVReader(NodeLoaderLibrary::getInstance()).readNodeGraphFromFile(key);
        // The class sits inside a plain Node, so one child proves that it was built and not left
        // out as unknown.
        EXPECT_TRUE(root && root->getChildren().size() == 1) << key;
        // Other log lines are tolerated, and an empty log passes; only a refused property counts
        // as a failure.
        EXPECT_THAT(log.lines(), testing::Each(testing::Not(testing::HasSubstr("Unexpected property")))) << key;
    }
}

} // namespace
} // namespace nimbrel
