/*
 * Builds the loading screen from its scene file, scales its wrapper once loaded and takes in a
 * progress bar. Show() and Dismiss() share one strong reference, so the same layer comes back
 * until it is dismissed.
 */
#include "Classes/Game/Loading/LoadingLayer.h"

#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"

using namespace engine;

namespace {

constexpr const char* kBannerPosition = "101";

RefPtr<LoadingLayer>& shownLayer() {
    // The holder is never deleted, so process exit runs no destructor on it.
    static auto* layer = new RefPtr<LoadingLayer>;
    return *layer;
}

} // namespace

LoadingLayer* LoadingLayer::LoadFromSBXI() {
    SetBannerOffsetForPosition(kBannerPosition);
    return SceneFile("LOADING").with<LoadingLayer>("MLoadingLayer").read<LoadingLayer>();
}

LoadingLayer* LoadingLayer::Show() {
    if (!shownLayer())
        shownLayer() = LoadFromSBXI();
    return shownLayer();
}

void LoadingLayer::Dismiss() {
    if (shownLayer())
        shownLayer()->removeFromParent();
    shownLayer().reset();
}

LoadingLayer::LoadingLayer() {
    bindMember("loading_position", _barPlace);
    bindMember("layerWrapper", _wrapper);
    bindMember("bg", _background);
}

void LoadingLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
}

void LoadingLayer::addProgressBar(Node* node) {
    // The place for the bar is held weakly and may be empty, in which case the node is not added.
    if (!node || !_barPlace)
        return;
    _barPlace->addChild(node);
    node->setPosition(_barPlace->getContentSize().center());
}
