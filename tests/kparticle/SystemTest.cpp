#include "nimbrel/timeline/KIVAnimationManager.h"
#include "tests/support/kparticle/Effect.h"

#include <gmock/gmock.h>

using namespace KKP;
using support::isNear;

namespace {

/// Frames and rates are powers of two, so that no count hangs on rounding.
struct System : support::Effect, testing::Test {
    static constexpr float kFrame = 1.0f / 64;

    size_t countOf(std::string_view name) const { return system(name).GetParticleCount(); }
};

TEST_F(System, ALongFrameIsCutIntoEqualStepsAfterTheDelay) {
    const auto& set =
        play("delay='0.125' pace='2'", "<emit bursts='0: 1'/> <start life='9' gravity='4096'/> <shape type='point'/>")
            .GetParticles();
    step(kFrame, 4);
    EXPECT_EQ(set.array_size(), 0u);
    // 1/32 s is too long for one step. The first of two gives birth, the second moves.
    step(kFrame);
    EXPECT_TRUE(isNear(set.position[0], {0, -1, 0}));
    step(kFrame);
    EXPECT_TRUE(isNear(set.position[0], {0, -6, 0}));
}

TEST_F(System, PrewarmingSkipsTheDelay) {
    play("delay='1' Prewarm='true'", "<emit rate='64'/>");
    step(kFrame, 3);
    EXPECT_EQ(countOf("it"), 3u);
}

TEST_F(System, TheScalingModeSaysWhoseScaleCounts) {
    for (const auto& [mode, speed] : {std::pair{0, 6.0f}, {1, 2.0f}, {2, 1.0f}}) {
        KParticleSystem& it = play("scale='2' ScalingMode='" + std::to_string(mode) + "'",
                                   "<emit bursts='0: 1'/> <start life='9'/> <velocity x='1'/>");
        root->setScale(3);
        step(kFrame, 2);
        EXPECT_TRUE(isNear(it.GetParticles().totalVelocity(0), {speed, 0, 0})) << mode;
    }
}

TEST_F(System, NoSettingLeavesAParticleWithoutAPlace) {
    const std::string sub =
        R"(<KParticleSystem name="sub"> <subEmitter on="death" inherit="size"/> <emit bursts="0: 1"/>
        </KParticleSystem>)";
    for (const std::string& settings :
         {"<shape type='sphere' thickness='3'/>" + sub, "<shape type='hemisphere' thickness='3'/>" + sub,
          "<shape type='sphere'/> <draw scale='0'/>" + sub}) {
        play("frame='dot'", "<emit rate='640'/> <start life='0.1' speed='1'/>" + settings);
        step(kFrame, 20);
        ASSERT_GT(quads().size(), 50u);
        for (const engine::Quad& quad : quads())
            ASSERT_TRUE(std::isfinite(quad.topLeft.x + quad.bottomRight.y)) << settings;
    }
}

TEST_F(System, ACycleThatDoesNotLoopRunsOutAndCanBePlayedAgain) {
    KParticleSystem& it = play("length='0.5' loop='false' most='20'", "<emit rate='64'/> <start life='1'/>");
    step(kFrame, 10);
    EXPECT_EQ(it.GetParticleCount(), 10u);
    step(kFrame, 40);
    EXPECT_EQ(std::pair(it.GetParticleCount(), it.IsPlaying()), std::pair(size_t{20}, true));
    step(kFrame, 40);
    EXPECT_EQ(std::tuple(it.GetParticleCount(), it.IsPlaying(), it.isRegistered()), std::tuple(0u, false, false));

    it.Play();
    step(kFrame, 3);
    EXPECT_EQ(it.GetParticleCount(), 3u);
    it.Cull();
    it.Play();
    EXPECT_EQ(std::pair(it.GetParticleCount(), it.isRegistered()), std::pair(size_t{0}, false));
}

TEST_F(System, AMovingEmitterSpreadsItsParticlesEvenlyAlongItsWay) {
    for (const std::string emission : {"rate='128'", "over='distance' rate='0.1'"}) {
        KParticleSystem& it = play("space='world'", "<emit " + emission + "/> <shape type='point'/>");
        it.setPosition(40, 0);
        step(2 * kFrame);
        std::vector<float> places;
        for (const Vec3 position : it.GetParticles().position)
            places.push_back(position.x);
        EXPECT_THAT(places, testing::UnorderedPointwise(testing::FloatNear(1e-3f), {10, 20, 30, 40})) << emission;

        it.Stop();
        it.setPosition(80, 0);
        step(kFrame);
        EXPECT_EQ(it.GetParticleCount(), 4u) << emission;
    }

    KParticleSystem& it = play("space='world'", "<emit bursts='0: 1'/> <start inheritVelocity='0.5'/>");
    it.setPosition(1, 0);
    step(kFrame);
    EXPECT_TRUE(isNear(it.GetParticles().velocity[0], {32, 0, 0}));
}

