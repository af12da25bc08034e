/*
 * Spreads new particles over a shape and points them in its directions. Start picks a draw method
 * by type, which returns a ray in the shape's own space, and EmitterStoreData scales, turns and
 * adds it to a particle that already has a position and a speed. The bounds follow the same shapes
 * without drawing: volume() tells where particles can start and directions() where they can head.
 * A change to a draw method therefore needs a matching change in those two.
 */
#include "kparticle/modules/ShapeModule.h"

using engine::toRadians;

// The order in which each shape draws its random numbers decides what a stored seed looks like.
namespace KKP {
namespace {

// Codes 6 and 11 pass the clamp without a named shape. They match no case in Start, and volume()
// returns nothing for them.
constexpr int kHighestCode = 11;

// Finds an axis at right angles to z and the direction. For a unit direction within about 6
// degrees of the z axis the cross product is too short to trust, so the offset is tried next, and
// then y.
Vec3 axisAcross(Vec3 direction, Vec3 offset) {
    for (const Vec3 candidate : {cross(kUnitZ, direction), cross(kUnitZ, offset)}) {
        if (dot(candidate, candidate) > 0.01)
            return normalized(candidate);
    }
    return kUnitY;
}

} // namespace

void ShapeModule::Start(const ParticleSystemState& state, ParticleSystemParticles& set, const Mat4& emitter,
                        size_t first) {
    const auto placeEach = [&](auto draw) {
        for (size_t i = first; i < set.array_size(); ++i)
            EmitterStoreData(emitter, state.emitterScale, set, i, draw(i - first));
    };
    using enum ShapeType;
    switch (type) {
    case Sphere:
    case SphereSurface:
    case Hemisphere:
    case HemisphereSurface: return placeEach([&](size_t) { return drawFromSphere(); });
    case ConeBase:
    case ConeBaseRim:
    case ConeVolume:
    case ConeSurface: return placeEach([&](size_t) { return drawFromCone(); });
    case Box: return placeEach([&](size_t) { return drawFromBox(); });
    case Circle:
        if (!burstSpread)
            return placeEach([&](size_t) { return drawFromCircle(toRadians(arc) * _random.GetFloat()); });
        // One shift serves the whole emission and turns all slots together. With a thickness of
        // 0.25 the shift is at most 0.75 and each particle's own share at most 0.25, so it stays
        // in its slot. For 4 particles on a full circle the slots are 90 degrees wide, and a
        // thickness of 0 puts the particles exactly 90 degrees apart.
        const float shift = (1 - spreadSpaceThickness) * _random.GetFloat();
        // The count is at least 1, so an emission without particles does not divide by zero.
        const float slot = toRadians(arc) / static_cast<float>(std::max<size_t>(set.array_size() - first, 1));
        return placeEach([&](size_t number) {
            return drawFromCircle(slot *
                                  (shift + spreadSpaceThickness * _random.GetFloat() + static_cast<float>(number)));
        });
    }
}

Vec2 ShapeModule::drawOnUnitCircle() {
    const float radians = kTwoPi * (1 - _random.GetFloat());
    return {std::cos(radians), std::sin(radians)};
}

// An even draw of z covers the sphere evenly, where an even draw of the polar angle would crowd
// the poles. The root is the radius of the circle at that height.
Vec3 ShapeModule::drawDirection() {
    const float z = LerpV(1.0f, -1.0f, _random.GetFloat());
    const Vec2 around = drawOnUnitCircle() * std::sqrt(1 - z * z);
    return {around.x, around.y, z};
}

ShapeModule::Ray ShapeModule::drawFromSphere() {
    float distance = radius;
    if (type == ShapeType::Sphere || type == ShapeType::Hemisphere) {
        const float hollow = atLeast(1 - radiusThickness, 0);
        // Volume grows with the cube of the distance, so the draw is made between cubes and the
        // cube root taken. With a thickness of 0.5 it lies between 0.125 and 1, which gives 0.5 to
        // 1 of the radius.
        distance *= std::pow(LerpV(1.0f, hollow * hollow * hollow, _random.GetFloat()), 0.33333334f);
    }
    Vec3 point = drawDirection() * distance;
    if (type == ShapeType::Hemisphere || type == ShapeType::HemisphereSurface)
        point.z = std::abs(point.z);
    // The point doubles as its outward direction. Its length does not matter, as EmitterStoreData
    // normalizes it.
    return {point, point};
}

ShapeModule::Ray ShapeModule::drawFromCone() {
    const bool filled = type == ShapeType::ConeBase || type == ShapeType::ConeVolume;
    const float distance = filled ? LerpV(1.0f, atLeast(1 - radiusThickness, 0.001f), _random.GetFloat()) : 1;
    const Vec2 onBase = drawOnUnitCircle().normalized() * distance;

    // The lean grows with the distance from the axis: at an angle of 30 degrees a particle on the
    // rim leans by 0.5 and one halfway by 0.25, against a height of 0.87. The paths thus fan out
    // instead of crossing.
    Vec2 lean = onBase;
    if (randomDirection && isBaseOfCone()) {
        lean = drawOnUnitCircle();
        // The root spreads the leans evenly over the disc rather than towards its middle.
        lean *= std::sqrt(1 - _random.GetFloat());
    }
    lean *= std::sin(toRadians(angle));
    Ray ray{{radius * onBase.x, radius * onBase.y, 0}, {lean.x, lean.y, std::cos(toRadians(angle))}};
    // Moves the start along the particle's own path, so the cone's volume and surface follow the
    // same fan as its base.
    if (!isBaseOfCone())
        ray.origin += normalized(ray.direction) * (length * _random.GetFloat());
    return ray;
}

ShapeModule::Ray ShapeModule::drawFromBox() {
    const auto along = [this](float size) { return LerpV(size / 2, -size / 2, _random.GetFloat()); };
    return {{along(boxX), along(boxY), along(boxZ)}, kUnitZ};
}

ShapeModule::Ray ShapeModule::drawFromCircle(float radians) {
    const float hollow = std::sqrt(atLeast(1 - radiusThickness, 0));
    const Vec3 outwards{std::cos(radians), std::sin(radians), 0};
    return {outwards * (radius * std::sqrt(LerpV(hollow, 1.0f, _random.GetFloat()))), outwards};
}

void ShapeModule::EmitterStoreData(const Matrix3x3f& turn, Vec3 scale, ParticleSystemParticles& set, size_t i,
                                   Ray ray) {
    // Only the direction is replaced. The ray has been drawn by now, so the place still comes from
    // the shape.
    const Vec3 direction = normalized(randomDirection && !isBaseOfCone() ? drawDirection() : ray.direction);
    const Vec3 offset = turn * scaled(ray.origin, scale);
    // The old velocity gives only its length, so it must be set before the shape runs; a velocity
    // of zero would stay zero.
    set.velocity[i] = turn * (direction * set.velocity[i].length());
    set.position[i] += offset;
    if (set.usesAxisOfRotation)
        set.axisOfRotation[i] = axisAcross(direction, offset);
}

// Empty for a type without a shape, so that the caller keeps the box that it passed in.
std::optional<Box> ShapeModule::volume() const {
    const auto centred = [](Vec3 corner) { return KKP::Box{corner * -1, corner}; };
    const auto standing = [](float half, float height) { return KKP::Box{{-half, -half, 0}, {half, half, height}}; };
    using enum ShapeType;
    switch (type) {
    case Sphere:
    case SphereSurface: return centred({radius, radius, radius});
    case Hemisphere:
    case HemisphereSurface: return standing(radius, radius);
    case ConeBase:
    case ConeBaseRim:
    case Circle: return standing(radius, 0);
    case ConeVolume:
    case ConeSurface:
        // The far end of the side adds to both extents: radius 1, length 5 and 30 degrees give a
        // half width of 1 + 2.5 = 3.5 and a height of 4.33.
        return standing(radius + length * std::sin(toRadians(angle)), length * std::cos(toRadians(angle)));
    case Box: return centred(Vec3{boxX, boxY, boxZ} * 0.5f);
    }
    return std::nullopt;
}

// Bounds each component of a unit direction, before any speed. Full spheres, and types without a
// shape, take the default.
Box ShapeModule::directions() const {
    constexpr KKP::Box kAnywhere{{-1, -1, -1}, {1, 1, 1}};
    if (randomDirection && !isBaseOfCone())
        return kAnywhere;
    const float lean = std::sin(toRadians(angle));
    using enum ShapeType;
    switch (type) {
    case Hemisphere:
    case HemisphereSurface: return {{-1, -1, 0}, {1, 1, 1}};
    case ConeBase:
    case ConeBaseRim:
    case ConeVolume:
    case ConeSurface: return {{-lean, -lean, 0}, {lean, lean, 1}};
    case Box: return {{}, kUnitZ};
    case Circle: return {{-1, -1, 0}, {1, 1, 0}};
    default: return kAnywhere;
    }
}

void ShapeModule::CalculateProceduralBounds(Box& box, Vec3 scale, Vec2 reach) const {
    box = volume().value_or(box);
    // Scaling comes before the widening, so the reach must already be in scaled units.
    box = {scaled(box.min, scale), scaled(box.max, scale)};
    if (randomDirection && !isBaseOfCone())
        reach = {std::abs(reach.x), std::abs(reach.y)};

    const Box way = directions();
    box = {lowest(box.min, box.min + way.min * reach.y), highest(box.max, box.max + way.max * reach.y)};
    const Vec3 a = way.min * reach.x;
    const Vec3 b = way.max * reach.x;
    box = {lowest(box.min, isBelowInAll(a, b) ? a : b), highest(box.max, isBelowInAll(b, a) ? a : b)};
}

void ShapeModule::CheckConsistency() {
    type = ShapeType{std::clamp(static_cast<int>(type), 0, kHighestCode)};
    // A sphere takes its directions from its points, and with a radius of 0 there would be none to
    // normalize.
    radius = atLeast(radius, 0.01f);
    // Up to 90 degrees the cosine is not negative, so a cone cannot open backwards.
    angle = within(angle, 0, 90);
    for (float* size : {&length, &boxX, &boxY, &boxZ})
        *size = atLeast(*size, 0);
}

} // namespace KKP
