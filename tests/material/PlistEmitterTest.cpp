#include "engine/base/EngineConfig.h"
#include "engine/draw/ParticleBatchNode.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Renderer.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Director.h"
#include "material/QuorvPlistParticleSystemQuad.h"
#include "nimbrel/reader/KIVBatchNodeManager.h"
#include "nimbrel/sbx/SBXReader.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;
using Emitter = QuorvPlistParticleSystemQuad;

namespace {

std::string plistOf(int emitterType) {
    std::string text = "<plist><dict><key>textureFileName</key><string>dot.png</string>";
    const std::pair<const char*, int> entries[] = {{"emitterType", emitterType},
                                                   {"maxParticles", 151},
                                                   {"particleLifespan", 1},
                                                   {"duration", -1},
                                                   {"startParticleSize", 10},
                                                   {"speed", 40},
                                                   {"gravityy", -9},
                                                   {"radialAcceleration", 3},
                                                   {"maxRadius", 50},
                                                   {"minRadius", 5},
                                                   {"rotatePerSecond", 90},
                                                   {"startColorAlpha", 1},
                                                   {"blendFuncSource", 1},
                                                   {"blendFuncDestination", 771}};
    for (const auto& [key, number] : entries)
        text += "<key>" + std::string(key) + "</key><real>" + std::to_string(number) + "</real>";
    return text + "</dict></plist>";
}

struct PlistEmitter : testing::Test, SceneFiles {
    PlistEmitter() {
        addPicture("dot.png", 4, 4);
        addFile("fire.plist", plistOf(0));
        fire = Emitter::create("fire.plist");
        stage->addChild(fire);
    }

