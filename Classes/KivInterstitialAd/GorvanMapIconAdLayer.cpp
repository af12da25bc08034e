/*
 * Puts an ad icon on a node and opens the ad on a touch. Each onEnter asks for the next icon and,
 * if one could be placed, registers a touch listener ahead of the others; onExit takes it away.
 * Without an icon the node is hidden and registers no listener.
 */
#include "Classes/KivInterstitialAd/GorvanMapIconAdLayer.h"

#include "engine/input/EventDispatcher.h"
#include "engine/render/SpriteFrameCache.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanIconAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanIconLayer.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"

using namespace engine;

namespace {

constexpr int kBeforeAllOthers = -999999;

} // namespace

GorvanMapIconAdLayer::GorvanMapIconAdLayer() {
    bindMember("btnOpen", _openButton);
    bindMember("nodeIconAd", _iconHolder);
}

void GorvanMapIconAdLayer::onEnter() {
    SceneFileNode::onEnter();
    setVisible(showNextIcon());
    if (!isVisible())
        return;
    _listener = TouchListener::create();
    _listener->swallowsTouches = true;
    // The closure holds a bare `this`, so the listener must be gone before the node is; onExit
    // sees to that.
    _listener->onBegan = [this](Touch* touch) { return openIfTouched(touch); };
    EventDispatcher::getInstance()->addListener(_listener, kBeforeAllOthers);
}

void GorvanMapIconAdLayer::onExit() {
    SceneFileNode::onExit();
    EventDispatcher::getInstance()->removeListener(_listener);
    _listener = nullptr;
}

bool GorvanMapIconAdLayer::showNextIcon() {
    const IconSbxiPathData paths = GorvanIconAdController::getInstance()->getNextIconPath();
    if (paths.plistPath.empty() || !_iconHolder)
        return false;
    // The frames go into the cache before the icon's scene file is read, so that they are there if
    // the file names them.
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile(paths.plistPath);
    auto* icon = GorvanIconLayer::Layer(paths.sbxiPath);
    if (!icon)
        return false;
    // The old icon goes only once the new one has been read.
    _iconHolder->removeAllChildren();
    icon->toParentLayer(_iconHolder);
    return true;
}

bool GorvanMapIconAdLayer::openIfTouched(const Touch* touch) {
    const Vec2 point = convertTouchToNodeSpace(touch);
    const Size size = getContentSize();
    // The edges count as inside: with a size of 100 x 80, the point (100, 80) is a hit and (101,
    // 40) a miss. A miss returns false, so the touch is not claimed and stays free for others.
    if (point.x < 0 || point.x > size.width || point.y < 0 || point.y > size.height)
        return false;
    KivAdLayerController::getInstance()->openIconAdLayer();
    return true;
}
