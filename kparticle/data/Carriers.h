#pragma once

#include "kparticle/data/ParticleSystemEmissionData.h"
#include "kparticle/math/MinMaxGradient.h"

// Between the plain carriers of scene files and the values that modules work with. Keys and bursts beyond the room
// for them are dropped.
namespace KKP {

void TransferAnimationCurveFromData(AnimationCurve& curve, const AnimationCurveData& data);
AnimationCurveData TransferAnimationCurveToData(const AnimationCurve& curve);

void TransferMinMaxCurveFromData(MinMaxCurve& curve, const MinMaxCurveData& data);
MinMaxCurveData TransferMinMaxCurveToData(const MinMaxCurve& curve);

void TransferGradientNEWFromData(GradientNEW& gradient, const GradientNEWData& data);
GradientNEWData TransferGradientNEWToData(const GradientNEW& gradient);

void TransferMinMaxGradientFromData(MinMaxGradient& gradient, const MinMaxGradientData& data);
MinMaxGradientData TransferMinMaxGradientToData(const MinMaxGradient& gradient);

void TransferEmissionFromData(ParticleSystemEmissionData& settings, const EmissionData& data);
EmissionData TransferEmissionToData(const ParticleSystemEmissionData& settings);

} // namespace KKP
