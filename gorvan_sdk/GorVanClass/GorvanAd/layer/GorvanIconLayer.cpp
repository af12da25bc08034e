#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanIconLayer.h"

#include "engine/draw/ClippingNode.h"
#include "engine/draw/LayerColor.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace {

constexpr const char* kOpen = "open";

} // namespace

GorvanIconLayer* GorvanIconLayer::Layer(const std::string& path) {
    const std::string className = GorvanTool::getFileNameNoSuffix(GorvanTool::getFileNameForPath(path));
    auto* icon = read<GorvanIconLayerLoader, GorvanIconLayer>(path, className);
    return icon && icon->getContentSize().width > 0 ? icon : nullptr;
}

void GorvanIconLayer::toParentLayer(Node* holder) {
    const Size size = holder->getContentSize();
    auto* stencil = LayerColor::create(Color4B{255, 255, 255, 255});
    stencil->setContentSize(size);
    auto* window = ClippingNode::create(stencil);
    window->setContentSize(size);
    holder->addChild(window);

    setScale(size.width / getContentSize().width);
    setIgnoreAnchorPointForPosition(false);
    setAnchorPoint({0.5f, 0.5f});
    setPosition(size.center());
    window->addChild(this);
    play(kOpen);
}

void GorvanIconLayer::onEnter() {
    Node::onEnter();
    play(kOpen);
}
