/*
 * Declares the loader that turns edit box properties into calls on a KIVEditBox; the overrides
 * take the value types an edit box handles itself, and the rest stay with WidgetLoader.
 */
#pragma once

#include "nimbrel/loaders/WidgetLoader.h"

namespace nimbrel {

/// Loads edit boxes.
class EditBoxLoader : public WidgetLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeString(const Property& property, const std::string& value) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
    void onHandlePropTypeInteger(const Property& property, int value) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeFontTTF(const Property& property, const std::string& font) override;
    void onHandlePropTypeFloatScale(const Property& property, float value) override;
    void onHandlePropTypeColor4(const Property& property, engine::Color4B value) override;
    void onHandlePropTypeFrameSet(const Property& property, const std::vector<FramePath>& frames) override;
    // Serves the four nine-slice insets through applyInset, which reports whether it knew the
    // name.
    void onHandlePropTypeFloat(const Property& property, float value) override;
    // Accepts "textChangedEvent" and "returnEvent", which are set on the delegate that
    // useOwnDelegate returns.
    void onHandlePropTypeCallbacks(const Property& property, const std::optional<CallbacksData>& callback) override;
};

} // namespace nimbrel
