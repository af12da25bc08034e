/*
 * Covers the normal work of KIVReader, from placing nodes and setting properties to binding
 * members and handlers, embedding files, finding frames and caching parsed files. Tests store
 * scene text through the shared fixture, read it with a KIVReader, and inspect the node tree or
 * the calls kept by RecordingOwner objects. Those objects stand in for the owner, the root of a
 * document or the reader's helpers, so the order and the receiver of each call can be checked. The
 * last test follows batch files, whose nodes look up their frames again on an event.
 */
#include "engine/base/EngineConfig.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ControlButton.h"
#include "nimbrel/reader/KIVBatchNode.h"
#include "nimbrel/reader/NimbrelProtobufCache.h"
#include "nimbrel/reader/ParticleData.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/RecordingOwner.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace nimbrel;
using namespace support;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The log is captured for the whole test. The owner here is a separate object from the
// RecordingOwner nodes that a scene builds through the class name Owner.
struct Reader : testing::Test, SceneFiles {
    Reader() { library->registerNodeLoader<LoaderOf<RecordingOwner>>("Owner"); }

    LogCapture log;
    RefPtr<RecordingOwner> owner = create<RecordingOwner>();
};

TEST_F(Reader, PlacesNodesByCornerAndUnitInTheirParent) {
    show(R"(<Node size="100 200">
        <Node name="a" at="10 20 topLeft" size="50% 100%-25"/>
        <Node name="b" at="10 20 topRight" scale="2 3" rotation="30" skew="4 5" tag="7" visible="false"/>
        <Node name="c" at="10 20 bottomRight" anchor="0.5 1" color="#102030"/>
        <Node name="d" at="10% 20%"> <property name="opacity" type="Byte" value="44"/> </Node>
    </Node>)");
    // Offsets count inward from the named corner: 20 from the top of a parent 200 high gives y =
    // 180, and 10 from the right of 100 gives x = 90 below. Percentages are of the parent, so
    // 100%-25 is 175.
    EXPECT_EQ(get("a").getPosition(), Vec2(10, 180));
    EXPECT_EQ(get("a").getContentSize(), Size(50, 175));
    EXPECT_EQ(get("b").getPosition(), Vec2(90, 180));
    EXPECT_EQ(std::tuple(get("b").getScaleY(), get("b").getRotation(), get("b").getSkewY(), get("b").getTag(),
                         get("b").isVisible()),
              std::tuple(3, 30, 5, 7, false));
    EXPECT_EQ(get("c").getPosition(), Vec2(90, 20));
    EXPECT_EQ(get("c").getColor(), (Color3B{16, 32, 48}));
    EXPECT_EQ(get("d").getPosition(), Vec2(10, 40));
    root->setOpacity(0);
    // The node's own opacity is 44; only the root was set to 0.
    EXPECT_EQ(get("d").getDisplayedOpacity(), 0) << "opacity cascades through every node of a file";
}

TEST_F(Reader, BindsMembersAndReportsChildrenFirst) {
    addScene("Box", R"(<Layer class="Owner">
        <Node name="p"/>
        <Node name="owner:q"> <Sprite> <property name="speed" type="Integer" value="3"/>
                                       <property name="word" type="String" value="hi"/> </Sprite> </Node>
    </Layer>)");
    const RefPtr<RecordingOwner> helper = create<RecordingOwner>();
    // The owner is still told of q but turns it down, which makes the reader offer the member to
    // the helper next.
    owner->takesMembers = false;
    // One object fills three roles: it takes members and custom properties, resolves handlers and
    // hears of loaded nodes. Its single list therefore shows the order between those calls.
    auto* box =
        dynamic_cast<RecordingOwner*>(KIVReader(library, helper, helper, helper).readNodeGraphFromFile("Box", owner));

    ASSERT_TRUE(box);
    EXPECT_THAT(box->heard(), ElementsAre("member p", "loaded Owner"));
    EXPECT_THAT(owner->heard(), ElementsAre("member q"));
    // The member is bound before the node's children are finished, while the loaded calls run from
    // the inside out: Sprite, then q. The root hears of its own loading instead of the helper.
    EXPECT_THAT(helper->heard(),
                ElementsAre("loaded p", "member q", "custom speed=3", "custom word=hi", "loaded Sprite", "loaded q"));
}

