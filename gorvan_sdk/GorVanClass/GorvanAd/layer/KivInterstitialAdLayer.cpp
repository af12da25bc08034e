#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivInterstitialAdLayer.h"

#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/AdResources.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/GorvanTableViewLayer.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace {

constexpr int kOverEverything = 999999;
constexpr const char* kClose = "close";
/// However long the file makes its timeline "close".
constexpr float kLongestClose = 3;

WeakPtr<KivInterstitialAdLayer>& onScreen() {
    static auto* layer = new WeakPtr<KivInterstitialAdLayer>;
    return *layer;
}

enum class Fit { Inside, Covering };

void scaleToWindow(Node* node, Fit fit) {
    if (!node || !(node->getContentSize().width > 0 && node->getContentSize().height > 0))
        return;
    const Size window = Director::getInstance()->getWinSize();
    const Size size = node->getContentSize();
    const auto [inside, covering] = std::minmax({window.width / size.width, window.height / size.height});
    node->setScale(fit == Fit::Inside ? inside : covering);
}

} // namespace

KivInterstitialAdLayer* KivInterstitialAdLayer::getInstance() {
    return onScreen();
}

bool KivInterstitialAdLayer::Show() {
    if (auto* before = getInstance())
        before->dismiss();
    const RefPtr<Scene> scene = Director::getInstance()->getRunningScene();
    onScreen() = scene ? Layer() : nullptr;
    if (!onScreen())
        return false;
    scene->addChild(onScreen(), kOverEverything);
    return true;
}

KivInterstitialAdLayer* KivInterstitialAdLayer::Layer() {
    auto* layer =
        read<KivInterstitialAdLayerLoader, KivInterstitialAdLayer>(AdResources::kLayerFile, "KivInterstitialAd");
    if (layer)
        KivAdLayerController::getInstance()->showInterstitial();
    return layer;
}

bool KivInterstitialAdLayer::takeMember(const std::string& name, Node* node) {
    return (name == "btnClose" && store(_closeButton, node)) ||
           (name == "btnDownload" && store(_downloadButton, node)) ||
           (name == "nodeTableView" && store(_stripHolder, node)) ||
           (name == "layerWrapper" && store(_wrapper, node)) || (name == "ndBg" && store(_background, node));
}

nimbrel::ControlHandler KivInterstitialAdLayer::handlerNamed(const std::string& name) {
    if (name == "onDownloadClick")
        return [](Ref*, ControlEvent) { KivAdLayerController::getInstance()->clickInterstitial(); };
    if (name == "onCloseClick")
        return [this](Ref*, ControlEvent) { onCloseClick(); };
    if (name == "onUrlClick")
        return [](Ref*, ControlEvent) { GorvanTool::openGorvanCpiUrl(); };
    return nullptr;
}

void KivInterstitialAdLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    GorvanTool::swallowTouches(this);
    if (auto* strip = _stripHolder ? GorvanTableViewLayer::Layer() : nullptr)
        _stripHolder->addChild(strip);
}

void KivInterstitialAdLayer::onEnter() {
    LayerFileNode::onEnter();
    scaleToWindow(_background, Fit::Covering);
    scaleToWindow(_wrapper, Fit::Inside);
    setKeyboardEnabled(true);
}

void KivInterstitialAdLayer::onExit() {
    LayerFileNode::onExit();
    ad::AdUtils::shared()->setAdShowing(false);
}

void KivInterstitialAdLayer::onKeyReleased(KeyEvent& key) {
    if (key.code == KeyCode::Back || key.code == KeyCode::Menu)
        key.stopPropagation();
    // A file without a close button leaves the player no other way out.
    if (key.code == KeyCode::Back && !_closeButton)
        onCloseClick();
}

void KivInterstitialAdLayer::onCloseClick() {
    if (std::exchange(_isClosing, true))
        return;
    if (_closeButton)
        _closeButton->setEnabled(false);
    scheduleOnce([this](float) { close(); }, kLongestClose, kClose);
    if (!play(kClose))
        close();
}

void KivInterstitialAdLayer::completedAnimationSequenceNamed(const std::string& name, int, int) {
    if (name == kClose)
        close();
}

void KivInterstitialAdLayer::close() {
    if (this != getInstance())
        return;
    dismiss();
    KivAdLayerController::getInstance()->closeInterstitial();
}

void KivInterstitialAdLayer::removeSelf() {
    dismiss();
    GorvanPlatform::setCanShowAdXall();
    ad::AdUtils::shared()->getBannerAdUtils()->_setShow();
    KivAdLayerController::getInstance()->closeInterstitial();
}

void KivInterstitialAdLayer::dismiss() {
    if (this == getInstance())
        onScreen() = nullptr;
    removeFromParent();
}