TEST_F(System, TimelineEventsReachTheWholeGroupButNotPastOtherNodes) {
    show(R"(<scene> <timeline name="go"/> <Node>
        <KParticleSystem name="top" autoplay="false"> <emit rate="64"/>
            <KParticleSystem name="child" autoplay="false" event.go="0.25: play; 0.5: pause; 0.75: resume; 1: clear">
                <emit rate="64"/> </KParticleSystem>
            <Node> <KParticleSystem name="apart" autoplay="false"> <emit rate="64"/> </KParticleSystem> </Node>
        </KParticleSystem> </Node> </scene>)");
    step(0);
    player().runAnimations("go");
    for (const auto& [frames, count] : {std::pair{12, 0}, {24, 16}, {10, 16}, {14, 28}, {8, 4}}) {
        step(kFrame, frames);
        EXPECT_NEAR(countOf("top"), count, 1);
        EXPECT_EQ(std::pair(countOf("child"), countOf("apart")), std::pair(countOf("top"), size_t{0}));
    }
    system("child").StopAndClearGroup();
    EXPECT_FALSE(system("top").isRegistered());
}

TEST_F(System, ManySystemsGoOnWhileOthersLeaveTheStageOrDie) {
    show("<Node><KParticleSystem for='i in 0..39' name='s{i}'> <emit rate='64'/> </KParticleSystem></Node>");
    step(0);
    step(kFrame);
    const engine::RefPtr<KParticleSystem> away = &system("s3");
    for (const char* name : {"s3", "s39", "s0"})
        system(name).removeFromParent();
    step(kFrame);
    for (engine::Node* child : root->getChildren())
        EXPECT_EQ(dynamic_cast<KParticleSystem&>(*child).GetParticleCount(), 2u);
    EXPECT_EQ(away->GetParticleCount(), 1u);
    root->addChild(away);
    step(kFrame);
    EXPECT_EQ(away->GetParticleCount(), 2u);
}

TEST_F(System, ADeathBurstsWhereTheParticleWasAlsoAfterTheGroupHasMoved) {
    KParticleSystem& parent = play("", R"(<emit bursts="0: 1"/> <start life="0.12" color="#f80" size="3"/>
        <shape type="point"/> <velocity x="64"/> <overLife size="2"/>
        <KParticleSystem name="sub" at="100 0" autoplay="false">
            <subEmitter on="death" inherit="color size"/> <emit rate="500" bursts="0: 5"/> <start size="2" speed="10"/>
            <shape type="point"/>
        </KParticleSystem>)");
    step(kFrame, 4);
    parent.setPosition(0, 300);
    step(kFrame, 4);
    EXPECT_EQ(countOf("sub"), 0u);
    step(kFrame);
    ASSERT_EQ(countOf("sub"), 5u);
    const ParticleSystemParticle spark = system("sub").GetParticles().get(4);
    EXPECT_TRUE(isNear(spark.position, {7 - 100, 0, 0}));
    EXPECT_TRUE(isNear(spark.velocity, {10, 0, 0}));
    EXPECT_EQ(std::pair(spark.color, spark.size), std::pair(Color4B{255, 136, 0, 255}, 12.0f));

    system("sub").Play();
    step(kFrame, 70);
    EXPECT_EQ(std::pair(countOf("sub"), system("sub").isRegistered()), std::pair(size_t{0}, false));
}

TEST_F(System, BirthSubEmittersEmitWithinTheirOwnCycleAndOnlyTwoKeepFractions) {
    play("", R"(<emit bursts="0: 2"/> <start life="9"/>
        <KParticleSystem name="a" delay="0.25" length="0.5" loop="false"> <subEmitter/> <emit rate="16"/> </KParticleSystem>
        <KParticleSystem name="hidden" visible="false" autoplay="false"> <subEmitter/> <emit rate="64"/> </KParticleSystem>
        <KParticleSystem name="b"> <subEmitter/> <emit rate="16"/> </KParticleSystem>
        <KParticleSystem name="c"> <subEmitter/> <emit rate="16" bursts="0.1: 3"/> </KParticleSystem>)");
    step(kFrame, 17);
    EXPECT_EQ(countOf("a"), 0u);
    step(kFrame, 5);
    EXPECT_LT(system("a").GetParticles().remainingLifetime[0], 1);
    step(kFrame, 43);
    EXPECT_EQ(std::tuple(countOf("a"), countOf("hidden"), countOf("b"), countOf("c")), std::tuple(16u, 0u, 32u, 6u));
}

TEST_F(System, ASubEmitterRemovedAfterAFrameWithoutTimeIsNotUsedAgain) {
    play("", "<emit rate='640'/> <start life='0.02'/> <KParticleSystem name='sub'> <subEmitter on='death'/>"
             "<emit bursts='0: 1'/> </KParticleSystem>");
    step(kFrame, 4);
    EXPECT_GT(countOf("sub"), 0u);
    step(0);
    system("sub").removeFromParent();
    step(kFrame, 4);
}

