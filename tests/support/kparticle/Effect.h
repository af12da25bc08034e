#pragma once

#include "engine/render/Vertex.h"
#include "kparticle/system/KParticleSystem.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gtest/gtest.h>

namespace support {

/// A stage for particle systems written as scenes, with a square frame "dot" to draw them with.
struct Effect : SceneFiles {
    Effect();

    /// Shows one system, named "it", with these attributes and children, and lets the frame without time pass.
    KKP::KParticleSystem& play(const std::string& attributes, const std::string& children = "");
    KKP::KParticleSystem& system(std::string_view name) const { return get<KKP::KParticleSystem>(name); }

    static void step(float dt, int frames = 1);
    /// What the last frame drew.
    static std::vector<engine::Quad> quads();
};

testing::AssertionResult isNear(engine::Vec3 actual, engine::Vec3 expected, float tolerance = 1e-3f);

} // namespace support
