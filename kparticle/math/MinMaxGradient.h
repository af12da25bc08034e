#pragma once

#include "kparticle/math/GradientNEW.h"
#include "nimbrel/schema/Codes.h"

namespace KKP {

/// A colour of a module: a constant, a gradient, or by chance between two of either. White at first.
struct MinMaxGradient {
    using State = nimbrel::GradientMode;

    GradientNEW maxGradient;
    GradientNEW minGradient;
    Color4B minColor = kWhite;
    Color4B maxColor = kWhite;
    State minMaxState = State::Color;

    /// The weight runs from 0, the min end, to 255.
    Color4B Evaluate(float t, uint32_t randomWeight) const {
        switch (minMaxState) {
        case State::Color: return maxColor;
        case State::Gradient: return maxGradient.Evaluate(t);
        case State::BetweenColors: return Blend(minColor, maxColor, randomWeight);
        default: return Blend(minGradient.Evaluate(t), maxGradient.Evaluate(t), randomWeight);
        }
    }

    void InitializeOptimized(OptimizedMinMaxGradient& optimized) const {
        maxGradient.InitializeOptimized(optimized.max);
        if (minMaxState == State::BetweenGradients)
            minGradient.InitializeOptimized(optimized.min);
    }

    void Transfer(auto& transfer) {
        transfer.Transfer(maxGradient, "maxGradient");
        transfer.Transfer(minGradient, "minGradient");
        transfer.Transfer(minColor, "minColor");
        transfer.Transfer(maxColor, "maxColor");
        transfer.template TransferAs<int16_t>(minMaxState, "minMaxState");
    }
};

} // namespace KKP
