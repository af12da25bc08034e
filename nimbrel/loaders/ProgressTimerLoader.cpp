/*
 * Creates progress timers and sets their type, geometry, percentage and picture from the
 * properties read. Names that a handler does not know go on to NodeLoader.
 */
#include "nimbrel/loaders/ProgressTimerLoader.h"

#include "engine/draw/ProgressTimer.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace nimbrel {

Node* ProgressTimerLoader::createNode(Node*, KIVReader&) {
    // The timer starts with a sprite that has no frame, which stays its picture until a frame
    // property brings one.
    return engine::create<ProgressTimer>(engine::create<Sprite>());
}

void ProgressTimerLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    const ProgressTimer::Type type{value};
    // Only Radial and Bar reach the timer. Another number under "type" is dropped, not passed to
    // the base, and the timer keeps the type it has.
    if (property.name != "type")
        NodeLoader::onHandlePropTypeIntegerLabeled(property, value);
    else if (type == ProgressTimer::Type::Radial || type == ProgressTimer::Type::Bar)
        property.nodeAs<ProgressTimer>().setType(type);
}

void ProgressTimerLoader::onHandlePropTypePoint(const Property& property, Vec2 value) {
    if (property.name == "midpoint")
        property.nodeAs<ProgressTimer>().setMidpoint(value);
    else if (property.name == "barChangeRate")
        property.nodeAs<ProgressTimer>().setBarChangeRate(value);
    else
        NodeLoader::onHandlePropTypePoint(property, value);
}

void ProgressTimerLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (property.name == "percentage")
        property.nodeAs<ProgressTimer>().setPercentage(value);
    else
        NodeLoader::onHandlePropTypeFloat(property, value);
}

// A null frame under either name changes nothing. Otherwise a new sprite takes the place of the
// old one, whose own frame is not touched.
void ProgressTimerLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    // The second name is that of the older layer files.
    if (property.name != "displayFrame" && property.name != "progressFrame")
        NodeLoader::onHandlePropTypeSpriteFrame(property, frame);
    else if (frame)
        property.nodeAs<ProgressTimer>().setSprite(engine::create<Sprite>(frame));
}

} // namespace nimbrel
