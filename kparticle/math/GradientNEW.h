#pragma once

#include "kparticle/math/OptimizedGradient.h"

#include <span>

namespace KKP {

/// Up to eight colour keys and eight alpha keys from 0 to 1; opaque white at first. Colour key i and alpha key i share
/// a slot, but not their time.
struct GradientNEW {
    static constexpr uint8_t kMostKeys = 8;
    using Times = std::array<uint16_t, kMostKeys>;

    struct ColorKey {
        engine::Color4F color;
        float time = 0;
    };
    struct AlphaKey {
        float alpha = 0;
        float time = 0;
    };

    std::array<Color4B, kMostKeys> keys{kWhite, kWhite};
    Times colorTimes{0, 65535};
    Times alphaTimes{0, 65535};
    uint8_t numColorKeys = 2;
    uint8_t numAlphaKeys = 2;

    /// These keep the first eight keys given and sort them.
    void SetColorKeys(std::span<const ColorKey> given);
    void SetAlphaKeys(std::span<const AlphaKey> given);
    /// Fewer than two keys become the first one's value from end to end.
    void ValidateColorKeys();
    void ValidateAlphaKeys();
    void SwapColorKeys(int i, int j);
    void SwapAlphaKeys(int i, int j);

    Color4B Evaluate(float t) const;
    void InitializeOptimized(OptimizedGradient& optimized) const;

    template <class Kind>
    void Transfer(Kind& transfer) {
        transfer.TransferNumbered(keys, "key");
        transfer.TransferNumbered(colorTimes, "ctime");
        transfer.TransferNumbered(alphaTimes, "atime");
        transfer.Transfer(numColorKeys, "m_NumColorKeys");
        transfer.Transfer(numAlphaKeys, "m_NumAlphaKeys");
        numColorKeys = std::min(numColorKeys, kMostKeys);
        numAlphaKeys = std::min(numAlphaKeys, kMostKeys);
        if (Kind::kMembersMayBeMissing) {
            ValidateColorKeys();
            ValidateAlphaKeys();
        }
    }

    // For callers outside this repository.
    void SetKeys(std::span<const ColorKey> colors, std::span<const AlphaKey> alphas);
    Color4B GetConstantColor() const { return keys[0]; }
    void SetConstantColor(Color4B color);
};

} // namespace KKP
