/*
 * Animates emitter settings that come as two numbers. One template reads, writes and glides
 * whichever member of `EmitterConfig` it is given, and the aliases name its instances.
 * `ParticleQuantity` hides those types behind function pointers, so that a property name found at
 * run time leads to the right pair.
 */
#pragma once

#include "engine/draw/ParticleEmitter.h"
#include "nimbrel/timeline/IntervalActions.h"

#include <string_view>

namespace nimbrel {

/// Glides one pair of an emitter's settings: a vector, or a value and its variance.
template <auto Setting>
class ParticleTween : public CopyableInterval<ParticleTween<Setting>> {
public:
    // A node that is not an emitter reads as a zero pair, and `set` passes it over, so a tween on
    // it runs without effect.
    static engine::Vec2 get(engine::Node* node) {
        auto* emitter = dynamic_cast<engine::ParticleEmitter*>(node);
        if (!emitter)
            return {};
        // Unpacking by position serves both kinds of setting, as long as each has exactly two
        // members in that order.
        const auto& [first, second] = emitter->config().*Setting;
        return {first, second};
    }
    static void set(engine::Node* node, engine::Vec2 pair) {
        if (auto* emitter = dynamic_cast<engine::ParticleEmitter*>(node))
            emitter->config().*Setting = {pair.x, pair.y};
    }

    ParticleTween(float seconds, engine::Vec2 to) : CopyableInterval<ParticleTween>(seconds), _to(to) {}

    void startWithTarget(engine::Node* target) override {
        engine::IntervalAction::startWithTarget(target);
        // Read at the start of the run, not at creation, so that the glide sets out from what an
        // earlier step left.
        _from = get(target);
    }
    // Writes both halves each time, so of two tweens on one setting the later update wins.
    void update(float t) override { set(this->getTarget(), interpolate(_from, _to, t)); }

private:
    engine::Vec2 _from;
    engine::Vec2 _to;
};

using KIVParticlePosVarTo = ParticleTween<&engine::EmitterConfig::posVar>;
using KIVGravityTo = ParticleTween<&engine::EmitterConfig::gravity>;
using KIVParticleSpeedTo = ParticleTween<&engine::EmitterConfig::speed>;
using KIVParticleLifeTo = ParticleTween<&engine::EmitterConfig::life>;
using KIVParticleStartSizeTo = ParticleTween<&engine::EmitterConfig::startSize>;
using KIVParticleEndSizeTo = ParticleTween<&engine::EmitterConfig::endSize>;
using KIVParticleStartSpinTo = ParticleTween<&engine::EmitterConfig::startSpin>;
using KIVParticleEndSpinTo = ParticleTween<&engine::EmitterConfig::endSpin>;
using KIVParticleAngleTo = ParticleTween<&engine::EmitterConfig::angle>;
using KIVParticleTangentialAccelTo = ParticleTween<&engine::EmitterConfig::tangentialAccel>;
using KIVParticleRadialAccelTo = ParticleTween<&engine::EmitterConfig::radialAccel>;
using KIVParticleStartRadiusTo = ParticleTween<&engine::EmitterConfig::startRadius>;
using KIVParticleEndRadiusTo = ParticleTween<&engine::EmitterConfig::endRadius>;
using KIVParticleRotatePerSecondTo = ParticleTween<&engine::EmitterConfig::rotatePerSecond>;

/// One of those pairs under the name that scene files give it.
struct ParticleQuantity {
    /// Null for any other name.
    static const ParticleQuantity* find(std::string_view name);

    std::string_view name;
    void (*set)(engine::Node* emitter, engine::Vec2 pair);
    engine::Action* (*tween)(float seconds, engine::Vec2 to);
};

} // namespace nimbrel
