/*
 * Adds the creation of the node and its click event to the pictures and selection that the base
 * loads.
 */
#pragma once

#include "nimbrel/loaders/AbstractCheckButtonLoader.h"

namespace nimbrel {

/// Loads check boxes.
class CheckBoxLoader : public AbstractCheckButtonLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeCallbacks(const Property& property, const std::optional<CallbacksData>& callback) override;
};

} // namespace nimbrel
