#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Spits a bubble into the nearest free cell at every n-th shot. It falls instead of bursting.
class MCreateBubble2 : public MBubble {
public:
    static MCreateBubble2* create(int period, std::span<const int> weights) {
        return engine::create<MCreateBubble2>(period, weights);
    }
    bool init(int period, std::span<const int> weights);

    void takeTurn(TurnPhase phase) override;
    void shoot();
    float forceExplode(float time) override { return drop(time); }
    void dropEffect() override;

private:
    bool isReady() const { return _period - _shots == 1; }
    void shootFinished();
    void createNewBubble();

    int _shots = 0;
    int _period = 0;
    /// By colour.
    std::vector<int> _weights;
};
