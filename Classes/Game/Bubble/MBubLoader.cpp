/*
 * Fills a map with the bubbles of a level and draws colours for the launcher. While loading, a
 * later cell pushes out an earlier one together with the hidden bubbles that belong to it. The
 * launcher's draw weighs the colours on the board, lowers those already queued, raises those a
 * shot can reach and adds a bias kept from one draw to the next. The simpler draws look only at
 * which colours are present.
 */
#include "Classes/Game/Bubble/MBubLoader.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"

#include <bitset>

using namespace engine;

namespace {

using ColorWeights = std::array<int, BubbleId::kPlayColorCount>;

constexpr int kWeightOnScreen = 10;
constexpr int kWeightOffScreen = 3;
constexpr int kQueuedPenalty = 5;
constexpr int kBonusForOpenChain = 6;
constexpr int kBonusForOpenBubble = 3;
constexpr int kRepeatPenalty = 3;

const BubbleMap& board() {
    return MBubbleMng::getInstance()->getBubbleMap();
}

bool isPlayColor(int color) {
    return color >= 0 && color < BubbleId::kPlayColorCount;
}

bool cyclesColors(int id) {
    return MBubble::isChangeBubble(id) || MBubble::isChangeLightBubble(id);
}

/// Calls `visit` with each launcher colour that a bubble stands for when it counts as that id.
template <class Visit>
void forEachColor(const MBubble* bubble, int id, Visit visit) {
    if (bubble->isSleep() || MBubble::isSpecialBubble(id))
        return;
    if (cyclesColors(id)) {
        for (const int entry : bubble->getChangeIds()) {
            // Change lists count colours from 1, so entry 1 is colour 0; an entry outside the
            // range is passed over.
            if (isPlayColor(entry - 1))
                visit(entry - 1);
        }
    } else if (isPlayColor(BubbleId::colorOf(id))) {
        visit(BubbleId::colorOf(id));
    }
}

ColorWeights weighPresence() {
    ColorWeights weights{};
    for (const auto& entry : board()) {
        const MBubble* bubble = entry.second;
        const int id = bubble->getNextId();
        // Only the colour of the id is spared: a change list lowers its other colours again.
        if (const int own = BubbleId::colorOf(id); isPlayColor(own) && weights[own] == kWeightOnScreen)
            continue;
        forEachColor(bubble, id, [&](int color) {
            // Set, not added: ten bubbles of a colour in the play area weigh 10, just as one does,
            // and a colour found only outside it or in a change list weighs 3.
            weights[color] = !cyclesColors(id) && bubble->isScreenIn() ? kWeightOnScreen : kWeightOffScreen;
        });
    }
    return weights;
}

void discountQueued(ColorWeights& weights) {
    if (!stage::launcher())
        return;
    for (const MBubble* queued : stage::launcher()->getAllShootBubble()) {
        // A weight of 3 falls to -2 here, and the next queued bubble of that colour then leaves it
        // alone.
        if (queued && isPlayColor(queued->getID()) && weights[queued->getID()] > 0)
            weights[queued->getID()] -= kQueuedPenalty;
    }
}

/// The lowest bubble of each column is what a shot can reach.
void favorReachable(ColorWeights& weights) {
    std::bitset<MMap::kColumns> covered;
    for (const auto& entry : board().descending()) {
        MBubble* bubble = entry.second;
        const int column = entry.first % MMap::kColumns;
        // Air does not cover a column, but any other bubble does, even if it earns no bonus
        // itself.
        if (covered[column] || MBubble::isAirBubble(bubble->getID()))
            continue;
        if (bubble->isValid() && !bubble->isSpecial() && !cyclesColors(bubble->getID())) {
            forEachColor(bubble, bubble->getNextId(), [&](int color) {
                weights[color] += bubble->isCanEliminate() ? kBonusForOpenChain : kBonusForOpenBubble;
            });
        }
        if (covered.set(column).all())
            return;
    }
}

} // namespace

void MBubLoader::preLoadBubbles() {
    preLoadBubbles(GameModelController::getInstance()->getGameLevel());
}

