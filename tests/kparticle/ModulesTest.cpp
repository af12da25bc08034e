/*
 * Runs each particle module on real systems and compares particles or drawn quads with known
 * numbers. Most tests place a single particle with a fixed seed in a system that emits nothing,
 * advance one step, and read the result at half of its life. Others let a seeded system emit by
 * itself, or call emission, force and buffer functions directly. The scene texts are short, so
 * what they leave out stays at its default.
 */
#include "engine/render/SpriteFrameCache.h"
#include "kparticle/drawing/ParticleSystemRenderer.h"
#include "kparticle/modules/ExternalForcesModule.h"
#include "tests/support/kparticle/Effect.h"

#include <gmock/gmock.h>

using namespace KKP;
using support::isNear;

// The expected random numbers were worked out apart from this code. Stored seeds rely on them.
namespace {

// Fixture shared by the tests below; the order of the steps matters, since a particle's age
// decides what the curves give.
struct Modules : support::Effect, testing::Test {
    static constexpr float kStep = 0.02f;

    /// A silent system with one particle of size 10 that will be half way through its life after a step.
    ParticleSystemParticles& withOneParticle(const std::string& modules, Vec3 velocity = {},
                                             const std::string& attributes = "frame='dot'") {
        ParticleSystemParticles& set = play(attributes, "<emit/>" + modules).GetParticles();
        // The remaining life is one step more than 1, so that after the step exactly 1 of 2 is
        // left and curves are read at 0.5. The fixed seed settles the weight of each random range.
        set.AddParticle({.velocity = velocity,
                         .size = 10,
                         .color = kWhite,
                         .randomSeed = 1234,
                         .remainingLifetime = 1 + kStep,
                         .startLifetime = 2});
        step(kStep);
        return set;
    }
};

// Lifetime, size, rotation and colour share one weight, 0.6763434: 1 + 2 * 0.676 = 2.353 for the
// lifetime, and 6.763 doubled by the draw scale for the size. The speed has a weight of its own,
// 0.5046628.
TEST_F(Modules, ASeedGivesTheKnownStartValues) {
    const auto& set = play("seed='42'", R"(<emit bursts="0: 2"/> <shape type="point"/> <draw scale="2"/>
        <start life="1 ~ 3" size="0 ~ 10" rotation="0 ~ 100" speed="0 ~ 100" color="#0000 ~ #ffff"/>)")
                          .GetParticles();
    step(kStep);
    const ParticleSystemParticle second = set.get(1);
    EXPECT_EQ(second.randomSeed, 2620808347u);
    EXPECT_TRUE(isNear({second.startLifetime, second.size, second.rotation}, {2.35269f, 13.52687f, 67.63434f}));
    EXPECT_EQ(second.color, (Color4B{172, 172, 172, 172}));
    EXPECT_TRUE(isNear(second.velocity, {0, 0, 50.46628f}));
}

TEST_F(Modules, WithoutASeedEachSystemTakesTheNextTwo) {
    play("", "");
    // A reset sets the counter to 4920, so one system without a seed has used two numbers.
    EXPECT_EQ(GetGlobalRandomSeed(), 4922u);
    ResetGlobalRandomSeed();
    EXPECT_EQ(GetGlobalRandomSeed(), 4920u);
}

TEST_F(Modules, EachShapeDrawsItsNumbersInTheKnownOrder) {
    const struct {
        std::string shape;
        // The half shapes draw the same numbers as the full ones and only turn a negative z round,
        // so -3.5269 becomes 3.5269 and the already positive 3.5571 stays. A change in the number
        // or order of the draws shifts these values.
        Vec3 position, direction;
    } secondParticles[] = {
        {"type='sphere'", {-4.8729f, 6.0800f, 3.5571f}, {-0.5689f, 0.7098f, 0.4153f}},
        {"type='sphereSurface'", {-8.3295f, -4.2638f, -3.5269f}, {-0.8330f, -0.4264f, -0.3527f}},
        {"type='hemisphere'", {-4.8729f, 6.0800f, 3.5571f}, {-0.5689f, 0.7098f, 0.4153f}},
        {"type='hemisphereSurface'", {-8.3295f, -4.2638f, 3.5269f}, {-0.8330f, -0.4264f, 0.3527f}},
        {"type='cone'", {-5.8913f, -3.0157f, 0}, {-0.3177f, -0.1626f, 0.9341f}},
        {"type='coneRim'", {-8.6942f, -4.9407f, 0}, {-0.4347f, -0.2470f, 0.8660f}},
        {"type='coneVolume'", {-3.4700f, -12.7312f, 11.6968f}, {-0.1089f, -0.3994f, 0.9103f}},
        {"type='coneSurface'", {-6.3606f, 12.7483f, 7.3560f}, {-0.2232f, 0.4474f, 0.8660f}},
        {"type='box'", {0.1506f, 0.8306f, -0.8548f}, kUnitZ},
        {"type='circle'", {-4.7973f, 7.7548f, 0}, {-0.5261f, 0.8504f, 0}},
        {"type='point'", {}, kUnitZ},
        {"type='cone' randomDirection='true'", {-5.3397f, 6.6625f, 0}, {-0.3732f, 0.1181f, 0.9202f}},
        {"type='coneSurface' randomDirection='true'", {-4.3192f, -15.8466f, 11.1279f}, {-0.9592f, -0.2655f, -0.0976f}},
        {"type='circle' spread='0.25'", {-1.4869f, 8.7785f, 0}, {-0.1670f, 0.9860f, 0}},
    };
    for (const auto& [shape, position, direction] : secondParticles) {
        // Every shape gets all the parameters and uses those that concern it. The speed of 1 makes
        // the velocity equal to the direction.
        const auto& set = play("seed='42'", "<emit bursts='0: 2'/> <start speed='1'/> <shape " + shape +
                                                " radius='10' thickness='0.5' angle='30' length='20' arc='180'"
                                                " x='2' y='4' z='6'/>")
                              .GetParticles();
        step(kStep);
        EXPECT_TRUE(isNear(set.position[1], position)) << shape;
        EXPECT_TRUE(isNear(set.velocity[1], direction)) << shape;
    }
}

TEST_F(Modules, EmissionCarriesFractionsAndFiresBurstsAcrossTheEndOfTheCycle) {
    ParticleSystemEmissionData data{.burstTimes{0, 0.5f, 0.95f}, .burstCounts{100, 200, 400}, .burstCount = 3};
    data.rate.scalar = 10;
    // Keeps the fraction of a particle left over from one call to the next, so it must be the same
    // object throughout the loop.
    ParticleSystemEmissionState state;
    std::vector<size_t> totals;
    // At rate 10 the first range gives 2.5 particles and the burst of 100, so 102 with 0.5 carried
    // over; the second gives 200 + 2.5 + 0.5 = 203. The last range runs over the end of the cycle
    // for 0.375, so it fires the bursts at 0.95 and 0 and adds 3.75 + 0.5, rounded down: 504.
    for (const auto [from, to] : {Vec2(0, 0.25f), {0.25f, 0.5f}, {0.5f, 0.75f}, {0.75f, 0.125f}})
        totals.push_back(EmissionModule::Emit({}, state, data, {}, {from, to, 0.25f, 1}).total);
    EXPECT_THAT(totals, testing::ElementsAre(102, 203, 202, 504));

    data.type = EmissionType::Distance;
    // Clears the carried fraction, which would otherwise add to the next count.
    state = {};
    // The velocity is divided by the scale, and a scale of 0 leaves its part as it is: (3, 0, 4)
    // has length 5. In 0.25 that covers 1.25 units, which at 10 a unit makes 12.5, rounded down.
    // Bursts do not count in this mode.
    EXPECT_EQ(EmissionModule::Emit({.globalScale{2, 1, 0}}, state, data, {6, 0, 4}, {0, 0.25f, 0.25f, 1}).total, 12u);
}

// Each case gives the module text, the velocity before, the total velocity after one step and, if
// needed, the system's own attributes. Results are in the system's space, so with rotation 90
// gravity pulls along x.
TEST_F(Modules, ChangeTheVelocityByTheParticlesOwnWeights) {
    // The less obvious numbers: with dampen 0.5, the 10 above the limit shrink by 0.5 to the power
    // of 0.02 * 30, leaving 6.598. Drag by speed takes 10 * 3² * 0.02 = 1.8 from 3. Drag by size
    // uses the area of a circle of diameter 10, so it takes 78.54 * 0.02 = 1.571. Drag of 1000
    // would take more than there is and stops at 0 instead of reversing.
    const struct {
        std::string module;
        Vec3 before, after;
        std::string attributes = "";
    } cases[] = {
        {"<start gravity='100'/>", {}, {0, -4, 0}, "scale='2'"},
        {"<start gravity='100'/>", {}, {2, 0, 0}, "rotation='90'"},
        {"<velocity x='0 ~ 1' y='0 ~ 1' z='0 ~ 1'/>", {}, {0.77395f, 0.78940f, 0.25769f}},
        {"<velocity x='0 ~ 1' y='5'/>", {1, 0, 0}, {1.77395f, 5, 0}},
        {"<velocity x='0: 0; 0.1: 4; 0.2: 6; 1: 6' y='5'/>", {}, {6, 5, 0}},
        {"<velocity y='1' space='world'/>", {}, {-1, 0, 0}, "rotation='90'"},
        {"<velocity y='1'/>", {}, {3, 0, 0}, "rotation='90' space='world' scale='3'"},
        {"<force x='0 ~ 50' y='0 ~ 50' z='0 ~ 50'/>", {}, {0.68748f, 0.97989f, 0.81828f}},
        {"<force x='0 ~ 50' y='0 ~ 50' z='0 ~ 50' flutter='true'/>", {}, {0.58414f, 0.58408f, 0.67361f}},
        {"<limit speed='0 ~ 10'/>", {0, -30, 40}, {0, -1.81725f, 2.42301f}},
        {"<limit speed='10' dampen='0.5'/>", {20, 0, 0}, {16.59754f, 0, 0}},
        {"<limit speed='10'/> <velocity x='30'/>", {}, {10, 0, 0}},
        {"<limit x='0 ~ 10' y='0 ~ 10'/>", {-50, 50, 50}, {-3.02876f, 7.20986f, 50}},
        {"<limit x='1' space='world'/> <velocity x='5'/>", {0, 9, 0}, {5, 1, 0}, "rotation='90'"},
        {"<limit drag='0 ~ 50'/>", {3, 0, 0}, {2.38436f, 0, 0}},
        {"<limit drag='10' dragBySpeed='true'/>", {3, 0, 0}, {1.2f, 0, 0}},
        {"<limit drag='1' dragBySize='true'/>", {3, 0, 0}, {1.42920f, 0, 0}},
        {"<limit drag='1000'/>", {3, 0, 0}, {}},
    };
    for (const auto& [module, before, after, attributes] : cases) {
        const auto& set = withOneParticle(module, before, attributes);
        // Checks the particle's own velocity and the part added by modules together, since some
        // modules change the one and some the other.
        EXPECT_TRUE(isNear(set.totalVelocity(0), after)) << module;
        // The particle started at the origin, so its position shows that it was moved by the
        // velocity after the modules and not before them.
        EXPECT_TRUE(isNear(set.position[0], after * kStep)) << module;
    }
}

TEST_F(Modules, SpinAddsUpFromAgeAndSpeed) {
    // The particle's speed is 3. In the range 2 to 4 that is half way, so 50 joins the 90 of the
    // age curve. The range 1 to 1 has no width, yet a speed above it must still give the upper
    // end.
    const std::pair<std::string, float> cases[] = {
        {"<overLife spin='0 ~ 100'/>", 27.20268f},
        {"<bySpeed range='0 1' spin='0 ~ 100'/>", 9.77854f},
        {"<overLife spin='90'/> <bySpeed range='2 4' spin='0: 0; 1: 100'/>", 140},
        {"<bySpeed range='1 1' spin='0: 0; 1: 100'/>", 100},
    };
    for (const auto& [modules, spin] : cases) {
        const auto& set = withOneParticle(modules, {3, 0, 0});
        step(kStep);
        // One step was already made by the helper, so two steps of rotation have added up: a spin
        // of 140 gives 5.6.
        EXPECT_NEAR(set.rotation[0], 2 * kStep * spin, 1e-3) << modules;
    }
}

// Age and speed factors multiply: size 10 * 2 * 0.25 = 5, and yellow times cyan leaves green. A
// negative size is drawn as 0. Colour is multiplied by its alpha for drawing, so 200 at alpha 128
// becomes 100.
TEST_F(Modules, SizeAndColourChangeTheQuadButNotTheParticle) {
    const struct {
        std::string modules;
        float size;
        Color4B color;
    } cases[] = {
        {"<overLife size='0: 1; 1: 0' color='0: #fff; 1: #f00'/>", 5, {255, 127, 127, 255}},
        {"<overLife size='0 ~ 1' color='#000 ~ #fff'/>", 2.56230f, {33, 33, 33, 255}},
        {"<bySpeed range='0 1' size='0 ~ 1' color='0: #000; 1: #000 ~ 0: #000; 1: #fff'/>",
         8.50607f,
         {202, 202, 202, 255}},
        {"<overLife size='2' color='#ff0'/> <bySpeed range='2 6' size='0: 0; 1: 1' color='#0ff'/>",
         5,
         {0, 255, 0, 255}},
        {"<overLife size='-2' color='#c8c8c880'/>", 0, {100, 100, 100, 128}},
    };
    for (const auto& [modules, size, color] : cases) {
        const auto& set = withOneParticle(modules, {3, 0, 0});
        const engine::Quad quad = quads().at(0);
        EXPECT_NEAR(quad.topRight.x - quad.topLeft.x, size, 1e-3) << modules;
        EXPECT_EQ(quad.bottomRight.color, color) << modules;
        // The stored values must stay as they were, or the factors would pile up with every frame.
        EXPECT_EQ(std::pair(set.size[0], set.color[0]), std::pair(10.0f, kWhite));
    }
}

TEST_F(Modules, TheSheetPicksATileOrAFrame) {
    // The expected corner is the tile's upper left in texture coordinates. For 16 tiles and
    // progress 0.6 it is tile 9, so column 1 of row 2: (0.25, 0.5). Four cycles turn 0.3 into 1.2,
    // of which 0.2 picks tile 3. Zero or negative tile counts act as a single tile.
    const std::pair<std::string, Vec2> tiles[] = {
        {"across='4' down='4' progress='0: 0.1; 1: 1.1'", {0.25f, 0.5f}},
        {"across='4' down='4' progress='0.3' cycles='4'", {0.75f, 0}},
        {"across='10' progress='0 ~ 1'", {0.3f, 0}},
        {"across='4' down='25' row='5' progress='0.6'", {0.5f, 0.2f}},
        {"across='4' down='10' randomRow='true' progress='0.6'", {0.5f, 0.4f}},
        {"across='0' down='-1'", {0, 0}},
    };
    for (const auto& [sheet, corner] : tiles) {
        withOneParticle("<sheet " + sheet + "/>");
        EXPECT_LT(Vec2(quads().at(0).topLeft.u, quads().at(0).topLeft.v).distance(corner), 1e-5f) << sheet;
    }

    auto* frames = engine::SpriteFrameCache::getInstance();
    engine::Texture* page = frames->getSpriteFrameByName("dot.png")->getTexture();
    // Number 2 is left out on purpose: a gap in the numbering must be passed over rather than end
    // the search.
    for (const int number : {1, 3})
        frames->addSpriteFrame(engine::create<engine::SpriteFrame>(page, engine::Rect(number * 4, 0, 4, 2)),
                               "f" + std::to_string(number) + ".png");
    withOneParticle("<sheet prefix='f' first='1' last='3' progress='0.6'/>", {}, "frame='f1'");
    // Of the two frames found, 0.6 picks the second, f3, at 12 of 16 pixels. The frame is twice as
    // wide as high, so size 10 gives a height of 5 and a top edge at 2.5.
    EXPECT_EQ(std::pair(quads().at(0).topLeft.u, quads().at(0).topLeft.y), std::pair(0.75f, 2.5f));
    // Moving the end to 2 shuts out f3, so the frame list must be built again for the next step to
    // draw f1.
    system("it").setUVModuleFrameEndIndex(2);
    step(kStep);
    EXPECT_EQ(quads().at(0).topLeft.u, 0.25f);
}

TEST_F(Modules, FreeForcesPullAndPush) {
    ParticleSystemParticles& set = withOneParticle("");
    // Pulls toward the centre and fades with the square of the distance: 2 * 0.1 * (1 - 0.5²) =
    // 0.15. The second centre is 2 away, beyond the radius of 1, and adds nothing.
    ApplyRadialForce(set, 0, 1, {0.5f, 0, 0}, 1, 2, 0.1f);
    ApplyRadialForce(set, 0, 1, {0, 0, 2}, 1, 2, 0.1f);
    ApplyDirectionalForce(set, 0, 1, kUnitY, 3, 0.1f);
    EXPECT_TRUE(isNear(set.velocity[0], {0.15f, 0.3f, 0}));
}

TEST_F(Modules, SystemsCombineInWorldSpaceInACallersBuffer) {
    withOneParticle("<overLife size='2'/>", {50, 0, 0}, "at='100 0' rotation='90'");
    // Room for exactly two particles, owned by the test and lent to the particle set below.
    std::array<float, ParticleSystemParticles::GetParticleSize() / sizeof(float) * 2> buffer{};
    ParticleSystemParticles both;
    both.SetUsesRotationalSpeed();
    both.array_assign_external(buffer.data(), 2);
    ParticleSystemParticlesTempData looks;
    looks.color.resize(2);
    looks.size.resize(2);
    // Starts at 1 so that slot 0 stays free, as if another system had filled it. The total counts
    // on from there and must match the size of the buffer.
    size_t offset = 1, total = offset;
    ParticleSystemRenderer::CalculateTotalParticleCount(total, system("it"));
    EXPECT_EQ(total, both.array_size());
    ParticleSystemRenderer::CombineParticleBuffersRec(offset, both, looks, system("it"));
    EXPECT_EQ(std::pair(offset, looks.size[1]), std::pair(size_t{2}, 20.0f));
    // Positions lie at the start of the buffer, three floats each, so the second particle's begins
    // at float 3. Its local (1, 0, 0) turns clockwise to (0, -1, 0) and shifts by 100.
    EXPECT_TRUE(isNear({buffer[3], buffer[4], buffer[5]}, {100, -1, 0}));

    // Compares bit patterns, because a float comparison would treat NaN as different from itself.
    const auto before = std::bit_cast<std::array<uint32_t, buffer.size()>>(buffer);
    // A third particle does not fit the lent memory, so the set has to move to storage of its own.
    // The swap after it must then leave the caller's buffer untouched.
    both.AddParticle({.position{1, 2, 3}});
    both.element_swap(1, 2);
    EXPECT_EQ(std::bit_cast<std::decay_t<decltype(before)>>(buffer), before);
    // After the swap the combined particle is at index 2, its velocity turned into world space.
    EXPECT_TRUE(isNear(both.velocity[2], {0, -50, 0}));

    ParticleSystemParticles moved, halfWay;
    moved.array_assign(both);
    // Index 1 now holds the particle added at (1, 2, 3). The half-way result shows that changing
    // the copy did not change the set it was taken from.
    moved.position[1] = {3, 4, 5};
    ParticleSystemParticles::array_lerp(halfWay, both, moved, 0.5f);
    EXPECT_EQ(halfWay.position[1], (Vec3{2, 3, 4}));
}

} // namespace
