/*
 * Creates sliders and fills in their pictures, percentage and value listener. Picture sets go
 * through the inherited takePictures, which checks their length and calls back once for each
 * picture; names not known here go on to WidgetLoader.
 */
#include "nimbrel/loaders/SliderLoader.h"

#include "engine/ui/Slider.h"
#include "nimbrel/reader/KIVReader.h"

using namespace engine;

namespace nimbrel {

Node* SliderLoader::createNode(Node*, KIVReader&) {
    return Slider::create();
}

void SliderLoader::onHandlePropTypeFrameSet(const Property& property, const std::vector<FramePath>& frames) {
    using enum Slider::Picture;
    auto& slider = property.nodeAs<Slider>();
    if (property.name == "bar") {
        // Index 0 loads Bar and index 1 ProgressBar. If the set has only one picture, Bar is still
        // loaded, ProgressBar is left as it is, and takePictures logs a warning.
        takePictures(property, frames, 2, [&](std::size_t i, const std::string& name, TextureSource source) {
            slider.loadPicture(i == 0 ? Bar : ProgressBar, name, source);
        });
    } else if (property.name == "ball") {
        // One picture serves all three states of the ball. The index is ignored because it can
        // only be 0 here.
        takePictures(property, frames, 1, [&](std::size_t, const std::string& name, TextureSource source) {
            for (const Slider::Picture picture : {Ball, PressedBall, DisabledBall})
                slider.loadPicture(picture, name, source);
        });
    } else {
        WidgetLoader::onHandlePropTypeFrameSet(property, frames);
    }
}

void SliderLoader::onHandlePropTypePercent(const Property& property, int value) {
    if (property.name == "percent")
        property.nodeAs<Slider>().setPercent(value);
    else
        WidgetLoader::onHandlePropTypePercent(property, value);
}

void SliderLoader::onHandlePropTypeCallbacks(const Property& property, const std::optional<CallbacksData>& callback) {
    if (property.name != "valueEvent")
        return WidgetLoader::onHandlePropTypeCallbacks(property, callback);
    property.nodeAs<Slider>().addEventListener(
        property.reader.resolveSelector(&KIVSelectorResolver::onResolveKIVUISliderSelector, callback));
}

} // namespace nimbrel
