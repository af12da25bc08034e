/*
 * Turns a finished aim into flying bubbles and, once they are all down, into one turn on the
 * board. Each flight is a sequence of moves along a traced path, paired with a session timer that
 * reports its end. The landing cell is settled and reserved at launch, so the flight only
 * animates. Side shots validate their own cell as they land, while the main shot's effect waits in
 * shootCompletedAll(). _state keeps this order: it leaves Ready at launch and returns there when
 * the round is over.
 */
#include "Classes/AdController.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GamePower/MGameItemCell.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/RollRing/RollRingShootProcessor.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

/// Points a second.
constexpr float kSpeed = 2500;
constexpr float kSettleTime = 0.01f;
constexpr float kSideShotDelay = 0.1f;
constexpr int kFlightTag = 2;
/// From here on the offer of more shots may be needed soon.
constexpr int kStepsToRequestVideo = 10;

GameCenterController& session() {
    return *GameCenterController::getInstance();
}

/// In the ring mode no shot stays on the board.
bool playsRings() {
    return session().getGameplayModelRing();
}

// Stops whatever runs on the bubble, so an action meant to accompany the flight has to start after
// this call, as the rotation of a side shot does.
void launch(MBubble* bubble, const std::vector<Action*>& flight) {
    Sound::Shared()->playSoundEffect("_ba_throw.mp3");
    bubble->stopAllActions();
    bubble->runAction(act::tagged(kFlightTag, act::sequence(flight)));
}

void spendItemOf(int bubbleId) {
    const int type = power::typeOfBubble(bubbleId);
    GameItemLayer* bar = type == power::kNone ? nullptr : screen::itemBar();
    if (MGameItemCell* cell = bar ? bar->getItemCellForType(type) : nullptr)
        cell->useItem();
}

} // namespace

bool MShooterLayer::canShoot() const {
    return isReady() && getShootBubble() && isLevelInPlay() && stage::gameLayer();
}

// A call during a flight is dropped, not kept for later: shootCompletedAll() sets Ready whatever
// was asked meanwhile.
void MShooterLayer::setIsReady(bool ready) {
    if (_state == State::Ready || _state == State::Barred)
        _state = ready ? State::Ready : State::Barred;
}

// The side shots go first because they copy the loaded bubble and need canShoot(), while shoot()
// takes that bubble from the queue and leaves Ready.
void MShooterLayer::fire() {
    if (canShoot() && !_path.empty())
        MBubbleMng::getInstance()->updateRestingOffset();
    shoot(0);
    shoot(1);
    shoot();
}

void MShooterLayer::shoot() {
    GamePowerController::getInstance()->setIsUsingPower(power::kNone);
    if (!canShoot() || _path.empty()) {
        clearPath();
        return;
    }

    // getShootActionBubble() builds _flying only when it is empty and the hand is loaded. So the
    // old flight goes before the role's step, and the hand is taken after it.
    discard(_flying);
    _role->toShootActionBubble();
    _detached = _queue.takeHand();
    _detached->setIsValid(false);
    _state = State::Flying;
    _target.reset();
    _passedAirCells = airCells();

    MBubbleMng::getInstance()->shootStartBubblesLogic();
    if (_path.points.size() <= 2)
        screen::game()->setAllBounce(false);
    screen::game()->setShootBubble(true);

    const std::optional<Vec2> cell = settleLandingCell();
    // In the ring mode the flight still ends at the cell, but nothing is reserved there and
    // playTurn() counts a miss.
    _landingCell = playsRings() ? std::nullopt : cell;
    if (_landingCell)
        reserveCell(_detached, *_landingCell);
    flyMainShot(cell);
    if (playsRings())
        RollRingShootProcessor::getInstance()->bindBulletToNode(_flying);
    session().efx_roleShoot();
}

/// Also moves the record, or its playback, on by this shot.
std::optional<Vec2> MShooterLayer::settleLandingCell() {
    const PathTracer tracer(AimField::current());
    std::optional<Vec2> cell = tracer.landingCell(_path);

    auto* recorder = ScreenRecordController::getInstance();
    if (recorder->isPlayingBack()) {
        // A recorded cell replaces the traced one only if it is free now. It has to be read before
        // playNextStep() moves the playback on.
        if (const Vec2 recorded = recorder->getStepDataShootPoint(); tracer.isFree(recorded))
            cell = recorded;
        recorder->playNextStep();
    } else if (recorder->isRecording()) {
        recordShot(cell.value_or(MMap::kNoCell));
    }
    return cell;
}