    RefPtr<Emitter> fire;
};

// The expected numbers were worked out apart from this code.
TEST(PlistParticles, DrawOneAttributeAfterTheOther) {
    const Varied<float> aboutZero{0, 1}, aboutTen{10, 1}, anyAngle{0, 90};
    const Varied<Color4F> anyColor{{0.5f, 0.5f, 0.5f, 0.5f}, {0.5f, 0.5f, 0.5f, 0.5f}};
    EmitterConfig config{.posVar{1, 1}, .life{3, 1}, .angle = anyAngle};
    config.startSize = config.endSize = config.speed = config.startRadius = config.endRadius = aboutTen;
    config.startSpin = config.endSpin = config.radialAccel = config.tangentialAccel = aboutZero;
    config.startColor = config.endColor = anyColor;
    config.rotatePerSecond = anyAngle;
    const auto near = [](std::vector<float> values) { return testing::Pointwise(testing::FloatNear(1e-4f), values); };

    Particle two[2];
    const Particle& p = two[1];
    spawnParticles(two, config, {}, 12345);
    EXPECT_THAT(
        (std::vector{p.timeToLive, p.position.x, p.position.y, p.color[0], p.color[3], p.deltaColor[1], p.size,
                     p.deltaSize, p.rotation, p.deltaRotation}),
        near({2.52484f, 0.55890f, -0.83966f, 0.97318f, 0.88559f, -0.24261f, 9.06647f, 0.11212f, -0.82343f, 0.16859f}));
    EXPECT_THAT((std::vector{p.radialAccel, p.tangentialAccel, p.velocity.x, p.velocity.y}),
                near({0.99371f, 0.53070f, 2.45055f, 9.51185f}));
    config.mode = EmitterMode::Radius;
    spawnParticles(two, config, {}, 12345);
    EXPECT_THAT((std::vector{p.radius, p.angle, p.angularSpeed, p.deltaRadius}),
                near({10.99371f, 0.83362f, -0.46278f, -0.46390f}));
}

TEST_F(PlistEmitter, InitialisedAgainItStartsAfresh) {
    addFile("wheel.plist", plistOf(1));
    auto* wheel = QuorvPlistParticleSystem::create("wheel.plist");
    EXPECT_EQ(std::tuple(wheel->getStartRadius(), wheel->getEndRadius(), wheel->getRotatePerSecond()),
              std::tuple(50, 5, 90));
    wheel->setBlendAdditive(true);
    wheel->stop();
    ASSERT_TRUE(wheel->initWithTotalParticles(3));
    EXPECT_EQ(std::tuple(wheel->config().mode, wheel->isBlendAdditive(), wheel->isActive()),
              std::tuple(EmitterMode::Gravity, false, true));
}

TEST_F(PlistEmitter, OnlyAGrowingBudgetForgetsThePartOfTheTexture) {
    fire->initTexCoordsWithRect({2, 0, 2, 2}, false, {}, {2, 2});
    for (const auto& [total, leftEdge] : {std::pair(100, 0.5f), {151, 0.5f}, {152, 0.0f}}) {
        fire->setTotalParticles(total);
        tick(3);
        EXPECT_EQ(Director::getInstance()->getRenderer().getLastFrame().vertices.front().u, leftEdge) << total;
    }
}

TEST_F(PlistEmitter, TheCountFactorThinsOutButNeverOverfills) {
    fire->setLife(100);
    for (const auto& [factor, count] : {std::pair(1.0f, 151), {0.5f, 75}, {3.0f, 151}, {NAN, 0}}) {
        Emitter::setTotalParticleCountFactor(factor);
        runFor(1.1f);
        EXPECT_EQ(fire->getParticleCount(), count) << factor;
    }
    Emitter::setTotalParticleCountFactor(1);
    tick();
    EXPECT_EQ(fire->getParticleCount(), 151) << "the dropped ones are made up for at once";
}

TEST_F(PlistEmitter, PausedItSavesNothingUpAndHiddenItStops) {
    fire->pauseEmissions();
    runFor(0.5f);
    fire->resumeEmissions();
    tick(10);
    EXPECT_NEAR(fire->getParticleCount(), 25, 1);

    fire->setVisibleOnly(false);
    fire->setVisibleOnly(true);
    EXPECT_TRUE(fire->isActive());
    fire->setVisible(false);
    EXPECT_FALSE(fire->isActive());
    fire->setVisible(true);
    EXPECT_NEAR(fire->getParticleCount(), 25, 1) << "they die in the next update";
    tick();
    EXPECT_EQ(fire->getParticleCount(), 2);
}

TEST_F(PlistEmitter, IsListedOnStageAndReportsItsFileOnEveryExit) {
    std::vector<std::string> exits;
    Emitter* bare = Emitter::createWithTotalParticles(5);
    stage->addChild(bare);
    EXPECT_THAT(Emitter::getAllQuorvPlistParticleSystems(), ElementsAre(fire.get(), bare));
    for (Emitter* emitter : {fire.get(), bare}) {
        emitter->setCbOnExit([&](const std::string& file, auto*) { exits.push_back(file); });
        emitter->removeFromParent();
    }
    stage->addChild(fire);
    fire->setAutoRemoveOnFinish(true);
    tick(5);
    const WeakPtr<Emitter> watched = std::exchange(fire, nullptr);
    watched->stop();
    runFor(1.1f);
    EXPECT_EQ(watched, nullptr);
    EXPECT_THAT(exits, ElementsAre("fire.plist", "fire.plist"));
    EXPECT_TRUE(Emitter::getAllQuorvPlistParticleSystems().empty());
}

TEST_F(PlistEmitter, TheOpacityOptionFollowsTheParent) {
    EngineConfig::setParticleOpacity(true);
    fire->setOpacity(10);
    for (const int parentOpacity : {99, 100}) {
        fire->updateDisplayedOpacity(parentOpacity);
        EXPECT_EQ(fire->isBlendAdditive(), parentOpacity < 100);
    }
}

TEST_F(PlistEmitter, BothKindsFollowTracksAndTheRefreshOfTheirSheets) {
    fire->removeFromParent();
    const auto loadSheet = [&](int x) {
        auto* frames = SpriteFrameCache::getInstance();
        frames->removeSpriteFramesFromFile("fx.plist");
        addFile("fx.plist",
                "<plist><dict><key>frames</key><dict><key>spark.png</key><dict><key>rect</key><array><real>" +
                    std::to_string(x) +
                    "</real><real>0</real><real>10</real><real>10</real></array></dict></dict></dict></plist>");
        frames->addSpriteFramesWithFile("fx.plist", create<Texture>(100, 100));
    };
    const auto leftEdge = [] { return Director::getInstance()->getRenderer().getLastFrame().vertices.front().u; };

    for (const std::string kind : {"ParticleSystemQuad", "QuorvParticleSystem"}) {
        loadSheet(20);
        addScene("Fx.batchnimbrel", "<scene><timeline name='t'/><Node><" + kind +
                                        R"( name="it" frame="spark" totalParticles="300" duration="-1"
            emissionRate="100" life="9" blend="add" speed.t="0: 0 0; 1: 60 6"/></Node></scene>)");
        nimbrel::KIVReader reader(library);
        reader.setPlist({"fx.plist"}, {});
        root = reader.readNodeGraphFromFile("Fx.batchnimbrel");
        ASSERT_TRUE(root);
        stage->addChild(root);
        player().runAnimations("t");
        runFor(0.5f);
        EXPECT_NEAR(get<ParticleEmitter>("it").config().speed.value, 30, 1.5) << kind;
        EXPECT_FLOAT_EQ(leftEdge(), 0.2f) << kind;

        loadSheet(50);
        nimbrel::KIVBatchNodeManager::getInstance()->dispatchEvent("Fx.batchnimbrel");
        tick();
        EXPECT_FLOAT_EQ(leftEdge(), 0.5f) << kind;
        root->removeFromParent();
    }
}

TEST_F(PlistEmitter, TheOlderReaderMakesItToo) {
    addScene("Old.sbxi", "<Node><QuorvParticleSystem name='it' tag='7' totalParticles='20' frame='dot'/></Node>");
    root = nimbrel::SBXReader(nimbrel::SBXReader::newDefaultNodeLoaderLibrary()).readNodeGraphFromFile("Old");
    EXPECT_EQ(get<Emitter>("it").getDescription(), "<QuorvPlistParticleSystemQuad | Tag = 7, Total Particles = 20>");
    EXPECT_EQ(dynamic_cast<ParticleSystem*>(&get("it")), nullptr);
}

TEST_F(PlistEmitter, ABatchNodeDrawsItsEmittersInOneCallAndInItsOwnSpace) {
    const auto lastFrame = [] { return Director::getInstance()->getRenderer().getLastFrame(); };
    const auto meanX = [&] {
        float sum = 0;
        for (const Vertex& vertex : lastFrame().vertices)
            sum += vertex.x;
        return sum / float(lastFrame().vertices.size());
    };
    addPicture("other.png", 4, 4);
    Texture* shared = TextureCache::getInstance()->addImage("other.png");
    RefPtr<ParticleBatchNode> batch = ParticleBatchNode::create(shared);
    batch->setPositionX(100);
    stage->addChild(batch);
    auto* second = Emitter::create("fire.plist");
    batch->addChild(second);
    for (Emitter* emitter : {fire.get(), second}) {
        emitter->config().speed = {};
        emitter->config().gravity = {};
        emitter->config().radialAccel = {};
        emitter->setPositionType(ParticleEmitter::PositionType::Grouped);
        emitter->setPositionX(50);
        emitter->setScale(3);
        emitter->setBatchNode(batch);
    }
    tick(10);
    EXPECT_EQ(lastFrame().calls.size(), 1u);
    EXPECT_EQ(lastFrame().calls.at(0).texture, shared);
    EXPECT_EQ(lastFrame().vertices.size(), 4u * (fire->getParticleCount() + second->getParticleCount()));
    EXPECT_NEAR(meanX(), 150, 1);
    const RefPtr<Emitter> bare = Emitter::createWithTotalParticles(1);
    bare->setBatchNode(batch);
    ASSERT_TRUE(bare->initWithDictionary({{"textureFileName", "dot.png"}}));
    EXPECT_EQ(bare->getTexture(), nullptr) << "the batch node's is enough";

    second->removeFromParent();
    fire->setBatchNode(nullptr);
    EXPECT_EQ(fire->getTexture(), shared);
    tick();
    EXPECT_NEAR(meanX(), 50, 1) << "it draws itself again";
    fire->setBatchNode(batch);
    batch->removeFromParent();
    batch.reset();
    tick();
    EXPECT_EQ(fire->getBatchNode(), nullptr);
    EXPECT_EQ(lastFrame().calls.size(), 1u);
}

TEST_F(PlistEmitter, WithoutADurationItEndsAfterItsFirstUpdate) {
    fire->config().duration = 0;
    fire->start();
    tick(2);
    EXPECT_FALSE(fire->isActive());
    const int emitted = fire->getParticleCount();
    tick(10);
    EXPECT_EQ(fire->getParticleCount(), emitted);
}

TEST_F(PlistEmitter, DamagedFilesRunOrAreNamedInTheLog) {
    Random random(2);
    int emitting = 0;
    const int runs = longRun(150, 3000);
    for (int run = 0; run < runs; ++run) {
        const LogCapture log;
        const std::string good = plistOf(run % 2);
        addFile("bad.plist", run % 3 ? withWildNumbers(good, random) : damaged(good, random));
        stage->removeAllChildren();
        if (Emitter* emitter = Emitter::create("bad.plist")) {
            stage->addChild(emitter);
            tick(3);
            emitting += emitter->getParticleCount() > 0;
        } else {
            ASSERT_GT(log.countOf("bad.plist"), 0);
        }
    }
    EXPECT_GT(emitting, runs / 4);
}

TEST_F(PlistEmitter, ExtremeSettingsInScenesAreSurvived) {
    fire->removeFromParent();
    show("<Node><QuorvParticleSystem name='it' frame='dot' totalParticles='2000000000' emitterMode='radius'/></Node>");
    auto& emitter = get<Emitter>("it");
    EXPECT_EQ(emitter.getTotalParticles(), Emitter::kMaxTotalParticles);
    emitter.setTotalParticles(50);
    EmitterConfig& config = emitter.config();
    float* const settings[] = {&config.emissionRate,    &config.duration,          &config.life.value,
                               &config.startSize.value, &config.startRadius.value, &config.angle.variance,
                               &config.endColor.value.a};
    const float extremes[] = {0, -1, 1, 50, 1e38f, -1e38f, 1e-38f, INFINITY, NAN};
    Random random(3);
    for (int run = longRun(500, 20'000); run > 0; --run) {
        *settings[random.below(std::size(settings))] = extremes[random.below(std::size(extremes))];
        emitter.setEmitFirstFrameEnabled(run % 3 == 0);
        if (run % 5 == 0)
            emitter.start();
        tick();
        ASSERT_TRUE(emitter.getParticleCount() >= 0 && emitter.getParticleCount() <= 50);
    }
}

} // namespace
