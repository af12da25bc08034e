#pragma once

#include "kparticle/data/ParticleSystemParticles.h"
#include "kparticle/data/ParticleSystemRendererData.h"

namespace KKP {

/// Puts the particles themselves in drawing order, so that the next frame finds them nearly sorted; `temp`, if any,
/// moves along. Depth is z after `view`. Equals come in no particular order.
void Sort(const Mat4& view, ParticleSystemParticles& set, ParticleSystemSortMode mode,
          ParticleSystemParticlesTempData* temp = nullptr);

} // namespace KKP
