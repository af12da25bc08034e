/*
 * Draws clipped, tiled and masked shapes and checks single pixels inside and outside their
 * outlines. Shapes come from point lists, from files written into a temporary folder or from a
 * scene file, and unusable input is mixed in to pin down what is then drawn. A change to a node
 * shows only in the next screenshot, so shoot must come between the change and its check.
 */
#include "engine/draw/LayerColor.h"
#include "engine/scene/Scene.h"
#include "nimbrel/nodes/MatteNode.h"
#include "nimbrel/nodes/MatteRenderNode.h"
#include "nimbrel/nodes/PolygonClippingNode.h"
#include "nimbrel/nodes/TiledPolygonSprite.h"
#include "nimbrel/nodes/Triangulation.h"
#include "nimbrel/schema/triangle_info.pb.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"

using namespace engine;
using namespace support;

namespace {

// Runs counterclockwise; the corner at (50, 50) turns inwards and leaves the upper right quarter
// empty.
const std::vector<Vec2> letterL{{0, 0}, {100, 0}, {100, 50}, {50, 50}, {50, 100}, {0, 100}};

// Describes a 40 by 40 square whose corners are numbered 0 to 3 from the lower left,
// counterclockwise. The indices are written unchecked, so a caller can pass 4 to point past the
// corners.
std::string squareFile(float bottom, std::initializer_list<int> indices) {
    PrototTriangle::TriangleInfo shape;
    for (const float coordinate : {0.0f, bottom, 40.0f, bottom, 40.0f, bottom + 40, 0.0f, bottom + 40})
        shape.add_vertexcoords(coordinate);
    shape.mutable_vertexindex()->Add(indices.begin(), indices.end());
    return shape.SerializeAsString();
}

class ShapeNodes : public testing::Test {
protected:
    AssetFolder folder;
    Screen screen;
    Scene* scene = freshStage();
};

// Three points make a triangle, and n corners give n - 2 of them: the letter's 6 corners make 4
// triangles, or 12 points. The pentagon runs clockwise and must still give its 3.
TEST(Triangulation, ClipsTheFirstEarAndEndsOnAnyInput) {
    EXPECT_EQ(nimbrel::triangulate({{0, 0}, {9, 0}, {9, 9}, {0, 9}}),
              (std::vector<Vec2>{{0, 9}, {0, 0}, {9, 0}, {9, 0}, {9, 9}, {0, 9}}));
    EXPECT_EQ(nimbrel::triangulate(letterL).size(), 12u);
    EXPECT_EQ(nimbrel::triangulate({{0, 0}, {0, 9}, {9, 9}, {9, 0}, {4, -4}}).size(), 9u);
    EXPECT_TRUE(nimbrel::triangulate({{0, 0}, {9, 0}}).empty());
}

TEST_F(ShapeNodes, APolygonClipsAlikeHoweverItIsGiven) {
    // Differs from letterL in three ways that must not matter: a third number in one point,
    // clockwise order and a repeated first point.
    folder.write("l.json", R"({"verts": [[0,0,7],[0,100],[50,100],[50,50],[100,50],[100,0],[0,0]],
                               "close": true, "clockwise": true})");
    folder.write("short.json", R"({"verts": [[0,0],[100,0],[0]], "close": false, "clockwise": false})");
    std::vector<Vec2> closedClockwise(letterL.rbegin(), letterL.rend());
    closedClockwise.push_back(closedClockwise.front());

    PolygonClippingNode* node = PolygonClippingNode::create();
    node->setPosition(200, 200);
    node->addChild(LayerColor::create(withAlpha(green, 255)));
    scene->addChild(node);
    // With the node at (200, 200) these are the letter's points (90, 40), (40, 90) and (60, 60).
    const auto expect = [&](Color3B inArms, Color3B inNotch) {
        screen.shoot();
        EXPECT_TRUE(screen.shows({290, 240}, inArms));
        EXPECT_TRUE(screen.shows({240, 290}, inArms));
        EXPECT_TRUE(screen.shows({260, 260}, inNotch));
    };

    node->setPolygonVerts(letterL);
    expect(green, black);
    node->setPolygonVerts(closedClockwise);
    node->setDebugVertsEnabled(true);
    expect(green, black);
    EXPECT_TRUE(screen.shows({230, 200}, red));
    node->setPolygonFile("l.json");
    node->setInverted(true);
    expect(black, green);

    LogCapture log;
    // The last point lacks a coordinate, so the node is left without a polygon: inverted it shows
    // everything, otherwise nothing. The file is reported once, though two pictures are drawn.
    node->setPolygonFile("short.json");
    expect(green, green);
    node->setInverted(false);
    expect(black, black);
    EXPECT_EQ(log.countOf("short.json"), 1);
}

