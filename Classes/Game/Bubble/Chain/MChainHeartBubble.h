#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coloured piece of a chain. When one goes off the chain runs on along its links: a heart bursts, and each chained
/// piece that it reaches is left as a plain bubble.
class MChainHeartBubble : public MBubble {
public:
    static MChainHeartBubble* create(int id) { return engine::create<MChainHeartBubble>(id); }
    bool init(int id);

    using MBubble::isChained;
    bool isChained(MBubble* member, int count) const override;
    float forceExplode(float time) override;
    void explodeEffect() override;
    float getExplodeEffectTime() const override;
    /// Whether the chain runs from that neighbour into this piece.
    bool isConnect(const MBubble* exploding) const;

private:
    void changeBubble();
};
