/*
 * Shows a particle system inside a small scene, advances it through the director and reads back
 * the vertices that the renderer drew. A call of play replaces the scene before it, so that its
 * quads do not mix with the new ones.
 */
#include "tests/support/kparticle/Effect.h"

#include "engine/render/RenderPass.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace support {

Effect::Effect() {
    addFrame("dot.png", 16, 16);
}

KKP::KParticleSystem& Effect::play(const std::string& attributes, const std::string& children) {
    if (root)
        root->removeFromParent();
    show("<Node><KParticleSystem name='it' " + attributes + ">" + children + "</KParticleSystem></Node>");
    // One tick of zero seconds draws a first frame without ageing the particles.
    step(0);
    return system("it");
}

void Effect::step(float dt, int frames) {
    // Each frame gets the full dt: step(0.5f, 3) passes 1.5 seconds.
    for (; frames > 0; --frames)
        Director::getInstance()->tick(dt);
}

std::vector<Quad> Effect::quads() {
    const std::span<const Vertex> vertices = Director::getInstance()->getRenderer().getLastFrame().vertices;
    std::vector<Quad> found;
    // Four vertices make a quad, and an incomplete rest is left out: 10 vertices give two quads.
    // Adding 3 to i, instead of subtracting it from the size, keeps an empty frame from wrapping
    // around.
    for (size_t i = 0; i + 3 < vertices.size(); i += 4)
        found.push_back({vertices[i], vertices[i + 1], vertices[i + 2], vertices[i + 3]});
    return found;
}

testing::AssertionResult isNear(Vec3 actual, Vec3 expected, float tolerance) {
    // Measures the distance between the points, not each axis. A NaN makes the comparison false
    // and so fails.
    if ((actual - expected).length() <= tolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << actual.x << " " << actual.y << " " << actual.z << " is not " << expected.x
                                       << " " << expected.y << " " << expected.z;
}

} // namespace support
