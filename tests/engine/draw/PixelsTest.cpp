/*
 * Draws small scenes and compares single points of the resulting screen with expected colours.
 * Pictures are written as rows of letters, by default 10 by 10 points each, so the expected colour
 * at a point can be worked out by hand. A test shows nodes with their lower left corner at the
 * origin, then calls expect, which shoots the screen anew and probes it; changes made between two
 * calls are therefore seen by the second. Points that nothing covers are black.
 */
#include "engine/draw/ClippingNode.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/LayerGradient.h"
#include "engine/draw/MotionStreak.h"
#include "engine/draw/NineSliceSprite.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/render/Program.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"

using namespace engine;
using namespace support;

namespace {

using Probes = std::vector<std::pair<Vec2, Color3B>>;

/// A node that draws by a function.
struct Painter : Node {
    // The function runs each time the node is drawn, so whatever it captures by reference must
    // outlive the last shot.
    explicit Painter(std::function<void(Renderer&)> paint) : paint(std::move(paint)) {}
    void draw(Renderer& renderer, const Mat4&, uint32_t) override { paint(renderer); }

    std::function<void(Renderer&)> paint;
};

Texture* textureOf(std::initializer_list<std::string_view> rows) {
    return create<Texture>(pictureOf(rows));
}

LayerColor* block(Color3B color, Rect rect) {
    auto* layer = create<LayerColor>(withAlpha(color, 255), rect.size.width, rect.size.height);
    layer->setPosition(rect.origin);
    return layer;
}

class Pixels : public testing::Test {
protected:
    /// Puts a node on stage with its lower left corner at the origin.
    template <class T>
    T* show(T* node) {
        node->setAnchorPoint({});
        scene->addChild(node);
        return node;
    }

    // A single shot serves all the probes, and a wrong point does not keep the others from being
    // checked.
    void expect(const Probes& probes) {
        screen->shoot();
        for (const auto& [point, color] : probes)
            EXPECT_TRUE(screen->shows(point, color));
    }

