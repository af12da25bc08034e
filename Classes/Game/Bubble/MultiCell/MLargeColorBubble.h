/*
 * Declares one class for both sizes of large colour bubble. The id carries size and colour
 * together, so the size is asked of the id each time the effect file is needed.
 */
#pragma once

#include "Classes/Game/Bubble/MultiCell/MultiCell.h"

/// A coloured bubble of several cells that takes another colour of the board after every shot.
class MLargeColorBubble : public MBigBubble {
public:
    static MLargeColorBubble* create(int id, int index) { return engine::create<MLargeColorBubble>(id, index); }
    bool init(int id, int index);

    void takeTurn(TurnPhase phase) override;
    void changeColor();
    void playEnterAnim() override;
    void explodeEffect() override;
    void dropExplodeEffect() override;

private:
    // Swaps only the colour part and keeps the rest of the id: a base plus 3 becomes the same base
    // plus 5 when the new colour is 5.
    void changeColorDelay(int color) { setID(getID() - BubbleId::colorOf(getID()) + color); }
    void showColor(int color);
    void changeSpriteFrame(const char* nodeName, int color);
    const char* getEffectFile() const { return isColor3Bubble(getID()) ? "NormalEffect1000" : "NormalEffect1010"; }

    int _lastDrawnColor = 0;
};

using MColor3Bubble = MLargeColorBubble;
using MColor7Bubble = MLargeColorBubble;
