/*
 * Computes the four corners, colours and texture coordinates of each particle's quad in world
 * space. The render mode picks a shape function and the sheet mode a frame function, both once per
 * call. The builder's loop is compiled for each pair, so it does not ask for the mode again at
 * every particle. For each batch it first works out the rotations, then places the centres, asks
 * for frame and corners, and stores them. Nothing is kept between calls.
 */
#include "kparticle/drawing/ParticleGeometry.h"

#include <cstring>

using engine::Quad;
using engine::TexCorners;
using engine::Vertex;

namespace KKP {
namespace {

using Frame = KKP_PARTICLEQUAD_VERTEX_INFO;
using Input = ParticleSystemGeomConstInputData;

/// A point that the compiler keeps in one register.
using Point = float __attribute__((vector_size(16)));

// The fourth lane carries no meaning until `store` puts the colour there.
Point toPoint(Vec3 v) {
    return Point{v.x, v.y, v.z, 0};
}

struct Corners {
    Point topLeft, bottomLeft, topRight, bottomRight;
};

/// One particle, as the shapes need it.
struct Placed {
    // In the particle set, not among the quads; the stretched shape looks up the velocity with it.
    size_t index;
    Point centre;
    float halfSize;
    /// Cosine and sine of its rotation.
    Vec2 turn;
    const Frame& frame;
};

/// Cosine and sine to a float's precision, without branches or calls, so that a loop does several at once.
[[gnu::always_inline]] inline Vec2 cosineAndSine(float degrees) {
    // Adding this rounds to a whole number and leaves that in the lowest bits.
    constexpr float kRounder = 1.5f * (1 << 23);
    // Finds the nearest quarter turn: 100 degrees give 1.11, which rounds to 1 and leaves 10
    // degrees. Compiler options that let float sums be reordered would cancel the rounder and
    // break this.
    const float rounded = degrees * (1.0f / 90) + kRounder;
    const auto quarters = std::bit_cast<uint32_t>(rounded);
    // At most 45 degrees, about 0.785, remain for ordinary angles. The limit matters for rotations
    // too large for the rounder, where the polynomials would otherwise run off.
    const float x = within(engine::toRadians(degrees - (rounded - kRounder) * 90), -1, 1);
    const float x2 = x * x;
    const float cosine = 1 + x2 * (-0.5f + x2 * (4.1666646e-2f + x2 * (-1.3887316e-3f + x2 * 2.4433157e-5f)));
    const float sine = x + x * x2 * (-1.6666655e-1f + x2 * (8.3321609e-3f + x2 * -1.9515296e-4f));
    const float sign = quarters & 2 ? -1.0f : 1.0f;
    // Odd quarters swap the two and bit 1 negates both. For 100 degrees the cosine is -sin 10,
    // about -0.174, and the sine is cos 10, about 0.985. Negative angles work too, since -1 leaves
    // both low bits set.
    return {sign * (quarters & 1 ? -sine : cosine), sign * (quarters & 1 ? cosine : sine)};
}

void store(Vertex& vertex, Point place, Color4B color, Vec2 coordinates) {
    place[3] = std::bit_cast<float>(color);
    // Writes place and colour in one go, which relies on a Vertex starting with three floats and a
    // four-byte colour.
    std::memcpy(static_cast<void*>(&vertex), &place, sizeof place);
    vertex.u = coordinates.x;
    vertex.v = coordinates.y;
}

void store(Quad& quad, const Corners& places, Color4B color, const TexCorners& coordinates) {
    store(quad.topLeft, places.topLeft, color, coordinates.topLeft);
    store(quad.bottomLeft, places.bottomLeft, color, coordinates.bottomLeft);
    store(quad.topRight, places.topRight, color, coordinates.topRight);
    store(quad.bottomRight, places.bottomRight, color, coordinates.bottomRight);
}

Frame tileOf(UVModule::Tiles tiles, float sheetFrame) {
    // With 4 tiles across, 2 down and a count of 8, a sheetFrame of 0.7 gives tile 5: column 1,
    // row 1, from (0.25, 0.5) to (0.5, 1). The value has to stay below 1, as 1 gives row 2, past
    // the sheet.
    const int tile = truncated(tiles.count() * sheetFrame);
    const Vec2 size(1.0f / static_cast<float>(tiles.across), 1.0f / static_cast<float>(tiles.down));
    const Vec2 from(static_cast<float>(tile % tiles.across) * size.x, static_cast<float>(tile / tiles.across) * size.y);
    const Vec2 to = from + size;
    return {.corners = {from, {from.x, to.y}, {to.x, from.y}, to}};
}

Frame spriteFrameOf(const Input& input, float sheetFrame) {
    const std::vector<Frame>& frames = input.settings.spriteFrames;
    const auto count = static_cast<float>(frames.size());
    // A sheetFrame of 1 with 5 frames is held at 4, the last. The list must not be empty, which
    // GenerateParticleGeometry checks before choosing this function.
    const Frame& frame = frames[truncated(within(sheetFrame * count, 0, count - 1))];
    // Without a frame rect just the texture corners count, and the edges are those of a default
    // Frame.
    return input.usesFrameRect ? frame : Frame{.corners = frame.corners};
}

auto billboard(const Input& input) {
    return [scale = toPoint(input.scale)](const Placed& particle) {
        const auto [cosine, sine] = particle.turn;
        // Positive angles turn clockwise: at 90 degrees `right` points down and `up` points right.
        // The scale comes after the turn, so it stretches along the world's axes, whatever the
        // rotation.
        const Point right = scale * Point{cosine, -sine, 0, 0} * particle.halfSize;
        const Point up = scale * Point{sine, cosine, 0, 0} * particle.halfSize;
        const Point leftEdge = particle.centre - right * particle.frame.left;
        const Point rightEdge = particle.centre + right * particle.frame.right;
        const Point above = up * particle.frame.top;
        const Point below = up * particle.frame.bottom;
        return Corners{leftEdge + above, leftEdge - below, rightEdge + above, rightEdge - below};
    };
}

/// The picture's left edge leads. Its width is turned towards the camera.
auto stretched(const Input& input, const ParticleSystemParticles& set) {
    // Holds references to the input and the set, so it must not outlive either.
    return [&](const Placed& particle) {
        const Vec3 velocity = Matrix3x3f(input.toWorld) * set.totalVelocity(particle.index);
        Vec3 tail;
        Vec2 across(1, 0);
        // Keeps the division by the speed below away from 0. Slower than about 0.003, the tail
        // stays zero and the quad has no area.
        if (dot(velocity, velocity) > 1e-5f) {
            const float length = particle.halfSize * input.settings.lengthScale * (input.scale.x + input.scale.y);
            // Points against the motion. Size 2, lengthScale 3 and scale 1 make a length of 6;
            // speed 4 with velocityScale 0.5 adds 2, so the tail is 8 long.
            tail = velocity * -(input.settings.velocityScale + length / velocity.length());
            const Vec3 seen = Vec3{particle.centre[0], particle.centre[1], particle.centre[2]} - input.camera;
            const Vec3 normal = cross(tail, seen);
            across = Vec2(normal.x, normal.y).normalized();
        }
        const Point side = toPoint(input.scale) * Point{across.x, across.y, 0, 0} * particle.halfSize;
        // With left and right at 1, the front lies on the particle itself and the back at the end
        // of the tail.
        const Point front = particle.centre + toPoint(tail) * ((1 - particle.frame.left) / 2);
        const Point back = particle.centre + toPoint(tail) * ((1 + particle.frame.right) / 2);
        const Point above = side * particle.frame.top;
        const Point below = side * particle.frame.bottom;
        return Corners{front + above, front - below, back + above, back - below};
    };
}

auto inPlane(const Input& input, Vec3 firstAxis, Vec3 secondAxis) {
    const Point x = toPoint(scaled(firstAxis, input.scale));
    const Point y = toPoint(scaled(secondAxis, input.scale));
    return [x, y](const Placed& particle) {
        const auto [cosine, sine] = particle.turn;
        // The corners lie on the turned axes, so the size is the diagonal: size 10 gives sides of
        // about 7.07. The frame's edges play no part here.
        const Point a = (x * cosine + y * sine) * particle.halfSize;
        const Point b = (y * cosine - x * sine) * particle.halfSize;
        return Corners{particle.centre + a, particle.centre - b, particle.centre + b, particle.centre - a};
    };
}

/// Writes the quads of a run of particles in one shape.
struct Builder {
    // Its length decides how many particles are built; quads[0] belongs to particle `first`.
    std::span<Quad> quads;
    const Input& input;
    const ParticleSystemParticles& set;
    const ParticleSystemParticlesTempData& temp;
    size_t first;

