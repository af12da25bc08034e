#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Hides the bubbles round it under a cloud until a shot lands next to it.
class MSmogBubble : public MBubble {
public:
    static MSmogBubble* create(int smogType) { return engine::create<MSmogBubble>(smogType); }
    bool init(int smogType);

    ~MSmogBubble() override;

    float onStriked(int shotId) override;
    float explode(float time) override;
    float drop(float time) override;
    void dropEffect() override;
    float getDropEffectTime() const override { return 2.0f / 3; }
    void playEnterAnim() override;
    /// Closes an open cloud and opens a closed one.
    void changeState();
    /// Shows the cloud opening or closing, as its type says.
    void playAnim();

    using MBubble::setPosition;
    void setPosition(float x, float y) override;
    void removeFromParent() override;

private:
    void playCloud(const char* timeline);
    void clearCloud();

    /// 1 is a big cloud and 2 a small one; negative once it has been cleared.
    int _type = -1;
    engine::RefPtr<CreateBubbleItem> _cloud;
};
