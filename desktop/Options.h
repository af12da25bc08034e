#pragma once

#include "engine/base/Geometry.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace desktop {

/// What the command line asks for. An empty text stands for the default.
struct Options {
    std::string script;
    std::string dataFolder;
    std::string cloudFolder;
    std::string shotFolder;
    std::string language;
    std::optional<std::uint64_t> seed;
    engine::Size displaySize{640, 1136};
    bool fillsScreen = true; ///< A window as large as the screen allows, rather than of just that size.
    bool startsGame = true;
    bool hasServices = false;
    bool wantsHelp = false;

    /// Throws std::invalid_argument with what is wrong.
    static Options parse(std::span<const std::string> words);
    /// One line an option.
    static std::string help();
};

} // namespace desktop