// The fired bubble is read from _detached, as the hand has already been taken. The first empty
// place ends the list, so positions have no gaps: without a second preview only 0 and 1 are
// written.
void MShooterLayer::recordShot(const Vec2& cell) {
    auto* recorder = ScreenRecordController::getInstance();
    recorder->setStepDataShootPoint(cell);
    int position = 0;
    for (const MBubble* bubble : {_detached.get(), getPre1(), getPre2()}) {
        if (!bubble)
            break;
        recorder->setStepDataShootBubbleArray(position++, bubble->getID());
    }
    recorder->stepDataEnd();
    recorder->createStepData();
}

/// The copy that will stay on the board waits unseen in its cell, in place of an air bubble that may be there.
void MShooterLayer::reserveCell(MBubble* shot, const Vec2& cell) {
    auto* board = MBubbleMng::getInstance();
    if (MBubble* air = board->getBubbleWithGrid(cell)) {
        // This reference keeps the air bubble alive after it leaves the board, because playTurn()
        // still has to burst it.
        _displacedAir.emplace_back(air);
        board->deleteBubbleWithGrid(cell);
    }
    board->preAddBubbleWithGrid(shot->copy(), cell);
}

// A segment lasts its length divided by kSpeed, so 500 points take 0.2 s. The timers run apart
// from the actions: a step that takes time must also be added to flightTime, or shootCompleted()
// comes too early.
void MShooterLayer::flyMainShot(const std::optional<Vec2>& cell) {
    const Node* boardSpace = stage::gameLayer()->getRotationLayer();
    const AimBounds bounds = AimBounds::current();
    const std::vector<Vec2>& points = _path.points;

    std::vector<Action*> flight;
    float flightTime = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 point = points[i];
        const float seconds = point.distance(points[i - 1]) / kSpeed;
        // The main shot moves in the space of the rotation layer, so its points are converted;
        // side shots fly on this layer and use them as they are.
        Action* move =
            act::moveTo(seconds, boardSpace->convertToNodeSpace(CoreFunc::ConvertToSmartScaleWolrdSpace(point)));
        // During the first segment the detached bubble is the one on view. The tween drags it
        // along with the hidden _flying, and beforeShootFinished() then swaps the two.
        if (i == 1) {
            flight.push_back(act::spawn({move, act::tween(seconds, [this](Node*, float) { beforeShoot(); })}));
            flight.push_back(act::call([this] { beforeShootFinished(); }));
        } else {
            flight.push_back(act::call([this] { playBounceSound(); }));
            flight.push_back(move);
        }
        flightTime += seconds;
        if (bounds.isWallBubblePoint(point))
            session().showLater(flightTime, [point] { MBubbleMng::getInstance()->setWallBubbleAnim(point); });
    }
    if (cell) {
        flight.push_back(act::moveTo(kSettleTime, MMap::Grid2Location(*cell)));
        flightTime += kSettleTime;
    }
    session().after(flightTime, [this] { shootCompleted(); });

    launch(_flying, flight);
    _flying->setVisible(false);
}

void MShooterLayer::shoot(int index) {
    SideShot& side = _sides.at(index);
    if (!canShoot() || side.path.empty() || side.bubble)
        return;

    side.bubble = getShootBubble()->copy();
    side.bubble->toOtherLayer(this);
    side.bubble->setPosition(side.path.points.front());
    side.bubble->setIsValid(false);
    screen::game()->setShootBubble(true);

    side.cell = playsRings() ? std::nullopt : PathTracer(AimField::current()).landingCell(side.path);
    if (side.cell)
        reserveCell(side.bubble, *side.cell);
    flySideShot(index);
}

// The initial delay counts towards the completion time. For a path of 500 points, the first side
// shot completes after 0.1 + 0.2 + 0.02 = 0.32 s and the second after 0.33 s.
void MShooterLayer::flySideShot(int index) {
    const SideShot& side = _sides[index];
    const std::vector<Vec2>& points = side.path.points;

    std::vector<Action*> flight = {act::delay(kSideShotDelay)};
    float flightTime = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        if (i > 1)
            flight.push_back(act::call([this] { playBounceSound(); }));
        const float seconds = points[i].distance(points[i - 1]) / kSpeed;
        flight.push_back(act::moveTo(seconds, points[i]));
        flightTime += seconds;
    }
    // Of two equally long side shots, the first lands first.
    session().after(kSideShotDelay + flightTime + kSettleTime * (2 + index),
                    [this, index] { index == 0 ? shootCompleted0() : shootCompleted1(); });

    launch(side.bubble, flight);
    side.bubble->runAction(act::rotateTo(flightTime + kSettleTime, 0));
}

MBubble* MShooterLayer::getShootActionBubble() {
    if (!_flying && getShootBubble())
        _flying = getShootBubble()->copy();
    return _flying;
}