TEST_F(ShapeNodes, TiledSpritesRepeatEachItsOwnPartOfASheet) {
    folder.write("below.pb", squareFile(-45, {0, 1, 2, 0, 2, 3}));
    folder.write("garbage.pb", "\xff\xff");
    const AssetFolder patch;
    patch.write("below.pb", squareFile(-45, {0, 1, 2, 0, 2, 4})); // Gives way to the sound one.
    folder.write("stray.pb", squareFile(-45, {0, 1, 2, 0, 2, 4}));
    Texture* sheet = create<Texture>(pictureOf({"rgww", "bwww"}));
    std::vector<TiledPolygonSprite*> sprites;
    for (const int x : {0, 20}) {
        TiledPolygonSprite* sprite = sprites.emplace_back(TiledPolygonSprite::create());
        sprite->setPbvertsFile("below.pb");
        sprite->setSpriteFrame(create<SpriteFrame>(sheet, Rect(x, 0, 20, 20)));
        sprite->setPosition(10 * x, 105);
        scene->addChild(sprite);
    }
    // An unreadable file must leave the shape loaded before it in place.
    sprites[0]->setPbvertsFile("garbage.pb");
    screen.shoot();
    EXPECT_TRUE(screen.shows({5, 95}, red));
    // The square's upper edge is at 105 - 45 + 40 = 100. This point is 35 across and 25 down, so
    // 15 and 5 into a 20 by 20 tile, which is the green part.
    EXPECT_TRUE(screen.shows({35, 75}, green));
    EXPECT_TRUE(screen.shows({25, 65}, blue));
    EXPECT_TRUE(screen.shows({45, 75}, black));
    EXPECT_TRUE(screen.shows({205, 95}, white));

    // Unlike the garbage above, a stray index or an absent file takes the old shape away.
    sprites[0]->setPbvertsFile("stray.pb");
    sprites[1]->setPbvertsFile("gone.pb");
    screen.shoot();
    EXPECT_TRUE(screen.shows({35, 75}, black));
    EXPECT_TRUE(screen.shows({205, 95}, black));
}

TEST_F(ShapeNodes, AMatteShowsItsBackgroundThroughItsMask) {
    MatteNode* matte = MatteNode::create();
    matte->setPosition(250, 250);
    matte->addBackgroundNode(LayerColor::create(withAlpha(green, 255)));
    matte->addMaskNode(create<LayerColor>(withAlpha(red, 255), 100, 50));
    // Background and mask already fill both places, so this third child must be refused.
    matte->addChild(MatteRenderNode::create());
    EXPECT_EQ(matte->getChildrenCount(), 2);
    scene->addChild(matte);

    // The mask covers the lower half only. Types 0 and 1 go by its alpha, plain and inverted; 2
    // and 3 by its brightness, where red counts 0.299 * 255 = 76, inverted 179. An unknown type
    // such as 7 draws nothing.
    const std::tuple<int, uint8_t, uint8_t> lowerAndUpperByType[] = {
        {0, 255, 0}, {1, 0, 255}, {2, 76, 0}, {3, 179, 255}, {7, 0, 0}};
    for (const auto& [type, lower, upper] : lowerAndUpperByType) {
        matte->setAlgorithmType(MatteNode::AlgorithmType(type));
        screen.shoot();
        EXPECT_TRUE(screen.shows({250, 220}, {0, lower, 0})) << type;
        EXPECT_TRUE(screen.shows({250, 280}, {0, upper, 0})) << type;
        EXPECT_TRUE(screen.shows({310, 220}, black)) << type;
    }

    matte->setAlgorithmType(MatteNode::AlgorithmType::Alpha);
    // Half a pixel of height is too little for a texture, so there must be none; the next size has
    // to bring the picture back, now from 230 to 270.
    matte->setContentSize({100, 0.5f});
    EXPECT_EQ(dynamic_cast<MatteRenderNode&>(*matte->getChildren().front()).renderTexture(), nullptr);
    matte->setContentSize({40, 40});
    screen.shoot();
    EXPECT_TRUE(screen.shows({265, 265}, green));
    EXPECT_TRUE(screen.shows({275, 250}, black));
}

TEST(ShapeLoaders, SceneFilesHoldAllThreeKinds) {
    Screen screen;
    SceneFiles files;
    files.addFile("square.pb", squareFile(0, {0, 1, 2, 0, 2, 3}));
    SceneFiles::addFrame("tile.png");
    files.show(R"(<scene><Node>
        <KIVPolygonClippingNode2 Inverted="true" polygonVerts="0 0, 50 0, 0 50">
            <LayerColor size="50 50" color="#f00" opacity="255"/>
        </KIVPolygonClippingNode2>
        <TiledPolygonSprite at="100 0" frame="tile" pbVertsFile="square.pb"/>
        <MatteNode at="250 50" algorithmType="1">
            <MatteRenderNode><LayerColor size="100 100" color="#0f0" opacity="255"/></MatteRenderNode>
            <MatteRenderNode><LayerColor size="50 100" opacity="255"/></MatteRenderNode>
        </MatteNode>
    </Node></scene>)");

    screen.shoot();
    // The inverted triangle hides (10, 10) and shows (40, 40), which lies beyond its slanted edge.
    // The matte spans 200 to 300, and its inverted mask hides the left half.
    const std::pair<Vec2, Color3B> probes[] = {{{10, 10}, black},  {{40, 40}, red},    {{135, 35}, white},
                                               {{145, 35}, black}, {{225, 50}, black}, {{275, 50}, green}};
    for (const auto& [point, color] : probes)
        EXPECT_TRUE(screen.shows(point, color));
}

} // namespace
