/*
 * Names the byte buffer type and converts it to and from text; asText() copies nothing, so the
 * bytes must outlive the view.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<std::uint8_t>;

inline std::string_view asText(std::span<const std::uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

inline Bytes toBytes(std::string_view text) {
    return {text.begin(), text.end()};
}

} // namespace engine
