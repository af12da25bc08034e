#pragma once

#include "engine/ui/TextureSource.h"
#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// The base of the loaders of check boxes, sliders and edit boxes.
class WidgetLoader : public NodeLoader {
protected:
    using PictureTaker = std::function<void(std::size_t index, const std::string& name, engine::TextureSource source)>;
    /// Hands on the first `needed` pictures of a set; where there are fewer, those that are there, and logs it.
    static void takePictures(const Property& property, const std::vector<FramePath>& frames, std::size_t needed,
                             const PictureTaker& take);

    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
};

} // namespace nimbrel
