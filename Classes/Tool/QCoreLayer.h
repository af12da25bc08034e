#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/scene/Layer.h"

/// The base of the screens, dialogs and effects that are built from scene files; as it is, it serves the files that
/// need no code of their own.
class QCoreLayer : public SceneFileNode<engine::Layer> {
public:
    /// Null when the file cannot be read.
    static QCoreLayer* Layer(const std::string& name);

    /// A new library of the classes that any screen's file may hold.
    static nimbrel::NodeLoaderLibrary* getQCoreLayerLibrary();
    /// Adds a class to those; the application does so at start-up.
    static void addSharedLoader(const std::string& className, nimbrel::NodeLoaderLibrary::LoaderFactory factory);

    QCoreLayer();

    engine::Node* getCoreLayer(const std::string& name) const { return namedNode(name); }

    /// Hears the buttons that the file binds to "onButtonClick".
    void setClickCallback(std::function<void(engine::Node* sender)> callback) { _clickCallback = std::move(callback); }
    /// Hears the keyframes named "onCallFunc"; the count runs down to 1 at the timeline's last one.
    void setCallFuncCallback(std::function<void(engine::Node*, int count)> callback) {
        _callFuncCallback = std::move(callback);
    }

    void setCustomUserData(int value, int key) { _customData[key] = value; }
    /// 0 when nothing is stored under the key.
    int getCustomData(int key) const;

    virtual void onButtonClick(engine::Ref* sender, engine::ControlEvent event);
    void onSelectorCallBack(engine::Node* node);

    void resetVar() override;
    nimbrel::CallFuncHandler onResolveKIVCallFuncSelector(engine::Ref* target, const std::string& name) override;

private:
    std::function<void(engine::Node*)> _clickCallback;
    std::function<void(engine::Node*, int)> _callFuncCallback;
    std::map<int, int> _customData;
    int _callFuncCount = 0;
};

using QCoreLayerLoader = LoaderOf<QCoreLayer>;
