#pragma once

#include "desktop/player/Shortcuts.h"
#include "engine/base/Geometry.h"
#include "engine/base/Random.h"

namespace desktop {

/// Plays the running level with a finger, as a person would. Whatever waits throws std::runtime_error when the game
/// stands still for a minute.
class ComputerPlayer {
public:
    enum class Style {
        /// Lets the board come to rest, then takes the best shot of the two loaded bubbles that the aim line can show.
        Careful,
        /// Likewise, but overlooks landings, bounces above all, often forgets to swap and has an unsteady hand.
        Careless,
        /// Shoots anywhere, often as soon as the launcher allows.
        Random,
    };

    ComputerPlayer(Tick tick, Style style, uint64_t seed);

    /// Until a shot is possible, tapping hints away. False when the level has been won or lost instead.
    bool waitForTurn();
    /// Waits for the turn, shoots, and returns while the bubble flies. False when the level is over instead.
    bool shoot();
    /// Shoots until the level is decided, and tells whether it was won. Its closing show has yet to play.
    bool playToEnd();
    /// Watches that show, up to the dialog of the win, the loss or the offer of more shots.
    void waitForDialog();

private:
    struct Aim {
        engine::Vec2 target;
        bool swaps = false;
    };

    void think();
    /// Draws nothing for what is certain.
    bool happens(float probability);
    Aim chooseBest();
    Aim chooseAny();
    void swap();
    void tap(engine::Vec2 worldPoint);

    Tick _tick;
    Style _style;
    engine::Random _chance;
};

} // namespace desktop
