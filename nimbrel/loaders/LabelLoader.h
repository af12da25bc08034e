#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// What labels of bitmap and of outline fonts share. A label gets the key of its text and localizes it by itself.
class LabelLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeText(const Property& property, const std::string& text) override;
    void onHandlePropTypeLocalization(const Property& property, const engine::LocalizationModel& model) override;
    void onHandlePropTypeLocalizationV2(const Property& property, const engine::LocalizationModelV2& model) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
    void onHandlePropTypeSize(const Property& property, engine::Size value) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
};

} // namespace nimbrel