TEST_F(Reader, AnOwnerMayReadAnotherSceneWhileItIsToldOfANode) {
    addScene("Other", R"(<Sprite> <property name="speed" type="Integer" value="9"/> </Sprite>)");
    addScene("Box",
             R"(<Node> <Sprite name="owner:q"> <property name="speed" type="Integer" value="3"/> </Sprite> </Node>)");
    // This runs in the middle of the outer read, just when q is bound. The inner scene has a
    // custom property of the same name, so speed=9 would turn up below if the two reads shared
    // their pending values.
    owner->react = [&](const std::string&) { EXPECT_TRUE(KIVReader(library).readNodeGraphFromFile("Other")); };
    const RefPtr<RecordingOwner> helper = create<RecordingOwner>();
    ASSERT_TRUE(KIVReader(library, helper).readNodeGraphFromFile("Box", owner));
    EXPECT_THAT(helper->heard(), ElementsAre("custom speed=3"));
}

TEST_F(Reader, AsksTheTargetForHandlersThenTheResolverAndFallsSilentWithTheTarget) {
    addScene("Box", R"(<Layer class="Owner">
        <ControlButton name="a" onClick="onA"/> <ControlButton name="b" onClick="owner:onB"/>
        <ControlButton name="c" onClick="unknown"/>
    </Layer>)");
    // A plain node has no handlers to offer, so owner:onB has to go on to the resolver, which is
    // the third argument.
    RefPtr<Node> plainOwner = makeRef<Node>();
    root = KIVReader(library, nullptr, owner).readNodeGraphFromFile("Box", plainOwner);
    auto& box = dynamic_cast<RecordingOwner&>(*root);
    // Drops the calls made during loading, leaving only those caused by the buttons.
    box.heard();
    for (const char* name : {"a", "b", "c"})
        get<Control>(name).sendActions(ControlEvent::TouchUpInside);
    EXPECT_THAT(box.heard(), ElementsAre("onA 32"));
    EXPECT_THAT(owner->heard(), ElementsAre("onB 32"));

    // The resolver is still alive, but the handler was bound on behalf of the target, so it must
    // go quiet when the target is gone.
    plainOwner = nullptr;
    get<Control>("b").sendActions(ControlEvent::TouchUpInside);
    EXPECT_THAT(owner->heard(), IsEmpty());
}

TEST_F(Reader, AScriptControlledReadRecordsBindingsInsteadOfResolvingThem) {
    // Overrides the one question that decides whether handlers are bound or just written down for
    // a script to connect later.
    struct Scripted : KIVReader {
        using KIVReader::KIVReader;
        bool isJSControlled() const override { return true; }
    } reader(library);
    addScene("Box", R"(<Node> <MenuItemImage name="item" onClick="owner:onItem"/> <MenuItemImage onClick="event:lost"/>
        <CheckBox clickEvent="onCheck"/> <Slider name="slider" valueEvent="event:onSlide"/> </Node>)");
    root = reader.readNodeGraphFromFile("Box", owner);

    // Names with owner: or event: land in the reader's owner lists, while the bare onCheck goes to
    // the document's own list in the player. The unnamed item's lost is in none of them.
    EXPECT_THAT(reader.getOwnerCallbackNodes(), ElementsAre(&get("item"), &get("slider")));
    EXPECT_EQ(reader.getOwnerCallbackNames(), (ValueVector{"onItem", "onSlide"}));
    // Two nodes and two names, but one control event: this list does not run parallel to the other
    // two.
    EXPECT_THAT(reader.getOwnerCallbackControlEvents(), ElementsAre(Value(1)));
    EXPECT_THAT(player().getDocumentCallbacks().names, ElementsAre(Value("onCheck")));
}

TEST_F(Reader, TheRootPathGoesBeforePicturesAndEmbeddedFiles) {
    addPicture("skin/knob.png", 9, 9);
    addScene("skin/Inner", R"(<Sprite frame="knob"/>)");
    addScene("Outer", R"(<Node> <KIVFile name="knob" file="Inner"/> </Node>)");
    KIVReader reader(library);
    // Outer itself lies outside skin and is still found, so the prefix applies to what the scene
    // refers to, not to the file that is asked for. It is joined as it stands, hence the slash at
    // the end.
    reader.setKIVRootPath("skin/");
    root = reader.createSceneWithNodeGraphFromFile("Outer");
    ASSERT_TRUE(root);
    EXPECT_EQ(get("knob").getContentSize(), Size(9, 9));
}

