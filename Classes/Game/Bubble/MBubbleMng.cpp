/*
 * Keeps the map from cell to bubble, the nodes on the layers, and the bubble and buddy counters.
 * configUI, add and the replacing branch of putBubbleInGrid all end in store, which pushes out a
 * cell's former holder and writes the new one. Counting is a separate step that store leaves to
 * its callers. configUI adds to the counters without zeroing them, so reset has to come before a
 * second build.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/RollRing/RollRingModule.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrameCache.h"

#include <cassert>

using namespace engine;

namespace {

constexpr int kRotationLayerTag = 1;
constexpr int kCeilingTag = 2;
constexpr int kCeilingZ = 10000;
constexpr const char* kCeilingFrame = "_guandixian.png";

// A set, so a colour counts once however many bubbles have it: nine of colour 1 and one of colour
// 3 give {1, 3}, and a draw takes either with equal chance.
std::set<int> collectColors(const BubbleMap& board, bool burstToo) {
    std::set<int> colors;
    for (auto [index, bubble] : board) {
        const int color = BubbleId::colorOf(bubble->getID());
        if (!bubble->isSpecial() && (burstToo || !bubble->isExplode()) && color < BubbleId::kColorCount)
            colors.insert(color);
    }
    return colors;
}

int drawFrom(const std::set<int>& colors) {
    return colors.empty() ? 0 : chance::oneOf(std::vector(colors.begin(), colors.end()));
}

} // namespace

MBubbleMng* MBubbleMng::getInstance() {
    static auto* instance = new MBubbleMng;
    return instance;
}

void MBubbleMng::configUI(Node* battleLayer, const BubbleMap& bubbles) {
    _battleLayer = battleLayer;
    _rotationLayer = battleLayer->getChildByTag(kRotationLayerTag);
    addCeilingPicture();
    const Vec2 pivot = MMap::Grid2Location(_rotationPoint);
    const Size size = _rotationLayer->getContentSize();
    // Anchor points are fractions of the node's size, hence the division; the layer then turns
    // about the pivot cell.
    _rotationLayer->setAnchorPoint({pivot.x / size.width, pivot.y / size.height});

    for (auto [index, bubble] : bubbles) {
        store(bubble, MMap::Index2Grid(index), _rotationLayer);
        count(bubble, +1);
    }
    // Needs the filled board, because each marker's visibility depends on whether its cell is
    // taken.
    if (!MMapData::getInstance()->getIsHaveBuddyLevel())
        addNoBuddyBubbleInTop();
    _startingBuddyCount = _buddyCount;

    // Comes after the bubbles are stored: the starting height is worked out from the lowest
    // occupied row, which is -1 on an empty board.
    placeBattleLayer();
    if (MGameTopBar* topBar = stage::topBar())
        topBar->setTargetFriendString(false);
}

void MBubbleMng::addCeilingPicture() {
    if (!SpriteFrameCache::getInstance()->getSpriteFrameByName(kCeilingFrame))
        return;
    Sprite* picture = Sprite::createWithSpriteFrameName(kCeilingFrame);
    picture->setAnchorPoint({0.5f, 0});
    picture->setPosition(screen::windowSize().width / 2, -2 * MMap::GAME_BUBBLE_RADIUS);
    _battleLayer->addChild(picture, kCeilingZ, kCeilingTag);
}

void MBubbleMng::addNoBuddyBubbleInTop() {
    for (int column = 0; column < MMap::kColumns; ++column) {
        const Vec2 cell{column, 1};
        // The marker's visibility tells whether the cell has been won, so there has to be one even without its file.
        Node* marker = CreateBubbleItem::LoadFromSBXI("NoBuddyItem");
        if (!marker)
            marker = Node::create();
        marker->setPosition(MMap::Grid2Location(cell));
        marker->setVisible(!getBubbleWithGrid(cell));
        _battleLayer->addChild(marker);
        _noBuddyMarkers[column] = marker;
    }
    updateNoBuddyFirstRow();
}

void MBubbleMng::addNoBuddyBubbleFlyDelay() {
    for (const auto& [column, marker] : _noBuddyMarkers)
        marker->setVisible(true);
}

// Leaves the starting buddy count alone; configUI overwrites it once the new board is counted.
void MBubbleMng::reset() {
    _board.clear();
    _noBuddyMarkers.clear();
    _preview.clear();
    _shot = nullptr;
    _bubbleCount = 0;
    _buddyCount = 0;
    _bonusPops = 0;
    _validationAhead = false;
}

void MBubbleMng::removeAllBubbleFromLayer() {
    for (auto [index, bubble] : _board)
        bubble->removeFromParent();
    _board.clear();
}

int MBubbleMng::getNumOfBuddyBubbles() const {
    // Ring mode has no buddies to count, so the whole goal stands as one: 1 left until the module
    // reports the end, then 0, against a maximum of 1.
    if (GameCenterController::getInstance()->getGameplayModelRing())
        return RollRingModule::getInstance()->validateIsGameOver() ? 0 : 1;
    return _buddyCount;
}

int MBubbleMng::getNumOfMaxBuddyBubbles() const {
    return GameCenterController::getInstance()->getGameplayModelRing() ? 1 : _startingBuddyCount;
}

int MBubbleMng::getLowestRow() const {
    // Indices run row by row, so the highest occupied one lies in the lowest row. With 11 columns,
    // index 25 would give row 2.
    return _board.empty() ? -1 : (*_board.descending().begin()).first / MMap::kColumns;
}

int MBubbleMng::drawBoardColor() const {
    return drawFrom(collectColors(_board, false));
}

int MBubbleMng::drawNextColor(int current) const {
    std::set<int> colors = collectColors(_board, true);
    // With {1, 3} and current 1 the answer is 3; with {1} alone the colour stays, since erasing it
    // would leave nothing to draw from.
    if (colors.size() > 1)
        colors.erase(current);
    return drawFrom(colors);
}

void MBubbleMng::expectChange() {
    assert(!stage::scene() || !stage::scene()->getAgenda().isShowing());
}

void MBubbleMng::store(MBubble* bubble, Vec2 cell, Node* parent) {
    expectChange();
    const int index = MMap::Grid2Index(cell);
    // Evicts before the insert, because evict finds hidden cells through the former bubble's place
    // on the board. Storing a bubble again in its own cell must not evict it.
    if (MBubble* former = _board.at(index); former && former != bubble)
        evict(former);
    bubble->setCellIndex(index);
    bubble->setPosition(MMap::Grid2Location(cell));
    // Without a parent the bubble is entered on the board but its node is attached nowhere.
    if (parent)
        parent->addChild(bubble);
    _board.insert(index, bubble);
}

/// Whoever is pushed out of a cell must leave neither a picture nor hidden cells behind.
void MBubbleMng::evict(MBubble* bubble) {
    for (const int index : bubble->getCoveredCells()) {
        // A covered cell may have passed to another bubble by now; only those that still lead back
        // to this one are cleared.
        if (getOwnerOfCell(index) == bubble)
            deleteBubbleWithLayer(MMap::Index2Grid(index));
    }
    bubble->removeFromParent();
}

/// What hung from a replaced bubble may hang from nothing now. A step may replace many.
void MBubbleMng::validateAfterStep() {
    // The first call sets the flag and schedules the check, later ones return at once: three
    // replacements in one step cause one validation.
    if (std::exchange(_validationAhead, true))
        return;
    GameCenterController::getInstance()->after(0, [this] {
        // Cleared before validating, so that a replacement made during the validation can schedule
        // another.
        _validationAhead = false;
        validateDelay();
    });
}

void MBubbleMng::count(const MBubble* bubble, int change) {
    _bubbleCount += change;
    if (MBubble::holdsBuddy(bubble->getID()))
        _buddyCount += change;
}

void MBubbleMng::add(MBubble* bubble, Vec2 cell, Node* parent) {
    // The former bubble is counted out before store, after which the cell no longer leads to it.
    if (const MBubble* former = getBubbleWithGrid(cell))
        count(former, -1);
    store(bubble, cell, parent);
    count(bubble, +1);
}

void MBubbleMng::preAddBubbleWithGrid(MBubble* bubble, Vec2 cell) {
    bubble->setIsValid(false);
    bubble->setVisible(false);
    // Turns against the layer to stay upright: on a board at 30 degrees the bubble gets -30.
    bubble->setRotation(-getRotationLayerAngle());
    add(bubble, cell, _rotationLayer);
    _shot = bubble;
}

void MBubbleMng::putBubbleInGrid(MBubble* bubble, Vec2 cell, bool replace) {
    bubble->setIsValid(true);
    if (!replace)
        return add(bubble, cell, _rotationLayer);

    // All that is needed from the former bubble is read here, before store evicts it. The newcomer
    // takes over its spdr state and, if it was the shot, that role too, so the turn goes on with a
    // bubble that is on the board.
    if (const MBubble* former = getBubbleWithGrid(cell)) {
        bubble->setSpdr(former->isSpdr());
        if (former == _shot)
            _shot = bubble;
        if (BubbleId::is(former->getID(), BubbleId::HoldsUp | BubbleId::IsLarge))
            validateAfterStep();
    }
    bubble->setRotation(-getRotationLayerAngle());
    store(bubble, cell, _rotationLayer);
}

void MBubbleMng::putBubbleInGridFadeIn(MBubble* bubble, Vec2 cell, float seconds) {
    putBubbleInGrid(bubble, cell, true);
    bubble->playBubbleFadeIn(seconds);
}

void MBubbleMng::addBubbleInGrid(MBubble* bubble, Vec2 cell, Vec2 from) {
    bubble->setIsValid(false);
    bubble->setVisible(false);
    add(bubble, cell, _rotationLayer);
    // The flight ends at the bubble's position, which is right only once add has placed it in the
    // cell.
    bubble->playMoveAnim(from, bubble->getPosition());
}

void MBubbleMng::addBubbleInGrid2(MBubble* bubble, Vec2 cell) {
    bubble->setIsValid(true);
    bubble->setVisible(false);
    add(bubble, cell, _rotationLayer);
    // The layer's height is the offset, so screen height 0 lies at minus that in its coordinates:
    // offset 900 gives -900. The resting offset keeps a scroll under way from shifting the start.
    const float screenBottom = -_restingOffset;
    bubble->playMoveAnim2({bubble->getPositionX(), screenBottom}, bubble->getPosition());
}

void MBubbleMng::deleteBubbleWithGrid(Vec2 cell) {
    if (const MBubble* bubble = getBubbleWithGrid(cell)) {
        expectChange();
        // Counted while the board still holds the bubble, as count reads its id. The node stays on
        // its layer; an empty cell changes nothing.
        count(bubble, -1);
        _board.setNull(MMap::Grid2Index(cell));
    }
}

void MBubbleMng::deleteBubbleWithLayer(Vec2 cell) {
    if (MBubble* bubble = getBubbleWithGrid(cell)) {
        // Goes through the bubble's own leaveGrid instead of clearing the cell directly, then
        // detaches the node.
        bubble->leaveGrid();
        bubble->removeFromParent();
    }
}
