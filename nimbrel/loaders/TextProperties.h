#pragma once

#include "engine/text/Localization.h"
#include "engine/text/TextAlignment.h"

#include <string>

// Properties that plain and two-layer labels share. Each function answers whether it knew the name.
namespace nimbrel {

template <class AnyLabel>
bool applyAlignment(AnyLabel& label, const std::string& name, int value) {
    if (name == "horizontalAlignment")
        label.setHorizontalAlignment(engine::TextHAlignment{value});
    else if (name == "verticalAlignment")
        label.setVerticalAlignment(engine::TextVAlignment{value});
    else
        return false;
    return true;
}

template <class AnyLabel>
bool applyLocalization(AnyLabel& label, const std::string& name, const engine::LocalizationModelV2& model) {
    if (name != "localizationV2")
        return false;
    label.setLocalizationModelV2(model);
    if (model.localized)
        label.setLocalizationString(model.lanKey);
    return true;
}

} // namespace nimbrel
