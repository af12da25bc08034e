#pragma once

#include "nimbrel/loaders/ScrollViewLoader.h"

namespace nimbrel {

/// Loads table views that show three small cells of an embedded file until their owner gives them other data.
class TableViewLoader : public ScrollViewLoader {
public:
    class TableViewDataSource;

protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeKIVFile(const Property& property, engine::Node* root) override;
    void onHandlePropTypeTableviewKivFile(const Property& property, std::span<engine::Node* const> roots) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
};

} // namespace nimbrel