TEST_F(Reader, GivesTheFrameTableOfABatchFileWithoutBuildingIt) {
    addScene("Merged.batchnimbrel",
             R"(<scene> <batchFrame name="sheet" textures="a b"/> <batchFrame name="c" textures="d"/>
        <batchFrame textures="c"/> <Node/> </scene>)");
    KIVReader reader(library);
    // Without the ending the batch file is not found.
    EXPECT_FALSE(reader.readFrameNamesFromFile("Merged"));
    ASSERT_TRUE(reader.readFrameNamesFromFile("Merged.batchnimbrel"));
    // An entry without a name takes that of its texture, here c, and then replaces the earlier
    // entry c that listed d.
    EXPECT_EQ(reader.getFrameNames(), (KIVReader::FrameNameTable{{"c", {"c"}}, {"sheet", {"a", "b"}}}));
    EXPECT_FALSE(reader.getAnimationManager()->getRootNode());
}

TEST_F(Reader, UnknownClassesFallBackOrAreLeftOutWithTheirSubtree) {
    show(R"(<Node> <Sprite class="Fancy"/> <Node class="Lost" fallback=""> <Node/> </Node> <Layer/> </Node>)");
    // Of three children two remain: Fancy is built as the Sprite it is based on, while Lost has an
    // empty fallback and goes together with its child.
    ASSERT_EQ(root->getChildrenCount(), 2);
    EXPECT_TRUE(dynamic_cast<Sprite*>(root->getChildByName("Fancy")));
    EXPECT_EQ(log.countOf("Lost"), 1);

    // When the root itself is the unknown class there is nothing left to return, so the whole read
    // gives null.
    EXPECT_FALSE(read(R"(<Node class="Screen" fallback=""> <Node/> </Node>)"));
    KIVReader preview(library);
    preview.setUnknownClassLoader(LayerLoader::create());
    // Reads the scene from the failed read above once more, under the name Test; the loader for
    // unknown classes now supplies a Layer.
    EXPECT_TRUE(dynamic_cast<Layer*>(preview.readNodeGraphFromFile("Test")));
}

TEST_F(Reader, AnEmbeddedRootTakesThePlaceOfItsPlaceholder) {
    addScene("Inner", R"(<scene> <timeline name="idle" length="1" autoplay="true"/>
        <Layer class="Owner" size="50% 50%"> <property name="opacity" value="200" extra="true"/> <Node name="own"/> </Layer>
    </scene>)");
    // The placeholder's own settings win over those of the inner root. Values marked extra pass
    // through only if the inner file marks the same property: opacity becomes 70 instead of 200,
    // but the colour has no counterpart and is dropped.
    show(R"(<scene> <timeline name="slide"/> <Node size="200 100">
        <KIVFile name="owner:first" file="Inner" at="5 6" scale="2" tag="9" at.slide="0: 0 0; 1: 60 0">
            <property name="opacity" value="70" extra="true"/> <Node name="guest"/>
        </KIVFile>
        <KIVFile name="second" file="Inner"> <property name="color" value="#f00" extra="true"/> </KIVFile>
    </Node> </scene>)",
         owner);

    auto& first = get<RecordingOwner>("first");
    EXPECT_THAT(owner->heard(), ElementsAre("member first"));
    EXPECT_THAT(first.heard(), ElementsAre("member own", "loaded Owner"));
    // The inner size of 50% is taken from the outer parent of 200 by 100, which gives 100 by 50.
    EXPECT_EQ(std::tuple(first.getPosition(), first.getScaleX(), first.getTag(), first.getContentSize()),
              std::tuple(Vec2(5, 6), 2, 9, Size(100, 50)));
    EXPECT_EQ(first.getChildren().back()->getName(), "guest");
    EXPECT_EQ(first.getOpacity(), 70);
    EXPECT_EQ(get("second").getColor(), Color3B::white()) << "the inner file does not export its colour";
    // The embedded file keeps an animation manager of its own, so its autoplay is independent of
    // the outer timeline.
    EXPECT_STREQ(KIVAnimationManager::fromNode(&first)->getRunningSequenceName(), "idle");

    player().runAnimations("slide");
    runFor(1.1f);
    // The outer track was written for the placeholder and now moves the node that replaced it.
    EXPECT_EQ(first.getPosition(), Vec2(60, 0));
}

