#pragma once

#include "engine/base/Mat4.h"

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

/// A block of a ".material" file: `keyword id { ... }` around `name = value` lines and further blocks.
struct Properties {
    struct Property {
        std::string name;
        std::string value;
    };

    using Numbers = std::variant<float, Vec2, Vec3, Vec4, Mat4>;

    std::string keyword;
    std::string id;
    std::vector<Property> properties;
    std::vector<Properties> blocks;

    /// The top level of a text, as a block without keyword; none when the braces do not match.
    static std::optional<Properties> parse(std::string_view text);
    /// The float, vector or matrix that a value spells; none for any other text.
    static std::optional<Numbers> parseNumbers(std::string_view value);

    std::string getString(std::string_view name, std::string_view fallback = {}) const;
    /// True only for "true".
    bool getBool(std::string_view name, bool fallback = false) const;
};

} // namespace engine
