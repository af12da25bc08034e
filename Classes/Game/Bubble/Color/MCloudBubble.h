#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Has no colour and joins any chain, until the first shot next to it or a burst gives it one.
class MCloudBubble : public MBubble {
public:
    static MCloudBubble* create() { return engine::create<MCloudBubble>(); }
    bool init() override;

    void setID(int id) override;
    void setBubbleForNextId() override;
    float onStriked(int shotId) override;
    bool getIsFirstStriked() const override { return _firstStruck; }
    void setIsFirstStriked(bool struck) override { _firstStruck = struck; }
    void explodeEffect() override;
    void dropExplodeEffect() override;

private:
    bool isCloud() const { return getID() == BubbleId::Cloud; }
    void playStiikedAnim(int shotId);
    void playOnItself(const char* file, const std::string& timeline);

    bool _firstStruck = false;
};
