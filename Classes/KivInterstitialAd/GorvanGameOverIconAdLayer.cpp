/*
 * Builds a table of ad icons and slides it in. Layer reads the scene file and at once calls
 * setContent, which asks the placement for its icons, has the cells built from them and hides the
 * strip when there are none. A touch passes the cell's index on to KivAdLayerController.
 */
#include "Classes/KivInterstitialAd/GorvanGameOverIconAdLayer.h"

#include "Classes/KivInterstitialAd/GorvanGameOverIconAdCell.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanTableViewAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace {

/// Each further cell adds less than the one before.
float slideSeconds(int cells) {
    constexpr float kFirstCell = 0.3f;
    float seconds = 0;
    // Cell n adds 0.3 / n seconds: one cell takes 0.3, two take 0.45, three 0.55, and none 0.
    for (int cell = 1; cell <= cells; ++cell)
        seconds += kFirstCell / static_cast<float>(cell);
    return seconds;
}

} // namespace

GorvanGameOverIconAdLayer* GorvanGameOverIconAdLayer::Layer() {
    auto* strip = SceneFile("GorvanGameOverIconAdLayer").read<GorvanGameOverIconAdLayer>();
    if (strip)
        strip->setContent();
    return strip;
}

GorvanGameOverIconAdLayer::GorvanGameOverIconAdLayer() {
    bindMember("nodeSlide", _slideHolder);
    bindControl("onUrlClick", [] { GorvanTool::openGorvanCpiUrl(); });
}

void GorvanGameOverIconAdLayer::setContent() {
    GorvanAd* placement = GorvanTableViewAdController::getInstance()->getGorvan();
    // Without a placement the strip keeps the visibility of its scene file.
    if (!placement)
        return;
    placement->updateIconSbxiPathArray();
    const std::vector<IconSbxiPathData> icons = placement->getIconSbxiPathArray();
    buildCells<GorvanGameOverIconAdCell>(icons);
    setVisible(!icons.empty());
    // Comes after buildCells, since the duration depends on the number of cells now in the strip.
    if (isVisible())
        slideIn(slideSeconds(cellCount()));
}

void GorvanGameOverIconAdLayer::tableCellTouched(TableView*, TableViewCell* cell) {
    KivAdLayerController::getInstance()->openTableViewAdLayer(cell->getIdx());
}

void GorvanGameOverIconAdLayer::completedAnimationSequenceNamed(const std::string& name, int, int) {
    if (name == "close")
        removeFromParent();
}
