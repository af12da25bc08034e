#pragma once

#include "engine/scene/Node.h"

#include <functional>

class MBubble;

/// A new bubble's way into its cell: a likeness flies over the board while the bubble itself waits there unseen.
class Arrival : public engine::Node {
public:
    /// `arrive` runs once, at the end of the flight, if the bubble still exists.
    static void start(MBubble* bubble, engine::Vec2 from, float startScale, engine::Action* flight,
                      std::function<void()> arrive);
    /// Ends every flight now, so that a shot meets the same board however soon it follows the last one.
    static void finishAll();

private:
    void finish();

    std::function<void()> _arrive;
};
