/*
 * Runs particle emitters frame by frame and checks the live particles, the vertices of the last
 * drawn frame and how settings are read from a value map. The fixture puts one system on a fresh
 * stage: 20 particles a second, each living one second and 100 points wide. Tests change its
 * settings through a reference and then advance time, because counts and vertices follow from the
 * frames that have run. The last test builds systems from descriptions instead.
 */
#include "engine/base/Codecs.h"
#include "engine/base/EngineConfig.h"
#include "engine/draw/ParticleSystemQuad.h"
#include "engine/files/FileUtils.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>
#include <zlib.h>

using namespace engine;
using namespace support;
using PositionType = ParticleSystem::PositionType;

namespace {

std::span<const Vertex> drawnVertices() {
    return Director::getInstance()->getRenderer().getLastFrame().vertices;
}

class Particles : public testing::Test {
protected:
    Particles() {
        system->setTexture(Texture::white());
        config.duration = EmitterConfig::kForever;
        config.emissionRate = 20;
        config.life = {1, 0};
        config.startSize = {100, 0};
        config.endSize = {EmitterConfig::kSameAsStart, 0};
        config.startColor.value = config.endColor.value = {1, 1, 1, 1};
        scene->addChild(system);
    }
    // These switches belong to the whole engine; left on, they would reach into later tests.
    ~Particles() override {
        EngineConfig::setParticleVisibleReset(false);
        EngineConfig::setParticleUpdateOptimize(false);
    }

    // Emission stops once the first particle is alive, so it stays the only one. The result refers
    // to the system's own storage, so it shows later movement too.
    const Particle& emitOne() {
        system->resetSystem();
        runUntil([&] { return system->getParticleCount() == 1; });
        system->stopSystem();
        return system->particles().front();
    }

    Scene* scene = freshStage();
    RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::create();
    EmitterConfig& config = system->config();
};

TEST_F(Particles, EmitAtTheirRateWithinTheBudgetAndRunOut) {
    // 0.52 s at 20 a second makes 10.4, thus 10 whole particles, well away from a rounding edge.
    runFor(0.52f);
    EXPECT_EQ(system->getParticleCount(), 10);

    system->setTotalParticles(200);
    config.emissionRate = 100;
    config.duration = 0.1f;
    system->setEmitFirstFrameEnabled(true);
    system->setAutoRemoveOnFinish(true);
    // One frame fills the whole budget of 200, though 100 a second would give far fewer.
    tick();
    EXPECT_EQ(system->getParticleCount(), 200);
    runFor(0.5f);
    EXPECT_FALSE(system->isActive());
    EXPECT_EQ(drawnVertices().size(), 800u);
    // After 1.1 s every particle has outlived its second, so the system leaves its parent. The
    // fixture's RefPtr keeps it alive for the question.
    runFor(0.6f);
    EXPECT_EQ(system->getParent(), nullptr);
}

TEST_F(Particles, HidingFreezesAndShowingRestarts) {
    EngineConfig::setParticleVisibleReset(true);
    EngineConfig::setParticleUpdateOptimize(true);
    runFor(0.52f);
    system->setVisible(false);
    // Two seconds are twice a particle's life, so a count still at 10 shows that they did not age.
    // Shown again, 0.12 s gives 2.4, thus 2; had the old ones stayed, there would be 12.
    runFor(2);
    EXPECT_EQ(system->getParticleCount(), 10);
    EXPECT_FALSE(system->isActive());
    system->setVisible(true);
    runFor(0.12f);
    EXPECT_EQ(system->getParticleCount(), 2);
}

TEST_F(Particles, FlyUnderGravityOrCircleInwards) {
    config.speed = {100, 0};
    config.gravity = {0, -200};
    const Particle& particle = emitOne();
    // With the frame of its birth the particle has flown for half a second: x = 100 * 0.5 = 50 and
    // y = -200 * 0.5 * 0.5 / 2 = -25. Stepwise integration strays a little from that, hence the
    // wider tolerance for y.
    tick(29);
    EXPECT_NEAR(particle.position.x, 50, 0.1);
    EXPECT_NEAR(particle.position.y, -25, 1);

    config.mode = EmitterMode::Radius;
    config.startRadius = {100, 0};
    config.rotatePerSecond = {180, 0};
    // The checks below read the earlier reference, so the new particle must take the same place in
    // storage. Half a second brings the radius down to 50 and turns it by 90 degrees.
    emitOne();
    tick(29);
    EXPECT_NEAR(particle.position.x, 0, 0.1);
    EXPECT_NEAR(particle.position.y, -50, 0.1);
}

TEST_F(Particles, FollowEmitterAndParentByTheirPositionType) {
    // The emitter moves by 30 and its parent by 7: free particles ignore both, relative ones take
    // the 7, grouped ones 30 + 7 = 37.
    const std::pair<PositionType, float> cases[] = {
        {PositionType::Free, 0}, {PositionType::Relative, 7}, {PositionType::Grouped, 37}};
    for (const auto& [type, expectedShift] : cases) {
        system->setPositionType(type);
        emitOne();
        const float before = drawnVertices()[0].x;
        system->setPositionX(system->getPositionX() + 30);
        scene->setPositionX(scene->getPositionX() + 7);
        tick();
        EXPECT_NEAR(drawnVertices()[0].x - before, expectedShift, 1e-3) << int(type);
    }
}

TEST_F(Particles, QuadsHonourTrimTintAndOpacity) {
    // The 40 by 60 piece sits 10 right of the middle of a 100 by 100 original. At particle size
    // 100 nothing is scaled, so x runs from 10 - 20 = -10 to 30 and y from -30 to 30.
    system->setTextureWithRect(create<Texture>(100, 100), {0, 0, 40, 60}, false, {10, 0}, {100, 100});
    system->setColor({255, 128, 0});
    system->setOpacity(128);
    emitOne();
    const Vertex topLeft = drawnVertices()[0];
    const Vertex bottomRight = drawnVertices()[3];
    EXPECT_NEAR(Vec2(topLeft.x, topLeft.y).distance({-10, 30}), 0, 1e-3);
    EXPECT_NEAR(Vec2(bottomRight.x, bottomRight.y).distance({30, -30}), 0, 1e-3);
    EXPECT_EQ(Vec2(bottomRight.u, bottomRight.v), Vec2(0.4f, 0.6f));
    // Colours are multiplied by the opacity: 128 * 128 / 255 gives 64.
    EXPECT_EQ(topLeft.color, (Color4B{128, 64, 0, 128}));
}

TEST_F(Particles, PickTheirFrameAnewFromTheGivenSheetsOrElseTheirOwn) {
    AssetFolder folder;
    Texture* own = create<Texture>(1, 1);
    Texture* other = create<Texture>(1, 1);
    for (const auto& [sheet, texture] : {std::pair("own.plist", own), std::pair("other.plist", other)}) {
        // Both sheets name their frame alike, so the sheet alone decides which texture is picked.
        folder.write(sheet, "<plist><dict><key>frames</key><dict><key>spark</key><dict/></dict></dict></plist>");
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet, texture);
    }
    system->setParticlyKeyInfo(true, "spark", {"own.plist"});
    system->resetTextureByKeyInfo({"other.plist"});
    EXPECT_EQ(system->getTexture(), other);
    system->resetTextureByKeyInfo({"third.plist"});
    EXPECT_EQ(system->getTexture(), own);
}

