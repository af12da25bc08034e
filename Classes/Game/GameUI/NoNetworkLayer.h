#pragma once

class QCoreLayer;

/// The short notice that the network is missing.
class NoNetworkLayer {
public:
    /// The notice, which removes itself a second after it was put on a scene.
    static QCoreLayer* Layer();
    /// Shows it on whichever scene is up.
    static void LayerToScene();
};