TEST_F(Reader, FindsFramesInTheCacheThenAsFilesThenAsTheEmptyPicture) {
    addFrame("cached.png", 7, 7);
    addPicture("single.png", 9, 9);
    // The differing sizes, 7 and 9, tell which source each frame came from.
    show(
        R"(<Node> <Sprite name="a" frame="cached"/> <Sprite name="b" frame="single"/> <Sprite name="c" frame="gone"/> </Node>)");
    EXPECT_EQ(get("a").getContentSize(), Size(7, 7));
    EXPECT_EQ(get("b").getContentSize(), Size(9, 9));
    EXPECT_THAT(get<Sprite>("c").getTexture()->getPath(), testing::EndsWith("_NoImage.png"));
}

TEST_F(Reader, LoadsTheNamedSheetOnlyWhenPathsCount) {
    addPicture("ui.png", 32, 32);
    addFile("ui.plist", R"(<plist><dict><key>frames</key><dict><key>knob.png</key><dict><key>rect</key><array>
        <integer>0</integer><integer>0</integer><integer>12</integer><integer>8</integer></array></dict></dict></dict></plist>)");
    // The sheet part is ignored here, so knob.png is not found and the result is neither the 12 by
    // 8 frame nor the 32 by 32 sheet. This read must come first, as a loaded sheet could leave the
    // frame in the cache.
    EXPECT_EQ(read(R"(<Sprite frame="ui.plist:knob.png"/>)")->getContentSize(), Size(2, 2));
    EngineConfig::setIgnoreSBXPath(false);
    EXPECT_EQ(read(R"(<Sprite frame="ui.plist:knob.png"/>)")->getContentSize(), Size(12, 8));
}

TEST_F(Reader, ParsesAFileOnceAndNeverKeepsABadOne) {
    NimbrelProtobufCache& cache = *NimbrelProtobufCache::getInstance();
    addScene("Good", "<Node/>");
    addFile("Bad.nimbrel", "\xff\xff");
    const auto* file = cache.addNimbrelInfo("Good.nimbrel");
    ASSERT_TRUE(file);
    // The short name and the full path must lead to the same entry, or the file would be parsed
    // and kept twice.
    EXPECT_EQ(cache.addNimbrelInfo(FileUtils::getInstance()->fullPath("Good.nimbrel")), file);
    EXPECT_EQ(cache.getNimbrelInfoForKey("Good.nimbrel"), file);
    EXPECT_FALSE(cache.addNimbrelInfo("Bad.nimbrel"));
    // A failed parse must leave no entry behind, otherwise a later lookup would hand out a broken
    // file.
    EXPECT_FALSE(cache.getNimbrelInfoForKey("Bad.nimbrel"));
}

TEST_F(Reader, ReadsBytesFromAnotherWriter) {
    using namespace std::string_literals;
    // Fields out of order, an unknown field 7 in the node, no auto-play id, and a value given twice: the last counts.
    const std::string tag = "\x2a\x0a\x1a\x04\x08\x01\x08\x2a\x10\x06\x08\x02"s;
    // The s suffix matters because the bytes contain a zero; a plain literal turned into a string
    // would end there.
    const std::string strings = "\x08\x01\x12\x00\x12\x04Node\x12\x03tag"s;
    addFile("Foreign.nimbrel", "\x2a\x10\x38\x05" + tag + strings);
    Node* node = KIVReader(library).readNodeGraphFromFile("Foreign");
    ASSERT_TRUE(node);
    EXPECT_EQ(node->getTag(), 42);
}

TEST_F(Reader, TheFirstRegistrationWinsAndHigherLayersCanAddDefaults) {
    NodeLoader* sprite = library->getNodeLoader("Sprite");
    // Registering a taken name is quietly without effect, so the pointer compared below stays the
    // same.
    library->registerNodeLoader("Sprite", LayerLoader::create());
    EXPECT_EQ(library->getNodeLoader("Sprite"), sprite);

    NodeLoaderLibrary* shared = NodeLoaderLibrary::getInstance();
    // Passes the function that creates a loader, not a loader. The new default reaches the shared
    // library that already exists as well as those made afterwards.
    NodeLoaderLibrary::addDefaultNodeLoader("Later", LayerLoader::create);
    EXPECT_TRUE(shared->getNodeLoader("Later"));
    EXPECT_TRUE(NodeLoaderLibrary::newDefaultNodeLoaderLibrary()->getNodeLoader("Later"));
}