TEST(ParticleDescription, IsReadWithItsTextureOrRefused) {
    AssetFolder folder;
    folder.write("fx/spark.png", pictureOf({"w"}));
    const ValueMap good{{"maxParticles", 30},
                        {"particleLifespan", 2},
                        {"emitterType", 1},
                        {"configName", "named"},
                        {"maxRadius", 12.7},
                        {"sourcePositionx", 5},
                        {"textureFileName", "elsewhere/spark.png"}};
    const auto with = [&](const char* key, Value value) {
        ValueMap changed = good;
        changed[key] = std::move(value);
        return changed;
    };

    const auto* system = create<ParticleSystemQuad>(good, "fx/");
    ASSERT_TRUE(system);
    // 30 particles over a life of 2 s make 15 a second. Below, 12.7 loses its fraction, the absent
    // y counts as 0, and only the file name of the texture's path is used, within the given
    // folder.
    EXPECT_EQ(system->config().emissionRate, 15);
    EXPECT_EQ(system->config().startRadius.value, 12);
    EXPECT_EQ(system->getPosition(), Vec2(5, 0));
    EXPECT_TRUE(system->getTexture()->getPath().ends_with("fx/spark.png"));

    const Bytes png = FileUtils::getInstance()->readBytes("fx/spark.png");
    Bytes packed(compressBound(png.size()));
    // zlib reads the buffer's capacity from this variable and puts the packed size there, by which
    // the text is cut before encoding.
    uLongf length = packed.size();
    compress(packed.data(), &length, png.data(), png.size());
    const ValueMap embedded = with("textureImageData", base64Encode(asText(packed).substr(0, length)));
    folder.write("damaged/spark.png", "no picture");
    for (const char* lacksTheFile : {"", "damaged/"}) {
        system = create<ParticleSystemQuad>(embedded, lacksTheFile);
        ASSERT_TRUE(system);
        EXPECT_EQ(system->getTexture()->getPixelsWide(), 10);
    }

    for (const ValueMap& bad : {with("emitterType", 2), with("maxParticles", -1), with("maxParticles", 2'000'000'000),
                                with("textureImageData", "AAAA")})
        EXPECT_EQ(create<ParticleSystemQuad>(bad), nullptr);
}

} // namespace