TEST_F(System, AnIdleSubEmitterKeepsNoChildOfItsOwnInMind) {
    play("", R"(<emit bursts="0: 1"/> <start life="0.01"/>
        <KParticleSystem name="sub"> <subEmitter on="death"/> <emit bursts="0: 1"/>
            <KParticleSystem name="trail"> <subEmitter/> <emit rate="64"/> </KParticleSystem> </KParticleSystem>)");
    system("trail").removeFromParent();
    step(kFrame, 2);
    EXPECT_EQ(countOf("sub"), 1u);
}

TEST_F(System, ASubEmitterInheritsRotationLifeAndTheTimeOnItsCurves) {
    play("", R"(<emit bursts="0: 1"/> <start life="2" rotation="30"/>
        <KParticleSystem name="sub"> <subEmitter inherit="rotation life duration"/> <emit bursts="0.26: 1"/>
            <start life="2" rotation="5" size="0: 0; 1: 8"/> </KParticleSystem>)");
    step(kFrame, 18);
    ASSERT_EQ(countOf("sub"), 1u);
    const ParticleSystemParticle born = system("sub").GetParticles().get(0);
    EXPECT_TRUE(isNear({born.rotation, born.startLifetime, born.size}, {35, 2 * (2 - 17 * kFrame), 2}));
}

TEST_F(System, DeferredSubEmissionsWaitForTheThirdPhaseAndCatchUp) {
    KParticleSystem& parent = play("", R"(<emit bursts="0: 3"/> <start life="0.01"/>
        <KParticleSystem name="sub"> <subEmitter on="death"/> <emit bursts="0: 1"/> </KParticleSystem>)");
    step(kFrame);
    parent.Update0(kFrame);
    parent.getState().deferSubEmission = true;
    parent.getState().subEmitterCommands.capacity = 2;
    for (int i = 0; i < 3; ++i)
        parent.Update1(kFrame);
    EXPECT_EQ(countOf("sub"), 0u);
    parent.Update2();
    ASSERT_EQ(countOf("sub"), 2u);
    EXPECT_EQ(system("sub").GetParticles().remainingLifetime[0], 1 - 2 * kFrame);
}

TEST_F(System, TheProceduralModeArrivesWhereTheStepsDo) {
    for (const std::string keys : {"0: 0; 0.4: 30; 1: 10", "0: 0; 0.2: 30; 0.5: -20; 1: 10"}) {
        const std::string modules = "<emit rate='8'/> <start life='0.7' speed='20' gravity='30'/> <shape type='point'/>"
                                    "<velocity x='" +
                                    keys + "'/> <force z='" + keys + "'/> <overLife spin='" + keys + "'/>";
        std::vector<ParticleSystemParticle> results[2];
        for (const bool procedural : {false, true}) {
            KParticleSystem& it = play("", modules);
            for (int i = 0; i < 1000; ++i) {
                it.Update0(kFrame / 16);
                it.Update1(kFrame / 16, false, procedural);
                it.Update2();
            }
            results[procedural].resize(it.GetParticleCount());
            it.GetParticles().CopyToArrayAOS(results[procedural]);
            std::ranges::sort(results[procedural], {}, &ParticleSystemParticle::remainingLifetime);
        }
        ASSERT_EQ(std::pair(results[0].size(), results[1].size()), std::pair(size_t{5}, size_t{5}));
        for (size_t i = 0; i < 5; ++i) {
            EXPECT_TRUE(isNear(results[1][i].position, results[0][i].position, 0.05f));
            EXPECT_TRUE(isNear(results[1][i].totalVelocity(), results[0][i].totalVelocity(), 0.5f));
            EXPECT_NEAR(results[1][i].rotation, results[0][i].rotation, 0.05f);
        }
    }
}

TEST_F(System, BoundsAreEstimatedFromTheSettingsUnlessThatIsRuledOut) {
    KParticleSystem& it = play("", R"(<emit rate="640"/> <start life="2" speed="5" gravity="10"/>
        <shape type="box" x="2" y="4" z="6"/> <velocity x="3"/> <force y="-1"/>)");
    step(kFrame);
    EXPECT_TRUE(isNear(it.getState().bounds.min, {-1, -4, -3}));
    EXPECT_TRUE(isNear(it.getState().bounds.max, {7, 2, 13}));

    it.getState().proceduralInvalid = true;
    step(kFrame);
    const auto& places = it.GetParticles().position;
    EXPECT_EQ(it.getState().bounds.max.y, std::ranges::max(places, {}, &Vec3::y).y);
    it.Clear();
    EXPECT_EQ(it.getState().bounds.max, Vec3{});
}

} // namespace
