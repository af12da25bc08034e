#pragma once

#include "Classes/Game/Bubble/BubbleRecord.h"
#include "Classes/Game/Bubble/MBubble.h"

#include <array>
#include <memory>

/// Turns the cells of a level into bubbles, and chooses the colours that the launcher loads.
class MBubLoader {
public:
    static std::unique_ptr<MBubLoader> create() { return std::make_unique<MBubLoader>(); }

    /// A new bubble of the kind that the id stands for; null for an id without a kind.
    static MBubble* matchBubble(const BubbleRecord& record);
    static MBubble* matchBubble(int id) { return matchBubble({.id = id, .creatFreq = 1}); }

    /// Builds the map for the level of the current game.
    void preLoadBubbles();
    void preLoadBubbles(int level);
    const BubbleMap& getBubbleMap() const { return _bubbles; }

    /// Favours the colours that can be seen and reached, and avoids repeating itself.
    int getBubbleIDForShooter();
    /// The wanted colour half of the time, else as `getBubbleIDForRandom`.
    int getBubbleIDForShootId(int wanted) const;
    /// Any colour on the board with equal chance.
    int getBubbleIDForRandom() const;
    /// The colours of the level; never empty.
    static std::vector<int> getRandomBubbleInScreen();

private:
    void load(const BubbleRecord& record);
    void clearCell(int index);

    BubbleMap _bubbles;
    std::array<int, BubbleId::kPlayColorCount> _biases{};
};
