/*
 * Turns the frame sets and the selection switch of a scene file into calls on a check box, and
 * hands properties with other names to WidgetLoader.
 */
#include "nimbrel/loaders/AbstractCheckButtonLoader.h"

#include "engine/ui/CheckBox.h"

using namespace engine;

namespace nimbrel {

void AbstractCheckButtonLoader::onHandlePropTypeFrameSet(const Property& property,
                                                         const std::vector<FramePath>& frames) {
    using enum CheckBox::Picture;
    // The position in `pictures` decides which picture a frame becomes, so the order of each list
    // below matters: for "frontCross", index 0 is the mark and index 1 the disabled mark. The size
    // of the list tells takePictures() how many pictures are wanted.
    const auto load = [&](const std::vector<CheckBox::Picture>& pictures) {
        takePictures(property, frames, pictures.size(),
                     [&](std::size_t i, const std::string& name, TextureSource source) {
                         property.nodeAs<CheckBox>().loadPicture(pictures[i], name, source);
                     });
    };
    if (property.name == "backgrounds")
        load({Background, SelectedBackground, DisabledBackground});
    else if (property.name == "frontCross")
        load({Mark, DisabledMark});
    else
        WidgetLoader::onHandlePropTypeFrameSet(property, frames);
}

void AbstractCheckButtonLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "isSelected")
        property.nodeAs<CheckBox>().setSelected(value);
    else
        WidgetLoader::onHandlePropTypeCheck(property, value);
}

} // namespace nimbrel
