#pragma once

// The codes that scene files carry as plain integers. A file may hold any other number in their place.
namespace nimbrel {

/// The id that stands for "no timeline" where one is auto-played or chained.
inline constexpr int kNoSequence = -1;

namespace KIVNodeProperty {

/// Says which member of a value a property or track holds, and what it means.
enum class PropertyType {
    Position = 0,
    Size = 1,
    Point = 2,
    PointLock = 3,
    ScaleLock = 4,
    Degrees = 5,
    Integer = 6,
    Float = 7,
    FloatVar = 8,
    Check = 9,
    SpriteFrame = 10,
    Texture = 11,
    Byte = 12,
    Color3 = 13,
    Color4FVar = 14,
    Flip = 15,
    BlendFunc = 16,
    FntFile = 17,
    Text = 18,
    FontTTF = 19,
    IntegerLabeled = 20,
    Block = 21,
    AnimatedInteger = 22, ///< An Integer that tracks can hold too.
    KIVFile = 23,
    String = 24,
    BlockControl = 25,
    FloatScale = 26,
    FloatXY = 27,
    SkelFrame = 28,
    SpineSkel = 29,
    SpineAtlas = 30,
    FrameSet = 31,
    Percent = 32,
    Color4 = 33,
    Callbacks = 34,
    Localization = 35,
    TableviewKivFile = 36,
    PbVertsFile = 37,
    SeparatorCheck = 38,
    MinMaxGradientData = 39,
    MinMaxCurveData = 40,
    EmissionData = 41,
    FloatXYZ = 42,
    MaterialFile = 43,
    MaterialBall = 44,
    BakeDataFile = 45,
    BakeAnimation = 46,
    PolygonFile = 47,
    Wise = 48,
    TimelineEvent = 49, ///< An integer that only tracks can hold.
    SpineSkin = 50,
    PolygonVerts = 51,
    LocalizationV2 = 52,
    SpriteFrameI18n = 53,
    FontI18n = 54,
};

} // namespace KIVNodeProperty

using KIVNodeProperty::PropertyType;

/// The corner of the container from which a position is measured, inwards.
enum class PositionReferenceCorner { BottomLeft, TopLeft, TopRight, BottomRight };

enum class PositionUnit { Points, ScaledPoints, Percent };

/// An inset size is the container's less the given one.
enum class SizeUnit { Points, ScaledPoints, Percent, InsetPoints, InsetScaledPoints };

/// Who receives a member or a callback. Only the callbacks of a timeline can be custom events.
enum class TargetType { None, DocumentRoot, Owner, CustomEvent };

/// How a property moves from one keyframe to the next.
enum class EasingType {
    Instant = 0, ///< Shows the next keyframe's value for the whole step.
    Linear = 1,
    RateIn = 2,
    RateOut,
    RateInOut,
    ElasticIn = 5,
    ElasticOut,
    ElasticInOut,
    BounceIn = 8,
    BounceOut,
    BounceInOut,
    BackIn = 11,
    BackOut,
    BackInOut,
    SineIn = 14,
    SineOut,
    SineInOut,
    ExponentialIn = 17,
    ExponentialOut,
    ExponentialInOut,
    CircleIn = 20,
    CircleOut,
    CircleInOut,
    QuadraticIn = 23,
    QuadraticOut,
    QuadraticInOut,
    CubicIn = 26,
    CubicOut,
    CubicInOut,
    QuarticIn = 29,
    QuarticOut,
    QuarticInOut,
    QuinticIn = 32,
    QuinticOut,
    QuinticInOut,
    BezierByTime = 35,
};

enum class CurveMode { Constant, Curve, BetweenCurves, BetweenConstants };

/// What a particle curve does outside its keys. Any other code clamps.
enum class CurveWrap { Repeat = 2, PingPong = 4, Clamp = 8 };

enum class GradientMode { Color, Gradient, BetweenColors, BetweenGradients };

} // namespace nimbrel
