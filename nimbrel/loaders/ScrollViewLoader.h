#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads scroll views. Their "contentSize" is the size of the view; the content is an embedded file.
class ScrollViewLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeSize(const Property& property, engine::Size value) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeKIVFile(const Property& property, engine::Node* root) override;
    void onHandlePropTypeFloat(const Property& property, float value) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
};

} // namespace nimbrel
