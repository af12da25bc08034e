#pragma once

/// What lies over what in a level. Each indented group lives inside the layer above it.
namespace GameSceneOrder {

// clang-format off
inline constexpr int kBackdrop = 50;
inline constexpr int kSideStrips = 51;
inline constexpr int kGameWrapper = 100;
    inline constexpr int kCameraWrapper = 10;
        inline constexpr int kBoard = 10;
        inline constexpr int kShooterDuringOpening = 11;
        inline constexpr int kBackdropEffects = 12;
        inline constexpr int kShooter = 15;
        inline constexpr int kEffects = 20;
        inline constexpr int kItemBar = 30;
inline constexpr int kTopBar = 170;
inline constexpr int kPopup = 500;
inline constexpr int kBuddies = 1400;
inline constexpr int kPrompt = 10001;
// clang-format on

} // namespace GameSceneOrder
