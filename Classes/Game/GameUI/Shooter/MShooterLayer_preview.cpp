/*
 * Shows what the loaded power bubble would hit at the end of the current path. showPreviews tries
 * blast, rainbow and earthquake in turn; a handler declines if another bubble is loaded or the
 * path has no landing cell, and if all decline the markers are hidden. The landing cell goes to
 * the board, which works out the effect, while the markers are sprites of this layer. They are
 * created at first use and then reused.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr const char* kSmallBlastFrame = "_BombSnowSmall.png";
constexpr const char* kBigBlastFrame = "_BombShowBig.png";
constexpr const char* kSnakeFrame = "_gongjianquyu.png";
constexpr float kSnakeMarkerLift = 20;

std::optional<Vec2> landingCellOf(const AimPath& path) {
    return PathTracer(AimField::current()).landingCell(path);
}

/// Markers snap to the grid as it would lie unturned.
Vec2 markerPointOf(const AimPath& path) {
    // Needs a path with at least one point; the callers make sure of a landing cell first.
    return MMap::Grid2ScreenLocation(MMap::ScreenLocation2Grid2(path.points.back()));
}

} // namespace

MShooterLayer::BlastKind MShooterLayer::isBombEffect() const {
    switch (loadedId()) {
    case BubbleId::Snake: return kSnakeBlast;
    case BubbleId::Fire: return kFireBlast;
    case BubbleId::Bomb:
    case BubbleId::Bomb2: return kBombBlast;
    default: return kNoBlast;
    }
}

void MShooterLayer::showPreviews() {
    if (!handleBombEffect() && !handleRainBallEffect() && !handleEarthQuakeEffect())
        clearPropsEffect();
}

bool MShooterLayer::handleBombEffect() {
    const BlastKind kind = isBombEffect();
    const std::optional<Vec2> cell = kind == kNoBlast ? std::nullopt : landingCellOf(_path);
    if (!cell)
        return false;
    // Cleared once ahead of the main and side blasts, not between them, so the previews of a
    // triple shot can stand together.
    MBubbleMng::getInstance()->clearBombArray(false);
    previewBlast(kind, *cell);

    for (const int index : {kSideMarker0, kSideMarker1}) {
        const std::optional<Vec2> sideCell = landingCellOf(_sides[index].path);
        // Hidden first, so a marker from an earlier aim does not linger when this side has no
        // landing cell.
        screen::setVisible(_sideMarkers[index], false);
        if (!sideCell)
            continue;
        showBombEffect(markerPointOf(_sides[index].path), index);
        // The side blasts pass the small size whatever the main one is.
        MBubbleMng::getInstance()->updateFireBombEffect(*sideCell, true);
    }
    return true;
}

void MShooterLayer::previewBlast(BlastKind kind, const Vec2& cell) {
    auto* board = MBubbleMng::getInstance();
    if (kind == kSnakeBlast) {
        // This call has to precede the change of frame, because it creates the main marker if
        // there is none yet.
        showBombEffect(markerPointOf(_path), kSnakeMarker);
        _mainMarker->setSpriteFrame(kSnakeFrame);
        board->updateBombSnakeEffect(cell);
        return;
    }
    const bool small = kind == kBombBlast;
    showBombEffect(markerPointOf(_path), kBlastMarker);
    // Snake and blast share the main marker, so the frame is set anew on each preview.
    _mainMarker->setSpriteFrame(small ? kSmallBlastFrame : kBigBlastFrame);
    board->updateFireBombEffect(cell, small);
}

void MShooterLayer::showBombEffect(const Vec2& point, int kind) {
    // Other kinds are ignored, which also keeps the index into the side markers at 0 or 1.
    if (kind < kSideMarker0 || kind > kSnakeMarker)
        return;
    const bool snake = kind == kSnakeMarker;
    // A reference to the member, so a sprite created below is stored for the next call.
    Sprite*& marker = kind <= kSideMarker1 ? _sideMarkers[kind] : _mainMarker;
    if (!marker) {
        marker = Sprite::createWithSpriteFrameName(snake ? kSnakeFrame : kSmallBlastFrame);
        addChild(marker);
    }
    // The snake marker stands on its lower edge, the others are centred. For a point at y = 100
    // the snake's lower edge lies at 120.
    marker->setAnchorPoint({0.5f, snake ? 0.0f : 0.5f});
    marker->setPosition(point.x, point.y + (snake ? kSnakeMarkerLift : 0));
    marker->setVisible(true);
}

bool MShooterLayer::handleRainBallEffect() {
    const std::optional<Vec2> cell = loadedId() == BubbleId::Rainbow ? landingCellOf(_path) : std::nullopt;
    if (!cell)
        return false;
    MBubbleMng::getInstance()->clearBombArray(false);
    MBubbleMng::getInstance()->updateRainBowEffect(*cell);
    return true;
}

bool MShooterLayer::handleEarthQuakeEffect() {
    const std::optional<Vec2> cell = loadedId() == BubbleId::Earthquake ? landingCellOf(_path) : std::nullopt;
    if (cell)
        MBubbleMng::getInstance()->updateEarthQuakeEffect(*cell);
    return cell.has_value();
}

void MShooterLayer::clearPropsEffect() {
    for (Sprite* marker : {_mainMarker, _sideMarkers[0], _sideMarkers[1]})
        screen::setVisible(marker, false);
    // The flag is true for the earthquake alone. With a plain bubble or an empty hand the board is
    // not asked to clear anything.
    const bool shaking = loadedId() == BubbleId::Earthquake;
    if (shaking || holdsAimedPower())
        MBubbleMng::getInstance()->clearBombArray(shaking);
}
