/*
 * Takes a bubble out of play, either by bursting it where it hangs or by letting it fall. Both
 * ways set _exploding at once, so that other bubbles stop counting on it, while effect, score and
 * removal are scheduled for later. A burst goes from explode through forceExplode to vanish; a
 * fall goes through dropEffect to a landing, where splash and burst are shown. The turn is
 * remembered in _scoringTurn, because points are worked out after the delay.
 */
#include "Classes/Game/Box2dEffects/Box2dEffectsController.h"
#include "Classes/Game/Box2dEffects/MGameDropLayer.h"
#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/BuddyLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr float kSwellTime = 8.0f / 30;
constexpr float kSwellScale = 1.7f;
constexpr float kSwellEasing = 3;
constexpr float kRemovalPause = 0.1f;
constexpr float kDropScorePause = 0.1f;
constexpr int kPopSoundIntervalMs = 100;

MBubbleMng& board() {
    return *MBubbleMng::getInstance();
}

GameModelController& gameControl() {
    return *GameModelController::getInstance();
}

AnimationController& effects() {
    return *AnimationController::getInstance();
}

void playSoundOf(const BubbleEffect& effect) {
    if (effect.sound)
        Sound::Shared()->playSoundEffect(effect.sound, effect.soundIntervalMs);
}

void playSinglePop() {
    Sound::Shared()->playSoundEffect("_BubblePong-03.mp3", kPopSoundIntervalMs);
}

/// The scene file and the timeline of the burst of an id's colour.
std::pair<std::string, std::string> colorBurstOf(int id) {
    const std::string color = std::to_string(BubbleId::colorOf(id));
    return {"NormalEffect" + color, color};
}

// Halfway through, the look has scale 1.35 and about half its opacity. Visibility can only be
// taken away here, so a look that was already hidden does not show up again.
void swell(Node* look, float progress) {
    look->setScale(std::lerp(1.0f, kSwellScale, progress));
    look->setOpacity(toByte(255 * (1 - progress)));
    look->setVisible(look->isVisible() && progress < 1);
}

/// What a bubble's look does between going off and being removed.
Action* partingAction(Vanish style) {
    switch (style) {
    case Vanish::Swell:
        return act::sequence({act::easeOut(act::tween(kSwellTime, swell), kSwellEasing), act::delay(kRemovalPause)});
    case Vanish::Hide: return act::sequence({act::hide(), act::delay(kRemovalPause)});
    case Vanish::Linger: return act::delay(kRemovalPause);
    case Vanish::AtOnce: break;
    }
    return nullptr;
}

} // namespace

// Answers the given time. A bubble no longer in play is left alone, so a second call neither
// scores nor plays again.
float MBubble::explode(float time) {
    if (!isStillInPlay())
        return time;
    // Must be set before updateAroundBubbleTime, which otherwise would still see this bubble as
    // holding up its neighbours.
    _exploding = true;
    // The hook replaces the whole burst, including score and leaving the grid. It is taken out
    // before it is called, so it runs once.
    if (const ExplodeHook hook = std::exchange(_explodeHook, nullptr)) {
        hook(this, time);
        return time;
    }
    board().updateAroundBubbleTime(time);
    explodeEffectDelay(time);
    // Points appear when the effect has played, not when it starts.
    explodeScore(getExplodeEffectTime() + time);
    shedCoverAfter(time);
    return forceExplode(time);
}

// Takes the bubble away with no check, score or effect. A hook that stands in for explode has to
// see to those itself.
float MBubble::forceExplode(float time) {
    _exploding = true;
    leaveGrid(time);
    setVisible(true);
    return amx_disappear(time);
}

// Differs from explode in that it does not call leaveGrid or time the neighbours, and runs no
// hook. Everything but the score happens at once.
void MBubble::explodeDeprecatedAirBubble(float time) {
    if (_exploding)
        return;
    explodeEffect();
    explodeScore(getExplodeEffectTime() + time);
    _exploding = true;
    stopAllActions();
    setVisible(true);
    shedCoverAfter(0);
    amx_disappear(0);
    // The shot that passed has its cell.
    playNoBuddyExplode(0);
}

void MBubble::explodeEffectDelay(float time) {
    if (time <= 0)
        explodeEffect();
    else
        showLater(time, [this] { explodeEffect(); });
}

