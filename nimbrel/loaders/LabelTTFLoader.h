#pragma once

#include "nimbrel/loaders/LabelLoader.h"

namespace nimbrel {

/// Loads labels of a font file or a system font, at any size.
class LabelTTFLoader : public LabelLoader {
protected:
    void onHandlePropTypeFontTTF(const Property& property, const std::string& font) override;
    void onHandlePropTypeFloatScale(const Property& property, float value) override;
};

} // namespace nimbrel
