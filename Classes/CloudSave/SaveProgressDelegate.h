#pragma once

namespace engine {
class Node;
}

/// What the cloud save asks of the game.
class SaveProgressDelegate {
public:
    virtual ~SaveProgressDelegate() = default;

    /// The last unlocked level, counted from 0.
    virtual int getMaxLevel() = 0;
    /// Where a panel is added.
    virtual engine::Node* getTopNode() = 0;

    /// The last level has been won, so no later win unlocks another.
    virtual bool hasWonLastLevel() { return false; }
    virtual int getStars() { return 0; }
};