// A burst file set for the kind wins over the burst by colour.
void MBubble::explodeEffect() {
    if (_kind->burst.file)
        playEffect(_kind->burst);
    else
        explodeEffect(getPosition());
}

bool MBubble::hasColorBurst() const {
    return _id >= 0 && !isSpecial() && BubbleId::colorOf(_id) < BubbleId::kPlayColorCount;
}

// The position is not used; the parameter only selects this overload. Where the effect goes
// depends on the bubble: off the board it plays on the screen, on a rotating level its world
// position is converted for the screen, and otherwise it plays among the bubbles.
void MBubble::explodeEffect(Vec2) {
    if (!hasColorBurst())
        return;
    const auto [file, timeline] = colorBurstOf(_id);
    if (!_onBoard)
        effects().playScreenAnimation(file, timeline, getScreenPosition());
    else if (MMapData::getInstance()->getIsRotateLevel() && getParent())
        effects().playScreenAnimation(file, timeline, CoreFunc::ConvertToSmartScaleSpace(getWorldPosition()));
    else
        effects().playBubbleAnimation(file, timeline, getPosition());
}

void MBubble::playColorBurstOnScreen() const {
    if (!hasColorBurst())
        return;
    const auto [file, timeline] = colorBurstOf(_id);
    effects().playScreenAnimation(file, timeline, getScreenPosition());
}

CreateBubbleItem* MBubble::playEffect(const BubbleEffect& effect) const {
    playSoundOf(effect);
    return effects().playBubbleAnimation(effect.file, effect.timeline, getPosition());
}

CreateBubbleItem* MBubble::playEffectOnScreen(const BubbleEffect& effect, bool onTop) const {
    playSoundOf(effect);
    return effects().playScreenAnimation(effect.file, effect.timeline, getScreenPosition(), onTop);
}

void MBubble::explodeScore(float time) {
    // The combo may have moved on by the time the points are due, so they are reckoned by the turn
    // of the burst.
    _scoringTurn = gameControl().getTurn();
    showLater(time, [this] { explodeScoreDelay(); });
}

void MBubble::explodeScoreDelay() {
    // A combo of 0 or 1 gives 10 points, a combo of 5 gives 18.
    const int score = 2 * std::max(gameControl().getComboOfTurn(_scoringTurn), 1) + 8;
    gameControl().addScore(getPosition(), score, _id, 0);
    gameControl().addCurExplodeScore(score);
}

// A power shot is worth 50 plus 6 per combo, so 68 at a combo of 3. The sum is fixed now and only
// handed on with the delay. Any other bubble scores in the usual way; the qualified name would
// bypass an override that itself forwards here.
void MBubble::scoreAsPowerShot(float time) {
    if (!_powerShot)
        return MBubble::explodeScore(time);
    const int score = 50 + 6 * gameControl().getCombo();
    gameControl().addScore(getPosition(), score, _id, time);
    gameControl().addCurExplodeScore(score);
}

float MBubble::amx_disappear(float time) {
    vanish(_kind->vanish, time);
    return time;
}

void MBubble::vanish(Vanish style, float time) {
    if (_look.getItem() && _look.getSprite())
        _look.getSprite()->setVisible(false);
    // The action runs on the body if there is one, not on the bubble, so whileAlive guards the
    // call that removes the bubble.
    Node* body = _look.getBody() ? _look.getBody() : this;
    body->runAction(act::sequence(
        {act::delay(time), partingAction(style), act::call(whileAlive(this, [this] { removeFromParent(); }))}));
}

// Only row 1 of a level without buddies has markers, one looked up by column. A marker that is
// already showing has been counted, so it does not add a second buddy.
void MBubble::playNoBuddyExplode(float time) {
    if (_cellIndex / MMap::kColumns != 1 || MMapData::getInstance()->getIsHaveBuddyLevel())
        return;
    const auto found = board().getNoBuddyMap().find(_cellIndex % MMap::kColumns);
    if (found == board().getNoBuddyMap().end() || found->second->isVisible())
        return;
    Node* marker = found->second;
    marker->runAction(act::sequence({act::delay(time), act::show()}));
    if (BuddyLayer* buddies = stage::buddyLayer())
        buddies->addBuddy(marker->getWorldPosition(), time, 1);
}

