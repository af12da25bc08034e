#pragma once

#include <array>

/// How a bubble is drawn: by the sprite of its id, by an animated item from a scene file, or by both.
enum class BubbleMode { Sprite = 0, Item = 1, SpriteAndItem = 3 };

/// Which chains a bubble may join.
enum class Joins { ById, Never, Always };

/// How a bubble leaves the screen once it has gone off.
enum class Vanish {
    Swell,  ///< grows and fades
    AtOnce, ///< is removed; its effect does the rest
    Hide,   ///< is hidden, and removed a moment later
    Linger, ///< stays for a moment
};

/// A timeline of a scene file, played once, and the sound that goes with it.
struct BubbleEffect {
    const char* file = nullptr;
    const char* timeline = "open";
    const char* sound = nullptr;
    int soundIntervalMs = 100;
};

/// What can be said of a kind of bubble without code. `MBubble` acts on it, so that the class of a kind holds nothing
/// but its rule.
struct BubbleKind {
    /// As `idle`: one of the item's "normal" timelines, picked anew each time.
    static constexpr const char* kAnyNormal = "";

    /// Scene file of the item; without one the bubble shows the sprite of its id.
    const char* item = nullptr;
    /// Timeline that the item plays at creation and whenever it comes back into view.
    const char* idle = nullptr;
    Joins joins = Joins::ById;
    /// Shown in place of the colour burst when the bubble goes off.
    BubbleEffect burst = {};
    /// Whether `burst` is also shown where the bubble lands after a fall.
    bool burstsOnLanding = true;
    /// Seconds from the burst to its score.
    float burstTime = 2.0f / 3;
    Vanish vanish = Vanish::Swell;
    /// Loaded at level entry, together with the file and the sound of `burst`.
    std::array<const char*, 2> preloadSounds = {};
};
