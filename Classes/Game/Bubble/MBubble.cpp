/*
 * Sets up a bubble, swaps it for another, finds where it stands and decides what it chains with.
 * The board's map is the shared state: the stored cell index outlives the bubble's stay there, so
 * leaving or replacing first checks that the map still holds this bubble. Tasks that change the
 * board later announce it beforehand, while delayed looks do not.
 */
#include "Classes/Game/Bubble/MBubble.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/Sound.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr BubbleKind kPlainKind{};
constexpr float kLauncherClearance = 30;
constexpr int kRowsNearBottom = 10;

MBubbleMng& board() {
    return *MBubbleMng::getInstance();
}

bool isBetweenLauncherAnd(float top, float y) {
    return y < top && y > GameCenterController::Origin.y + kLauncherClearance;
}

} // namespace

MBubble* MBubble::create(int id, BubbleMode mode) {
    return engine::create<MBubble>(id, mode);
}

std::string MBubble::frameNameOf(int id) {
    return format("_ball_%d.png", id);
}

MBubble::MBubble() : _kind(&kPlainKind) {}

MBubble::~MBubble() = default;

bool MBubble::initWithID(int id, BubbleMode mode, const char* frameName) {
    _mode = mode;
    if (!stage::gameLayer())
        return false;
    if (mode != BubbleMode::Item)
        _look.addSprite(frameName ? frameName : frameNameOf(id));
    Layer::setAnchorPoint({0.5f, 0.5f});
    setIgnoreAnchorPointForPosition(false);
    _id = id;
    _valid = true;
    _exploding = false;
    return true;
}

bool MBubble::initWithKind(int id, const BubbleKind& kind) {
    return initWithKind(id, kind, kind.item ? BubbleMode::Item : BubbleMode::Sprite);
}

bool MBubble::initWithKind(int id, const BubbleKind& kind, BubbleMode mode) {
    _kind = &kind;
    if (!initWithID(id, mode))
        return false;
    if (kind.item) {
        // The item has to be in place first, since the enter animation plays on it. That call is
        // virtual and so reaches a kind's override while its init is still running.
        setItem(loadItem(kind.item));
        playEnterAnim();
    }
    return true;
}

MBubble* MBubble::copy() {
    return create(_id, _mode);
}

void MBubble::cache() {
    AnimationController* effects = AnimationController::getInstance();
    if (hasColorBurst()) {
        effects->cacheAnimation(format("NormalEffect%d", BubbleId::colorOf(_id)));
        Sound::Shared()->preload("_fantan.mp3");
    }
    if (_kind->burst.file)
        effects->cacheAnimation(_kind->burst.file);
    for (const char* sound : {_kind->burst.sound, _kind->preloadSounds[0], _kind->preloadSounds[1]}) {
        if (sound)
            Sound::Shared()->preload(sound);
    }
}

void MBubble::after(float seconds, std::function<void()> task) {
    // The board is told at once that a change is still to come, and the held reference keeps the
    // bubble alive until the task has run.
    MBubbleMng::expectChange();
    GameCenterController::getInstance()->after(seconds,
                                               [held = RefPtr<MBubble>(this), task = std::move(task)] { task(); });
}

void MBubble::showLater(float seconds, std::function<void()> show) {
    GameCenterController::getInstance()->showLater(seconds,
                                                   [held = RefPtr<MBubble>(this), show = std::move(show)] { show(); });
}

void MBubble::setID(int id) {
    if (isOnGrid())
        MBubbleMng::expectChange();
    _id = id;
    if (id < 0)
        setVisible(false);
    else
        setBubbleSprite(frameNameOf(id));
}

void MBubble::putBubbleForNextId() {
    // A bubble that went off during the delay must not come back as its successor.
    if (_exploding)
        return;
    if (_changing) {
        MBubble* successor = MBubLoader::matchBubble(getNextId());
        if (successor)
            successor->setIsValidateBubble(true);
        // Without a successor the bubble stays, and has to be able to fall again.
        if (!replaceOnGrid(successor)) {
            _changing = false;
            _nextId = BubbleId::None;
        }
    }
    explodeEffect();
}

void MBubble::putBubbleForNextIdDelay() {
    // Set before the wait, so that the bubble does not fall while its replacement is due.
    _changing = true;
    after(_nextIdDelay, [this] { putBubbleForNextId(); });
}

void MBubble::setBubbleForNextIdDelay() {
    after(_nextIdDelay, [this] { setBubbleForNextId(); });
}

void MBubble::changePolluteBubble() {
    replaceOnGrid(MBubLoader::matchBubble(BubbleId::Pollute));
}

void MBubble::setTempExplodeTime(float seconds) {
    // The earliest blast wins: from 100, a call with 0.8 gives 0.8, and a later one with 1.2
    // changes nothing.
    _tempExplodeTime = std::min(_tempExplodeTime, seconds);
}

