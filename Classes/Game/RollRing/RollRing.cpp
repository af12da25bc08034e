/*
 * Spaces the slots of a ring evenly on a circle, turns them each frame and finds neighbouring
 * actors with the same id. `setup` builds the slots and starts the updates; a count of 2, 3 or 4
 * leaves the ring empty and still.
 */
#include "Classes/Game/RollRing/RollRing.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kFewestItems = 5;
/// A little short of pi. The sizes of the rings are those that follow from this value.
constexpr float kHalfTurn = 3.1415727f;

} // namespace

float RollRing::worldScaleOf(const Node& node) {
    const Mat4 toWorld = node.getNodeToWorldTransform();
    // The length of the transformed x axis, which a rotation leaves alone: (0, 2) gives 2.
    return std::hypot(toWorld.m[0], toWorld.m[1]);
}

void RollRing::setup(const RollRingData* data) {
    const int count = data->itemCount;
    if (count != 1 && count < kFewestItems)
        return;
    const float halfStep = kHalfTurn / count;
    _speed = data->speed;
    // Neighbours just touch at this radius: six items of radius 30 give 30 / sin 30° = 60. A
    // single item sits in the centre.
    _radius = count == 1 ? 0 : data->itemRadius / std::sin(halfStep);

    for (int index = 0; index < count; ++index) {
        auto* item = engine::create<RingItem>();
        item->setup(this, data->itemRadius);
        item->setPosition(Vec2(_radius, 0).rotated(2 * halfStep * index));
        item->createActor(data->getBubbleId(index), index);
        addChild(item);
        _items.emplace_back(item);
    }
    scheduleUpdate();
}

void RollRing::update(float dt) {
    const float worldRadius = _radius * worldScaleOf(*this);
    if (worldRadius <= 0)
        return;
    // The speed is a distance along the rim on screen, so a larger ring turns more slowly: 60 a
    // second at radius 120 is half a radian.
    _angle = std::fmod(_angle + toDegrees(_speed * dt / worldRadius), 360.0f);
    const float step = 360.0f / _items.size();
    for (size_t index = 0; index < _items.size(); ++index)
        _items[index]->setPosition(Vec2(_radius, 0).rotated(toRadians(_angle + step * index)));
}

int RollRing::countActors() const {
    return static_cast<int>(std::ranges::count_if(_items, [](const RingItem* item) { return item->getActor(); }));
}

std::vector<RingItem*> RollRing::findRun(int index) const {
    const int count = static_cast<int>(_items.size());
    const RollRingActor* first = _items.at(index)->getActor();
    if (!first)
        return {};

    std::vector<RingItem*> run{_items[index]};
    // Adding `count - 1` steps back without a negative remainder. In a ring A A B C A, index 0
    // yields the slots 0, 4, 1. The size limit stops a ring of equal ids from being collected
    // twice.
    for (const int step : {count - 1, 1}) {
        for (int next = (index + step) % count; std::ssize(run) < count; next = (next + step) % count) {
            const RollRingActor* actor = _items[next]->getActor();
            if (!actor || actor->getID() != first->getID())
                break;
            run.push_back(_items[next]);
        }
    }
    return run;
}
