/*
 * Creates localized sprites, gives them the whole map of frames, and then shows the frame that the
 * current Localizer picks from it. Plain sprite properties are left to SpriteLoader.
 */
#include "nimbrel/loaders/SpriteI18nLoader.h"

#include "engine/text/Localization.h"
#include "nimbrel/nodes/SpriteI18n.h"
#include "nimbrel/reader/KIVReader.h"

using namespace engine;

namespace nimbrel {

Node* SpriteI18nLoader::createNode(Node*, KIVReader&) {
    return SpriteI18n::create();
}

void SpriteI18nLoader::onHandlePropTypeSpriteFrameI18n(const Property& property, const ValueMap& frames) {
    if (property.name != "spriteFrameI18n")
        return SpriteLoader::onHandlePropTypeSpriteFrameI18n(property, frames);
    auto& sprite = property.nodeAs<SpriteI18n>();
    sprite.setSpriteFrameI18n(frames);
    const Value chosen = Localizer::current().getContent(frames);
    // Entry 1 names the frame. If it is empty, nothing is looked up and the sprite keeps the frame
    // it has.
    if (const std::string frame = chosen[1].asString(); !frame.empty())
        sprite.setSpriteFrame(property.reader.getSpriteFrameByName(frame, chosen[0].asString(), true));
}

} // namespace nimbrel
