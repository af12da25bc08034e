#pragma once

#include "Classes/Game/Home/LifeCounter.h"

/// The second form of the lives counter: a fire, without a countdown. Its "+" opens the heart ad box.
class LifeValueNode2 : public LifeCounter {
public:
    LifeValueNode2();

    static LifeValueNode2* Layer();

    QCoreLayer* getFire() const { return _fire; }
    // These three change the count on screen only.
    int addLife(int count) { return addShownCount(count); }
    void setLife(int count);
    void resetLife() { resetShownCount(); }

    void onNodeLoaded(engine::Node*, nimbrel::NodeLoader*) override { showCountdown(false); }
    void onEnter() override;
    void onLifeAddClick() override;

private:
    engine::WeakPtr<QCoreLayer> _fire;
};

using LifeValueNode2Loader = LoaderOf<LifeValueNode2>;
