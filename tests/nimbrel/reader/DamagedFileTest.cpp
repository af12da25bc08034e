/*
 * Gives the scene reader files that are cut short, altered, self-embedding, oversized or randomly
 * changed, and checks what comes back. Good bytes come from compiling scene text; a test then
 * alters them, stores them under a scene name and reads that name with a new KIVReader. A refused
 * file gives null and a log line, unless a packaged file lies beneath a patch folder, in which
 * case the packaged one is read instead. Other tests cover a class that one library lacks and a
 * track that loses its value.
 */
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Director.h"
#include "nimbrel/schema/nimbrel_info.pb.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/Gallery.h"
#include "tools/scene/SceneCompiler.h"
#include "tools/source/Words.h"

#include <gmock/gmock.h>

#include <random>

using namespace engine;
using namespace nimbrel;
using namespace support;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct DamagedFile : testing::Test, SceneFiles {
    Node* readBytes(std::string_view bytes) {
        addFile("Damaged.nimbrel", bytes);
        return KIVReader(library).readNodeGraphFromFile("Damaged");
    }
};

// Parses the bytes, lets the callback edit the first child of the root, and serialises the result
// again. The parse result is not checked and children(0) is taken unasked, so the input must be a
// good file whose root has a child.
std::string changed(const std::string& bytes, const std::function<void(NimbrelInfo::Node&)>& changeChild) {
    NimbrelInfo::KivFile file;
    file.ParseFromString(bytes);
    changeChild(*file.mutable_root()->mutable_children(0));
    return file.SerializeAsString();
}

TEST_F(DamagedFile, YieldsNoNodeAndALineThatSaysWhere) {
    using Message = NimbrelInfo::Node;
    const auto embedding = [](const std::string& file) {
        return tools::compileScene(R"(<Node> <KIVFile name="victim" file=")" + file + R"("/> </Node>)");
    };
    // The cases below edit properties(0) of the first child, so victim has to be that child and
    // carry at least one plain property.
    const std::string good = tools::compileScene(
        R"(<scene> <timeline name="t"/> <Node> <Node name="victim" tag="1" opacity.t="0: 0; 1: 9"/> </Node> </scene>)");
    // Closes a loop of two files: when Damaged embeds Circle, Circle embeds Damaged again, so the
    // repeat is met inside Circle and the log has to name Circle.nimbrel.
    addFile("Circle.nimbrel", embedding("Damaged"));

    // The place is the file name when the file cannot be read as a whole, and the node name when
    // one node is at fault. Both 99 and -1 lie outside the string table, one past its end and one
    // before its start.
    const struct {
        std::string bytes;
        const char* place;
        const char* reason;
    } cases[] = {
        {"", "Damaged.nimbrel", "empty"},
        {good.substr(0, good.size() - 3), "Damaged.nimbrel", "no scene file"},
        {changed(good, [](Message& node) { node.mutable_properties(0)->set_name(99); }), "victim", "string 99"},
        {changed(good, [](Message& node) { node.set_classname(-1); }), "victim", "string -1"},
        {changed(good, [](Message& node) { node.mutable_properties(0)->set_type(49); }), "victim", "【49】"},
        {changed(good, [](Message& node) { node.mutable_properties(0)->set_type(55); }), "victim", "【55】"},
        {embedding("Damaged"), "victim", "embeds itself"},
        {embedding("Circle"), "Circle.nimbrel", "embeds itself"},
        {embedding("Nowhere"), "victim", "Nowhere.nimbrel"},
        {tools::compileScene(R"(<ParticleSystemQuad name="victim" frame=""/>)"), "victim", "Texture2D"},
    };
    for (const auto& [bytes, place, reason] : cases) {
        const LogCapture log;
        EXPECT_FALSE(readBytes(bytes)) << reason;
        // All three texts must stand in one and the same line; three lines with one text each
        // would not pass.
        EXPECT_THAT(log.lines(), Contains(AllOf(HasSubstr("Damaged.nimbrel"), HasSubstr(place), HasSubstr(reason))));
    }
}

