#pragma once

#include "engine/scene/Layer.h"
#include "engine/ui/ControlButton.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/LayerFileNode.h"

/// The full-screen house ad, read from the layer file of the ad whose folder is first on the search paths. It reports
/// to `KivAdLayerController`. The file comes from a server, so the way out does not depend on it.
class KivInterstitialAdLayer : public LayerFileNode<engine::Layer> {
public:
    /// The layer while it is on screen; null otherwise.
    static KivInterstitialAdLayer* getInstance();
    /// Lays a new one over the running scene, in place of the one on screen, whose end is not reported.
    static bool Show();
    /// Reads the file and reports the show; null when it cannot be read.
    static KivInterstitialAdLayer* Layer();

    /// For a scene that leaves under it: closes at once.
    void removeSelf();
    /// Takes it away and reports nothing.
    void dismiss();

    void onEnter() override;
    void onExit() override;
    void onKeyReleased(engine::KeyEvent& key) override;
    void onNodeLoaded(engine::Node*, nimbrel::NodeLoader*) override;
    void completedAnimationSequenceNamed(const std::string& name, int, int) override;

private:
    bool takeMember(const std::string& name, engine::Node* node) override;
    nimbrel::ControlHandler handlerNamed(const std::string& name) override;
    void onCloseClick();
    void close();

    engine::WeakPtr<engine::ControlButton> _closeButton;
    engine::WeakPtr<engine::ControlButton> _downloadButton;
    engine::WeakPtr<engine::Layer> _wrapper;
    engine::WeakPtr<engine::Node> _stripHolder;
    engine::WeakPtr<engine::Node> _background;
    bool _isClosing = false;
};

using KivInterstitialAdLayerLoader = nimbrel::LoaderOf<KivInterstitialAdLayer>;
