#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanTableViewCell.h"

#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanIconLayer.h"

GorvanTableViewCell* GorvanTableViewCell::Layer() {
    return read<GorvanTableViewCellLoader, GorvanTableViewCell>("GorvanTableViewCell.sbxi", "GorvanTableViewCell");
}

bool GorvanTableViewCell::takeMember(const std::string& name, engine::Node* node) {
    return name == "nodeIconAd" && store(_iconHolder, node);
}

void GorvanTableViewCell::setContent(const std::string& iconPath) {
    if (auto* icon = GorvanIconLayer::Layer(iconPath); icon && _iconHolder)
        icon->toParentLayer(_iconHolder);
}
