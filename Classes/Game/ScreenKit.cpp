/*
 * Gathers small helpers for screens: changing nodes and labels that may be null, playing
 * timelines, closing on phone keys and finding the current scene or layer. Most timeline helpers
 * lead to play, which runs its callback even if there is nothing to play, so a chain of steps does
 * not stall on a missing animation. Callbacks that outside code might fire twice are wrapped in
 * once. The lookups ask the scene manager or the director anew on each call and keep nothing.
 */
#include "Classes/Game/ScreenKit.h"

#include "Classes/CloudSave/SaveProgressUI.h"
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/GetText.h"
#include "Classes/VqPlantformController.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "engine/ui/ControlButton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

#include <algorithm>

using namespace engine;
using nimbrel::KIVAnimationManager;

namespace screen {

void setVisible(Node* node, bool visible) {
    if (node)
        node->setVisible(visible);
}

void setVisible(std::initializer_list<Node*> nodes, bool visible) {
    for (Node* node : nodes)
        setVisible(node, visible);
}

// A null control or one of another type is passed over, because the cast gives null for both.
void setEnabled(Ref* control, bool enabled) {
    if (auto* typed = dynamic_cast<Control*>(control))
        typed->setEnabled(enabled);
}

void setTitle(Ref* button, const std::string& title) {
    if (auto* typed = dynamic_cast<ControlButton*>(button))
        typed->setTitleForState(title, ControlState::Normal);
}

void setText(Label* label, const std::string& text) {
    if (label)
        label->setString(text);
}

void setNumber(Label* label, int number) {
    setText(label, std::to_string(number));
}

void setTextId(Label* label, const std::string& id) {
    setText(label, GetText::Shared()->getStr(id));
}

void remove(Node* node) {
    if (!node)
        return;
    // Keeps the node alive until the autorelease pool is drained, so that a node can be removed
    // from within its own callback.
    node->retain();
    node->autorelease();
    node->removeFromParent();
}

void moveTo(Node* node, Node* parent, int z) {
    // The reference holds the node while it has no parent. If the new parent is null, the node
    // stays where it is.
    if (const RefPtr<Node> held = node; held && parent) {
        // Without cleanup, so that running actions survive the move.
        held->removeFromParentAndCleanup(false);
        parent->addChild(held, z);
    }
}

QCoreLayer* effect(const std::string& file) {
    QCoreLayer* layer = QCoreLayer::Layer(file);
    // An empty layer stands in for a file that gives none, so callers need no null test.
    return layer ? layer : create<QCoreLayer>();
}

QCoreLayer* trailEffect(const std::string& file) {
    QCoreLayer* layer = effect(file);
    if (auto* particles = layer->getSbxVarByName<ParticleSystem>("quad"))
        particles->setPositionType(ParticleSystem::PositionType::Free);
    return layer;
}

KIVAnimationManager* playerOf(Node* root) {
    return root ? KIVAnimationManager::fromNode(root) : nullptr;
}

// False as well for a null node and for one without an animation manager.
bool hasTimeline(Node* root, const std::string& timeline) {
    const KIVAnimationManager* player = playerOf(root);
    return player && player->getSequenceId(timeline) != nimbrel::kNoSequence;
}

void play(Node* root, const std::string& timeline, std::function<void()> done) {
    if (!hasTimeline(root, timeline)) {
        // Runs before play returns, and the node's visibility is left alone.
        if (done)
            done();
        return;
    }
    KIVAnimationManager::CompletionCallback callback;
    if (done)
        callback = [done = once(std::move(done))](Node*, nimbrel::AnimationCompleteType) { done(); };
    root->setVisible(true);
    playerOf(root)->runAnimationsForSequenceNamedTweenDuration(timeline, 0, std::move(callback));
}

// With no such timeline the node goes at once. If it has gone by itself before the end, the weak
// pointer is null and the callback still runs.
void playAndRemove(Node* root, const std::string& timeline, std::function<void()> done) {
    play(root, timeline, [played = WeakPtr<Node>(root), done = std::move(done)] {
        remove(played);
        if (done)
            done();
    });
}

bool restartAutoPlay(Node* root) {
    KIVAnimationManager* player = playerOf(root);
    if (player && player->getAutoPlaySequenceId() != nimbrel::kNoSequence)
        player->runAnimationsForSequenceIdTweenDuration(player->getAutoPlaySequenceId(), 0);
    // Tells whether the node has a manager, not whether a timeline was started.
    return player != nullptr;
}

// The skipped node is left out together with everything below it.
void restartAllAutoPlay(Node* tree, const Node* skipped) {
    if (!tree || tree == skipped)
        return;
    restartAutoPlay(tree);
    // Walks a copy of the list, so a change to the children during the walk does not disturb it.
    for (const auto children = tree->getChildren(); Node * child : children)
        restartAllAutoPlay(child, skipped);
}

bool isPhoneKey(const KeyEvent& key) {
    return key.code == KeyCode::Back || key.code == KeyCode::Menu;
}

void closeByKey(const Node* modal, KeyEvent& key, const std::function<void()>& close) {
    if (!isPhoneKey(key))
        return;
    // The key is used up even when the modal is blocked, so listeners further down do not act on
    // it.
    key.stopPropagation();
    if (!EventDispatcher::getInstance()->isBlocked(modal))
        close();
}

void closeByKeys(Node* modal, std::function<void()> close) {
    KeyListener* listener = KeyListener::create();
    listener->onReleased = [=](KeyEvent& key) { closeByKey(modal, key, close); };
    modal->addListener(listener);
}

std::function<void()> once(std::function<void()> callback) {
    // Copies of the returned function share one pending callback, so two calls through two copies
    // run it once. It is taken out before it runs, so a call from inside it finds nothing. An
    // empty callback does nothing.
    return [pending = std::make_shared<std::function<void()>>(std::move(callback))] {
        if (const auto due = std::exchange(*pending, nullptr))
            due();
    };
}

void showInterstitial(const std::string& page, std::function<void()> next) {
    ad::AdUtils::shared()->getInterstitialUtils()->show(page, once(std::move(next)));
}

void showSignIn(std::function<void()> next) {
    constexpr int kPanelZ = 200001;
    SaveProgressUI* panel = SaveProgressUI::create();
    if (Scene* scene = comingScene())
        scene->addChild(panel, kPanelZ);
    // Goes on whatever the panel reports, since the result is ignored.
    panel->show([next = once(std::move(next))](bool) { next(); });
}

Size windowSize() {
    return Director::getInstance()->getWinSize();
}

Scene* uiScene() {
    return TzSceneMng::getInstance()->getUIScene();
}

Scene* gameScene() {
    return TzSceneMng::getInstance()->getGameScene();
}

// The game scene wins when both exist.
Scene* frontScene() {
    return gameScene() ? gameScene() : uiScene();
}

Scene* comingScene() {
    const Director* director = Director::getInstance();
    // During a change of scene this is the one being entered, so a panel added now does not leave
    // with the old scene.
    return director->getNextScene() ? director->getNextScene() : director->getRunningScene();
}

MHomeLayer* home() {
    const MMainUsedScene* scene = TzSceneMng::getInstance()->getUIScene();
    return scene ? scene->getMHomeLayer() : nullptr;
}

MTopBar* topBar() {
    return home() ? home()->getMTopBar() : nullptr;
}

bool isStoryMode() {
    return VqPlantformController::getInstance()->getHertPowerType() == VqPlantformController::kHertPowerUnlimited;
}

} // namespace screen
