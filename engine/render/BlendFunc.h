#pragma once

#include <cstdint>

namespace engine {

/// The blend factors, by the numbers that GL and the asset files use.
namespace blend {
inline constexpr uint32_t Zero = 0;
inline constexpr uint32_t One = 1;
inline constexpr uint32_t SrcColor = 768;
inline constexpr uint32_t OneMinusSrcColor = 769;
inline constexpr uint32_t SrcAlpha = 770;
inline constexpr uint32_t OneMinusSrcAlpha = 771;
inline constexpr uint32_t DstAlpha = 772;
inline constexpr uint32_t OneMinusDstAlpha = 773;
inline constexpr uint32_t DstColor = 774;
inline constexpr uint32_t OneMinusDstColor = 775;
inline constexpr uint32_t SrcAlphaSaturate = 776;
} // namespace blend

/// How what is drawn (src) is mixed with what is there (dst).
struct BlendFunc {
    uint32_t src = blend::One;
    uint32_t dst = blend::OneMinusSrcAlpha;

    bool operator==(const BlendFunc&) const = default;

    static const BlendFunc Premultiplied;
    static const BlendFunc Plain;
    static const BlendFunc Additive;
};

inline constexpr BlendFunc BlendFunc::Premultiplied{blend::One, blend::OneMinusSrcAlpha};
inline constexpr BlendFunc BlendFunc::Plain{blend::SrcAlpha, blend::OneMinusSrcAlpha};
inline constexpr BlendFunc BlendFunc::Additive{blend::SrcAlpha, blend::One};

/// A node whose blend function can be set, whatever else it is.
class BlendProtocol {
public:
    virtual ~BlendProtocol() = default;

    virtual void setBlendFunc(const BlendFunc& blendFunc) = 0;
    virtual const BlendFunc& getBlendFunc() const = 0;
};

} // namespace engine
