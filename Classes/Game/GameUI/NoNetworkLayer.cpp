/*
 * Builds a notice that times its own removal and puts it on the stage's scene, or else on the UI
 * scene.
 */
#include "Classes/Game/GameUI/NoNetworkLayer.h"

#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/QCoreLayer.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

constexpr float kShownSeconds = 1;
constexpr int kGameSceneZ = 1600;
constexpr int kUISceneZ = 56;

} // namespace

QCoreLayer* NoNetworkLayer::Layer() {
    QCoreLayer* notice = QCoreLayer::Layer("NoNetworkLayer");
    if (notice)
        notice->runAction(act::sequence({act::delay(kShownSeconds), act::removeSelf()}));
    return notice;
}

void NoNetworkLayer::LayerToScene() {
    // The UI scene is asked for only when the stage has no scene; with neither, no notice is
    // built.
    if (stage::scene())
        screen::addTo(stage::scene(), Layer(), kGameSceneZ);
    else if (Node* uiScene = TzSceneMng::getInstance()->getUIScene())
        screen::addTo(uiScene, Layer(), kUISceneZ);
}