    void GenerateParticleGeometry(auto shape, float extraDegrees = 0) const {
        const bool animated = !temp.sheetFrame.empty();
        // Grid tiles divide the whole texture, so a system with a frame rect shows its default
        // frame instead.
        if (animated && input.sheetMode == UVMode::SpriteFrames && !input.settings.spriteFrames.empty())
            build(shape, extraDegrees, [&](size_t i) { return spriteFrameOf(input, temp.sheetFrame[i]); });
        else if (animated && input.sheetMode == UVMode::Grid && !input.usesFrameRect)
            build(shape, extraDegrees, [&](size_t i) { return tileOf(input.tiles, temp.sheetFrame[i]); });
        else
            build(shape, extraDegrees, [frame = input.defaultFrame](size_t) -> const Frame& { return frame; });
    }

    void build(auto shape, float extraDegrees, auto frameOf) const {
        // Rotations get a loop of their own so that several can be computed at once. The last
        // batch may be short: 300 quads take 128, 128 and 44.
        constexpr size_t kBatch = 128;
        // Local copies, which writing a quad cannot be suspected to change.
        const auto [target, count, start] = std::tuple(quads.data(), quads.size(), first);
        const auto [positions, rotations] = std::pair(set.position.data(), set.rotation.data());
        const auto [colors, sizes] = std::pair(temp.color.data(), temp.size.data());
        Point toWorld[4];
        // Each Point becomes one column of the matrix, the last being the translation.
        std::memcpy(toWorld, input.toWorld.m, sizeof toWorld);

        for (size_t done = 0; done < count; done += kBatch) {
            const size_t batch = std::min(kBatch, count - done);
            float cosines[kBatch], sines[kBatch];
            for (size_t k = 0; k < batch; ++k) {
                const Vec2 turn = cosineAndSine(rotations[start + done + k] + extraDegrees);
                cosines[k] = turn.x;
                sines[k] = turn.y;
            }
            for (size_t k = 0; k < batch; ++k) {
                const size_t i = start + done + k;
                const Vec3 p = positions[i];
                const Point centre = toWorld[0] * p.x + toWorld[1] * p.y + toWorld[2] * p.z + toWorld[3];
                // The reference keeps a returned Frame alive until the quad is stored.
                const Frame& frame = frameOf(i);
                const Corners corners = shape(Placed{i, centre, sizes[i] / 2, {cosines[k], sines[k]}, frame});
                store(target[done + k], corners, colors[i], frame.corners);
            }
        }
    }
};

} // namespace

void GenerateParticleGeometryForMode(std::span<Quad> quads, const Input& input, const ParticleSystemParticles& set,
                                     const ParticleSystemParticlesTempData& temp, size_t first) {
    // Degrees, not radians: effects made for these two modes stand on a corner.
    constexpr float kPlaneTurn = 0.7853982f;
    const Builder builder{quads, input, set, temp, first};
    using enum ParticleSystemRenderMode;
    switch (input.settings.renderMode) {
    case Billboard: return builder.GenerateParticleGeometry(billboard(input));
    case Stretched: return builder.GenerateParticleGeometry(stretched(input, set));
    case Horizontal: return builder.GenerateParticleGeometry(inPlane(input, kUnitX * -1, kUnitZ), kPlaneTurn);
    case Vertical: return builder.GenerateParticleGeometry(inPlane(input, kUnitX, kUnitY), kPlaneTurn);
    // Leaves the quads as they were; Render turns this mode away earlier through hasQuads.
    case None: return;
    }
}

} // namespace KKP
