#include "kparticle/data/Carriers.h"

namespace KKP {
namespace {

AnimationCurve::Keyframe TransferKeyframeFromData(const KeyframeData& data) {
    return {data.time, data.value, data.inSlope, data.outSlope, data.tangentMode};
}

KeyframeData TransferKeyframeToData(const AnimationCurve::Keyframe& key) {
    return {key.time, key.value, key.inSlope, key.outSlope, key.tangentMode};
}

} // namespace

void TransferAnimationCurveFromData(AnimationCurve& curve, const AnimationCurveData& data) {
    curve.SetPreInfinity(data.preInfinity);
    curve.SetPostInfinity(data.postInfinity);
    auto& keys = curve.EditKeys();
    keys.clear();
    std::ranges::transform(data.keys, std::back_inserter(keys), TransferKeyframeFromData);
}

AnimationCurveData TransferAnimationCurveToData(const AnimationCurve& curve) {
    AnimationCurveData data{{}, curve.GetPreInfinity(), curve.GetPostInfinity()};
    std::ranges::transform(curve.GetKeys(), std::back_inserter(data.keys), TransferKeyframeToData);
    return data;
}

void TransferMinMaxCurveFromData(MinMaxCurve& curve, const MinMaxCurveData& data) {
    curve.scalar = data.scalar;
    curve.minMaxState = MinMaxCurveState{static_cast<int16_t>(data.minMaxState)};
    TransferAnimationCurveFromData(curve.maxCurve, data.maxCurve);
    TransferAnimationCurveFromData(curve.minCurve, data.minCurve);
    if (data.minMaxState == MinMaxCurveState::TwoScalars) {
        curve.maxCurve.EditKeys().resize(1);
        curve.minCurve.EditKeys().resize(1);
    }
    curve.rebuild();
}

MinMaxCurveData TransferMinMaxCurveToData(const MinMaxCurve& curve) {
    return {curve.minMaxState, curve.scalar, TransferAnimationCurveToData(curve.minCurve),
            TransferAnimationCurveToData(curve.maxCurve)};
}

void TransferGradientNEWFromData(GradientNEW& gradient, const GradientNEWData& data) {
    gradient.numColorKeys = std::min<size_t>(data.colorKeys.size(), GradientNEW::kMostKeys);
    for (int i = 0; i < gradient.numColorKeys; ++i) {
        const GradientNEWData::ColorKey& key = data.colorKeys[i];
        gradient.keys[i] = {key.r, key.g, key.b, 0};
        gradient.colorTimes[i] = key.time;
    }
    gradient.numAlphaKeys = std::min<size_t>(data.alphaKeys.size(), GradientNEW::kMostKeys);
    for (int i = 0; i < gradient.numAlphaKeys; ++i) {
        gradient.keys[i].a = static_cast<uint8_t>(data.alphaKeys[i].alpha);
        gradient.alphaTimes[i] = data.alphaKeys[i].time;
    }
}

GradientNEWData TransferGradientNEWToData(const GradientNEW& gradient) {
    GradientNEWData data;
    for (int i = 0; i < gradient.numColorKeys; ++i)
        data.colorKeys.push_back({gradient.colorTimes[i], gradient.keys[i].r, gradient.keys[i].g, gradient.keys[i].b});
    for (int i = 0; i < gradient.numAlphaKeys; ++i)
        data.alphaKeys.push_back({gradient.alphaTimes[i], gradient.keys[i].a});
    return data;
}

void TransferMinMaxGradientFromData(MinMaxGradient& gradient, const MinMaxGradientData& data) {
    TransferGradientNEWFromData(gradient.maxGradient, data.maxGradient);
    TransferGradientNEWFromData(gradient.minGradient, data.minGradient);
    gradient.minColor = std::bit_cast<Color4B>(data.minColor);
    gradient.maxColor = std::bit_cast<Color4B>(data.maxColor);
    gradient.minMaxState = MinMaxGradient::State{static_cast<int16_t>(data.minMaxState)};
}

MinMaxGradientData TransferMinMaxGradientToData(const MinMaxGradient& gradient) {
    using Color = MinMaxGradientData::Color;
    return {TransferGradientNEWToData(gradient.maxGradient), TransferGradientNEWToData(gradient.minGradient),
            std::bit_cast<Color>(gradient.minColor), std::bit_cast<Color>(gradient.maxColor),
            static_cast<int>(gradient.minMaxState)};
}

void TransferEmissionFromData(ParticleSystemEmissionData& settings, const EmissionData& data) {
    settings.burstCount = std::min<size_t>(data.bursts.size(), ParticleSystemEmissionData::kMostBursts);
    for (int i = 0; i < settings.burstCount; ++i) {
        settings.burstTimes[i] = data.bursts[i].time;
        settings.burstCounts[i] = data.bursts[i].count;
    }
}

EmissionData TransferEmissionToData(const ParticleSystemEmissionData& settings) {
    EmissionData data;
    for (int i = 0; i < settings.burstCount; ++i)
        data.bursts.push_back({settings.burstTimes[i], settings.burstCounts[i]});
    return data;
}

} // namespace KKP
