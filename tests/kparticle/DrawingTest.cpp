/*
 * Checks what the particle systems hand to the renderer: corners, order, colours and materials.
 * Most tests put particles into a system by hand, draw without letting time pass and read the
 * quads back, so the numbers can be worked out on paper. The last one loads whole scenes, runs
 * them and looks at the pixels instead.
 */
#include "engine/render/RenderPass.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Director.h"
#include "nimbrel/reader/KIVReader.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/kparticle/Effect.h"
#include "tests/support/nimbrel/Gallery.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;

namespace {

struct Drawing : Effect, testing::Test {
    // The system emits nothing of its own, so the given particles replace its list. A step of 0
    // draws them without moving or ageing them.
    void drawAtRest(const std::string& attributes, const std::string& modules,
                    const std::vector<KKP::ParticleSystemParticle>& particles) {
        auto& set = play(attributes, "<emit/>" + modules).GetParticles();
        // The array must have its size before the particles are copied into it.
        set.array_resize(particles.size());
        set.CopyFromArrayAOS(particles);
        step(0);
    }

    static Vec3 placeOf(const Vertex& vertex) { return {vertex.x, vertex.y, vertex.z}; }
    static const std::vector<DrawCall>& calls() { return Director::getInstance()->getRenderer().getLastFrame().calls; }
};

TEST_F(Drawing, EachModePutsTheCornersWhereTheyBelong) {
    // Cut out of a 16 by 8 picture, 8 by 4 remain, 2 right of and 1 above the centre. At size 2 a
    // unit is 2 / 16 = 0.125, so x runs from 0.25 - 0.5 = -0.25 to 0.75 and y from 0.375 down to
    // -0.125.
    SpriteFrameCache::getInstance()->addSpriteFrame(create<SpriteFrame>(addFrame("page.png", 32, 32)->getTexture(),
                                                                        Rect(8, 8, 8, 4), true, Vec2(2, 1),
                                                                        Size(16, 8)),
                                                    "trimmed.png");
    // Positive rotation turns clockwise, and -750 is the same as -30. The node's own rotation of
    // 45 does not turn the quad, but its scale does count unless scaling is none. Stretched quads
    // trail behind the particle: the velocity of 10 times 0.5 adds 5 to a length of 4, which gives
    // the -9.
    const struct {
        std::string attributes, modules;
        float rotation;
        Vec3 topLeft, bottomRight;
    } cases[] = {
        {"frame='dot'", "", 0, {-1, 1, 0}, {1, -1, 0}},
        {"frame='dot'", "", 90, {1, 1, 0}, {-1, -1, 0}},
        {"frame='dot'", "", -750, {-1.36603f, 0.36603f, 0}, {1.36603f, -0.36603f, 0}},
        {"frame='dot' at='10 20' scale='2 3' rotation='45'", "", 0, {8, 23, 0}, {12, 17, 0}},
        {"frame='dot' at='10 20' scale='2 3' scaling='none' space='world'", "", 0, {-1, 1, 0}, {1, -1, 0}},
        {"frame='trimmed'", "", 0, {-0.25f, 0.375f, 0}, {0.75f, -0.125f, 0}},
        {"frame='dot'", "<draw mode='stretched' velocityScale='0.5'/>", 0, {0, -1, 0}, {-9, 1, 0}},
        {"frame='trimmed'", "<draw mode='stretched'/>", 0, {-1.5f, -0.375f, 0}, {-3.5f, 0.125f, 0}},
        {"frame='dot'", "<draw mode='vertical'/>", 0, {0.99991f, 0.01371f, 0}, {-0.99991f, -0.01371f, 0}},
        {"frame='dot'", "<draw mode='horizontal'/>", 0, {-0.99991f, 0, 0.01371f}, {0.99991f, 0, -0.01371f}},
    };
    for (const auto& [attributes, modules, rotation, topLeft, bottomRight] : cases) {
        drawAtRest(attributes, modules, {{.velocity{10, 0, 0}, .rotation = rotation, .size = 2}});
        EXPECT_TRUE(isNear(placeOf(quads().at(0).topLeft), topLeft, 1e-4f)) << attributes << modules;
        EXPECT_TRUE(isNear(placeOf(quads().at(0).bottomRight), bottomRight, 1e-4f)) << attributes << modules;
    }
    // Two render modes that draw nothing, and a system without a frame.
    for (const char* unseen : {"frame='dot' RendererRenderMode='4'", "frame='dot' RendererRenderMode='-1'", ""}) {
        drawAtRest(unseen, "", {{.size = 2}});
        EXPECT_THAT(quads(), testing::IsEmpty()) << unseen;
    }
}

TEST_F(Drawing, SortsByAgeOrDepth) {
    std::vector<KKP::ParticleSystemParticle> particles;
    // x holds the age, so the drawn order can be read from the corners, as the size is left unset.
    // The odd ages get a z far outside the others: about -1e9 for 1 and 1e9 for 3, while 0, 2 and
    // 4 keep their own number. By rising z that makes 1, 0, 2, 4, 3.
    for (const int age : {2, 0, 4, 1, 3})
        particles.push_back(
            {.position{float(age), 0, age % 2 * 1e9f * float(age - 2) + float(age)}, .startLifetime = float(age)});
    const std::pair<std::string, std::vector<float>> cases[] = {{"none", {2, 0, 4, 1, 3}},
                                                                {"youngestFirst", {0, 1, 2, 3, 4}},
                                                                {"oldestFirst", {4, 3, 2, 1, 0}},
                                                                {"depth", {1, 0, 2, 4, 3}}};
    for (const auto& [order, expected] : cases) {
        drawAtRest("frame='dot'", "<draw sort='" + order + "'/>", particles);
        std::vector<float> drawn;
        for (const Quad& quad : quads())
            drawn.push_back(quad.topLeft.x);
        EXPECT_EQ(drawn, expected) << order;
    }
}

TEST_F(Drawing, OnlyTheNormalBlendPremultiplies) {
    drawAtRest("frame='dot' blend='770 1'", "", {{.color{200, 200, 200, 128}}});
    EXPECT_EQ(std::pair(calls().at(0).blend, quads().at(0).topLeft.color.r),
              std::pair(BlendFunc::kAdditive, uint8_t{200}));
    // The same particle now has its colour multiplied by its alpha: 200 * 128 / 255 is 100. With
    // the additive blend above it stayed 200.
    system("it").setBlendFunc(BlendFunc::kPremultiplied);
    step(0);
    EXPECT_EQ(quads().at(0).topLeft.color.r, 100);
}

TEST_F(Drawing, AMaterialDrawsAllParticlesWithItsProgramAndLeavesItsTimeAlone) {
    addGallery(*this);
    // Makes 12,000 copies of one particle, whose remaining lifetime of 9 outlasts the steps below.
    // Drawn orthographically, its z of 5 ends up as 0.
    drawAtRest("material='rings.material' RendererOrthographic='true'", "",
               {12'000, {.position{0, 0, 5}, .size = 2, .remainingLifetime = 9}});
    step(0.02f, 2);
    ASSERT_EQ(quads().size(), 12'000u);
    EXPECT_EQ(placeOf(quads().back().topLeft), (Vec3{-1, 1, 0}));
    // The material's time must not be set by the particle system, even though time has passed.
    EXPECT_EQ(calls().at(0).programState->getUniform("u_time"), nullptr);

    const LogCapture log;
    // The frame is no substitute for a material that cannot be found: nothing is drawn, and one
    // line is logged.
    drawAtRest("frame='dot' material='missing.material'", "", {{.size = 2}});
    EXPECT_THAT(quads(), testing::IsEmpty());
    EXPECT_EQ(log.countOf("missing.material"), 1);
}

TEST_F(Drawing, EveryCellOfTheGalleryShowsParticles) {
    Screen screen;
    const LogCapture log;
    addGallery(*this);
    for (const char* scene : {"ParticleShapes", "ParticleModules", "ParticleDrawing"}) {
        // Clears the previous scene, so that the front child read below is the one just loaded.
        stage->removeAllChildren();
        stage->addChild(nimbrel::KIVReader(library).readNodeGraphFromFile(scene));
        // Gives the systems 50 steps of 0.03, or 1.5 seconds, to emit before the picture is taken.
        step(0.03f, 50);
        const Image& picture = screen.shoot();
        for (const Node* cell : stage->getChildren().front()->getChildren()) {
            int lit = 0;
            for (int y = -70; y < 70; ++y) {
                for (int x = -70; x < 70; ++x) {
                    const Vec2 place = cell->getPosition() + Vec2(x, y);
                    // Rows of the picture count from the top while y grows upwards, so y is taken
                    // from the height. A pixel counts as lit when its red is above 60.
                    lit += picture.at(int(place.x), picture.getHeight() - int(place.y)).r > 60;
                }
            }
            // Horizontal particles lie flat and are seen from the edge, so their cell must stay
            // nearly dark. A cell whose first child is no particle system has to be lit like the
            // rest.
            const auto* system = dynamic_cast<KKP::KParticleSystem*>(cell->getChildren().front().get());
            const bool edgeOn =
                system && system->getRendererRenderMode() == int(KKP::ParticleSystemRenderMode::Horizontal);
            EXPECT_EQ(lit > 100, !edgeOn) << scene << " at " << cell->getPositionX() << " " << cell->getPositionY();
        }
    }
    EXPECT_THAT(log.lines(), testing::IsEmpty());
}

} // namespace
