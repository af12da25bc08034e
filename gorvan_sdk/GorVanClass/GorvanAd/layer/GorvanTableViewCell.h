#pragma once

#include "engine/ui/TableView.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/LayerFileNode.h"

/// One icon of the strip inside a full-screen house ad.
class GorvanTableViewCell : public LayerFileNode<engine::TableViewCell> {
public:
    /// Null when its file cannot be read.
    static GorvanTableViewCell* Layer();

    void setContent(const std::string& iconPath);

private:
    bool takeMember(const std::string& name, engine::Node* node) override;

    engine::WeakPtr<engine::Node> _iconHolder;
};

using GorvanTableViewCellLoader = nimbrel::LoaderOf<GorvanTableViewCell, nimbrel::NodeLoader>;