bool MBubble::isOnGrid() const {
    return board().getBubbleMap().at(_cellIndex) == this;
}

void MBubble::leaveGrid(float time) {
    if (!isOnGrid())
        return;
    board().deleteBubbleWithGrid(gridLocation());
    playNoBuddyExplode(time);
}

bool MBubble::replaceOnGrid(MBubble* successor) {
    if (!successor)
        return false;
    if (!isOnGrid()) {
        successor->removeFromParent();
        return false;
    }
    board().putBubbleInGrid(successor, gridLocation(), true);
    return true;
}

Vec2 MBubble::gridLocation() const {
    return _cellIndex >= 0 ? MMap::Index2Grid(_cellIndex) : MMap::ScreenLocation2Grid(getScreenPosition());
}

Vec2 MBubble::getScreenPosition() const {
    // On the board the position is relative to the bubble layer; off it, it is already a screen
    // position.
    return _onBoard ? getPosition() + board().getBubbleLayerPosition() : getPosition();
}

bool MBubble::isViewSizeIn() const {
    return isBetweenLauncherAnd(stage::size().height + MMap::GAME_BUBBLE_RADIUS, getScreenPosition().y);
}

Vec2 MBubble::getRestingPosition() const {
    return _cellIndex >= 0 ? MMap::Grid2Location(gridLocation()) : getPosition();
}

float MBubble::getRestingHeight() const {
    // Adds the board's resting offset, not the layer's position of the moment, so rules get the
    // same answer while the layer moves.
    return getRestingPosition().y + (_onBoard ? board().getRestingOffset() : 0);
}

bool MBubble::isScreenIn() const {
    return isBetweenLauncherAnd(stage::playTop(), getRestingHeight());
}

bool MBubble::isDesignScreenIn() const {
    // The height is derived from the width, so the limit does not depend on how tall the screen
    // is.
    const float designHeight = stage::size().width * (CoreFunc::kDesignHeight / CoreFunc::kDesignWidth);
    return isBetweenLauncherAnd(designHeight * stage::kPlayShareOfHeight, getRestingHeight());
}

bool MBubble::hasScrolledIn() const {
    // Has no lower limit and counts a bubble exactly at the top, which isScreenIn does not.
    return getRestingHeight() <= stage::playTop();
}

bool MBubble::isNearBottom() const {
    // With the lowest row at 14, row 5 is near the bottom (9 rows up) and row 4 is not (10 rows
    // up).
    return board().getLowestRow() - gridLocation().y < kRowsNearBottom;
}

BubbleList MBubble::getRelatedMBubbles(bool any, bool chained) {
    return getRelatedMBubbles(gridLocation(), _id, any, chained);
}

BubbleList MBubble::getRelatedMBubbles(Vec2 cell, int id, bool any, bool chained) {
    BubbleList neighbors;
    neighbors.reserve(MMapDirection::Count);
    for (const Vec2 step : MMapDirection::kAll) {
        MBubble* neighbor = board().getOwnerOfCell(MMap::Grid2Index(MMap::GridWithDirection(cell, step)));
        // A bubble of several cells can own more than one of the neighbouring cells, so the list
        // is searched before it is added.
        if (neighbor && neighbor->isRelatedTo(id, any, chained) &&
            std::ranges::find(neighbors, neighbor) == neighbors.end())
            neighbors.push_back(neighbor);
    }
    return neighbors;
}

bool MBubble::isChained(int chainId) const {
    using namespace BubbleId;
    if (_kind->joins != Joins::ById)
        return _kind->joins == Joins::Always;
    // Special bubbles are not matched by colour: they join a rainbow or their own id, and the four
    // ids named last join any chain.
    if (isSpecial())
        return isAnyOf(chainId, Rainbow, _id) || isAnyOf(_id, Ice, IceBuddy, IceToxin, Cloud);
    return !isChainBubble2(chainId) && (chainId == Rainbow || colorOf(chainId) == colorOf(_id));
}

bool MBubble::isCanEliminate() {
    const BubbleList chain = board().getChainedBubbles(gridLocation());
    // Two counted members are the least that will do. Round-exploding bubbles may be in the chain
    // but are left out of the count, judged by the id they are about to take.
    return std::ranges::count_if(chain, [](MBubble* member) { return !isRoundExplodeBubble(member->getNextId()); }) > 1;
}

void MBubble::onItemUsed(int itemType) {
    // An override has to call this too, or the spider stays armed.
    if (itemType == power::kAngel)
        setSpdrInvalid();
}

void MBubble::setCrossedByAim(bool crossed) {
    setBubbleOpacity(crossed ? kOpacityUnderAim : 255);
}