TEST_F(Reader, HandsParticleCarriersToTheLoaderThatAsksForThem) {
    // Keeps the last value of each kind, so the parsed data can be examined after the read is
    // over.
    struct Probe : NodeLoader {
        void onHandlePropTypeMinMaxCurveData(const Property&, const KKP::MinMaxCurveData& value) override {
            curve = value;
        }
        void onHandlePropTypeMinMaxGradientData(const Property&, const KKP::MinMaxGradientData& value) override {
            colors = value;
        }
        void onHandlePropTypeEmissionData(const Property&, const KKP::EmissionData& value) override {
            emission = value;
        }
        KKP::MinMaxCurveData curve;
        KKP::MinMaxGradientData colors;
        KKP::EmissionData emission;
    };
    auto* probe = create<Probe>();
    library->registerNodeLoader("KParticleSystem", probe);
    // The number before the star scales both curves, and the tilde parts the lower from the upper:
    // scalar 40, two keys below, three above, the second of which has the value 3.
    read(R"(<KParticleSystem InitialModuleSize="40 * 0: 0; 1: 1 ~ 0: 1; 0.5: 3; 1: 2" InitialModuleColor="#f00 ~ #00f"
                             EmissionModuleBurst="0: 20; 0.5: 10"/>)");
    EXPECT_EQ(
        std::tuple(probe->curve.scalar, probe->curve.minCurve.keys.size(), probe->curve.maxCurve.keys.at(1).value),
        std::tuple(40, 2u, 3));
    EXPECT_EQ(std::tuple(probe->colors.minColor.r, probe->colors.maxColor.b), std::tuple(255, 255));
    EXPECT_EQ(probe->emission.bursts.at(1).count, 10);
}

TEST_F(Reader, ABatchFileLooksItsFramesUpAgainButLeavesNestedBatchFilesAlone) {
    SpriteFrame* old = addFrame("a.png");
    addFrame("b.png");
    addScene("Nested.batchnimbrel", R"(<Sprite frame="a"/>)");
    addScene("Outer.batchnimbrel", R"(<scene> <timeline name="swap"/> <batchFrame name="sheet" textures="a b"/> <Node>
        <Sprite name="still" frame="a" blend="add"/> <Sprite name="moving" frame="a" frame.swap="0: b; 1: b"/>
        <ProgressTimer name="bar" frame="a"/> <KIVFile name="nested" file="Nested"/>
    </Node> </scene>)");
    root = KIVReader(library).readNodeGraphFromFile("Outer.batchnimbrel");
    EXPECT_EQ(dynamic_cast<KIVBatchNode&>(*root->getBatchNode()).getBatchPlistSpriteNames().at("sheet").size(), 2u);

    // Registers new frames under the old names. The sprites still hold the former ones until the
    // event for their file arrives.
    SpriteFrame* a = addFrame("a.png");
    SpriteFrame* b = addFrame("b.png");
    KIVBatchNodeManager::getInstance()->dispatchEvent("Outer.batchnimbrel");
    player().runAnimations("swap");
    EXPECT_EQ(get<Sprite>("still").getSpriteFrame(), a);
    EXPECT_EQ(get<Sprite>("still").getBlendFunc().dst, blend::kOne);
    // The track's keys have to be looked up again too, or playing it would bring back the former
    // b.
    EXPECT_EQ(get<Sprite>("moving").getSpriteFrame(), b);
    EXPECT_EQ(get<ProgressTimer>("bar").getSprite()->getSpriteFrame(), a);
    // The event named Outer alone, so a node from Nested keeps its former frame although it sits
    // in the same tree.
    EXPECT_EQ(get<Sprite>("nested").getSpriteFrame(), old);

    // The root was not put on the stage, so nothing holds it past this tick. The second event must
    // then cope with nodes that are gone.
    tick();
    ASSERT_FALSE(root);
    KIVBatchNodeManager::getInstance()->dispatchEvent("Outer.batchnimbrel");
}

} // namespace
