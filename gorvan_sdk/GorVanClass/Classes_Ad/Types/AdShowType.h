#pragma once

namespace ad {

enum class AdShowType { Banner = 0, Interstitial = 1, Video = 2, Unknown = 999 };

} // namespace ad
