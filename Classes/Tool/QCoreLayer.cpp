/*
 * Builds the plain scene-file layer and the loader library that scene files are read with. A
 * process-wide table maps class names to loader factories, and each new library is filled from it.
 * The layer itself forwards button clicks and "onCallFunc" keyframes to callbacks that its user
 * sets.
 */
#include "Classes/Tool/QCoreLayer.h"

#include "Classes/Tool/QCoreBtn.h"
#include "Classes/Tool/QCoreBtnScale.h"

using namespace engine;

namespace {

auto& sharedLoaders() {
    // Created on first use and never deleted, so it is there for any caller, even during static
    // initialisation or shutdown.
    static auto* loaders = new std::map<std::string, nimbrel::NodeLoaderLibrary::LoaderFactory>{
        {"QCoreLayer", QCoreLayerLoader::create},
        {"QCoreBtn", QCoreBtnLoader::create},
        {"QCoreBtnScale", QCoreBtnScaleLoader::create},
    };
    return *loaders;
}

} // namespace

QCoreLayer* QCoreLayer::Layer(const std::string& name) {
    return SceneFile(name).read<QCoreLayer>();
}

nimbrel::NodeLoaderLibrary* QCoreLayer::getQCoreLayerLibrary() {
    auto* library = nimbrel::NodeLoaderLibrary::newDefaultNodeLoaderLibrary();
    for (const auto& [className, createLoader] : sharedLoaders())
        library->registerNodeLoader(className, createLoader());
    return library;
}

// Affects only libraries made afterwards. `emplace` keeps the factory already stored when the name
// is a duplicate.
void QCoreLayer::addSharedLoader(const std::string& className, nimbrel::NodeLoaderLibrary::LoaderFactory factory) {
    sharedLoaders().emplace(className, std::move(factory));
}

QCoreLayer::QCoreLayer() {
    bindControl("onButtonClick", &QCoreLayer::onButtonClick);
}

int QCoreLayer::getCustomData(int key) const {
    const auto entry = _customData.find(key);
    return entry == _customData.end() ? 0 : entry->second;
}

void QCoreLayer::onButtonClick(Ref* sender, ControlEvent) {
    if (const auto callback = _clickCallback)
        callback(dynamic_cast<Node*>(sender));
}

nimbrel::CallFuncHandler QCoreLayer::onResolveKIVCallFuncSelector(Ref* target, const std::string& name) {
    ++_callFuncCount;
    if (target != this || name != "onCallFunc")
        return {};
    return [this](Node* node) { onSelectorCallBack(node); };
}

// With three keyframes counted, the callback gets 3, 2 and 1. Without a callback the count stays
// as it is.
void QCoreLayer::onSelectorCallBack(Node* node) {
    // Counted down first: the callback may start a timeline, which counts its own keyframes.
    if (const auto callback = _callFuncCallback)
        callback(node, _callFuncCount--);
}

void QCoreLayer::resetVar() {
    // Runs before a play operation starts its timeline, so keyframes left from the one before do
    // not add to the new count.
    SceneOwner::resetVar();
    _callFuncCount = 0;
}
