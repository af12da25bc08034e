/*
 * Handles what the widget loaders share: the "bright" property, where every number but 0 means
 * true, and the unpacking of picture sets for a callback that puts each picture in place.
 */
#include "nimbrel/loaders/WidgetLoader.h"

#include "engine/base/Log.h"
#include "engine/ui/Widget.h"

using namespace engine;

namespace nimbrel {

void WidgetLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (property.name == "bright")
        property.nodeAs<Widget>().setBright(value != 0);
    else
        NodeLoader::onHandlePropTypeIntegerLabeled(property, value);
}

void WidgetLoader::takePictures(const Property& property, const std::vector<FramePath>& frames, std::size_t needed,
                                const PictureTaker& take) {
    if (frames.size() < needed)
        log::warn("Property '%s' needs %zu pictures but has %zu", property.name.c_str(), needed, frames.size());
    // With three frames and `needed` 2, indices 0 and 1 are handed on and the third is dropped
    // without a log.
    for (std::size_t i = 0; i < std::min(needed, frames.size()); ++i)
        take(i, frames[i].name, frames[i].isSpriteFrame ? TextureSource::SpriteFrame : TextureSource::File);
}

} // namespace nimbrel
