/*
 * Offers shared helpers for the game screen: access to the current scene's parts, node calls that
 * accept null, and steps that run a callback once an animation or an interstitial is over.
 * `itemBar` answers null while there is no scene, so its callers must check.
 */
#include "Classes/Game/GameUI/GameScreen.h"

#include "Classes/AdController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/GetText.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/SceneOwner.h"
#include "engine/draw/Sprite.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;

namespace screen {

GameItemLayer* itemBar() {
    return stage::scene() ? stage::scene()->getGameItemLayer() : nullptr;
}

GameModel* game() {
    return GameModelController::getInstance()->getGameModel();
}

void setFrame(Sprite* sprite, const std::string& frameName) {
    if (sprite)
        sprite->setSpriteFrame(frameName);
}

void addTo(Node* parent, Node* child, int z) {
    if (parent && child)
        parent->addChild(child, z);
}

bool isPlaying(const SceneOwner* owner, std::string_view timeline) {
    const nimbrel::KIVAnimationManager* player = owner->getKIVAnimationManager();
    const char* running = player ? player->getRunningSequenceName() : nullptr;
    // The name may be null, and comparing a null pointer with a `string_view` is undefined, so it
    // is tested first.
    return running && running == timeline;
}

void playThen(SceneOwner* owner, const std::string& timeline, std::function<void()> next) {
    // A timeline without length is not played; `next` then runs before this function returns.
    if (owner->getAnimTime(timeline) > 0)
        owner->playAnim(timeline, std::move(next));
    else
        next();
}

void showLevelInterstitial(Node* owner, std::function<void()> done) {
    constexpr int kRequestsOnFirstPage = 3;
    auto* ads = AdController::getInstance();
    // Stored counts of 0, 1 and 2 use "Before" and go up by one; from 3 on it is "After" and the
    // count stays.
    const bool early = ads->getLevelFinishNum() < kRequestsOnFirstPage;
    if (early)
        ads->setLevelFinishNum(ads->getLevelFinishNum() + 1);

    showInterstitial(early ? "Before" : "After", whileAlive(owner, [owner, done = std::move(done)] {
                         // The owner may have left the running scene in the meantime, in which
                         // case `done` is dropped.
                         if (owner->isRunning())
                             done();
                     }));
}

// Shows the warning itself, so a caller that gets false only has to stop.
bool requireNetwork() {
    if (IsNetwork())
        return true;
    PromptBoxController::getController()->openWarnLayer(GetText::Shared()->getStr("1114"));
    return false;
}

} // namespace screen
