/*
 * Ties each name to the `ParticleTween` for its setting, so that callers who have only a string
 * can set or glide that setting without knowing the type.
 */
#include "nimbrel/timeline/ParticleTweens.h"

using namespace engine;

namespace nimbrel {
namespace {

template <class Tween>
constexpr ParticleQuantity named(std::string_view name) {
    // The lambda captures nothing, which lets it become the plain function pointer in `tween`.
    return {name, Tween::set, [](float seconds, Vec2 to) -> Action* { return Tween::create(seconds, to); }};
}

constexpr std::array kQuantities{
    named<KIVParticlePosVarTo>("posVar"),
    named<KIVGravityTo>("gravity"),
    named<KIVParticleSpeedTo>("speed"),
    named<KIVParticleLifeTo>("life"),
    named<KIVParticleStartSizeTo>("startSize"),
    named<KIVParticleEndSizeTo>("endSize"),
    named<KIVParticleStartSpinTo>("startSpin"),
    named<KIVParticleEndSpinTo>("endSpin"),
    named<KIVParticleAngleTo>("angle"),
    named<KIVParticleTangentialAccelTo>("tangentialAccel"),
    named<KIVParticleRadialAccelTo>("radialAccel"),
    named<KIVParticleStartRadiusTo>("startRadius"),
    named<KIVParticleEndRadiusTo>("endRadius"),
    named<KIVParticleRotatePerSecondTo>("rotatePerSecond"),
};

} // namespace

const ParticleQuantity* ParticleQuantity::find(std::string_view name) {
    const auto found = std::ranges::find(kQuantities, name, &ParticleQuantity::name);
    // Points into the constant table, so the result stays valid and is not to be freed.
    return found == kQuantities.end() ? nullptr : &*found;
}

} // namespace nimbrel
