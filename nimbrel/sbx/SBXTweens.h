#pragma once

#include "nimbrel/timeline/IntervalActions.h"
#include "nimbrel/timeline/ParticleTweens.h"

// The tweens of the older layer files are those of scene files, which act on every kind of emitter.
namespace nimbrel {

using SBXFrameIndexTo = KIVFrameIndexTo;
using SBXGravityTo = KIVGravityTo;
using SBXParticlePosVarTo = KIVParticlePosVarTo;
using SBXParticleSpeedTo = KIVParticleSpeedTo;
using SBXParticleLifeTo = KIVParticleLifeTo;
using SBXParticleStartSizeTo = KIVParticleStartSizeTo;
using SBXParticleEndSizeTo = KIVParticleEndSizeTo;
using SBXParticleStartSpinTo = KIVParticleStartSpinTo;
using SBXParticleEndSpinTo = KIVParticleEndSpinTo;
using SBXParticleAngleTo = KIVParticleAngleTo;
using SBXParticleTangentialAccelTo = KIVParticleTangentialAccelTo;
using SBXParticleRadialAccelTo = KIVParticleRadialAccelTo;
using SBXParticleStartRadiusTo = KIVParticleStartRadiusTo;
using SBXParticleEndRadiusTo = KIVParticleEndRadiusTo;
using SBXParticleRotatePerSecondTo = KIVParticleRotatePerSecondTo;

} // namespace nimbrel
