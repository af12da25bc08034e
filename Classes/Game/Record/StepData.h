#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// One shot of a record: the time taken, the loaded bubbles, the aim line and the landing cell.
class StepData : public engine::Ref {
public:
    static constexpr size_t kTextLength = 17;
    static constexpr int kNoBubble = -1;

    /// A step whose clock starts now.
    static StepData* create();
    /// The step that `toString` wrote; null for a text that holds none.
    static StepData* createForData(std::string_view text);

    bool init();
    bool init(std::string_view text);
    /// Also limits the shot time to what one digit holds.
    std::string toString();

    /// The power bubbles' ids are too large for one digit and borrow small numbers.
    static int getPackIdForBubbleId(int id);
    static int getBubbleIdForPackId(int packId);

    /// Stops the step's clock.
    void shoot();
    int64_t getShootTimeSce() const { return _shootTime; }

    /// Position 0 is the bubble shot, 1 and 2 are the waiting ones.
    void setShootBubbleArray(int index, int id);
    int getShootBubble(int index) const;

    void setAimLineArray(const engine::Vec2& start, const engine::Vec2& end);
    engine::Vec2 getAimLineStartPoint() const { return _aimStart; }
    engine::Vec2 getAimLineEndPoint() const { return _aimEnd; }

    void setShootPoint(const engine::Vec2& cell) { _cell = cell; }
    engine::Vec2 getShootPoint() const { return _cell; }

private:
    int64_t _createdAt = 0;
    int64_t _shootTime = 0;
    std::vector<int> _bubbleIds;
    engine::Vec2 _aimStart;
    engine::Vec2 _aimEnd;
    engine::Vec2 _cell;
};
