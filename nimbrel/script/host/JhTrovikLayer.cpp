/*
 * Reads a scene file into a layer and stands between the program and the scripts of that file.
 * Both ways of creating one end in read(), which keeps the host of the main file and makes the
 * layer the delegate of every host the reader has made. Calls from the program go to that host;
 * notifications from the scripts come back through onNotifyDevelopment().
 */
#include "nimbrel/script/host/JhTrovikLayer.h"

#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/script/host/TrovikKivManager.h"

using namespace engine;
using namespace nimbrel;

// Without a library the reader gets a new default one, while batch layers use the shared instance.
JhTrovikLayer* JhTrovikLayer::createTrovikLayer(const std::string& file, NodeLoaderLibrary* library) {
    KIVReader reader(library ? library : NodeLoaderLibrary::newDefaultNodeLoaderLibrary());
    return read(reader, file);
}

JhTrovikLayer* JhTrovikLayer::creatBatchTrovikLayer(const std::string& file, const Sheets& sheets) {
    return creatBatchTrovikLayer(file, sheets, sheets);
}

JhTrovikLayer* JhTrovikLayer::creatBatchTrovikLayer(const std::string& file, const Sheets& sheets,
                                                    const Sheets& secondSet) {
    KIVReader reader(NodeLoaderLibrary::getInstance());
    reader.setPlist(sheets, secondSet);
    reader.setBatch(true);
    return read(reader, file);
}

// Gives a layer even if the file yields no root. It then has no children and no host, so coder
// variables are dropped, calls return an empty text and no function is found.
JhTrovikLayer* JhTrovikLayer::read(KIVReader& reader, const std::string& file) {
    auto* layer = engine::create<JhTrovikLayer>();
    if (Node* root = reader.readNodeGraphFromFile(file)) {
        layer->setTrovikKivManger(reader.getTrovikKivManager());
        // Covers the hosts of sub-files too, and does so before the root joins the layer.
        for (const auto& [fileRoot, host] : *reader.getTrovikKivManagerMapPtr())
            host->setNotifyDevelopmentDelegate4AllChildren(layer);
        layer->addChild(root);
    }
    return layer;
}

void JhTrovikLayer::setTrovikKivManger(TrovikKivManager* host) {
    _host = host;
}

// Needs no host, so it works even on a layer whose file was not read.
void JhTrovikLayer::setGlobalDataVar(const std::string& name, const std::string& value) {
    TrovikKivManager::setGlobalDataVar(name, value);
}

void JhTrovikLayer::setCoderDataVar(const std::string& name, const std::string& value) {
    if (_host)
        _host->setCoderDataVar(name, value);
}

std::string JhTrovikLayer::runBehaviacWhitFunName(const std::string& name, const BoolParameters& bools,
                                                  const StringParameters& strings) {
    return _host ? _host->runBehaviacWhitFunName(name, bools, strings) : "";
}

bool JhTrovikLayer::hasBehaviacWithFuncName(const std::string& name) const {
    return _host && _host->hasBehaviacWithFuncName(name);
}

// Callbacks are called as copies, because they may replace themselves.
void JhTrovikLayer::onEnter() {
    Layer::onEnter();
    if (const auto callback = _onEnter)
        callback();
}

void JhTrovikLayer::onExit() {
    Layer::onExit();
    if (const auto callback = _onExit)
        callback();
}

void JhTrovikLayer::onNotifyDevelopment(TrovikKivManager* manager, NotifyDevelopmentWaiter* waiter,
                                        const std::string& name, const std::string& parameter, bool waits, Node* node) {
    // The callback may drop the last other reference to the layer; this one keeps it alive until
    // the call has returned.
    const RefPtr<JhTrovikLayer> self = this;
    if (const NotifyCallback callback = _onNotify)
        callback({manager, waiter, name, parameter, waits, node});
}
