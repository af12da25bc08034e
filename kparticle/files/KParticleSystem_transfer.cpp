/*
 * Reads and writes all settings of a particle system through one template, so that the four
 * formats share a single list of modules. Each Transfer overload runs it with its own kind of
 * reader or writer.
 */
#include "kparticle/files/JsonRead.h"
#include "kparticle/files/JsonWrite.h"
#include "kparticle/files/StreamedBinaryRead.h"
#include "kparticle/files/StreamedBinaryWrite.h"
#include "kparticle/system/KParticleSystem.h"

namespace KKP {

// The order of the calls is the binary layout, since that format stores no names: moving, adding
// or dropping a module makes existing binary data read wrongly.
template <class Kind>
void KParticleSystem::transferSettings(Kind& transfer) {
    _readOnly.Transfer(transfer);
    _readOnly.CheckConsistency();

    // The check follows each module at once, when writing too, and is left out for types without
    // one.
    const auto transferModule = [&transfer](auto& settings, const char* name) {
        transfer.Transfer(settings, name);
        if constexpr (requires { settings.CheckConsistency(); })
            settings.CheckConsistency();
    };
    transferModule(_initial, "InitialModule");
    transferModule(_shape, "ShapeModule");
    transferModule(_emission, "EmissionModule");
    transferModule(_sizeOverLife, "SizeModule");
    transferModule(_rotationOverLife, "RotationModule");
    transferModule(_colorOverLife, "ColorModule");
    transferModule(_uv, "UVModule");
    transferModule(_velocity, "VelocityModule");
    transferModule(_force, "ForceModule");
    transferModule(_externalForces, "ExternalForcesModule");
    transferModule(_clampVelocity, "ClampVelocityModule");
    transferModule(_sizeBySpeed, "SizeBySpeedModule");
    transferModule(_rotationBySpeed, "RotationBySpeedModule");
    transferModule(_colorBySpeed, "ColorBySpeedModule");
    transferModule(_collision, "CollisionModule");
    transferModule(_subEmitter, "SubEmitterModule");
    transferModule(_renderer, "ParticleSystemRenderer");

    // Must come after the renderer's transfer, which may have just changed the scale.
    _readOnly.rendererScale = _renderer.scale;
    if (Kind::kReads)
        _shape.ResetSeed(_readOnly);
}

// Only this overload also marks the procedural state as invalid.
void KParticleSystem::Transfer(JsonRead& transfer) {
    transferSettings(transfer);
    _state.proceduralInvalid = true;
}

void KParticleSystem::Transfer(JsonWrite& transfer) {
    transferSettings(transfer);
}

void KParticleSystem::Transfer(StreamedBinaryRead& transfer) {
    transferSettings(transfer);
}

void KParticleSystem::Transfer(StreamedBinaryWrite& transfer) {
    transferSettings(transfer);
}

} // namespace KKP
