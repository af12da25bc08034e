#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A lock on one line of the board. A shot next to it bursts it and releases what the line holds.
class MChainBubble : public MBubble {
public:
    static MChainBubble* create(int id) { return engine::create<MChainBubble>(id); }
    bool init(int id);

    float onStriked(int shotId) override;
    /// The lock is its own picture of the chain.
    void setChainType(int chainId, bool on) override { recordChainType(chainId, on); }

    /// The cells of its line when it stands at the index.
    std::vector<int> getContactIndexs(int index) const;
    /// Those, and the cells behind the line.
    std::vector<int> getControlledIndexs(int index) const;

    // For callers outside this repository.
    /// What the bubbles that it holds asleep know it by.
    int getChainId() const { return _chainId; }
    void setChainId(int id) { _chainId = id; }

private:
    void removeChainState();

    int _chainId = -1;
};
