/*
 * Builds on WidgetLoader, whose takePictures and "bright" property sliders share, and adds the
 * slider's own picture sets, percentage and value event.
 */
#pragma once

#include "nimbrel/loaders/WidgetLoader.h"

namespace nimbrel {

/// Loads sliders.
class SliderLoader : public WidgetLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeFrameSet(const Property& property, const std::vector<FramePath>& frames) override;
    void onHandlePropTypePercent(const Property& property, int value) override;
    void onHandlePropTypeCallbacks(const Property& property, const std::optional<CallbacksData>& callback) override;
};

} // namespace nimbrel
