/*
 * Holds the settings and modules of a particle system and gives them accessors by name. Most
 * accessors are stamped out by a macro, once for each entry of the .def list, and go through the
 * private assign and dataOf overloads, which convert between the stored type and the type that
 * callers use. The accessors written by hand cover values that are flags, are kept twice or need
 * the module's own handling.
 */
#pragma once

#include "kparticle/data/Carriers.h"
#include "kparticle/data/ParticleSystemRendererData.h"
#include "kparticle/modules/ClampVelocityModule.h"
#include "kparticle/modules/CollisionModule.h"
#include "kparticle/modules/ColorModules.h"
#include "kparticle/modules/EmissionModule.h"
#include "kparticle/modules/ExternalForcesModule.h"
#include "kparticle/modules/ForceModule.h"
#include "kparticle/modules/InitialModule.h"
#include "kparticle/modules/RotationModules.h"
#include "kparticle/modules/ShapeModule.h"
#include "kparticle/modules/SizeModules.h"
#include "kparticle/modules/SubEmitterModule.h"
#include "kparticle/modules/UVModule.h"
#include "kparticle/modules/VelocityModule.h"

namespace KKP {

/// The settings of a particle system, under the names that scene files give them; each module's header says what they
/// mean. Setters check nothing and count from the next update on.
class ParticleProperties {
public:
    // The kinds of values; curves and gradients are those of the carriers.
    using Float = float;
    using Integer = int;
    using Check = bool;
    using FloatXY = Vec2;

// The place is an expression naming the member to read and write; its type picks the assign or
// dataOf overload. It may name members declared further down, because bodies inside a class are
// compiled once the class is complete. Getters return a copy.
#define PROPERTY(Kind, name, place)                                                                                    \
    void set##name(const Kind& value) {                                                                                \
        assign(place, value);                                                                                          \
    }                                                                                                                  \
    Kind get##name() const {                                                                                           \
        return static_cast<Kind>(dataOf(place));                                                                       \
    }
// Expands to nothing, so an entry of this sort gets no accessor here unless one is written by hand
// below.
#define SPECIAL(kind, name, setter)
#include "kparticle/system/ParticleProperties.def"

    void setRandomSeed(uint32_t value) {
        _readOnly.randomSeed = value;
    }
    // These five switches are bits of one set of flags. They are set on the child system, not on
    // the parent: the parent's inheritanceOf tests the child's flags to choose what to hand down.
    void setSubEmitterModuleInheritColor(bool on) {
        _subEmitter.setInherits(InheritColor, on);
    }
    void setSubEmitterModuleInheritSize(bool on) {
        _subEmitter.setInherits(InheritSize, on);
    }
    void setSubEmitterModuleInheritRotation(bool on) {
        _subEmitter.setInherits(InheritRotation, on);
    }
    void setSubEmitterModuleInheritLifetime(bool on) {
        _subEmitter.setInherits(InheritLifetime, on);
    }
    void setSubEmitterModuleInheritDuration(bool on) {
        _subEmitter.setInherits(InheritDuration, on);
    }
    bool getSubEmitterModuleInheritColor() const {
        return _subEmitter.inherits(InheritColor);
    }
    bool getSubEmitterModuleInheritSize() const {
        return _subEmitter.inherits(InheritSize);
    }
    bool getSubEmitterModuleInheritRotation() const {
        return _subEmitter.inherits(InheritRotation);
    }
    bool getSubEmitterModuleInheritLifetime() const {
        return _subEmitter.inherits(InheritLifetime);
    }
    bool getSubEmitterModuleInheritDuration() const {
        return _subEmitter.inherits(InheritDuration);
    }
    // The field is passed as a pointer to member, so that the module makes the change itself
    // instead of having it written from outside.
    void setUVModuleFrameNamePrefix(const std::string& value) {
        _uv.rename(&UVModule::frameNamePrefix, value);
    }
    void setUVModuleFrameStartIndex(int value) {
        _uv.rename(&UVModule::frameStartIndex, value);
    }
    void setUVModuleFrameEndIndex(int value) {
        _uv.rename(&UVModule::frameEndIndex, value);
    }
    void setUVModuleFrameCount(int) {}
    const std::string& getUVModuleFrameNamePrefix() const {
        return _uv.frameNamePrefix;
    }
    int getUVModuleFrameStartIndex() const {
        return _uv.frameStartIndex;
    }
    int getUVModuleFrameEndIndex() const {
        return _uv.frameEndIndex;
    }
    int getUVModuleFrameCount() const {
        return 0;
    }
    // The scale is kept in two places, for the simulation state and for the renderer. Change it
    // only through here, or the two drift apart.
    void setRendererScale(float value) {
        _readOnly.rendererScale = _renderer.scale = value;
    }
    float getRendererScale() const {
        return _renderer.scale;
    }

protected:
    ParticleSystemReadOnlyState _readOnly;
    InitialModule _initial;
    EmissionModule _emission;
    ShapeModule _shape;
    RotationModule _rotationOverLife;
    RotationBySpeedModule _rotationBySpeed;
    VelocityModule _velocity;
    ForceModule _force;
    ExternalForcesModule _externalForces;
    ClampVelocityModule _clampVelocity;
    CollisionModule _collision;
    SizeModule _sizeOverLife;
    SizeBySpeedModule _sizeBySpeed;
    ColorModule _colorOverLife;
    ColorBySpeedModule _colorBySpeed;
    // Describes this system in its role as somebody's sub-emitter, not the sub-emitters that it
    // has; a parent reads it from each child.
    SubEmitterModule _subEmitter;
    UVModule _uv;
    ParticleSystemRendererData _renderer;

private:
    // The cast lets a plain number from a caller land in an enum or another number type. For
    // curves and gradients the overloads below win, since a plain function is preferred to an
    // equally good template.
    template <class Place>
    static void assign(Place& place, const auto& value) {
        place = static_cast<Place>(value);
    }
    static void assign(MinMaxCurve& curve, const MinMaxCurveData& data) {
        TransferMinMaxCurveFromData(curve, data);
    }
    static void assign(MinMaxGradient& colors, const MinMaxGradientData& data) {
        TransferMinMaxGradientFromData(colors, data);
    }

    // Returns a reference to the stored value, and the getter's cast makes the copy. Curves and
    // gradients are converted into new data objects instead.
    template <class Value>
    static const Value& dataOf(const Value& value) {
        return value;
    }
    static MinMaxCurveData dataOf(const MinMaxCurve& curve) {
        return TransferMinMaxCurveToData(curve);
    }
    static MinMaxGradientData dataOf(const MinMaxGradient& colors) {
        return TransferMinMaxGradientToData(colors);
    }
};

} // namespace KKP