TEST_F(DamagedFile, AHandfulOfFilesCannotAskForAnyAmountOfMemoryOrStack) {
    const auto embed = [&](const std::string& name, const std::string& other, int times) {
        std::string scene = "<Node>";
        while (times-- > 0)
            scene += "<KIVFile file=\"" + other + "\"/>";
        addScene(name, scene + "</Node>");
    };
    // Each file embeds the next ten times, so ten small files ask for 10^9 copies of Wide9 when
    // Wide0 is read.
    for (int i = 0; i < 9; ++i)
        embed("Wide" + std::to_string(i), "Wide" + std::to_string(i + 1), 10);
    // Here the cost is depth rather than number: Long0 leads through 2000 nested embeddings to a
    // single node.
    for (int i = 0; i < 2000; ++i)
        embed("Long" + std::to_string(i), "Long" + std::to_string(i + 1), 1);
    addScene("Wide9", "<Node/>");
    addScene("Long2000", "<Node/>");
    // Nothing is nested here, but 300 nodes with 8000 letters each come to 2.4 million letters for
    // one scene.
    for (const std::string kind : {"LabelTTF", "ControlButton", "EditBox"}) {
        std::string scene = "<Node>";
        for (int i = 0; i < 300; ++i)
            scene += "<" + kind + " text='" + std::string(8000, 'a') + "'/>";
        addScene(kind, scene + "</Node>");
    }
    const std::string label = "<LabelTTF fontSize='9' text='" + std::string(8000, 'a') + "'/>";
    // A single label whose first property is repeated 300 more times, so counting nodes alone
    // would not reveal the work it asks for.
    addFile("Repeats.nimbrel", changed(tools::compileScene("<Node>" + label + "</Node>"), [](auto& node) {
                for (int i = 0; i < 300; ++i)
                    *node.add_properties() = NimbrelInfo::Property(node.properties(0));
            }));
    // The labels' own text is one letter; the 8000 letters sit in the track's key, so the limit
    // has to take animated values into account too.
    std::string shown = R"(<scene> <timeline name="t"/> <Node>)";
    for (int i = 0; i < 300; ++i)
        shown += "<LabelTTF fontSize='9' text='a' text.t='0: " + std::string(8000, 'a') + "'/>";
    addScene("Shown", shown + "</Node> </scene>");
    // A typewriter track: the key at 0 is empty and the key at n holds n letters, up to 600. That
    // is 600 * 601 / 2 = 180,300 letters in all, which must still be accepted.
    std::string typed = "0: ";
    for (int letters = 1; letters <= 600; ++letters)
        typed += format("; %d: ", letters) + std::string(letters, 'a');
    addScene("Typed", R"(<scene> <timeline name="t" length="600"/> <Node> <LabelTTF fontSize="9" text="a" text.t=")" +
                          typed + R"("/> </Node> </scene>)");
    for (const char* start : {"Wide0", "Long0", "LabelTTF", "ControlButton", "EditBox", "Repeats", "Shown"}) {
        const LogCapture log;
        EXPECT_FALSE(KIVReader(library).readNodeGraphFromFile(start));
        // Exactly one line may appear, so a refusal deep inside must not be reported again by each
        // enclosing file.
        EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("too large or too deep")));
    }
    // The limit must leave reasonable scenes alone: Wide7 unfolds to ten Wide8 and 100 Wide9.
    for (const char* start : {"Wide7", "Typed"})
        EXPECT_TRUE(KIVReader(library).readNodeGraphFromFile(start)) << start;
}

