/*
 * Fills one table cell with an ad icon. setContent reads the icon and hangs it under the bound
 * holder, and the end of the "close" timeline takes the cell out of its parent.
 */
#include "Classes/KivInterstitialAd/GorvanGameOverIconAdCell.h"

#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanIconLayer.h"

GorvanGameOverIconAdCell* GorvanGameOverIconAdCell::Layer() {
    return SceneFile("GorvanGameOverIconAdCell").read<GorvanGameOverIconAdCell>();
}

GorvanGameOverIconAdCell::GorvanGameOverIconAdCell() {
    bindMember("nodeIconAd", _iconHolder);
}

void GorvanGameOverIconAdCell::setContent(const std::string& iconPath) {
    auto* icon = GorvanIconLayer::Layer(iconPath);
    // Without an icon the cell keeps the visibility it had.
    if (!icon)
        return;
    setVisible(true);
    if (_iconHolder)
        icon->toParentLayer(_iconHolder);
}

void GorvanGameOverIconAdCell::completedAnimationSequenceNamed(const std::string& name, int, int) {
    if (name == "close")
        removeFromParent();
}
