#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanTableViewLayer.h"

#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanTableViewCell.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float kSlideSeconds = 0.3f;

/// The icons of the placement on screen without that of the ad itself; none where it has only one.
std::vector<IconSbxiPathData> otherIcons() {
    const auto* controller = KivAdLayerController::getInstance();
    GorvanAd* placement = controller->getGorvanAd();
    if (!placement)
        return {};
    placement->updateIconSbxiPathArray();
    std::vector<IconSbxiPathData> icons = placement->getIconSbxiPathArray();
    if (icons.size() < 2)
        return {};
    std::erase_if(icons, [&](const IconSbxiPathData& icon) { return icon.index == controller->getCurAdIndex(); });
    return icons;
}

} // namespace

GorvanTableViewLayer* GorvanTableViewLayer::Layer() {
    auto* strip =
        read<GorvanTableViewLayerLoader, GorvanTableViewLayer>("GorvanTableViewLayer.sbxi", "GorvanTableViewLayer");
    if (strip)
        strip->setContent();
    return strip;
}

bool GorvanTableViewLayer::takeMember(const std::string& name, Node* node) {
    return name == "nodeSlide" && store(_slideHolder, node);
}

void GorvanTableViewLayer::setContent() {
    _icons = otherIcons();
    buildCells<GorvanTableViewCell>(_icons);
    setVisible(cellCount() > 0);
    if (isVisible())
        slideIn(kSlideSeconds);
}

void GorvanTableViewLayer::tableCellTouched(TableView*, TableViewCell* cell) {
    if (const auto place = static_cast<std::size_t>(cell->getIdx()); place < _icons.size())
        KivAdLayerController::getInstance()->changeInterstitialAdIndexLayer(_icons[place].index);
}
