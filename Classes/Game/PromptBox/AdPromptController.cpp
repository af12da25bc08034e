/*
 * Opens the prompt in two steps. open() empties the slot and hangs a bare carrier node on the
 * front scene; the carrier's delayed action calls open_delay(), which builds the dialog in the
 * scene that is in front by then. close() is called back by the prompt when its closing timeline
 * has ended.
 */
#include "Classes/Game/PromptBox/AdPromptController.h"

#include "Classes/Game/PromptBox/AdPromptLayer.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MNorUIScene.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

constexpr int kPromptZ = 2000;
constexpr float kOpenDelay = 0.1f;

} // namespace

AdPromptController* AdPromptController::getInstance() {
    static auto* controller = new AdPromptController;
    return controller;
}

void AdPromptController::open() {
    _prompt.remove();
    if (!screen::frontScene())
        return;
    Node* carrier = Node::create();
    screen::frontScene()->addChild(carrier);
    carrier->runAction(act::after(kOpenDelay, [this, carrier] { open_delay(carrier); }));
}

void AdPromptController::open_delay(Node* carrier) {
    screen::remove(carrier);
    // Two open() calls within 0.1 seconds leave two carriers. The second to fire must clear the
    // first one's dialog, since the slot refuses to open over one that is shown.
    _prompt.remove();
    MNorUIScene::adjustCenterNodePosition(_prompt.open(screen::frontScene(), kPromptZ, &AdPromptLayer::Layer), 0.5f,
                                          0.5f);
}

void AdPromptController::close() {
    // The banner call is tied to a prompt having been open, so closing an empty slot leaves the
    // banner alone.
    if (_prompt.remove())
        SetBannerOffsetForLastPosition();
}

void AdPromptController::closeCurrentDayAd() {
    CloseCurrentDayAd();
}
