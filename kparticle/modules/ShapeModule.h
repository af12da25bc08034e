#pragma once

#include "kparticle/math/Rand.h"
#include "kparticle/modules/ParticleSystemModule.h"

#include <optional>

namespace KKP {

/// Cones and boxes emit along z, the others outwards. Any other code leaves particles at the emitter.
enum class ShapeType : int32_t {
    Sphere = 0,
    SphereSurface = 1,
    Hemisphere = 2,
    HemisphereSurface = 3,
    ConeBase = 4,
    Box = 5,
    ConeBaseRim = 7,
    ConeVolume = 8,
    ConeSurface = 9,
    Circle = 10,
};

/// Gives new particles their place and direction.
class ShapeModule : public ParticleSystemModule {
public:
    ShapeType type = ShapeType::ConeBase;
    float radius = 1;
    /// From 0, the outer edge only, to 1, the whole radius.
    float radiusThickness = 1;
    /// Degrees between a cone's axis and its side.
    float angle = 25;
    float length = 5;
    /// Degrees of the circle.
    float arc = 360;
    /// The circle gives each particle of one emission an equal slot, of which this share is left to chance.
    bool burstSpread = false;
    float spreadSpaceThickness = 1;
    float boxX = 1;
    float boxY = 1;
    float boxZ = 1;
    bool randomDirection = false;

    ShapeModule() { enabled = true; }

    void ResetSeed(const ParticleSystemReadOnlyState& readOnly) { _random = Rand(readOnly.takeSeed()); }
    Rand& GetRandom() { return _random; }
    /// Moves the particles from `first` on into the shape and turns them, at the speed that they have.
    void Start(const ParticleSystemState& state, ParticleSystemParticles& set, const Mat4& emitter, size_t first);
    /// Makes the box that of the shape, widened by how far the slowest (x) and the fastest (y) particles get.
    void CalculateProceduralBounds(Box& box, Vec3 scale, Vec2 reach) const;

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(type, "type");
        transfer.Transfer(radius, "radius");
        transfer.Transfer(radiusThickness, "radiusThickness");
        transfer.Transfer(angle, "angle");
        transfer.Transfer(length, "length");
        transfer.Transfer(boxX, "boxX");
        transfer.Transfer(boxY, "boxY");
        transfer.Transfer(boxZ, "boxZ");
        transfer.Transfer(randomDirection, "randomDirection");
    }

private:
    struct Ray {
        Vec3 origin;
        Vec3 direction;
    };

    Ray drawFromSphere();
    Ray drawFromCone();
    Ray drawFromBox();
    Ray drawFromCircle(float radians);
    Vec3 drawDirection();
    Vec2 drawOnUnitCircle();
    void EmitterStoreData(const Matrix3x3f& turn, Vec3 scale, ParticleSystemParticles& set, size_t i, Ray ray);

    /// These two keep even their random directions within the cone.
    bool isBaseOfCone() const { return type == ShapeType::ConeBase || type == ShapeType::ConeBaseRim; }
    std::optional<Box> volume() const;
    Box directions() const;

    Rand _random;
};

} // namespace KKP
