#pragma once

#include "nimbrel/timeline/IntervalActions.h"

namespace kivaction {

/// Counts the number on a label from one value to another. It counts frames, not time, and shows the end value when
/// it stops, early or not.
class LbNumberIncrease : public nimbrel::CopyableInterval<LbNumberIncrease> {
public:
    LbNumberIncrease(float seconds, int from, int to);

    void startWithTarget(engine::Node* target) override;
    void update(float) override;
    void stop() override;

private:
    void show(int number) const;

    int _from;
    int _to;
    double _step = 0;
    int _updates = 0;
};

} // namespace kivaction