TEST_F(DamagedFile, ASmallOneCannotAskForAnyNumberOfParticles) {
    addPicture("dot.png", 1, 1);
    // With 300 systems the first pair asks for 30 million particles and is refused, the second for
    // 150,000 and is read.
    for (const auto& [particles, isRead] : {std::pair(100'000, false), {500, true}}) {
        std::string scene = "<Node>";
        for (int i = 0; i < 300; ++i)
            scene += format(R"(<ParticleSystemQuad frame="dot" totalParticles="%d"/>)", particles);
        const LogCapture log;
        EXPECT_EQ(readBytes(tools::compileScene(scene + "</Node>")) != nullptr, isRead) << particles;
        EXPECT_EQ(log.countOf("too large or too deep"), isRead ? 0 : 1);
    }
}

TEST_F(DamagedFile, OfAPatchGivesWayToThePackagedOne) {
    const std::string good = tools::compileScene(R"(<scene> <timeline name="t" autoplay="true"/> <Node>
        <Node name="a" opacity.t="0: 0; 1: 9"/> <KIVFile name="b" file="Part"/> </Node> </scene>)");
    const std::string part = tools::compileScene(R"(<Node> <Node name="packaged" tag="1"/> </Node>)");
    // Points the first child's class name at string 99, outside the table. The bytes still parse,
    // so the fault shows up only when the contents are looked at.
    const auto withoutStrings = [](const std::string& bytes) {
        return changed(bytes, [](NimbrelInfo::Node& node) { node.set_classname(99); });
    };
    addFile("Whole.nimbrel", good);
    addFile("Part.nimbrel", part);
    // Each case patches one of the two files and leaves the other packaged. The replaced words
    // keep their length, since the format stores a length before each string and a longer word
    // would break the parse instead of just giving an unknown name.
    const struct {
        const char* file;
        std::string bytes;
    } cases[] = {
        {"Whole.nimbrel", good.substr(0, good.size() - 3)},
        {"Whole.nimbrel", withoutStrings(good)},
        {"Whole.nimbrel", tools::compileScene(R"(<Node> <KIVFile file="Nowhere"/> </Node>)")},
        {"Whole.nimbrel", tools::replaceAll(good, "kivFile", "kivFilm")},
        {"Whole.nimbrel", tools::replaceAll(good, "Node", "Mode")},
        {"Part.nimbrel", part.substr(0, part.size() - 3)},
        {"Part.nimbrel", withoutStrings(part)},
    };
    for (const auto& [file, bytes] : cases) {
        const AssetFolder patch;
        patch.write(file, bytes);
        Node* scene = KIVReader(library).readNodeGraphFromFile("Whole");
        ASSERT_TRUE(scene);
        // This name occurs only in the packaged Part, so finding it shows that the embedded file
        // was not lost along with the bad patch.
        EXPECT_TRUE(scene->findDescendant("packaged"));
        EXPECT_EQ(KIVAnimationManager::fromNode(scene)->getSequences().size(), 1u);
    }
}

TEST_F(DamagedFile, OfAPatchNeverLeavesTheScreenEmpty) {
    const std::string whole = tools::compileScene(R"(<scene> <timeline name="t" autoplay="true"/> <Node>
        <Node name="a" opacity.t="0: 0; 1: 9"/> <KIVFile name="b" file="Part"/> </Node> </scene>)");
    const std::string part = tools::compileScene(R"(<Node> <Node tag="1"/> </Node>)");
    addFile("Whole.nimbrel", whole);
    addFile("Part.nimbrel", part);
    log::setSink([](log::Level, std::string_view, std::string_view) {});
    // The fixed seed and the shared generator make each run depend on the draws before it, so a
    // failing run is repeated by starting from the first.
    Random random(7);
    for (int run = longRun(150, 10'000); run > 0; --run) {
        const AssetFolder patch;
        patch.write("Whole.nimbrel", damaged(whole, random));
        patch.write("Part.nimbrel", damaged(part, random));
        // Either version of a file may win here, as some damage leaves a readable patch; what
        // counts is that a node comes back.
        EXPECT_TRUE(KIVReader(library).readNodeGraphFromFile("Whole")) << run;
    }
}

TEST_F(DamagedFile, IsNoFileWhoseClassesOneReaderLacks) {
    addScene("Part", R"(<Node/>)");
    addScene("Whole", R"(<Node> <KIVFile file="Part"/> </Node>)");
    const AssetFolder patch;
    // The default library has no loader for Screen and the empty fallback names no substitute, so
    // this patch is good for one library and unusable for the other.
    patch.write("Part.nimbrel", tools::compileScene(R"(<Layer class="Screen" fallback=""/>)"));
    patch.write("Whole.nimbrel", tools::compileScene(R"(<Layer> <KIVFile file="Part"/> </Layer>)"));
    const RefPtr<NodeLoaderLibrary> game = NodeLoaderLibrary::newDefaultNodeLoaderLibrary();
    game->registerNodeLoader<LayerLoader>("Screen");
    const auto rootOf = [](NodeLoaderLibrary* classes, const char* file) {
        const Node* read = KIVReader(classes).readNodeGraphFromFile(file);
        return read ? read->getName() : "none";
    };
    // The second pass comes after the other library has read the patch, so it would fail if one
    // reader's verdict on a file were kept for the next.
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(rootOf(library, "Part"), "Node") << "the packaged one";
        EXPECT_EQ(rootOf(library, "Whole"), "Layer");
        EXPECT_EQ(rootOf(game, "Part"), "Screen");
    }
}

TEST_F(DamagedFile, ATrackOfAnUnknownTypeOnlyCarriesNoValue) {
    const std::string good = tools::compileScene(R"(<scene> <timeline name="t" autoplay="true"/> <Node>
        <Node rotation.t="0: 30; 1: 90"/> <Node rotation.t="0: 30; 1: 90"/> </Node> </scene>)");
    // The same code 55 on a plain property makes the reader refuse the file; on a track it costs
    // just that track. The first child then stays at rotation 0, while its sibling still takes 30
    // from its first key.
    for (const int code : {-3, 55}) {
        const Node* scene = readBytes(changed(good, [=](NimbrelInfo::Node& node) {
            node.mutable_animatedproperties(0)->mutable_properties(0)->set_type(code);
        }));
        ASSERT_TRUE(scene) << code;
        EXPECT_EQ(scene->getChildren()[0]->getRotation(), 0);
        EXPECT_EQ(scene->getChildren()[1]->getRotation(), 30);
    }
}

TEST_F(DamagedFile, MutationsOfAGoodFileAreReadPlayedAndDrawnWithoutACrash) {
    addGallery(*this);
    const std::string good = FileUtils::getInstance()->readText("NodeKinds.nimbrel");
    log::setSink([](log::Level, std::string_view, std::string_view) {});
    std::mt19937 random(3);
    const int rounds = longRun(200, 2000);
    int survivors = 0;
    for (int round = 0; round < rounds; ++round) {
        std::string bytes = good;
        // One to three bytes are hit in each round, always starting from the good file, so damage
        // does not add up over the rounds.
        for (unsigned hits = 1 + random() % 3; hits > 0; --hits) {
            // Small numbers are the indexes and codes that still parse.
            char& byte = bytes[random() % bytes.size()];
            // Half of the hits write a value from 0 to 55, the others flip a single bit of the old
            // byte.
            byte = static_cast<char>(random() % 2 ? random() % 56 : byte ^ (1 << random() % 8));
        }
        if (Node* node = readBytes(bytes)) {
            ++survivors;
            stage->addChild(node);
            KIVAnimationManager::fromNode(node)->runAnimations("act");
            // Starts with a step of no time, then moves on by 1.1 seconds in all.
            for (const float dt : {0.0f, 0.3f, 0.3f, 0.5f})
                Director::getInstance()->tick(dt);
            node->removeFromParent();
        }
        tick();
    }
    // Guards the test itself: with 200 rounds, more than 20 files must have been played and at
    // least one refused, or the mutations would be too harsh or too mild to show anything.
    EXPECT_GT(survivors, rounds / 10);
    EXPECT_LT(survivors, rounds);
}

} // namespace
