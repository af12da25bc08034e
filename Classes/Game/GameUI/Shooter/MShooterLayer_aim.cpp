/*
 * Turns the target under the finger into traced paths and draws them. updateCollimation stores the
 * target, derives a slope from the launch point and traces the main path, then the two side paths
 * if the triple aim is on. followBoard repeats this for the stored target, so a path lasts until
 * the next trace. Tracing also flags the crossed cells on the board, and those flags are taken
 * back through the old paths before these are replaced.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Obstacle/MWallBubble.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/MoveAimLine.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Tool/CoreFunc.h"

using namespace engine;

namespace {

/// A target must lie more than this above the launch point.
constexpr float kLowestTarget = 10;
// In degrees from the main slope, indexed like the side paths.
constexpr std::array<float, 2> kSideAngles = {30, -30};
/// The launch point, the first corner and the second.
constexpr size_t kPointsOfShortLine = 3;

void setCrossed(const std::vector<Vec2>& airCells, bool crossed) {
    for (const Vec2& cell : airCells) {
        // The board may have changed since the trace, so the cell can be empty by now or hold
        // another kind of bubble.
        MBubble* bubble = MBubbleMng::getInstance()->getBubbleWithGrid(cell);
        if (bubble && MBubble::isAirBubble(bubble->getID()))
            bubble->setCrossedByAim(crossed);
    }
}

void markOnBoard(const AimPath& path) {
    setCrossed(path.airCells, true);
    for (const Vec2& cell : path.wallCells) {
        if (auto* wall = dynamic_cast<MWallBubble*>(MBubbleMng::getInstance()->getBubbleWithGrid(cell)))
            wall->setIsWaitAnim(true);
    }
}

} // namespace

void MShooterLayer::updateCollimation(const Vec2& target) {
    if (isFlying())
        return;
    _target = target;
    if (!getShootBubble() || !getShootBubble()->isValid())
        return;

    const Vec2 origin = GameCenterController::Origin;
    if (auto* recorder = ScreenRecordController::getInstance(); recorder->isRecording())
        recorder->setStepDataAimLineArray(origin, target);
    // With the launch point at y = 100, a target at 110 clears the path and one at 111 is traced.
    // Clearing also forgets the target, so followBoard rests until a new one is given.
    if (target.y <= origin.y + kLowestTarget) {
        clearPath();
        return;
    }

    _slope = PathTracer::slopeOf(origin, target);
    if (MMapData::getInstance()->getIsRotateLevel())
        aim_wheel(kMainPath);
    else
        aim(kMainPath);
    // The side paths must follow the main one, because tracing the main path erases all three.
    if (_threeAimLine) {
        aim(0);
        aim(1);
    }
}

void MShooterLayer::aim(int index) {
    // Any index other than 0 and 1 means the main path.
    const bool side = index == 0 || index == 1;
    if (!side)
        erasePaths();

    AimPath& path = side ? _sides[index].path : _path;
    path = PathTracer(AimField::current()).trace(side ? CoreFunc::RotateKForAngle(_slope, kSideAngles[index]) : _slope);
    markOnBoard(path);
    // A trace without a last segment leaves the earlier one in place, and side paths do not touch
    // it.
    if (!side && path.lastSegment)
        _lastSegment = *path.lastSegment;
}

void MShooterLayer::aim_wheel(int index) {
    aim(index);
    // Kept apart from the path, so that the swing survives when erasePaths empties the path.
    _swingAngle = _path.swing;
}

Vec2 MShooterLayer::aim_Check(float slope) const {
    // Works on its own field and path, so a test aim changes neither the shown paths nor the flags
    // on the board.
    AimField field = AimField::current();
    field.passesInvalid = true;
    const AimPath path = PathTracer(std::move(field)).trace(slope);
    return path.lastSegment ? path.points.back() : Vec2(-1, 0);
}

/// The board scrolls, turns and changes under a finger that holds still, and the hand may fill only after the touch
/// began, so the aim is traced anew in every frame.
void MShooterLayer::followBoard() {
    if (!MBubbleMng::getInstance()->isMoveFinish())
        _history.clear();
    if (!_target)
        return;

    // No path counts as the default point, so a path that appears or vanishes normally refreshes
    // the previews as well.
    const auto restPoint = [this] { return _path.empty() ? Vec2() : _path.points.back(); };
    const Vec2 before = restPoint();
    // Passes a copy, since updateCollimation takes a reference and may reset the stored target
    // while it runs.
    updateCollimation(Vec2(*_target));
    if (restPoint() != before)
        showPreviews();
}

void MShooterLayer::clearPath() {
    erasePaths();
    _target.reset();
}

void MShooterLayer::erasePaths() {
    // Must come first: the cells to unflag are listed in the paths that are emptied next.
    clearAirBubbleEffect();
    _path = {};
    for (SideShot& side : _sides)
        side.path = {};
}

void MShooterLayer::clearAirBubbleEffect() {
    setCrossed(airCells(), false);
}

std::vector<Vec2> MShooterLayer::airCells() const {
    std::vector<Vec2> cells = _path.airCells;
    for (const SideShot& side : _sides)
        cells.insert(cells.end(), side.path.airCells.begin(), side.path.airCells.end());
    return cells;
}

std::vector<Vec2> MShooterLayer::getAimLinePointArray(const std::vector<Vec2>& path) const {
    // Of five points the first three are shown. Paths of three or fewer return here, which keeps
    // the range below within bounds.
    if (path.size() <= kPointsOfShortLine || screen::game()->isUsedPower(power::kAimLine) || holdsAimedPower())
        return path;
    return {path.begin(), path.begin() + kPointsOfShortLine};
}

void MShooterLayer::drawAimLines(float dt) {
    const auto draw = [&](MoveAimLine* line, const AimPath& path) {
        // An empty list is still passed on, so a line drawn earlier does not stay behind.
        if (path.empty() || isFlying() || !getShootBubble()) {
            line->updateAimLine({}, dt);
            return;
        }
        line->changeLinePointName(MoveAimLine::frameNameFor(loadedId()));
        line->updateAimLine(getAimLinePointArray(path.points), dt);
    };
    draw(_mainLine, _path);
    for (size_t side = 0; side < _sides.size(); ++side)
        draw(_sideLines[side], _sides[side].path);
}
