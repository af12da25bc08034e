/*
 * Turns the values stored in a scene file into the types that node handlers and timelines take.
 * Timelines get a generic engine::Value from assignProtobufToValue, while handlers get a typed
 * result from the function that fits the property's type. The parameters show what a result
 * depends on: the value alone, the property it belongs to, or the reader. A few functions take the
 * reader non-const, so decoding may change it. Types with the same stored form share one function
 * through the references at the end.
 */
#pragma once

#include "engine/render/BlendFunc.h"
#include "engine/text/Localization.h"
#include "nimbrel/reader/NodeLoader.h"
#include "nimbrel/reader/ParticleData.h"

// From the stored values to what handlers and timelines receive. A value that holds another member than its type asks
// for decodes as that member's default.
namespace nimbrel {

using StoredValue = NimbrelInfo::Value;

/// The timeline's form of a value; empty for the types that timelines cannot hold. Only a base position keeps its
/// corner and units.
engine::Value assignProtobufToValue(const KIVReader& reader, PropertyType type, const StoredValue& value,
                                    bool isBaseValue);
// Control does not come back from here, so a function that has to return a value can end its
// switch over the types with this call.
[[noreturn]] void failUnknownType(const KIVReader& reader, PropertyType type);

float parsePropTypeFloat(const StoredValue& value);
int parsePropTypeInteger(const StoredValue& value);
// The result can hold only 0 to 255, unlike the int of the two neighbours.
std::uint8_t parsePropTypeByte(const StoredValue& value);
int parsePropTypePercent(const StoredValue& value);
bool parsePropTypeCheck(const StoredValue& value);

// Position and size need the property too: corners, percentages and insets are relative to a
// container, which the value alone does not tell. An inset of 20 points in a container 200 wide,
// for example, means a width of 180.
engine::Vec2 parsePropTypePosition(const Property& property, const StoredValue& value);
engine::Size parsePropTypeSize(const Property& property, const StoredValue& value);
engine::Vec2 parsePropTypePoint(const StoredValue& value);
std::array<float, 3> parsePropTypeFloatXYZ(const StoredValue& value);
// A value that holds another member gives an empty list, so a receiver cannot count on any number
// of points.
std::vector<engine::Vec2> parsePropTypePolygonVerts(const StoredValue& value);
engine::Color3B parsePropTypeColor3(const StoredValue& value);
engine::Color4B parsePropTypeColor4(const StoredValue& value);
Color4FVar parsePropTypeColor4FVar(const StoredValue& value);
Flip parsePropTypeFlip(const StoredValue& value);
engine::BlendFunc parsePropTypeBlendFunc(const StoredValue& value);
// Hands out a reference and not a copy; whoever keeps the text longer than the value and the
// reader must copy it.
const std::string& parsePropTypeString(const KIVReader& reader, const StoredValue& value);

engine::SpriteFrame* parsePropTypeSpriteFrame(KIVReader& reader, const StoredValue& value);
/// A texture's name as a frame, which is tried first.
engine::SpriteFrame* parsePropTypeTexture2(KIVReader& reader, const StoredValue& value);
engine::Texture* parsePropTypeTexture(const KIVReader& reader, const StoredValue& value);
std::vector<FramePath> parsePropTypeFrameSet(KIVReader& reader, const StoredValue& value);

// An empty optional means that there is nothing to hand on, so test it before use.
std::optional<BlockData> parsePropTypeBlock(const Property& property, const StoredValue& value);
std::optional<BlockControlData> parsePropTypeBlockControl(const KIVReader& reader, const StoredValue& value);
std::optional<CallbacksData> parsePropTypeCallbacks(const Property& property, const StoredValue& value);

engine::LocalizationModel parsePropTypeLocalization(const KIVReader& reader, const StoredValue& value);
engine::LocalizationModelV2 parsePropTypeLocalizationV2(const KIVReader& reader, const StoredValue& value);
engine::LocalizationFonts parsePropTypeFontI18n(const KIVReader& reader, const StoredValue& value);
engine::ValueMap parsePropTypeSpriteFrameI18n(const KIVReader& reader, const StoredValue& value);

AnimationPose parsePropTypeSkelFrame(const KIVReader& reader, const StoredValue& value);
AnimationPose parsePropTypeBakeAnimation(const StoredValue& value);
MaterialBall parsePropTypeMaterialBall(const StoredValue& value);
WiseEventData parsePropTypeWise(const StoredValue& value);
KKP::MinMaxGradientData parsePropTypeMinMaxGradientData(const StoredValue& value);
KKP::MinMaxCurveData parsePropTypeMinMaxCurveData(const StoredValue& value);
KKP::EmissionData parsePropTypeEmissionData(const StoredValue& value);

// Types that are stored alike and differ only in their handler.
inline constexpr auto& parsePropTypeDegrees = parsePropTypeFloat;
// These names are references to the function itself, not wrappers: a change to parsePropTypeFloat
// changes this type as well. A type that has to decode differently needs its own function.
inline constexpr auto& parsePropTypeFloatScale = parsePropTypeFloat;
inline constexpr auto& parsePropTypeIntegerLabeled = parsePropTypeInteger;
inline constexpr auto& parsePropTypeSeparatorCheck = parsePropTypeCheck;
inline constexpr auto& parsePropTypePointLock = parsePropTypePoint;
inline constexpr auto& parsePropTypeScaleLock = parsePropTypePoint;
inline constexpr auto& parsePropTypeFloatVar = parsePropTypePoint;
inline constexpr auto& parsePropTypeFloatXY = parsePropTypePoint;
// The reference result of parsePropTypeString, with its limited lifetime, holds for these text
// types too.
inline constexpr auto& parsePropTypeFntFile = parsePropTypeString;
inline constexpr auto& parsePropTypeText = parsePropTypeString;
inline constexpr auto& parsePropTypeFontTTF = parsePropTypeString;
inline constexpr auto& parsePropTypeSpineSkel = parsePropTypeString;
inline constexpr auto& parsePropTypeSpineAtlas = parsePropTypeString;
inline constexpr auto& parsePropTypeMaterialFile = parsePropTypeString;

} // namespace nimbrel
