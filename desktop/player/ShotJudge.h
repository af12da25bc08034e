#pragma once

#include <span>
#include <vector>

class MBubble;

namespace desktop {

/// What a shot would be worth on the board as it stands, in bubbles cleared. It judges as a player does at a glance:
/// chains and falls exactly, blasts roughly, nothing of the turns after. It is good until the next frame.
class ShotJudge {
public:
    ShotJudge();

    /// For a bubble of that id which comes to rest in the cell after passing through the air bubbles in others.
    float worthOf(int id, int cell, std::span<const int> passed) const;

private:
    /// By cell index.
    using Marks = std::vector<bool>;

    const MBubble* at(int cell) const;
    std::vector<int> neighborsOf(int cell) const;
    template <class Accept>
    void flood(std::vector<int>& cells, Marks& seen, Accept accept) const;

    std::vector<int> chainFrom(int cell, int id) const;
    float strike(int cell, int shotId, Marks& gone) const;
    float worthOfLoss(const Marks& gone) const;
    float worthOfCell(int cell) const;

    std::vector<const MBubble*> _cells;
    /// From 1 at a buddy or in the top row, whichever the level asks for, towards 0 far from them.
    std::vector<float> _nearness;
};

} // namespace desktop
