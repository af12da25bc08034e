#include "kparticle/files/KParticleSystemLoader.h"

#include "kparticle/system/KParticleSystem.h"

#include <unordered_map>
#include <variant>

using namespace engine;
using namespace KKP;

namespace nimbrel {
namespace {

template <class Value>
using Accessor = std::function<void(KParticleSystem&, const Value&)>;

/// By the type in which a scene file must give the value.
using Setter =
    std::variant<Accessor<float>, Accessor<int>, Accessor<bool>, Accessor<Vec2>, Accessor<Vec3>, Accessor<std::string>,
                 Accessor<MinMaxCurveData>, Accessor<MinMaxGradientData>, Accessor<EmissionData>>;

template <class Owner, class Parameter>
Setter setter(void (Owner::*member)(Parameter)) {
    // A seed arrives as an integer and keeps its bits.
    using Value = std::conditional_t<std::is_same_v<Parameter, uint32_t>, int, std::decay_t<Parameter>>;
    return Accessor<Value>(member);
}

// clang-format off
#define NAMED_SETTER(name) {#name, setter(&KParticleSystem::set##name)}
// clang-format on

const std::unordered_map<std::string_view, Setter>& particlePropertySetters() {
    static const auto* setters = new std::unordered_map<std::string_view, Setter>{
        {"EmissionModuleBurst", setter(&KParticleSystem::setEmissionModuleBurstData)},
        {"useMaterialFile", setter(&KParticleSystem::setUseMaterialFile)},
        NAMED_SETTER(PositionZ),
        NAMED_SETTER(Rotation3D),
        NAMED_SETTER(MaterialFile),
        NAMED_SETTER(LengthInSec),
        NAMED_SETTER(StartDelay),
        NAMED_SETTER(Speed),
        NAMED_SETTER(RandomSeed),
        NAMED_SETTER(Looping),
        NAMED_SETTER(Prewarm),
        NAMED_SETTER(ScalingMode),
        NAMED_SETTER(PlayOnAwake),
        NAMED_SETTER(UseLocalSpace),
        NAMED_SETTER(InitialModuleLifetime),
        NAMED_SETTER(InitialModuleSpeed),
        NAMED_SETTER(InitialModuleSize),
        NAMED_SETTER(InitialModuleRotation),
        NAMED_SETTER(InitialModuleColor),
        NAMED_SETTER(InitialModuleGravityModifier),
        NAMED_SETTER(InitialModuleInheritVelocity),
        NAMED_SETTER(InitialModuleMaxNumParticles),
        NAMED_SETTER(EmissionModuleEnabled),
        NAMED_SETTER(EmissionModuleType),
        NAMED_SETTER(EmissionModuleRate),
        NAMED_SETTER(ShapeModuleEnabled),
        NAMED_SETTER(ShapeModuleType),
        NAMED_SETTER(ShapeModuleRadius),
        NAMED_SETTER(ShapeModuleRadiusThickness),
        NAMED_SETTER(ShapeModuleAngle),
        NAMED_SETTER(ShapeModuleLength),
        NAMED_SETTER(ShapeModuleArc),
        NAMED_SETTER(ShapeModuleSpreadSpaceThickness),
        NAMED_SETTER(ShapeModuleBoxX),
        NAMED_SETTER(ShapeModuleBoxY),
        NAMED_SETTER(ShapeModuleBoxZ),
        NAMED_SETTER(ShapeModuleBurstSpread),
        NAMED_SETTER(ShapeModuleRandomDirection),
        NAMED_SETTER(RotationModuleEnabled),
        NAMED_SETTER(RotationModuleRate),
        NAMED_SETTER(RotationBySpeedModuleEnabled),
        NAMED_SETTER(RotationBySpeedModuleCurve),
        NAMED_SETTER(RotationBySpeedModuleRange),
        NAMED_SETTER(VelocityModuleEnabled),
        NAMED_SETTER(VelocityModuleXCurve),
        NAMED_SETTER(VelocityModuleYCurve),
        NAMED_SETTER(VelocityModuleZCurve),
        NAMED_SETTER(VelocityModuleInWorldSpace),
        NAMED_SETTER(ForceModuleEnabled),
        NAMED_SETTER(ForceModuleXCurve),
        NAMED_SETTER(ForceModuleYCurve),
        NAMED_SETTER(ForceModuleZCurve),
        NAMED_SETTER(ForceModuleInWorldSpace),
        NAMED_SETTER(ForceModuleRandomizePerFrame),
        NAMED_SETTER(ExternalForcesModuleEnabled),
        NAMED_SETTER(ExternalForcesModuleMultiplier),
        NAMED_SETTER(ClampVelocityModuleEnabled),
        NAMED_SETTER(ClampVelocityModuleXCurve),
        NAMED_SETTER(ClampVelocityModuleYCurve),
        NAMED_SETTER(ClampVelocityModuleZCurve),
        NAMED_SETTER(ClampVelocityModuleInWorldSpace),
        NAMED_SETTER(ClampVelocityModuleMagnitude),
        NAMED_SETTER(ClampVelocityModuleDrag),
        NAMED_SETTER(ClampVelocityModuleSeparateAxis),
        NAMED_SETTER(ClampVelocityModuleMultiplyDragByParticleSize),
        NAMED_SETTER(ClampVelocityModuleMultiplyDragByParticleVelocity),
        NAMED_SETTER(ClampVelocityModuleDampen),
        NAMED_SETTER(SizeModuleEnabled),
        NAMED_SETTER(SizeModuleCurve),
        NAMED_SETTER(SizeBySpeedModuleEnabled),
        NAMED_SETTER(SizeBySpeedModuleCurve),
        NAMED_SETTER(SizeBySpeedModuleRange),
        NAMED_SETTER(ColorModuleEnabled),
        NAMED_SETTER(ColorModuleGradient),
        NAMED_SETTER(ColorBySpeedModuleEnabled),
        NAMED_SETTER(ColorBySpeedModuleGradient),
        NAMED_SETTER(ColorBySpeedModuleRange),
        NAMED_SETTER(SubEmitterModuleEnabled),
        NAMED_SETTER(SubEmitterModuleSubEmitterType),
        NAMED_SETTER(SubEmitterModuleInheritColor),
        NAMED_SETTER(SubEmitterModuleInheritSize),
        NAMED_SETTER(SubEmitterModuleInheritRotation),
        NAMED_SETTER(SubEmitterModuleInheritLifetime),
        NAMED_SETTER(SubEmitterModuleInheritDuration),
        NAMED_SETTER(UVModuleEnabled),
        NAMED_SETTER(UVModuleMode),
        NAMED_SETTER(UVModuleCurve),
        NAMED_SETTER(UVModuleAnimationType),
        NAMED_SETTER(UVModuleTilesX),
        NAMED_SETTER(UVModuleTilesY),
        NAMED_SETTER(UVModuleRowIndex),
        NAMED_SETTER(UVModuleCycles),
        NAMED_SETTER(UVModuleRandomRow),
        NAMED_SETTER(UVModuleFrameNamePrefix),
        NAMED_SETTER(UVModuleFrameStartIndex),
        NAMED_SETTER(UVModuleFrameEndIndex),
        NAMED_SETTER(UVModuleFrameCount),
        NAMED_SETTER(RendererScale),
        NAMED_SETTER(RendererRenderMode),
        NAMED_SETTER(RendererSortMode),
        NAMED_SETTER(RendererOrthographic),
        NAMED_SETTER(RendererMaxParticleSize),
        NAMED_SETTER(RendererCameraVelocityScale),
        NAMED_SETTER(RendererVelocityScale),
        NAMED_SETTER(RendererLengthScale),
        NAMED_SETTER(RendererSortingFudge),
        NAMED_SETTER(RendererNormalDirection),
    };
    return *setters;
}

#undef NAMED_SETTER

} // namespace

template <class T>
bool KParticleSystemLoader::setByName(const Property& property, const T& value) {
    const auto found = particlePropertySetters().find(property.name);
    if (found == particlePropertySetters().end())
        return false;
    if (const auto* set = std::get_if<Accessor<T>>(&found->second))
        (*set)(property.nodeAs<KParticleSystem>(), value);
    else
        logUnexpected(property);
    return true;
}

Node* KParticleSystemLoader::createNode(Node*, KIVReader&) {
    return KParticleSystem::create();
}

void KParticleSystemLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeFloat(property, value);
}

