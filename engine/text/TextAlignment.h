#pragma once

namespace engine {

/// The numbers are those of scene files.
enum class TextHAlignment { Left = 0, Center = 1, Right = 2 };
enum class TextVAlignment { Top = 0, Center = 1, Bottom = 2 };

} // namespace engine
