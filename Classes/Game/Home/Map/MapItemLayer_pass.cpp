/*
 * Plays the sequence on the map after a new last level is reached: unlocked cells are revealed,
 * the map scrolls if the level opens a cell, the flower opens the level, and the marker moves
 * there before the caller's callback runs. Each step starts the next through a completion
 * callback. A gap of one between lastLevel() and _markerLevel says that a pass is waiting,
 * _passing keeps the sequence from starting twice, and the lock kPassLock spans it up to the
 * flower's end.
 */
#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Home/Map/MapItemLayer.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/VqPlantformController.h"
#include "engine/action/Actions.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kPassLock = 1119;
/// The unlock-map animation type under which every new cell is entered by centring its first level.
constexpr int kAlwaysCentre = 2;
constexpr float kScrollSeconds = 2;
constexpr float kLongScrollSeconds = 2.5f;
constexpr float kMarkerSeconds = 0.8f;
constexpr float kZoomSeconds = 0.6f;

} // namespace

bool MapItemLayer::isPassPending() const {
    return lastLevel() - _markerLevel == 1;
}

int MapItemLayer::isUnLockMap(int level) const {
    const MapPeriod::Place place = _period.placeOf(level);
    if (place.button != 0)
        return kOpensNoCell;
    // Only a level at button 0 gets here. Table cells 0 to 4 are returned as they are; from cell 5
    // on, as with kAlwaysCentre, the answer is kOpensLaterCell and the scroll centres the level
    // instead.
    const bool centres = VqPlantformController::getInstance()->getUnLockMapAnimType() == kAlwaysCentre;
    return centres || place.tableCell > MapPeriod::kCells ? kOpensLaterCell : place.tableCell;
}

void MapItemLayer::playPassLevelAnim(std::function<void()> callback) {
    // Stored ahead of the checks, so a call during a running sequence replaces the callback that
    // its end will run.
    _onPassed = std::move(callback);
    if (!isPassPending() || std::exchange(_passing, true))
        return;
    CoreFunc::LockScreenByTag(kPassLock);
    playPassLevelAnimFinish();
}

void MapItemLayer::playPassLevelAnimFinish() {
    revealUnlockedCells();
    screen::setVisible(getMapItemLabel(lastLevel() - 1), true);

    const auto unlock = [this] { playUnLockLevelAnim(); };
    const int cell = isUnLockMap(lastLevel());
    if (cell == kOpensNoCell || !levelExists(lastLevel()))
        unlock();
    else if (cell == kOpensLaterCell)
        openCloud(getOffsetByLevel(lastLevel()).y - screen::windowSize().height / 2, kScrollSeconds, unlock);
    else
        openCloud(cellStart(cell), cell % 2 == 1 ? kLongScrollSeconds : kScrollSeconds, unlock);
}

void MapItemLayer::openCloud(float y, float seconds, std::function<void()> scrolled) {
    scrollTo(y, seconds);
    screen::play(_cloud, "2", [this] { updateCloudAnimPos(lastLevel()); });
    // The wait equals the scroll time, so the next step follows the scroll and does not depend on
    // when the cloud's timeline ends.
    CoreFunc::DelayFunction(std::move(scrolled), this, seconds);
}

void MapItemLayer::playUnLockLevelAnim() {
    const std::string opening = LevelLook(lastLevel()).opening();
    // The button is hidden only if the flower has a timeline to play in its place.
    if (screen::hasTimeline(_flower, opening))
        screen::setVisible(getMapItemLevel(lastLevel()), false);
    _flower->setPosition(getOffsetByLevel(lastLevel()));
    screen::play(_flower, opening, [this] { playUnLockLevelAnimFinish(); });
}

void MapItemLayer::playUnLockLevelAnimFinish() {
    _passing = false;
    // Not by the running scene: a start that was tapped before the lock may have led into a level meanwhile.
    if (Node* scene = screen::uiScene())
        scene->removeChildByTag(kPassLock);
    if (isPassPending())
        playCurEffectAnim();
}

void MapItemLayer::playCurEffectAnim() {
    EvaluateController::getInstance()->addPlayTimes();
    // Closes the gap that isPassPending() tests, so a further playPassLevelAnim() starts nothing
    // until lastLevel() rises again.
    _markerLevel = lastLevel();
    _marker->runAction(act::sequence({act::moveTo(kMarkerSeconds, getOffsetByLevel(existingLevel(_markerLevel))),
                                      act::call([this] { playCurEffectAnimFinish(); })}));
}

void MapItemLayer::playCurEffectAnimFinish() {
    // Runs a copy, since the callback may itself set a new _onPassed through playPassLevelAnim().
    if (const auto callback = _onPassed)
        callback();
}

void MapItemLayer::playShowLevel() {
    if (!isPassPending())
        return;
    screen::setVisible(getMapItemLabel(_markerLevel), false);
    screen::play(getMapItemLevel(_markerLevel), "hole");
}

void MapItemLayer::onCallFunc(Node* node) {
    node->runAction(act::scaleTo(kZoomSeconds, 2));
}

void MapItemLayer::playPassLevelAnimFinish2(float y, float seconds, int cell) {
    runAction(act::sequence(
        {act::scaleTo(kZoomSeconds, 1), act::call([=, this] { playPassLevelAnimFinish3(y, seconds, cell); })}));
}

void MapItemLayer::playPassLevelAnimFinish3(float y, float seconds, int cell) {
    CoreFunc::setSafeAnchor(this, 0, 0);
    openCloud(y, seconds, [this, cell] { playMapAnimFinish(cell); });
}

void MapItemLayer::playMapAnimFinish(int) {
    CoreFunc::DelayFunction([this] { playUnLockLevelAnim(); }, this, 0);
}