void MShooterLayer::beforeShoot() {
    if (_detached && _detached->getParent() && _flying)
        _detached->setPosition(_detached->getParent()->convertToNodeSpace(_flying->getWorldPosition()));
}

void MShooterLayer::beforeShootFinished() {
    discard(_detached);
    screen::setVisible(_flying, true);
}

void MShooterLayer::playBounceSound() {
    Sound::Shared()->playSoundEffect(format("_SFX_Bounce%d.mp3", Random::effects().between(1, 3)));
}

// The bubble may be gone already, as after dropFlights(). Otherwise it is discarded before
// shootCompletedAll(), which takes a set side.bubble for a shot still in the air.
void MShooterLayer::sideShotCompleted(int index) {
    SideShot& side = _sides[index];
    if (!side.bubble)
        return;
    if (side.cell)
        MBubbleMng::getInstance()->validateBubble(*side.cell);
    discard(side.bubble);
    shootCompletedAll();
}

std::optional<int> MShooterLayer::interceptShot() {
    // Keeps the bubble alive for the lines below, since endFlight() discards _flying at once when
    // no side shot is in the air.
    const RefPtr<MBubble> shot = _flying;
    if (!isFlying())
        return std::nullopt;
    endFlight(State::Intercepted);
    // It would hang in the air until the side shots have landed.
    shot->setVisible(false);
    return shot->getID();
}

void MShooterLayer::shootCompleted() {
    endFlight(State::Landed);
}

// _state must change before shootCompletedAll(), which reads it. The item is spent before that
// call too, because the call may discard _flying and its id with it.
void MShooterLayer::endFlight(State end) {
    RollRingShootProcessor::getInstance()->bindBulletToNode(nullptr);
    if (!isFlying() || !stage::scene())
        return;
    MPlayerData::getInstance()->addShootBubbleNum();
    _state = end;
    // A path of a single point has no first segment to end.
    beforeShootFinished();
    _flying->stopAllActions();
    spendItemOf(_flying->getID());
    shootCompletedAll();
}

// Every landing ends up here, and the last one gets past the check. If the main shot is down after
// 0.21 s and a side shot after 0.32 s, the first call returns and the second ends the round.
void MShooterLayer::shootCompletedAll() {
    const bool intercepted = _state == State::Intercepted;
    const bool sidesFly = std::ranges::any_of(_sides, [](const SideShot& side) { return side.bubble.get(); });
    if (sidesFly || (_state != State::Landed && !intercepted))
        return;
    // A shot without a cell bursts. One with a cell is merely removed, since the copy reserved
    // there takes its place.
    if (!_landingCell && !intercepted)
        _flying->explodeEffect();
    discard(_flying);

    if (!intercepted)
        playTurn();
    clearPath();
    _state = State::Ready;
    _threeAimLine = false;

    const int steps = screen::game()->getStepNum();
    if (steps <= kStepsToRequestVideo)
        AdController::getInstance()->setIsRequestRewardVideo(true);
    // A quick shot may find the hand loaded again, for the board as it was before.
    if (getShootBubble())
        showBubbleLight();
    if (steps > 0)
        refreshShootBubble();
}

void MShooterLayer::playTurn() {
    auto* board = MBubbleMng::getInstance();
    // Each cell is looked up again, because since the launch it may have been emptied, filled with
    // another bubble or begun to burst.
    for (const Vec2& cell : std::exchange(_passedAirCells, {})) {
        MBubble* bubble = board->getBubbleWithGrid(cell);
        if (bubble && !bubble->isExplode() && MBubble::isAirBubble(bubble->getID()))
            bubble->explode(0);
    }

    if (_landingCell)
        board->validateBubble();
    else
        board->missShot();

    if (MMapData::getInstance()->getIsRotateLevel())
        power();
    for (const RefPtr<MBubble>& air : std::exchange(_displacedAir, {}))
        air->explodeDeprecatedAirBubble(0);
}

// Ends the flights without a turn: displaced air is discarded instead of burst, and no cell is
// validated.
void MShooterLayer::dropFlights() {
    discard(_detached);
    discard(_flying);
    for (SideShot& side : _sides)
        discard(side.bubble);
    for (RefPtr<MBubble>& air : std::exchange(_displacedAir, {}))
        discard(air);
    _passedAirCells.clear();
    _state = State::Ready;
}

// 40 becomes 60, while 70 would give 105 and is held at 90. The result is stored back, so another
// call starts from the enlarged angle.
void MShooterLayer::power() {
    constexpr float kLeverage = 1.5f;
    constexpr float kLargestTurn = 90;
    _swingAngle = std::min(_swingAngle * kLeverage, kLargestTurn);
    MBubbleMng::getInstance()->setRotationLayerAngle(_swingAngle);
}
