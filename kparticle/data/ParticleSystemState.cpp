#include "kparticle/data/ParticleSystemState.h"

#include "kparticle/math/Affine.h"

namespace KKP {

void ParticleSystemState::setLocalToWorld(const Mat4& matrix) {
    localToWorld = matrix;
    InvertMatrix4x4_General3D(localToWorld, worldToLocal);
}

Mat4 ParticleSystemState::emitterMatrix(const ParticleSystemReadOnlyState& readOnly) const {
    return readOnly.useLocalSpace ? Mat4() : localToWorld;
}

void ParticleSystemState::Tick(const ParticleSystemReadOnlyState& readOnly, float dt) {
    cycleTime += dt;
    for (SubEmitterEmitCommand& command : subEmitterCommands.commands)
        command.age += dt;
    if (const float length = readOnly.cycleLength(); cycleTime > length)
        cycleTime = readOnly.looping ? cycleTime - length : length;
}

void ParticleSystemState::forgetSubEmitters() {
    for (auto& list : subEmitters)
        list.clear();
}

void ParticleSystemState::ClearSubEmitterCommandBuffer() {
    forgetSubEmitters();
    subEmitterCommands = {};
}

Matrix3x3f GetTransformationMatrix(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                                   bool moduleInWorld) {
    if (readOnly.useLocalSpace != moduleInWorld)
        return Matrix3x3f::identity;
    return moduleInWorld ? state.worldToLocal : state.localToWorld;
}

std::pair<Matrix3x3f, Matrix3x3f> GetTransformationMatrices(const ParticleSystemReadOnlyState& readOnly,
                                                            const ParticleSystemState& state, bool moduleInWorld) {
    const Matrix3x3f turn = GetTransformationMatrix(readOnly, state, moduleInWorld);
    return {turn, Matrix3x3f(turn).Transpose()};
}

std::pair<Vec3, Vec3> CalculatePositionAndVelocity(const ParticleSystemReadOnlyState& readOnly,
                                                   const ParticleSystemState& state, const ParticleSystemParticles& set,
                                                   size_t i) {
    if (!readOnly.useLocalSpace)
        return {set.position[i], set.totalVelocity(i)};
    return {state.localToWorld.transformPoint3D(set.position[i]),
            Matrix3x3f(state.localToWorld) * set.totalVelocity(i)};
}

} // namespace KKP
