#pragma once

#include <string>

/// How a level appears on the map: the family of timelines that its button and the overlay of the current level play.
class LevelLook {
public:
    /// The first four are the kinds of the level table. A level of any other kind, or past the table, plays nothing.
    enum Kind { kNormal, kDiamond, kRotate, kBox, kChange, kNone };

    explicit LevelLook(int level);

    Kind kind() const { return _kind; }

    // The button's timelines.
    std::string notPassed() const { return buttonTimeline(""); }
    std::string passed() const { return buttonTimeline("2"); }
    std::string lockedTap() const { return buttonTimeline("3"); }
    // The overlay's.
    std::string opening() const { return overlayTimeline(""); }
    std::string current() const { return overlayTimeline("1"); }

private:
    std::string buttonTimeline(const char* suffix) const;
    std::string overlayTimeline(const char* suffix) const;

    Kind _kind = kNone;
};

bool levelExists(int level);
/// The nearest level that exists. After the final level has been won, the last unlocked one does not.
int existingLevel(int level);
/// Whether the player may start the level.
bool isLevelOpen(int level);
/// The highest unlocked level.
int lastLevel();
int savedStars(int level);
