/*
 * Feeds small scene texts through the node loaders and checks the finished nodes by their getters,
 * by the events an owner records and by lines caught from the log. The tests load with show or
 * showOne, then let time or touches pass where the result depends on them. Complaints about
 * unexpected properties add up over a whole test and are compared when the fixture is destroyed,
 * so a test must set the number it provokes before it ends.
 */
#include "engine/draw/LayerGradient.h"
#include "engine/draw/ParticleSystemQuad.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Director.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ControlButton.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TableView.h"
#include "nimbrel/loaders/KivBakeNodeLoader.h"
#include "nimbrel/loaders/QuorvPlistParticleSystemQuadLoader.h"
#include "nimbrel/nodes/EditorKivSafeAreaLayer.h"
#include "nimbrel/nodes/KIVEditBox.h"
#include "nimbrel/nodes/KivLabel.h"
#include "nimbrel/timeline/TrackTargets.h"
#include "runtimes/skeleton/Spine.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/RecordingOwner.h"
#include "tests/support/nimbrel/SceneFiles.h"
#include "tests/support/runtimes/SkeletonFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace nimbrel;
using namespace support;
using testing::ElementsAre;

namespace {

// The two pictures differ in width, 30 and 40, so a texture or frame size tells which one a node
// took.
struct Loader : testing::Test, SceneFiles {
    Loader() {
        addFrame("a.png", 30, 30);
        addFrame("b.png", 40, 40);
    }
    // Runs after the test body but before the members are destroyed, so log can still be read.
    ~Loader() override { EXPECT_EQ(log.countOf("Unexpected property"), expectedComplaints); }

    template <class T>
    T& showOne(std::string_view xml) {
        // A reference cast throws std::bad_cast if the loader built another type, so a wrong node
        // ends the test here.
        return dynamic_cast<T&>(*show(xml, owner));
    }

