#pragma once

#include "gorvan_sdk/GorVanClass/GorvanAd/layer/IconStrip.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/LayerFileNode.h"

/// The strip inside a full-screen house ad, with the other ads of its placement. A touch changes to that ad.
class GorvanTableViewLayer : public LayerFileNode<IconStrip> {
public:
    /// Null when its file cannot be read.
    static GorvanTableViewLayer* Layer();

    void setContent();
    void tableCellTouched(engine::TableView*, engine::TableViewCell* cell) override;

private:
    bool takeMember(const std::string& name, engine::Node* node) override;

    std::vector<IconSbxiPathData> _icons;
};

using GorvanTableViewLayerLoader = nimbrel::LoaderOf<GorvanTableViewLayer>;
