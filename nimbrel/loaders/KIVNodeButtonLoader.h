/*
 * Declares the loader for KIVNodeButton, which adds touch and audio properties to those of
 * ControlLoader.
 */
#pragma once

#include "nimbrel/loaders/ControlLoader.h"

namespace nimbrel {

/// Loads buttons whose children are their look.
class KIVNodeButtonLoader : public ControlLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    // Takes "touchMoveCancelDistance", which shares a setter with the switch "touchMoveCancel".
    void onHandlePropTypeFloat(const Property& property, float value) override;
    void onHandlePropTypeWise(const Property& property, const WiseEventData& event) override;
};

} // namespace nimbrel
