/*
 * Checks the curves, gradients and rotations that the particle modules calculate with. Results are
 * compared with values worked out by hand, with sums over many small steps, or with a second route
 * through the code, such as evaluation with and without the cache. Curves and gradients are also
 * filled from plain data carriers and turned back, which shows what gets repaired or dropped on
 * the way. The last test takes its transforms from nodes in a small parent and child tree.
 */
#include "engine/scene/Node.h"
#include "kparticle/data/Carriers.h"
#include "kparticle/math/Affine.h"
#include "kparticle/math/Transform.h"
#include "tests/support/kparticle/Effect.h"

#include <gmock/gmock.h>

using namespace KKP;
using support::isNear;
using testing::FloatNear;
using testing::Pointwise;

namespace {

constexpr int kRepeat = 2, kPingPong = 4, kClamp = 8;

// Uses one wrap mode for both ends. A key is given as time, value, incoming slope and outgoing
// slope, and slopes left out are 0.
AnimationCurve curveOf(std::vector<AnimationCurve::Keyframe> keys, int wrap = kClamp) {
    AnimationCurve curve;
    curve.Assign(std::move(keys));
    curve.SetPreInfinity(wrap);
    curve.SetPostInfinity(wrap);
    return curve;
}

TEST(Curve, WrapsOutsideItsKeysAndAgreesWithAndWithoutItsCache) {
    const struct {
        int wrap;
        float time, value;
    } cases[] = {{kClamp, -5, 0},    {kClamp, 7, 8},       {kClamp, 2, 4},       {kRepeat, 5.5f, 2},
                 {kRepeat, 0.5f, 6}, {kPingPong, 3.5f, 6}, {kPingPong, 0.5f, 2}, {99, 7, 8}};
    for (const auto& [wrap, time, value] : cases) {
        const AnimationCurve curve = curveOf({{1, 0, 4, 4}, {2.5f, 6, 4, 4}, {3, 8, 4, 4}}, wrap);
        // The second pass asks for the same time again, when the segment may come from the cache.
        for (int again = 0; again < 2; ++again)
            EXPECT_NEAR(curve.Evaluate(time), value, 1e-4) << wrap << " at " << time;
        EXPECT_NEAR(curve.EvaluateWithoutCache(time), value, 1e-4) << wrap << " at " << time;
        // EvaluateClamp holds the end values whatever wrap mode is set.
        EXPECT_NEAR(curve.EvaluateClamp(time), std::clamp(4 * (time - 1), 0.0f, 8.0f), 1e-4);
    }
    // A curve without keys gives 0.
    EXPECT_EQ(AnimationCurve().Evaluate(1) + AnimationCurve().EvaluateClamp(1), 0);
}

TEST(Curve, EditingKeepsTheOrderAndForgetsTheCachedSegment) {
    // An infinite outgoing slope makes a step: the value stays 1 until the next key is reached.
    AnimationCurve curve = curveOf({{0, 1, 0, kInfinity}, {1, 3}});
    EXPECT_EQ(curve.Evaluate(0.99f), 1);
    // A key at a time already taken is refused with -1; otherwise the new key's index comes back.
    // The two calls may run in either order without changing the results.
    EXPECT_EQ(std::pair(curve.AddKey({1, 9}), curve.AddKey({0.5f, 2})), std::pair(-1, 1));
    // Half way between the keys (0.5, 2) and (1, 3). The stale segment from the call above would
    // still give 1.
    EXPECT_EQ(curve.Evaluate(0.75f), 2.5f);
    // Finds the last key strictly before the time, so a time exactly on a key belongs to the
    // segment that ends there, and -1 means that no key comes before.
    EXPECT_EQ(std::tuple(curve.FindIndex(0), curve.FindIndex(0.5f), curve.FindIndex(0.6f)), std::tuple(-1, 0, 1));
    // The lookup that starts from a cached index stays within the existing segments 0 and 1, even
    // for times outside the curve.
    for (const auto& [time, segment] : {std::pair{-1.0f, 0}, {0.5f, 0}, {0.6f, 1}, {7.0f, 1}})
        EXPECT_EQ(curve.FindIndex({.index = 1}, time), segment) << time;
    ScaleCurveTime(curve, 2);
    OffsetCurveTime(curve, 1);
    ScaleCurveValue(curve, 2);
    OffsetCurveValue(curve, 1);
    // The keys are now (1, 3), (2, 5) and (3, 7), and 2.5 lies half way between the last two.
    EXPECT_EQ(curve.Evaluate(2.5f), 6);

    // A fourth key, far out at time 9, no longer fits the polynomial form until the curve is
    // constrained.
    curve.AddKey({9, 0});
    EXPECT_FALSE(IsValidPolynomialCurve(curve));
    ConstrainToPolynomialCurve(curve);
    EXPECT_TRUE(IsValidPolynomialCurve(curve));
}

TEST(Curve, AVectorStepsByComponentAndAQuaternionAsAWhole) {
    AnimationCurveTpl<Vec3> vectors;
    // Only x has an infinite slope, so x holds its 0 while y and z blend to 1.
    vectors.Assign({{0, {}, {}, {kInfinity, 0, 0}}, {1, {2, 2, 2}}});
    EXPECT_EQ(vectors.Evaluate(0.5f), (Vec3{0, 1, 1}));
    AnimationCurveTpl<Quaternion> turns;
    // One infinite component is enough to hold the whole rotation, since blending the other three
    // alone would give a meaningless turn.
    turns.Assign({{0, {0, 0, 0, 1}, {0, 0, 0, 0}, {kInfinity, 0, 0, 0}}, {1, {0, 1, 0, 0}}});
    EXPECT_EQ(std::pair(turns.Evaluate(0.5f).y, turns.EvaluateWithoutCache(0.5f).w), std::pair(0.0f, 1.0f));
    Quaternion tangent{1, 2, 3, 4};
    // Only the component with the infinite slope is overwritten; y keeps its 2.
    HandleSteppedTangent(turns.GetKeys()[0], turns.GetKeys()[1], tangent);
    EXPECT_EQ(std::pair(tangent.x, tangent.y), std::pair(kInfinity, 2.0f));
}

TEST(Curve, ValuesIntegralsAndRangesOfBothPolynomialFormsMatchSummingTheKeys) {
    const std::pair<AnimationCurve, bool> cases[] = {
        {curveOf({{0.4f, 3}}), true},
        {curveOf({{0, 1, 0, 9}, {1, -2, 4, 0}}), true},
        {curveOf({{0, -1}, {0.3f, 2, 5, -3}, {1, -3}}), true},
        {curveOf({{0.2f, 1}, {0.5f, -4}, {0.6f, 1, 2, 2}, {0.8f, 2}}), false},
    };
    // The flag tells whether the keys fit the two-piece form. The last case does not and so covers
    // the general form with the same checks.
    for (const auto& [keys, fitsTwoPieces] : cases) {
        MinMaxCurve curve;
        curve.maxCurve = keys;
        curve.scalar = 2;
        curve.minMaxState = MinMaxCurveState::Curve;
        // The keys, scalar and state were set directly, so the polynomials have to be built from
        // them before use.
        curve.rebuild();
        ASSERT_EQ(curve.isOptimized, fitsTwoPieces);

        constexpr int kSteps = 2000;
        float once = 0, twice = 0;
        // The value range starts inverted, so that the first sample sets both ends. The ranges of
        // the integrals start at 0, which is where an integral begins.
        Vec2 values(kInfinity, -kInfinity), integrals, doubleIntegrals;
        for (int i = 0; i < kSteps; ++i) {
            // Samples the middle of each step, which keeps the error of the sums small.
            const float t = (i + 0.5f) / kSteps;
            const float value = 2 * keys.Evaluate(t);
            ASSERT_NEAR(Evaluate(curve, t, 0.3f), value, 1e-3);
            CalculateMinMax(values, value);
            CalculateMinMax(integrals, once += value / kSteps);
            CalculateMinMax(doubleIntegrals, twice += once / kSteps);
        }
        // The callback is generic because the two polynomial forms have different types.
        const auto found = withPolynomials(curve, [&](auto pair) {
            // Integrates a copy, because the next line needs the pair as it was before.
            const float integral = decltype(pair)(pair).Integrate().EvaluateIntegrated(1, 0.3f);
            return std::array{integral, pair.DoubleIntegrate().EvaluateDoubleIntegrated(1, 0.3f)};
        });
        EXPECT_THAT(found, Pointwise(FloatNear(0.005f), {once, twice}));
        EXPECT_LT(curve.FindMinMax().distance(values), 0.02f);
        EXPECT_LT(curve.FindMinMaxIntegrated().distance(integrals), 0.05f);
        EXPECT_LT(curve.FindMinMaxDoubleIntegrated().distance(doubleIntegrals), 0.01f);
    }
}

// The 21 equal keys make 20 segments, of which only eight are kept. Were the eighth to end at 0.4,
// the integral of the constant 3 would stop at 1.2 instead of reaching 3.
TEST(Curve, TheEighthSegmentOfALongerCurveRunsToTheEnd) {
    MinMaxCurve curve;
    curve.maxCurve = {};
    for (int i = 0; i <= 20; ++i)
        curve.maxCurve.AddKey({i / 20.0f, 3});
    EXPECT_FALSE(CurvesSupportProcedural(curve, curve.minMaxState));
    EXPECT_NEAR(curve.generalPolynomials().Integrate().EvaluateIntegrated(1, 1), 3, 1e-4);
}

TEST(Curve, FindsTheRealRootsOfCubics) {
    // Leading zeros turn the cubic into a quadratic, a line and a constant. The constant has no
    // root, and x³ + 1 has only one real root.
    const std::pair<Cubic, std::vector<float>> cases[] = {{{1, -6, 11, -6}, {1, 2, 3}},
                                                          {{1, 0, 0, 1}, {-1}},
                                                          {{0, 1, 0, -1}, {-1, 1}},
                                                          {{0, 0, 2, -1}, {0.5f}},
                                                          {{0, 0, 0, 1}, {}}};
    for (const auto& [cubic, expected] : cases) {
        std::vector<float> roots(3);
        // The function returns how many roots it wrote, and the unused places are cut off. They
        // are sorted next, so no order is asked of it.
        roots.resize(CubicPolynomialRootsGeneric(std::span(roots).first<3>(), cubic.a, cubic.b, cubic.c, cubic.d));
        std::ranges::sort(roots);
        EXPECT_THAT(roots, Pointwise(FloatNear(1e-3f), expected));
    }
}

TEST(Curve, TwoConstantsFromACarrierAreItsFirstKeys) {
    MinMaxCurve curve;
    // The minimum has no keys and counts as 0; the maximum uses its first key only, 5 * 2 = 10.
    // The weight 0.25 thus gives 2.5, whereas the second key would have given 4.5. The unknown
    // wrap mode 77 comes back as clamp.
    TransferMinMaxCurveFromData(curve, {MinMaxCurveState::TwoScalars, 2, {{}, 77, kRepeat}, {{{0, 5}, {1, 9}}}});
    EXPECT_EQ(std::pair(Evaluate(curve, 1, 0.25f), CurveGetMaxValue(curve)), std::pair(2.5f, 10.0f));
    const MinMaxCurveData back = TransferMinMaxCurveToData(curve);
    EXPECT_EQ(std::tuple(back.maxCurve.keys.size(), back.minCurve.preInfinity, back.minCurve.postInfinity),
              std::tuple(1u, kClamp, kRepeat));
}

TEST(Gradient, SortsItsKeysAndBlendsColourAndAlphaOnTheirOwnTimes) {
    // Given out of order on purpose. At 0.25 the colour is the green key's while alpha is half way
    // up to its own key at 0.5, hence 127.
    const GradientNEW::ColorKey colors[] = {{{0, 0, 1}, 0.75f}, {{0, 1, 0}, 0.25f}};
    const GradientNEW::AlphaKey alphas[] = {{0, 1}, {0, 0}, {1, 0.5f}};
    GradientNEW gradient;
    gradient.SetKeys(colors, alphas);
    OptimizedGradient optimized;
    gradient.InitializeOptimized(optimized);

    const std::pair<float, Color4B> cases[] = {
        {-3, {0, 255, 0, 0}}, {0.25f, {0, 255, 0, 127}}, {0.5f, {0, 127, 127, 255}}, {7, {0, 0, 255, 0}}};
    for (const auto& [t, color] : cases) {
        EXPECT_EQ(gradient.Evaluate(t), color) << t;
        EXPECT_EQ(optimized.Evaluate(t), color) << t;
    }
    // 0.6 lies 0.7 of the way from green to blue, about 178; the tolerance allows for the rounding
    // of the packed form.
    EXPECT_NEAR(optimized.Evaluate(0.6f).b, 178, 2);

    gradient.SetConstantColor({1, 2, 3, 4});
    EXPECT_EQ(gradient.Evaluate(0.9f), (Color4B{1, 2, 3, 4}));
}

TEST(Gradient, ACarrierKeepsEightKeysAndWithoutAlphaKeysIsClear) {
    MinMaxGradientData data{.minMaxState = 1};
    // Key number i has red i, so the red 7 found at the end shows that the ninth key was dropped.
    for (uint16_t i = 0; i < 9; ++i)
        data.maxGradient.colorKeys.push_back({uint16_t(i * 1000), uint8_t(i)});
    MinMaxGradient gradient;
    TransferMinMaxGradientFromData(gradient, data);
    EXPECT_EQ(gradient.Evaluate(1, 0), (Color4B{7, 0, 0, 0}));
    EXPECT_EQ(TransferMinMaxGradientToData(gradient).maxGradient.colorKeys.size(), 8u);
}

TEST(Rotations, BuildersAndInversesAgree) {
    const Vec3 slanted = normalized({1, 2, -2});
    for (const auto& [from, to] :
         {std::pair{kUnitX, kUnitY}, {kUnitX, kUnitX * -1}, {slanted, slanted * -1}, {slanted, kUnitZ}}) {
        const Matrix3x3f turn = Matrix3x3f().SetFromToRotation(from, to);
        EXPECT_TRUE(isNear(turn * from, to));
        // A determinant of 1 rules out a mirrored result, which the check on a single vector would
        // miss.
        EXPECT_NEAR(turn.GetDeterminant(), 1, 1e-4);
    }

    float columns[9], rows[3][3];
    GetRotMatrixNormVec(columns, {0, 0, 1}, kTwoPi / 4);
    fromToRotation({1, 0, 0}, {0, 1, 0}, rows);
    // The first function fills its array column by column and the second row by row, so the sine
    // of the quarter turn sits at columns[1] and at rows[1][0].
    EXPECT_TRUE(isNear({columns[1], rows[1][0], rows[0][1]}, {1, 1, -1}));
    EXPECT_TRUE(EulerToMatrix({0.01f, 0, 0}).IsIdentity(0.02f));
    EXPECT_FALSE(EulerToMatrix({0.01f, 0, 0}).IsIdentity(0.005f));

    Vec3 euler;
    EXPECT_TRUE(MatrixToEuler(EulerToMatrix({0.1f, 0.2f, -0.5f}), euler));
    // The angles come back without a negative sign, so -0.5 returns as a full turn less 0.5.
    EXPECT_TRUE(isNear(euler, {0.1f, 0.2f, kTwoPi - 0.5f}));
    // With x at a quarter turn, y and z turn about the same axis. The result is false, yet the
    // angles are filled in with z as 0.
    EXPECT_FALSE(MatrixToEuler(EulerToMatrix({kTwoPi / 4, 0.3f, 0}), euler));
    EXPECT_TRUE(isNear(euler, {kTwoPi / 4, 0.3f, 0}));

    Matrix3x3f basis;
    EXPECT_TRUE(LookRotationToMatrix({5, 0, 0}, kUnitZ, basis));
    EXPECT_EQ(basis, Matrix3x3f(kUnitY, kUnitZ, kUnitX));
    // Looking along the up direction leaves the sideways axis open, so the call fails and sets the
    // identity.
    EXPECT_FALSE(LookRotationToMatrix({0, 0, 5}, kUnitZ, basis));
    EXPECT_EQ(basis, Matrix3x3f::identity);

    Matrix3x3f flat({2, 0, 0}, {3, 0, 0}, {});
    // Inverts a copy, because flat is still needed for the next check.
    EXPECT_FALSE(Matrix3x3f(flat).Invert());
    OrthoNormalize(flat);
    EXPECT_EQ(flat, Matrix3x3f::identity);

    const Mat4 affine = converterMatrix(EulerToMatrix({1, 2, 3}).Scale({2, 3, 4}), {5, 6, 7});
    Mat4 inverse;
    EXPECT_TRUE(InvertMatrix4x4_General3D(affine, inverse));
    EXPECT_TRUE(isNear(MultiplyMatrices3x4(inverse, affine).transformPoint3D(slanted), slanted));
    // The scales multiply to a determinant of 1e-15, which is treated as not invertible.
    EXPECT_FALSE(InvertMatrix4x4_General3D(Mat4::scaling({1e-5f, 1e-5f, 1e-5f}), inverse));
}

TEST(Rotations, ANodesWorldTransformSplitsIntoTurnAndScale) {
    auto* parent = engine::Node::create();
    auto* child = engine::Node::create();
    parent->addChild(child);
    // Positive rotation is clockwise, so -90 carries the child from (10, 0) to (0, 10).
    parent->setRotation(-90);
    child->setPosition(10, 0);
    child->setScale(2, 3);
    EXPECT_TRUE(isNear(Transform::GetPosition(*child), {0, 10, 0}));
    EXPECT_TRUE(isNear(Transform::GetWorldScaleLossy(*child), {2, 3, 1}));
    // The box turns from x 0 to 1 and y 0 to 2 into x -2 to 0 and y 10 to 11. Had the node's scale
    // been applied, x would reach -6.
    const Box box = TransformAABBSlow({{}, {1, 2, 3}}, Transform::GetLocalToWorldMatrixNoScale(*child));
    EXPECT_TRUE(isNear(box.min, {-2, 10, 0}));
    EXPECT_TRUE(isNear(box.max, {0, 11, 3}));

    // A turn below an uneven scale skews the axes. The matrix without scale must still be a pure
    // rotation, whose transpose undoes it.
    auto* skewed = engine::Node::create();
    child->addChild(skewed);
    skewed->setRotation(40);
    const Matrix3x3f turn = Transform::GetLocalToWorldMatrixNoScale(*skewed);
    Matrix3x3f back = turn;
    back.Transpose();
    for (const Vec3 axis : {kUnitX, kUnitY, kUnitZ})
        EXPECT_TRUE(isNear(back * turn * axis, axis));
}

} // namespace
