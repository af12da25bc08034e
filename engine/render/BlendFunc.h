#pragma once

#include <cstdint>

namespace engine {

/// The blend factors, by the numbers that GL and the asset files use.
namespace blend {
inline constexpr uint32_t kZero = 0;
inline constexpr uint32_t kOne = 1;
inline constexpr uint32_t kSrcColor = 768;
inline constexpr uint32_t kOneMinusSrcColor = 769;
inline constexpr uint32_t kSrcAlpha = 770;
inline constexpr uint32_t kOneMinusSrcAlpha = 771;
inline constexpr uint32_t kDstAlpha = 772;
inline constexpr uint32_t kOneMinusDstAlpha = 773;
inline constexpr uint32_t kDstColor = 774;
inline constexpr uint32_t kOneMinusDstColor = 775;
inline constexpr uint32_t kSrcAlphaSaturate = 776;
} // namespace blend

/// How what is drawn (src) is mixed with what is there (dst).
struct BlendFunc {
    uint32_t src = blend::kOne;
    uint32_t dst = blend::kOneMinusSrcAlpha;

    bool operator==(const BlendFunc&) const = default;

    static const BlendFunc kPremultiplied;
    static const BlendFunc kPlain;
    static const BlendFunc kAdditive;
};

inline constexpr BlendFunc BlendFunc::kPremultiplied{blend::kOne, blend::kOneMinusSrcAlpha};
inline constexpr BlendFunc BlendFunc::kPlain{blend::kSrcAlpha, blend::kOneMinusSrcAlpha};
inline constexpr BlendFunc BlendFunc::kAdditive{blend::kSrcAlpha, blend::kOne};

/// A node whose blend function can be set, whatever else it is.
class BlendProtocol {
public:
    virtual ~BlendProtocol() = default;

    virtual void setBlendFunc(const BlendFunc& blendFunc) = 0;
    virtual const BlendFunc& getBlendFunc() const = 0;
};

} // namespace engine