    LogCapture log;
    int expectedComplaints = 0;
    RefPtr<RecordingOwner> owner = create<RecordingOwner>();
};

TEST_F(Loader, PicturesAndLayers) {
    auto& sprite = showOne<Sprite>(R"(<Sprite frame="a" flip="y" blend="add"/>)");
    EXPECT_EQ(std::tuple(sprite.isFlippedX(), sprite.isFlippedY(), sprite.getBlendFunc().dst),
              std::tuple(false, true, blend::kOne));

    // Both size and contentSize are given, and size decides. The insets have the top second and
    // the right third, hence 2 and 3.
    auto& panel =
        showOne<NineSliceSprite>(R"(<NineSliceSprite frame="a" size="200 50" insets="1 2 3 4" contentSize="300 40"/>)");
    EXPECT_EQ(std::tuple(panel.getContentSize(), panel.getAnchorPoint(), panel.getInsetTop(), panel.getInsetRight()),
              std::tuple(Size(200, 50), Vec2(), 2, 3));

    auto& bar = showOne<ProgressTimer>(
        R"(<ProgressTimer frame="b" type="bar" midpoint="0 1" barChangeRate="1 0" percentage="30">
        <property name="type" type="IntegerLabeled" value="2"/> </ProgressTimer>)");
    EXPECT_EQ(std::tuple(bar.getType(), bar.getMidpoint(), bar.getPercentage(), bar.getContentSize()),
              std::tuple(ProgressTimer::Type::Bar, Vec2(0, 1), 30, Size(40, 40)));

    auto& sky =
        showOne<LayerGradient>(R"(<LayerGradient startColor="#f00" endColor="#00f" endOpacity="9" vector="1 0"/>)");
    EXPECT_EQ(std::tuple(sky.getStartColor().r, sky.getEndColor().b, sky.getEndOpacity(), sky.getVector()),
              std::tuple(255, 255, 9, Vec2(1, 0)));
}

TEST_F(Loader, TextsAndFramesComeInThePlayersLanguage) {
    // The prefix shows which model a text went through: "1:" for LocalizationModel, "2:" for
    // LocalizationModelV2. A key whose older model is not marked localized comes back bare.
    struct German : Localizer {
        std::string getString(const std::string& key, const LocalizationModel& model) const override {
            return model.localized ? "1:" + key : key;
        }
        std::string getString(const std::string& key, const LocalizationModelV2&) const override { return "2:" + key; }
        Value getContent(const ValueMap& byLanguage) const override { return valueAt(byLanguage, "de"); }
    } german;
    Localizer::install(&german);
    show(R"(<Node>
        <LabelTTF name="one" textKey="go" fontSize="31" align="right" size="90 0"/>
        <LabelBitmapFont name="two"> <property name="localizationV2" value="new"/> <property name="localization" value="old"/> </LabelBitmapFont>
        <KivLabel name="layers" textKey="go" size="80 30" backColor="#f00" frontOpacity="7">
            <property name="color" type="Color3" value="#0f0"/> </KivLabel>
        <ControlButton name="button" textKey="go" textDisabled="off"/>
        <SpriteI18n name="flag" spriteFrameI18n="en=a, de=b"/>
        <SpriteI18n name="untranslated" frame="a" spriteFrameI18n="fr=b"/>
    </Node>)");
    // The installed pointer refers to a local object, so it must be withdrawn before the test
    // returns.
    Localizer::install(nullptr);

    auto& one = get<Label>("one");
    EXPECT_EQ(std::tuple(one.getString(), one.getFontSize(), one.getHorizontalAlignment(), one.getDimensions()),
              std::tuple("1:go", 31, TextHAlignment::Right, Size(90, 0)));
    // The V2 text wins although the older property follows it in the file.
    EXPECT_EQ(get<Label>("two").getString(), "2:new");
    auto& layers = get<KivLabel>("layers");
    EXPECT_EQ(
        std::tuple(layers.getString(), layers.getContentSize(), layers.getBackColor().g, layers.getFrontOpacity()),
        std::tuple("2:go", Size(80, 30), 0, 7));
    expectedComplaints = 1; // A two-layer label has no "color".
    EXPECT_EQ(get<ControlButton>("button").getTitleForState(ControlState::Normal), "1:go");
    EXPECT_EQ(get<ControlButton>("button").getTitleForState(ControlState::Disabled), "off");
    EXPECT_EQ(get<Sprite>("flag").getSpriteFrame()->getName(), "b.png");
    // Only fr is listed, so the lookup of de finds nothing and the picture from the frame
    // attribute stays.
    EXPECT_EQ(get<Sprite>("untranslated").getSpriteFrame()->getName(), "a.png");
}

// Choosing a font must not reset the size, so 31 has to survive in both orders.
TEST_F(Loader, ALabelsSizeMayStandBeforeOrAfterItsFont) {
    for (const char* label : {R"(<LabelTTF fontSize="31" font="fonts/default.font"/>)",
                              R"(<LabelTTF font="fonts/default.font" fontSize="31"/>)"})
        EXPECT_EQ(showOne<Label>(label).getFontSize(), 31) << label;
}

TEST_F(Loader, Particles) {
    // Pairs hold the base value and then the variance: life "2 0.5" gives a variance of 0.5, and
    // the second end colour, #00ff0000, has a green byte of ff, which becomes 1.
    auto& sparks =
        showOne<ParticleSystemQuad>(R"(<ParticleSystemQuad frame="a" emitterMode="radius" positionType="grouped"
        totalParticles="12" emissionRate="5" duration="-1" life="2 0.5" posVar="3 4" endColor="#ff000000 #00ff0000" blend="add"/>)");
    const EmitterConfig& config = sparks.config();
    EXPECT_EQ(std::tuple(config.mode, config.emissionRate, config.duration, config.life.variance, config.posVar,
                         config.endColor.variance.g),
              std::tuple(EmitterMode::Radius, 5, -1, 0.5f, Vec2(3, 4), 1));
    EXPECT_EQ(std::tuple(sparks.getTotalParticles(), sparks.getPositionType(), sparks.getTexture()->getPixelsWide(),
                         sparks.getBlendFunc().dst),
              std::tuple(12, ParticleSystem::PositionType::Grouped, 30, blend::kOne));

    // Gives the same node type another loader under its own tag. The frame supplies picture b, 40
    // wide; the texture property naming a must not replace it and accounts for the one complaint.
    library->registerNodeLoader<LoaderOf<ParticleSystemQuad, QuorvPlistParticleSystemQuadLoader>>(
        "QuorvParticleSystem");
    auto& own = showOne<ParticleSystemQuad>(
        R"(<QuorvParticleSystem frame="b"> <property name="texture" type="Texture" value="a"/> </QuorvParticleSystem>)");
    EXPECT_EQ(own.getTexture()->getPixelsWide(), 40);
    expectedComplaints = 1;
}

TEST_F(Loader, ScrollAndTableViewsShowEmbeddedFiles) {
    addScene("Page", R"(<Node name="page" size="400 900"/>)");
    // The content size of 400 by 900 comes from the embedded Page, not from the ScrollView's own
    // attributes.
    auto& scroll =
        showOne<ScrollView>(R"(<ScrollView size="400 300" container="Page" direction="vertical" bounces="false"/>)");
    EXPECT_EQ(std::tuple(scroll.getViewSize(), scroll.getContentSize(), scroll.getDirection(), scroll.isBounceable()),
              std::tuple(Size(400, 300), Size(400, 900), ScrollView::Direction::Vertical, false));

    auto& table = showOne<TableView>(R"(<TableView size="50 60" tableviewKivFile="Page" direction="vertical"/>)");
    tick();
    std::set<Node*> pages;
    // Indexes 0 and 2 come up twice, yet the five visits may yield just three different page
    // nodes, so returning to an index must not load its page anew.
    for (const int index : {0, 2, 1, 0, 2}) {
        table.setContentOffset({0, -45 * index});
        ASSERT_TRUE(table.cellAtIndex(index));
        ASSERT_EQ(table.cellAtIndex(index)->getChildrenCount(), 1) << "a reused cell drops what it showed";
        pages.insert(table.cellAtIndex(index)->getChildren()[0]);
    }
    EXPECT_EQ(pages.size(), 3u);
}

TEST_F(Loader, WidgetsAndMenusCallTheirOwner) {
    show(R"(<Node>
        <CheckBox name="check" at="100 100" backgrounds="a, b" frontCross="a, a" isSelected="true" clickEvent="owner:onCheck"/>
        <Slider name="slider" at="300 300" size="200 20" bar="a, b" ball="a" percent="10" valueEvent="owner:onSlide"/>
        <EditBox name="edit" at="300 500" fontSize="13.7" maxLength="3" insetLeft="4" textChangedEvent="owner:onType" returnEvent="owner:onReturn"/>
        <Menu> <MenuItemImage name="item" at="300 700" normalSpriteFrame="a" onClick="owner:onItem"/> </Menu>
    </Node>)",
         owner);
    // Two pictures are given where three are needed. The loader reports it, and the check box must
    // still answer its tap below.
    EXPECT_EQ(log.countOf("'backgrounds' needs 3 pictures"), 1);
    EXPECT_EQ(get<Slider>("slider").getPercent(), 10);
    // The edit box is tapped last so that it has the focus when the text and the Enter key arrive.
    for (const char* name : {"check", "slider", "item", "edit"})
        tap(&get(name));
    EventDispatcher::getInstance()->textTyped("abcde");
    EventDispatcher::getInstance()->keyPressed(KeyCode::Enter);
    EventDispatcher::getInstance()->keyReleased(KeyCode::Enter);

    EXPECT_THAT(owner->heard(), ElementsAre("onCheck 1", "onSlide 0", "onItem", "onType", "onReturn"));
    // Of "abcde" the first three characters remain because of maxLength, and the font size 13.7 is
    // cut to 13, not rounded to 14. No size is written, so 100 by 30 is the default.
    auto& edit = get<KIVEditBox>("edit");
    EXPECT_EQ(std::tuple(edit.getText(), edit.getFontSize(), edit.getInsetLeft(), edit.getContentSize()),
              std::tuple("abc", 13, 4, Size(100, 30)));
}

TEST_F(Loader, SafeAreaLayersCannotBeMoved) {
    Node& layer = showOne<Node>(R"(<KivSafeAreaLayer at="50 50" size="10 10"/>)");
    // Neither the place and size in the file nor a later setPosition may take effect.
    layer.setPosition({9, 9});
    EXPECT_EQ(Rect(layer.getPosition(), layer.getContentSize()), Director::getInstance()->getSafeAreaRect());

    const RefPtr<Node> edited = EditorKivSafeAreaLayer::create();
    // Nothing here holds this second layer, unlike the first, so the manager's update must work
    // whether or not it outlives the tick.
    EditorKivSafeAreaLayer::create();
    tick();
    EditorKivSafeAreaManager::getInstance()->updateSafeAreaRect({1, 2, 30, 40});
    EXPECT_EQ(Rect(edited->getPosition(), edited->getContentSize()), Rect(1, 2, 30, 40));
}

TEST_F(Loader, SkeletonsOfBothGenerationsArePosedAndPlayedByTimelines) {
    writeRobot(folder);
    for (const std::string kind : {"SkeletonAnimation", "SkeletonAnimation4"}) {
        show(R"(<scene> <timeline name="t" length="2" autoplay="true"/> <Node> <)" + kind +
             R"( name="robot" dataFile="robot.skel" atlasFile="robot.atlas" frame.t="0.25: wave loop; 1.75: Null"
                 skin.t="0: default; 1: gold"/> </Node> </scene>)");
        EXPECT_EQ(dynamic_cast<spine4::SkeletonAnimation*>(&get("robot")) != nullptr, kind.ends_with('4'));
        const skeleton::Skeleton& robot = *get<skeleton::SkeletonNode>("robot").getSkeleton();
        const auto height = [&] { return robot.findBone("arm")->world.origin.y; };
        // The clock stands at 0.2, before the wave key at 0.25, so the arm rests. The next run
        // reaches 1.5, which is 1.25 into the wave and past the skin key at 1, hence the 20 by 20
        // picture. The last reaches 1.8, past the Null key at 1.75, and the arm must be back at 0.
        runFor(0.2f);
        EXPECT_EQ(height(), 0);
        runFor(1.3f);
        EXPECT_NEAR(height(), 25, 4);
        EXPECT_EQ(robot.getAttachment(robot.getDrawOrder()[0])->frame->getOriginalSize(), Size(20, 20));
        runFor(0.3f);
        EXPECT_EQ(height(), 0);
    }
}

TEST_F(Loader, BakedNodesGetTheirPropertiesTracksAndUpdates) {
    // Writes down the calls it receives, so the test can check the order in which loader and
    // timeline make them. A texture is noted by its width, so b reads "40".
    struct Baked : Node, BakedAnimationTarget {
        void setTexture(Texture* texture) override { calls.push_back(std::to_string(texture->getPixelsWide())); }
        void setBakeDataFile(const std::string& file) override { calls.push_back(file); }
        void setBakeFrame(const KivBakeNodeFrame& frame) override { calls.push_back("pose " + frame.animationName); }
        bool playAnimation(const std::string& name, bool loop, float) override {
            calls.push_back((loop ? "loop " : "play ") + name);
            return true;
        }
        void update(float) override { ++updates; }
        std::vector<std::string> calls;
        int updates = 0;
    };
    library->registerNodeLoader<KivBakeNodeLoaderOf<Baked>>("KivBakeNode");
    show(R"(<scene> <timeline name="t" autoplay="true"/> <Node>
        <KivBakeNode name="it" texture="b" bakeDataFile="cat.bake" bakeAnimation="sit" bakeAnimation.t="0.05: run loop"/> </Node> </scene>)");
    // Six ticks must carry the timeline past 0.05, where the key sets the pose before it starts
    // the loop. They must also reach update once each, neither skipped nor doubled.
    tick(6);
    EXPECT_THAT(get<Baked>("it").calls, ElementsAre("40", "cat.bake", "pose sit", "pose run", "loop run"));
    EXPECT_EQ(get<Baked>("it").updates, 6);
}

} // namespace
