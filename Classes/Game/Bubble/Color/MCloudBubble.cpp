/*
 * Turns a colourless cloud into a coloured bubble, either when a shot strikes it or when a waiting
 * next id is applied. Both ways check that it is still a cloud or not yet exploding, and play
 * their effects on the cloud itself. The id doubles as the state: once it is no longer Cloud,
 * strikes leave the colour alone and the effects are those of the base class.
 */
#include "Classes/Game/Bubble/Color/MCloudBubble.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Tool/Sound.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr const char* kPuff = "_ice_break.mp3";
constexpr BubbleKind kKind{.item = "ball_173Item", .idle = "173", .preloadSounds = {kPuff}};
constexpr BubbleEffect kDissolve{"NormalEffect173_1", "173"};
constexpr int kLocalZ = 100;
/// In this level set a cloud always takes the colour of the shot.
constexpr int kObligingLevelSet = 3;

} // namespace

bool MCloudBubble::init() {
    if (!initWithKind(BubbleId::Cloud, kKind, BubbleMode::SpriteAndItem))
        return false;
    setLocalZOrder(kLocalZ);
    // The plain sprite stands in only when the item could not be loaded.
    getBubbleSprite()->setVisible(!getItem());
    return true;
}

void MCloudBubble::setID(int id) {
    if (isExplode())
        return;
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    // In playback the recorded colour replaces the one passed in; while recording, the colour is
    // stored before it is used.
    if (recorder->isPlayingBack())
        id = recorder->getColorBubbleId();
    else if (recorder->isRecording())
        recorder->setColorBubbleId(id);
    // Clearing the next id keeps a colour that was still waiting from replacing this one later.
    setNextId(BubbleId::None);
    setVisible(true);
    MBubble::setID(id);
    removeItem();
}

void MCloudBubble::setBubbleForNextId() {
    // A shot may have given it a colour since the burst that was to.
    if (!isCloud() || isExplode())
        return;
    MBubble::setBubbleForNextId();
    // The timeline is named after the new colour, so the base class must have applied it first.
    playOnItself("NormalEffect173", format("173_%d", getID()));
}

float MCloudBubble::onStriked(int shotId) {
    // This must be read before the strike changes the id. A second strike finds a colour and sets
    // the flag back to false.
    _firstStruck = isCloud();
    if (_firstStruck) {
        playStiikedAnim(shotId);
        GameModelController* game = GameModelController::getInstance();
        game->setEliminateNumStatistics(game->getEliminateNumStatistics() + 1);
    }
    return 0;
}

void MCloudBubble::playStiikedAnim(int shotId) {
    if (isExplode())
        return;
    const bool obliging = MapLevelController::getInstance()->getGameLevelType() == kObligingLevelSet;
    const MBubLoader* loader = GameCenterController::getInstance()->getBubbleLoader();
    // The shot's own colour is taken in the obliging level set if the shot is a normal bubble;
    // otherwise the loader picks the colour for that shot.
    setID(obliging && isNormalBubble(shotId) ? shotId : loader->getBubbleIDForShootId(shotId));
    playOnItself("NormalEffect173_2", "open");
    Sound::Shared()->playSoundEffect(kPuff, 100);
}

void MCloudBubble::explodeEffect() {
    if (isCloud())
        playOnItself(kDissolve.file, kDissolve.timeline);
    else
        MBubble::explodeEffect();
}

void MCloudBubble::dropExplodeEffect() {
    if (isCloud())
        playEffectOnScreen(kDissolve);
    else
        MBubble::dropExplodeEffect();
}

void MCloudBubble::playOnItself(const char* file, const std::string& timeline) {
    AnimationController::getInstance()->playAnimationForNode(this, file, timeline, {});
}