void KParticleSystemLoader::onHandlePropTypeInteger(const Property& property, int value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeInteger(property, value);
}

void KParticleSystemLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    onHandlePropTypeInteger(property, value);
}

void KParticleSystemLoader::onHandlePropTypeFloatXY(const Property& property, Vec2 value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeFloatXY(property, value);
}

void KParticleSystemLoader::onHandlePropTypeFloatXYZ(const Property& property, const std::array<float, 3>& value) {
    if (!setByName(property, Vec3{value[0], value[1], value[2]}))
        NodeLoader::onHandlePropTypeFloatXYZ(property, value);
}

void KParticleSystemLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void KParticleSystemLoader::onHandlePropTypeSeparatorCheck(const Property& property, bool value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeSeparatorCheck(property, value);
}

void KParticleSystemLoader::onHandlePropTypeString(const Property& property, const std::string& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeString(property, value);
}

void KParticleSystemLoader::onHandlePropTypeMaterialFile(const Property& property, const std::string& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeMaterialFile(property, value);
}

void KParticleSystemLoader::onHandlePropTypeMinMaxCurveData(const Property& property, const MinMaxCurveData& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeMinMaxCurveData(property, value);
}

void KParticleSystemLoader::onHandlePropTypeMinMaxGradientData(const Property& property,
                                                               const MinMaxGradientData& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeMinMaxGradientData(property, value);
}

void KParticleSystemLoader::onHandlePropTypeEmissionData(const Property& property, const EmissionData& value) {
    if (!setByName(property, value))
        NodeLoader::onHandlePropTypeEmissionData(property, value);
}

void KParticleSystemLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    if (property.name == "displayFrame")
        property.nodeAs<KParticleSystem>().setDisplayFrame(frame);
    else
        NodeLoader::onHandlePropTypeSpriteFrame(property, frame);
}

void KParticleSystemLoader::onHandlePropTypeTexture(const Property& property, Texture* texture) {
    if (property.name == "texture")
        property.nodeAs<KParticleSystem>().setTexture(texture);
    else
        NodeLoader::onHandlePropTypeTexture(property, texture);
}

void KParticleSystemLoader::onHandlePropTypeBlendFunc(const Property& property, const BlendFunc& value) {
    if (property.name == "blendFunc")
        property.nodeAs<KParticleSystem>().setBlendFunc(value);
    else
        NodeLoader::onHandlePropTypeBlendFunc(property, value);
}

} // namespace nimbrel