    // Declared before the scene, so it is built first and destroyed last. It is optional so that a
    // test can replace it with another viewport.
    std::optional<Screen> screen{std::in_place};
    Scene* scene = freshStage();
};

TEST_F(Pixels, ARotatedTrimmedFrameStandsUprightInItsCell) {
    // Upright it reads "rgb" over "www"; trimming took 10 points from the left and from the bottom.
    Texture* sheet = textureOf({".wr", ".wg", ".wb"});
    // The rectangle gives the upright size, 30 by 20, although the frame takes up 20 by 30 in the
    // sheet. The offset moves its middle from (20, 15) to (25, 20), so it covers x from 10 to 40
    // and y from 10 to 30 of the cell.
    Sprite* sprite =
        show(Sprite::create(create<SpriteFrame>(sheet, Rect(10, 0, 30, 20), true, Vec2(5, 5), Size(40, 30))));
    EXPECT_EQ(sprite->getContentSize(), Size(40, 30));
    expect({{{15, 25}, red}, {{35, 25}, blue}, {{15, 15}, white}, {{5, 25}, black}, {{15, 5}, black}});

    // Flipping mirrors the whole cell, margins included: the picture now covers x from 0 to 30 and
    // y from 0 to 20.
    sprite->setFlippedX(true);
    sprite->setFlippedY(true);
    expect({{{25, 5}, red}, {{5, 5}, blue}, {{5, 15}, white}, {{35, 5}, black}, {{5, 25}, black}});
}

TEST_F(Pixels, TintOpacityAndGradientsBlend) {
    show(create<LayerGradient>(withAlpha(red, 255), withAlpha(blue, 255)));
    Sprite* sprite = show(create<Sprite>(textureOf({"w"})));
    sprite->setColor(green);
    sprite->setOpacity(128);
    show(block(white, {20, 0, 10, 10}))->setOpacity(51);
    // Over blue, the green tint at 128 leaves 255 - 128 = 127 of the blue. White at 51 is a fifth:
    // it adds 51 to each channel, and the blue keeps 204, which makes 255 again.
    expect({{{300, 1135}, red}, {{300, 568}, {128, 0, 128}}, {{5, 5}, {0, 128, 127}}, {{25, 5}, {51, 51, 255}}});
}

TEST_F(Pixels, TexturesOfAnySizeRepeatAndMipmap) {
    Texture* stripes = create<Texture>(pictureOf({"rgrgrg", "rgrgrg"}, 2));
    stripes->setTexParameters({.minFilter = TexParams::kLinearMipmapLinear, .wrapS = TexParams::kRepeat});
    // The 12 texel wide picture repeats 50 times over 600 texels, squeezed into 100 points. Point
    // 20 has its middle at texel 20.5 * 6 = 123, the fourth of a red and green pair of 4, thus
    // green; point 21 lands at 129, on red.
    show(create<Sprite>(stripes, Rect(0, 0, 600, 4)))->setScaleX(1.0f / 6);
    expect({{{20, 2}, green}, {{21, 2}, red}});

    // Until now the sampling was sharp in spite of the mipmap filter. With the smaller levels, a
    // point averages its six texels into half red, half green.
    stripes->generateMipmap();
    expect({{{20, 2}, {128, 128, 0}}});
}

TEST_F(Pixels, NineSlicesKeepTheirBordersAlsoWhenTrimmedOrSqueezed) {
    Texture* texture = textureOf({"rgr", "bwb", "rgr"});
    NineSliceSprite* panel = show(NineSliceSprite::create());
    panel->setPreferredSize({200, 100});
    panel->setSpriteFrame(create<SpriteFrame>(texture));
    expect(
        {{{5, 5}, red}, {{195, 95}, red}, {{30, 5}, green}, {{195, 30}, blue}, {{30, 30}, white}, {{205, 5}, black}});

    // The same picture now counts as trimmed by 10 on the left and right of a 50 wide original. An
    // inset of 20 thus spans 10 of empty margin and 10 of border.
    panel->setSpriteFrame(create<SpriteFrame>(texture, Rect(0, 0, 30, 30), false, Vec2(), Size(50, 30)));
    panel->setInsetLeft(20);
    panel->setInsetRight(20);
    expect({{{5, 50}, black}, {{15, 50}, blue}, {{40, 50}, white}, {{185, 50}, blue}, {{195, 50}, black}});

    // The two insets need 40 but get 20, so both shrink by half: margin up to 5, border up to 10,
    // and no middle is left.
    panel->setPreferredSize({20, 100});
    expect({{{2, 50}, black}, {{7, 50}, blue}, {{12, 50}, blue}, {{17, 50}, black}});
}

TEST_F(Pixels, ProgressUncoversThePictureWithoutStretchingIt) {
    ProgressTimer* timer = show(ProgressTimer::create(create<Sprite>(textureOf({"rrgg", "rrgg", "wwbb", "wwbb"}))));
    // 62.5 percent is 225 degrees clockwise from the top, which ends on the lower left diagonal.
    // The point (15, 3) lies just before it and (3, 15) just behind.
    timer->setPercentage(62.5f);
    expect({{{35, 35}, green}, {{35, 5}, blue}, {{15, 3}, white}, {{3, 15}, black}, {{15, 35}, black}});
    timer->setPercentage(1000);
    expect({{{3, 15}, white}, {{17, 38}, red}});

    timer->setType(ProgressTimer::Type::Bar);
    timer->setMidpoint({0, 1});
    // The bar changes in width alone and grows from the left: 25 percent of 40 points is 10, at
    // full height.
    timer->setBarChangeRate({1, 0});
    timer->setPercentage(25);
    expect({{{8, 35}, red}, {{8, 5}, white}, {{12, 5}, black}});

    scene->setCascadeOpacityEnabled(true);
    scene->setOpacity(128);
    // A new frame alone leaves the old picture in place; resetBySpriteFrame brings it in, and with
    // it the lower height of 10.
    timer->setSpriteFrame(create<SpriteFrame>(textureOf({"bbbb"})));
    expect({{{8, 35}, {128, 0, 0}}});
    timer->resetBySpriteFrame();
    expect({{{8, 5}, {0, 0, 128}}, {{8, 35}, black}});
}

TEST_F(Pixels, MasksNestInvertAndEnd) {
    ClippingNode* outer = show(ClippingNode::create(block(white, {0, 0, 100, 100})));
    ClippingNode* inner = ClippingNode::create(block(white, {40, 40, 200, 20}));
    inner->setInverted(true);
    inner->addChild(block(red, {0, 0, 300, 300}));
    outer->addChild(inner);
    LayerColor* early = block(green, {90, 45, 100, 10});
    // Its global order sorts it before the others, yet it must stay within the outer mask: green
    // at x = 95, black at 105.
    early->setGlobalZOrder(-5);
    outer->addChild(early);
    // The same stencil bit serves again, without a trace of the first mask.
    show(ClippingNode::create(block(white, {200, 0, 50, 50})))->addChild(block(blue, {0, 0, 300, 300}));
    show(block(white, {400, 0, 10, 10}));

    expect({{{20, 20}, red},
            {{50, 50}, black},
            {{150, 20}, black},
            {{95, 50}, green},
            {{105, 50}, black},
            {{220, 20}, blue},
            {{405, 5}, white}});
}

TEST_F(Pixels, ClipRectanglesFollowALetterboxedViewportOfANewContext) {
    Node* picture = show(create<Sprite>(textureOf({"g"})));
    picture->setScale(100);
    expect({{{20, 20}, green}});

    // The first screen is destroyed before this one is built, so the picture has to be drawn in a
    // context that did not exist when it was made.
    screen.emplace(Viewport{50, 30, 320, 568});
    show(autoreleased<Painter>([](Renderer& renderer) {
        renderer.pushClipRect({100, 100, 200, 200});
        // Nested rectangles intersect: x from 200 to 300 and y from 100 to 300 remain. Each push
        // needs its pop, or later drawing would stay clipped.
        renderer.pushClipRect({200, 0, 400, 400});
        block(red, {0, 0, 640, 640})->visit(renderer, {}, 0);
        renderer.popClip();
        renderer.popClip();
    }));
    expect({{{202, 102}, red}, {{298, 298}, red}, {{198, 200}, green}, {{302, 200}, green}, {{250, 98}, green}});
}

TEST_F(Pixels, MoreQuadsThanOneCallHoldsAreAllDrawn) {
    // 20,000 quads take 80,000 vertices, more than 16-bit indices can address. Only the last one
    // gets an area, so a lost tail would show.
    std::vector<Quad> quads(20'000);
    quads.back().setRect({0, 0, 10, 10});
    quads.back().setColor(withAlpha(green, 255));
    show(autoreleased<Painter>([&](Renderer& renderer) { renderer.addQuads({Texture::white()}, quads, {}); }));
    expect({{{5, 5}, green}});
}

TEST_F(Pixels, OwnProgramsDrawAndBadOnesAreReportedOnce) {
    LogCapture log;
    Sprite* sprite = show(create<Sprite>(textureOf({"r"})));
    // The swizzle turns red (1, 0, 0) into (0, 0, 1), a blue that the standard program would not
    // give.
    sprite->setProgram(create<Program>(Program::kStandardVertexSource, R"(
        varying vec2 v_texCoord;
        uniform sampler2D u_texture;
        void main() { gl_FragColor = texture2D(u_texture, v_texCoord).gbra; })"));
    expect({{{5, 5}, blue}});

    sprite->setProgram(create<Program>(Program::kStandardVertexSource, "nonsense"));
    expect({{{5, 5}, black}});
    // The second shot tries the broken program again; the failure must be remembered, not logged
    // anew.
    expect({{{5, 5}, black}});
    EXPECT_EQ(log.countOf("does not compile"), 1);
    EXPECT_EQ(create<Program>(Program::kStandardVertexSource, ""), nullptr);
}

TEST_F(Pixels, LinesCloseAndStreaksTrailAndFade) {
    DrawNode* lines = show(DrawNode::create());
    lines->drawPoly(std::array{Vec2(10, 10), Vec2(50, 10), Vec2(10, 50)}, true, {1, 0, 0, 1});
    auto* streak = show(create<MotionStreak>(1.0f, 5.0f, 20.0f, green, Texture::white()));
    tick(3);
    EXPECT_EQ(streak->getPointCount(), 0u);
    // Steps of 10 exceed the minimum segment of 5. The 30 frames last half a second, so the oldest
    // end has lost half of its colour, while the newest is one frame old: 255 * 59 / 60 is about
    // 251.
    for (int step = 0; step < 30; ++step) {
        streak->setPosition(100 + 10 * step, 200);
        tick();
    }
    expect({{{30, 10}, red},
            {{10, 30}, red},
            {{20, 20}, black},
            {{101, 208}, {0, 128, 0}},
            {{389, 192}, {0, 251, 0}},
            {{200, 212}, black}});
    runFor(1.1f);
    expect({{{380, 200}, black}});
}

} // namespace