void MBubble::explodeDelayFinished() {
    if (_mode != BubbleMode::Sprite || !_look.getSprite())
        return;
    _look.getSprite()->setVisible(true);
    _look.getSprite()->removeAllChildren();
}

// The points grow with the value of nextBonusPop: 3 gives 130.
void MBubble::amx_disappear_callback(float time) {
    explodeEffectDelay(time);
    gameControl().addScreenScore(getPosition(), 10 * board().nextBonusPop() + 100, _id, getExplodeEffectTime());
    amx_disappear(0);
    explodeSoundCallback();
}

void MBubble::explodeSoundCallback() {
    gameControl().addCurDropNum();
    playSinglePop();
}

// A bubble that is changing or waiting to explode does not fall, and the time comes back
// unchanged. Otherwise the answer counts from the landing, which is the start plus the drop
// effect's time.
float MBubble::drop(float time) {
    if (_changing || _waitsToExplode)
        return time;
    setNormalSleep(false);
    _exploding = true;
    // Stands before the scheduling below, so it cannot cancel anything that this fall sets up.
    stopAllActions();
    gameControl().addCurDropScore(isSpecial() ? 50 : 20);
    if (_spider)
        showLater(time, [this] { spdrDrop(); });

    const float landing = dropEffect(time);
    leaveGrid(landing);
    _scoringTurn = gameControl().getTurn();
    showLater(landing + kDropScorePause, [this] { dropScore(); });
    // Snow waits for a second drop effect time: with a start t and an effect time d, the bubble
    // lands at t + d and the snow follows at t + 2d.
    if (_snow)
        showLater(landing + getDropEffectTime(), [this] { dropSnow(); });
    return amx_disappear_drop(landing);
}

float MBubble::dropEffect(float time) {
    showLater(time, [this] {
        // Something else may have removed the bubble while it waited to fall.
        if (getParent())
            dropEffect();
    });
    return time + getDropEffectTime();
}

void MBubble::dropEffect() {
    constexpr float jumpTime = 1;
    // The bubble changes layer first, so that the positions read below can be compared with the
    // window's width.
    toScreenLayer();
    Random& random = Random::effects();
    const float height = random.between(150, 199);
    float sideways = random.between(-99, 99);
    const float landingX = getPositionX() + sideways;
    if (landingX < MMap::GAME_BUBBLE_RADIUS || landingX > screen::windowSize().width - MMap::GAME_BUBBLE_RADIUS)
        sideways = -sideways;
    runAction(act::sequence({act::jumpTo(jumpTime, {getPositionX() + sideways, board().getButtomLine()}, height, 1),
                             act::call([this] { dropExplodeEffectStart(); })}));
}

void MBubble::collapse(const BubbleEffect& effect, float distance) {
    // The effect takes the bubble's current position, so it has to start before the bubble is
    // moved down.
    playEffect(effect);
    setVisible(false);
    setPositionY(getPositionY() - distance);
}

void MBubble::dropExplodeEffectStart() {
    if (_id < BubbleId::kPlayColorCount)
        playSinglePop();
    effects().playSeaSplash(getScreenPosition());
    dropExplodeEffect();
}

void MBubble::dropExplodeEffect() {
    // A kind's own burst plays on landing only if the kind asks for it. All others fall back to
    // the colour burst, which shows nothing for special bubbles.
    if (_kind->burst.file && _kind->burstsOnLanding)
        playEffectOnScreen(_kind->burst);
    else
        playColorBurstOnScreen();
}

void MBubble::dropScore(float time) {
    // A drop combo of 3 gives 32 points, counted by the turn in which the fall began.
    gameControl().addScreenScore(getScreenPosition(), 4 * gameControl().getDropCombo(_scoringTurn) + 20, _id, time);
}

void MBubble::toBox2dBubbleCallback() {
    Box2dEffectsController* physics = Box2dEffectsController::getInstance();
    // With no drop layer the bubble stays in its present layer and no snow is scheduled.
    if (!physics->getGameDropLayer())
        return;
    toOtherLayer(physics->getGameDropLayer()->getDropLayer());
    if (_stepBubble)
        physics->addShootBubble(this);
    else
        physics->addDropBubble(this);
    showLater(getDropEffectTime(), [this] { dropSnow(); });
}
