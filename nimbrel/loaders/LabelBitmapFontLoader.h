#pragma once

#include "nimbrel/loaders/LabelLoader.h"

namespace nimbrel {

/// Loads labels that use their font at its own size.
class LabelBitmapFontLoader : public LabelLoader {
protected:
    void onHandlePropTypeFntFile(const Property& property, const std::string& file) override;
    void onHandlePropTypeFloat(const Property& property, float value) override;
    void onHandlePropTypeFontI18n(const Property& property, const engine::LocalizationFonts& fonts) override;
};

} // namespace nimbrel
