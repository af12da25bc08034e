/*
 * Creates the check box and binds its click handler, which the reader finds by asking a
 * KIVSelectorResolver for a check box selector. Callbacks with names other than "clickEvent" go to
 * the base loader.
 */
#include "nimbrel/loaders/CheckBoxLoader.h"

#include "engine/ui/CheckBox.h"
#include "nimbrel/reader/KIVReader.h"

using namespace engine;

namespace nimbrel {

Node* CheckBoxLoader::createNode(Node*, KIVReader&) {
    return CheckBox::create();
}

void CheckBoxLoader::onHandlePropTypeCallbacks(const Property& property, const std::optional<CallbacksData>& callback) {
    if (property.name != "clickEvent")
        return AbstractCheckButtonLoader::onHandlePropTypeCallbacks(property, callback);
    property.nodeAs<CheckBox>().addEventListener(
        property.reader.resolveSelector(&KIVSelectorResolver::onResolveKIVUICheckBoxSelector, callback));
}

} // namespace nimbrel
