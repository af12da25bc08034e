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
    using Curve = MinMaxCurveData;
    using Colors = MinMaxGradientData;

    // The system as a whole.
    void setLengthInSec(float value) { _readOnly.lengthInSec = value; }
    void setStartDelay(float value) { _readOnly.startDelay = value; }
    void setSpeed(float value) { _readOnly.speed = value; }
    void setRandomSeed(uint32_t value) { _readOnly.randomSeed = value; }
    void setLooping(bool on) { _readOnly.looping = on; }
    void setPrewarm(bool on) { _readOnly.prewarm = on; }
    void setScalingMode(int code) { _readOnly.scalingMode = ScalingMode{code}; }
    void setPlayOnAwake(bool on) { _readOnly.playOnAwake = on; }
    void setUseLocalSpace(bool on) { _readOnly.useLocalSpace = on; }

    // Start values.
    void setInitialModuleLifetime(const Curve& data) { assign(_initial.startLifetime, data); }
    void setInitialModuleSpeed(const Curve& data) { assign(_initial.startSpeed, data); }
    void setInitialModuleSize(const Curve& data) { assign(_initial.startSize, data); }
    void setInitialModuleRotation(const Curve& data) { assign(_initial.startRotation, data); }
    void setInitialModuleColor(const Colors& data) { assign(_initial.startColor, data); }
    void setInitialModuleGravityModifier(float value) { _initial.gravityModifier = value; }
    void setInitialModuleInheritVelocity(float value) { _initial.inheritVelocity = value; }
    void setInitialModuleMaxNumParticles(int value) { _initial.maxNumParticles = value; }

    // Emission; the bursts are set through the node.
    void setEmissionModuleEnabled(bool on) { _emission.enabled = on; }
    void setEmissionModuleType(int code) { _emission.data.type = EmissionType{code}; }
    void setEmissionModuleRate(const Curve& data) { assign(_emission.data.rate, data); }

    // Shape.
    void setShapeModuleEnabled(bool on) { _shape.enabled = on; }
    void setShapeModuleType(int code) { _shape.type = ShapeType{code}; }
    void setShapeModuleRadius(float value) { _shape.radius = value; }
    void setShapeModuleRadiusThickness(float value) { _shape.radiusThickness = value; }
    void setShapeModuleAngle(float value) { _shape.angle = value; }
    void setShapeModuleLength(float value) { _shape.length = value; }
    void setShapeModuleArc(float value) { _shape.arc = value; }
    void setShapeModuleSpreadSpaceThickness(float value) { _shape.spreadSpaceThickness = value; }
    void setShapeModuleBoxX(float value) { _shape.boxX = value; }
    void setShapeModuleBoxY(float value) { _shape.boxY = value; }
    void setShapeModuleBoxZ(float value) { _shape.boxZ = value; }
    void setShapeModuleBurstSpread(bool on) { _shape.burstSpread = on; }
    void setShapeModuleRandomDirection(bool on) { _shape.randomDirection = on; }

    // Spin.
    void setRotationModuleEnabled(bool on) { _rotationOverLife.enabled = on; }
    void setRotationModuleRate(const Curve& data) { assign(_rotationOverLife.curve, data); }
    bool getRotationModuleEnabled() const { return _rotationOverLife.enabled; }
    Curve getRotationModuleRate() const { return dataOf(_rotationOverLife.curve); }
    void setRotationBySpeedModuleEnabled(bool on) { _rotationBySpeed.enabled = on; }
    void setRotationBySpeedModuleCurve(const Curve& data) { assign(_rotationBySpeed.curve, data); }
    void setRotationBySpeedModuleRange(Vec2 value) { _rotationBySpeed.range = value; }
    bool getRotationBySpeedModuleEnabled() const { return _rotationBySpeed.enabled; }
    Curve getRotationBySpeedModuleCurve() const { return dataOf(_rotationBySpeed.curve); }
    Vec2 getRotationBySpeedModuleRange() const { return _rotationBySpeed.range; }

    // Velocity.
    void setVelocityModuleEnabled(bool on) { _velocity.enabled = on; }
    void setVelocityModuleXCurve(const Curve& data) { assign(_velocity.x, data); }
    void setVelocityModuleYCurve(const Curve& data) { assign(_velocity.y, data); }
    void setVelocityModuleZCurve(const Curve& data) { assign(_velocity.z, data); }
    void setVelocityModuleInWorldSpace(bool on) { _velocity.inWorldSpace = on; }
    bool getVelocityModuleEnabled() const { return _velocity.enabled; }
    Curve getVelocityModuleXCurve() const { return dataOf(_velocity.x); }
    Curve getVelocityModuleYCurve() const { return dataOf(_velocity.y); }
    Curve getVelocityModuleZCurve() const { return dataOf(_velocity.z); }
    bool getVelocityModuleInWorldSpace() const { return _velocity.inWorldSpace; }

    // Forces.
    void setForceModuleEnabled(bool on) { _force.enabled = on; }
    void setForceModuleXCurve(const Curve& data) { assign(_force.x, data); }
    void setForceModuleYCurve(const Curve& data) { assign(_force.y, data); }
    void setForceModuleZCurve(const Curve& data) { assign(_force.z, data); }
    void setForceModuleInWorldSpace(bool on) { _force.inWorldSpace = on; }
    void setForceModuleRandomizePerFrame(bool on) { _force.randomizePerFrame = on; }
    bool getForceModuleEnabled() const { return _force.enabled; }
    Curve getForceModuleXCurve() const { return dataOf(_force.x); }
    Curve getForceModuleYCurve() const { return dataOf(_force.y); }
    Curve getForceModuleZCurve() const { return dataOf(_force.z); }
    bool getForceModuleInWorldSpace() const { return _force.inWorldSpace; }
    bool getForceModuleRandomizePerFrame() const { return _force.randomizePerFrame; }
    void setExternalForcesModuleEnabled(bool on) { _externalForces.enabled = on; }
    void setExternalForcesModuleMultiplier(float value) { _externalForces.multiplier = value; }
    bool getExternalForcesModuleEnabled() const { return _externalForces.enabled; }
    float getExternalForcesModuleMultiplier() const { return _externalForces.multiplier; }

    // Limit and drag.
    void setClampVelocityModuleEnabled(bool on) { _clampVelocity.enabled = on; }
    void setClampVelocityModuleXCurve(const Curve& data) { assign(_clampVelocity.x, data); }
    void setClampVelocityModuleYCurve(const Curve& data) { assign(_clampVelocity.y, data); }
    void setClampVelocityModuleZCurve(const Curve& data) { assign(_clampVelocity.z, data); }
    void setClampVelocityModuleInWorldSpace(bool on) { _clampVelocity.inWorldSpace = on; }
    void setClampVelocityModuleMagnitude(const Curve& data) { assign(_clampVelocity.magnitude, data); }
    void setClampVelocityModuleDrag(const Curve& data) { assign(_clampVelocity.drag, data); }
    void setClampVelocityModuleSeparateAxis(bool on) { _clampVelocity.separateAxis = on; }
    void setClampVelocityModuleMultiplyDragByParticleSize(bool on) { _clampVelocity.multiplyDragByParticleSize = on; }
    void setClampVelocityModuleMultiplyDragByParticleVelocity(bool on) {
        _clampVelocity.multiplyDragByParticleVelocity = on;
    }
    void setClampVelocityModuleDampen(float value) { _clampVelocity.dampen = value; }
    bool getClampVelocityModuleEnabled() const { return _clampVelocity.enabled; }
    Curve getClampVelocityModuleXCurve() const { return dataOf(_clampVelocity.x); }
    Curve getClampVelocityModuleYCurve() const { return dataOf(_clampVelocity.y); }
    Curve getClampVelocityModuleZCurve() const { return dataOf(_clampVelocity.z); }
    bool getClampVelocityModuleInWorldSpace() const { return _clampVelocity.inWorldSpace; }
    Curve getClampVelocityModuleMagnitude() const { return dataOf(_clampVelocity.magnitude); }
    Curve getClampVelocityModuleDrag() const { return dataOf(_clampVelocity.drag); }
    bool getClampVelocityModuleSeparateAxis() const { return _clampVelocity.separateAxis; }
    bool getClampVelocityModuleMultiplyDragByParticleSize() const { return _clampVelocity.multiplyDragByParticleSize; }
    bool getClampVelocityModuleMultiplyDragByParticleVelocity() const {
        return _clampVelocity.multiplyDragByParticleVelocity;
    }
    float getClampVelocityModuleDampen() const { return _clampVelocity.dampen; }

    // Size.
    void setSizeModuleEnabled(bool on) { _sizeOverLife.enabled = on; }
    void setSizeModuleCurve(const Curve& data) { assign(_sizeOverLife.curve, data); }
    bool getSizeModuleEnabled() const { return _sizeOverLife.enabled; }
    Curve getSizeModuleCurve() const { return dataOf(_sizeOverLife.curve); }
    void setSizeBySpeedModuleEnabled(bool on) { _sizeBySpeed.enabled = on; }
    void setSizeBySpeedModuleCurve(const Curve& data) { assign(_sizeBySpeed.curve, data); }
    void setSizeBySpeedModuleRange(Vec2 value) { _sizeBySpeed.range = value; }
    bool getSizeBySpeedModuleEnabled() const { return _sizeBySpeed.enabled; }
    Curve getSizeBySpeedModuleCurve() const { return dataOf(_sizeBySpeed.curve); }
    Vec2 getSizeBySpeedModuleRange() const { return _sizeBySpeed.range; }

    // Colour.
    void setColorModuleEnabled(bool on) { _colorOverLife.enabled = on; }
    void setColorModuleGradient(const Colors& data) { assign(_colorOverLife.gradient, data); }
    bool getColorModuleEnabled() const { return _colorOverLife.enabled; }
    Colors getColorModuleGradient() const { return dataOf(_colorOverLife.gradient); }
    void setColorBySpeedModuleEnabled(bool on) { _colorBySpeed.enabled = on; }
    void setColorBySpeedModuleGradient(const Colors& data) { assign(_colorBySpeed.gradient, data); }
    void setColorBySpeedModuleRange(Vec2 value) { _colorBySpeed.range = value; }
    bool getColorBySpeedModuleEnabled() const { return _colorBySpeed.enabled; }
    Colors getColorBySpeedModuleGradient() const { return dataOf(_colorBySpeed.gradient); }
    Vec2 getColorBySpeedModuleRange() const { return _colorBySpeed.range; }

    // As a sub-emitter.
    void setSubEmitterModuleEnabled(bool on) { _subEmitter.enabled = on; }
    void setSubEmitterModuleSubEmitterType(int code) { _subEmitter.subEmitterType = ParticleSystemSubType{code}; }
    void setSubEmitterModuleInheritColor(bool on) { _subEmitter.setInherits(InheritColor, on); }
    void setSubEmitterModuleInheritSize(bool on) { _subEmitter.setInherits(InheritSize, on); }
    void setSubEmitterModuleInheritRotation(bool on) { _subEmitter.setInherits(InheritRotation, on); }
    void setSubEmitterModuleInheritLifetime(bool on) { _subEmitter.setInherits(InheritLifetime, on); }
    void setSubEmitterModuleInheritDuration(bool on) { _subEmitter.setInherits(InheritDuration, on); }
    bool getSubEmitterModuleEnabled() const { return _subEmitter.enabled; }
    int getSubEmitterModuleSubEmitterType() const { return static_cast<int>(_subEmitter.subEmitterType); }
    bool getSubEmitterModuleInheritColor() const { return _subEmitter.inherits(InheritColor); }
    bool getSubEmitterModuleInheritSize() const { return _subEmitter.inherits(InheritSize); }
    bool getSubEmitterModuleInheritRotation() const { return _subEmitter.inherits(InheritRotation); }
    bool getSubEmitterModuleInheritLifetime() const { return _subEmitter.inherits(InheritLifetime); }
    bool getSubEmitterModuleInheritDuration() const { return _subEmitter.inherits(InheritDuration); }

    // Texture sheet.
    void setUVModuleEnabled(bool on) { _uv.enabled = on; }
    void setUVModuleMode(int code) { _uv.mode = UVMode{code}; }
    void setUVModuleCurve(const Curve& data) { assign(_uv.frameOverTime, data); }
    void setUVModuleAnimationType(int code) { _uv.animationType = UVAnimationType{code}; }
    void setUVModuleTilesX(int value) { _uv.tilesX = value; }
    void setUVModuleTilesY(int value) { _uv.tilesY = value; }
    void setUVModuleRowIndex(int value) { _uv.rowIndex = value; }
    void setUVModuleCycles(float value) { _uv.cycles = value; }
    void setUVModuleRandomRow(bool on) { _uv.randomRow = on; }
    void setUVModuleFrameNamePrefix(const std::string& value) { _uv.rename(&UVModule::frameNamePrefix, value); }
    void setUVModuleFrameStartIndex(int value) { _uv.rename(&UVModule::frameStartIndex, value); }
    void setUVModuleFrameEndIndex(int value) { _uv.rename(&UVModule::frameEndIndex, value); }
    /// Scene files carry a count, but the frames that are found decide it.
    void setUVModuleFrameCount(int) {}
    bool getUVModuleEnabled() const { return _uv.enabled; }
    int getUVModuleMode() const { return static_cast<int>(_uv.mode); }
    Curve getUVModuleCurve() const { return dataOf(_uv.frameOverTime); }
    int getUVModuleAnimationType() const { return static_cast<int>(_uv.animationType); }
    int getUVModuleTilesX() const { return _uv.tilesX; }
    int getUVModuleTilesY() const { return _uv.tilesY; }
    int getUVModuleRowIndex() const { return _uv.rowIndex; }
    float getUVModuleCycles() const { return _uv.cycles; }
    bool getUVModuleRandomRow() const { return _uv.randomRow; }
    const std::string& getUVModuleFrameNamePrefix() const { return _uv.frameNamePrefix; }
    int getUVModuleFrameStartIndex() const { return _uv.frameStartIndex; }
    int getUVModuleFrameEndIndex() const { return _uv.frameEndIndex; }
    int getUVModuleFrameCount() const { return 0; }

    // Drawing.
    void setRendererScale(float value) { _readOnly.rendererScale = _renderer.scale = value; }
    void setRendererRenderMode(int code) { _renderer.renderMode = ParticleSystemRenderMode{code}; }
    void setRendererSortMode(int code) { _renderer.sortMode = ParticleSystemSortMode{code}; }
    void setRendererOrthographic(bool on) { _renderer.orthographic = on; }
    void setRendererMaxParticleSize(float value) { _renderer.maxParticleSize = value; }
    void setRendererCameraVelocityScale(float value) { _renderer.cameraVelocityScale = value; }
    void setRendererVelocityScale(float value) { _renderer.velocityScale = value; }
    void setRendererLengthScale(float value) { _renderer.lengthScale = value; }
    void setRendererSortingFudge(float value) { _renderer.sortingFudge = value; }
    void setRendererNormalDirection(float value) { _renderer.normalDirection = value; }
    float getRendererScale() const { return _renderer.scale; }
    int getRendererRenderMode() const { return static_cast<int>(_renderer.renderMode); }
    int getRendererSortMode() const { return static_cast<int>(_renderer.sortMode); }
    bool getRendererOrthographic() const { return _renderer.orthographic; }
    float getRendererMaxParticleSize() const { return _renderer.maxParticleSize; }
    float getRendererCameraVelocityScale() const { return _renderer.cameraVelocityScale; }
    float getRendererVelocityScale() const { return _renderer.velocityScale; }
    float getRendererLengthScale() const { return _renderer.lengthScale; }
    float getRendererSortingFudge() const { return _renderer.GetSortingFudge(); }
    float getRendererNormalDirection() const { return _renderer.normalDirection; }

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
    SubEmitterModule _subEmitter;
    UVModule _uv;
    ParticleSystemRendererData _renderer;

private:
    static void assign(MinMaxCurve& curve, const Curve& data) { TransferMinMaxCurveFromData(curve, data); }
    static void assign(MinMaxGradient& colors, const Colors& data) { TransferMinMaxGradientFromData(colors, data); }
    static Curve dataOf(const MinMaxCurve& curve) { return TransferMinMaxCurveToData(curve); }
    static Colors dataOf(const MinMaxGradient& colors) { return TransferMinMaxGradientToData(colors); }
};

} // namespace KKP
