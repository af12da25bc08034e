#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coloured bubble whose burst sends two new bubbles up from the bottom of the screen.
class MBubble_AddBubble2 : public MBubble {
public:
    static MBubble_AddBubble2* create(int id) { return engine::create<MBubble_AddBubble2>(id); }
    bool init(int id);

    float forceExplode(float time) override;
    void explodeEffect() override { playEffect({"NormalEffect1270", std::to_string(getID()).c_str()}); }

    /// The free cell under the lowest bubble of the column.
    static engine::Vec2 getDestPos(int column);

private:
    static void addRandomTwoBubbles();
    static void createBubbleAndShoot(int column);
};