void MBubLoader::preLoadBubbles(int level) {
    _bubbles.clear();
    for (const BubbleRecord& record : MMapData::getInstance()->getBubbles(level))
        load(record);
    if (MShooterLayer* launcher = stage::launcher())
        launcher->setShooterLayerContent();
}

void MBubLoader::load(const BubbleRecord& record) {
    MBubble* bubble = matchBubble(record);
    if (!bubble)
        return log::debug("Cell %d stays empty: no bubble has the id %d", record.index, record.id);
    if (record.isInvalid)
        bubble->setIsValid(false);
    clearCell(record.index);
    _bubbles.insert(record.index, bubble);

    // The hidden bubbles go through the same loading, so they too push out what was in their
    // cells, and their head index leads back to this bubble.
    for (const int covered : bubble->getCoveredCells())
        load({.id = BubbleId::Hidden, .index = covered, .headIndex = record.index});
    if (record.id == BubbleId::RotateBuddy)
        MBubbleMng::getInstance()->setRotationPoint(MMap::Index2Grid(record.index));
}

/// Cells of a level may overlap; the later one wins.
void MBubLoader::clearCell(int index) {
    MBubble* former = _bubbles.at(index);
    if (!former)
        return;
    _bubbles.erase(index);
    former->removeFromParent();
    for (const int covered : former->getCoveredCells()) {
        // Another bubble may have taken a covered cell since, so only one that names this cell as
        // its head goes too.
        if (_bubbles.at(covered) && _bubbles.at(covered)->getHeadIndex() == index)
            clearCell(covered);
    }
}

int MBubLoader::getBubbleIDForShooter() {
    ColorWeights weights = weighPresence();
    // Must come before the queued discount, which can bring a colour that is present down to 0. A
    // colour gone from the board forgets its bias and so stays at 0 below.
    for (int color = 0; color < BubbleId::kPlayColorCount; ++color) {
        if (weights[color] == 0)
            _biases[color] = 0;
    }
    discountQueued(weights);
    favorReachable(weights);
    for (int color = 0; color < BubbleId::kPlayColorCount; ++color) {
        const int biased = weights[color] + _biases[color];
        // A weight of 3 with one bubble of the colour queued is -2; a bias of -3 makes it -5,
        // which becomes 1, so the colour can still be drawn.
        weights[color] = biased < 0 ? 1 : biased;
    }

    // Not from the board's stream: a replay loads its colours from the record and must meet the same board.
    const int picked = CoreFunc::GetRandomIndexForRatioArray(weights.data(), BubbleId::kPlayColorCount);
    if (picked < 0)
        return Random::shared().below(BubbleId::kPlayColorCount);

    _biases[picked] -= kRepeatPenalty;
    bool anyUnpicked = false;
    // Once each colour still in the draw has a negative bias, all biases start again at 0. With
    // three colours and fresh biases, one pick of each is enough.
    for (int color = 0; color < BubbleId::kPlayColorCount; ++color)
        anyUnpicked |= _biases[color] >= 0 && weights[color] != 0;
    if (!anyUnpicked)
        _biases = {};
    return picked;
}

int MBubLoader::getBubbleIDForShootId(int wanted) const {
    // The coin is tossed only for a colour that the launcher can load, so other ids use up no
    // toss.
    return isPlayColor(wanted) && chance::coinFlip() ? wanted : getBubbleIDForRandom();
}

int MBubLoader::getBubbleIDForRandom() const {
    ColorWeights present{};
    for (auto [index, bubble] : board())
        forEachColor(bubble, bubble->getID(), [&](int color) { present[color] = 1; });
    const int picked = chance::weightedIndex(present);
    return picked >= 0 ? picked : chance::below(BubbleId::kPlayColorCount);
}

std::vector<int> MBubLoader::getRandomBubbleInScreen() {
    MMapData* level = MMapData::getInstance();
    const std::vector<int>& colors = level->getNormalBubbleId();
    return colors.empty() ? level->getRandomBubbleArray() : colors;
}
