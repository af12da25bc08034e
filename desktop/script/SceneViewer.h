#pragma once

#include "engine/base/Geometry.h"

#include <optional>
#include <string>

namespace desktop {

/// Puts a folder of built assets, absolute or beside the game's own, first on the search paths and loads its sheets.
/// Throws std::runtime_error when there is none.
void mountAssets(const std::string& folder);

/// Replaces the scene by one scene file on a backdrop, without the code of its screen: classes that only that code
/// knows become plain layers. Plays the timeline, if one is named. Unless it is given a place, what is smaller than a
/// screen stands in the middle. Throws std::runtime_error for an unreadable file or an unknown timeline.
void showSceneFile(const std::string& file, const std::string& timeline, std::optional<engine::Vec2> place);

} // namespace desktop
