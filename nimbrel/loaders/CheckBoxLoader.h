#pragma once

#include "nimbrel/loaders/WidgetLoader.h"

namespace nimbrel {

/// Loads check boxes.
class CheckBoxLoader : public WidgetLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeFrameSet(const Property& property, const std::vector<FramePath>& frames) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeCallbacks(const Property& property, const std::optional<CallbacksData>& callback) override;
};

} // namespace nimbrel
