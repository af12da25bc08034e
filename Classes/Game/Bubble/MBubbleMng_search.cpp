/*
 * Searches the board for bubbles that belong together and sends off those that nothing holds. Both
 * the chain searches and findLoose grow a list with flood, using the selected flag as the visited
 * mark, so a search clears that flag first and two searches cannot be interleaved. Bursting
 * bubbles call updateAroundBubbleTime to give the bubbles they leave hanging a time to fall;
 * dropUnanchored later repeats the search on the settled board and honours those times. The
 * remaining methods sweep the whole board without looking at connections.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"

using namespace engine;

namespace {

/// Up to this level a star reaches, and the launcher heeds, only what is on screen.
constexpr int kLastLevelOfScreenRule = 164;
constexpr float kBuddyRescueTime = 55.0f / 30;
constexpr int kDropsOfSmallCombo = 11;
constexpr int kDropsOfBigCombo = 20;

/// The gaps between falling bubbles, which narrow from 0.045 s to next to nothing.
class FallRhythm {
public:
    float nextGap() {
        const float gap = 0.05f - _haste;
        // The gaps run 0.045, 0.043, 0.041 and so on. Once the haste has passed its limit it is
        // set back to 0.048, so from then on the gap alternates between about 0.002 s and about
        // zero.
        _haste = _haste > kFullHaste ? kFullHaste : _haste + 0.002f;
        return gap;
    }

private:
    static constexpr float kFullHaste = 0.048f;

    float _haste = 0.005f;
};

bool isLoose(const MBubble* bubble) {
    return !bubble->isSelected() && bubble->isValid() && bubble->getID() != BubbleId::Hidden;
}

// The quick pass in findLoose looks only at the two cells above a bubble's own cell. A big number
// bubble may be held through another of its cells, so it is left to the flood.
bool fillsOneCell(const MBubble* bubble) {
    return bubble->getID() != BubbleId::Hidden && !MBubble::isBigNumberBubble(bubble->getID());
}

// Such a bubble can be a member of a chain, but the chain does not spread through it to its
// neighbours.
bool passesChainOn(const MBubble* member) {
    return !MBubble::isRoundExplodeBubble(member->getID());
}

bool joinsChain(const MBubble* bubble, int chainId) {
    return bubble->canReact() && !bubble->isChainType() && bubble->isChained(chainId);
}

// Marking and listing go together: flood skips marked bubbles, which is what keeps its list free
// of repeats and makes it end.
void take(MBubble* bubble, BubbleList& found) {
    bubble->setSelected(true);
    found.push_back(bubble);
}

} // namespace

/// Grows `found` breadth first from its member at `first` on, by every valid neighbour that `accept` lets in.
template <class Accept>
void MBubbleMng::flood(BubbleList& found, size_t first, Accept accept) {
    // The list grows while it is walked, so the loop goes by index; an iterator could be
    // invalidated by the push in take.
    for (size_t next = first; next < found.size(); ++next) {
        MBubble* member = found[next];
        const auto offer = [&](MBubble* neighbor) {
            if (neighbor && !neighbor->isSelected() && neighbor->isValid() && accept(member, neighbor))
                take(neighbor, found);
        };
        // A big number bubble touches more cells than the neighbours of its own index, so it is
        // asked for them itself.
        if (MBubble::isBigNumberBubble(member->getID())) {
            std::ranges::for_each(member->getRelatedMBubbles(true, true), offer);
        } else {
            for (const int index : MMap::NeighborIndexes(member->getCellIndex()))
                offer(getOwnerOfCell(index));
        }
    }
}

// The bubble in the cell comes first in the answer. An empty cell or an invalid bubble gives an
// empty chain. The members stay selected afterwards.
BubbleList MBubbleMng::getChainedBubbles(Vec2 cell) {
    clearSelected();
    BubbleList chain;
    if (MBubble* start = getBubbleWithGrid(cell); start && start->isValid())
        take(start, chain);
    flood(chain, 0, [](const MBubble* member, const MBubble* neighbor) {
        return passesChainOn(member) && joinsChain(neighbor, member->getID());
    });
    return chain;
}

BubbleList MBubbleMng::findChainAround(Vec2 cell, int id, bool withSpecials) {
    const auto joins = [=](const MBubble* bubble, int chainId) {
        return (withSpecials || !bubble->isSpecial()) && !MBubble::isRoundExplodeBubble(chainId) &&
               joinsChain(bubble, chainId);
    };
    clearSelected();
    BubbleList chain;
    // The search starts from the neighbours and not from the cell, so the cell may be empty, as it
    // is for a shot that has not landed. A round explode id matches nothing and gives an empty
    // chain.
    for (MBubble* neighbor : MBubble::getRelatedMBubbles(cell, id, true, false)) {
        if (joins(neighbor, id))
            take(neighbor, chain);
    }
    flood(chain, 0, [&](const MBubble* member, const MBubble* neighbor) { return joins(neighbor, member->getID()); });
    return chain;
}

BubbleList MBubbleMng::getChainedBubblesForNoSpecialBubble(Vec2 cell, MBubble* bubble) {
    if (!bubble || !bubble->isValid())
        return {};
    BubbleList chain = findChainAround(cell, bubble->getID(), false);
    // The given bubble leads the list whether or not anything around the cell matches it.
    chain.insert(chain.begin(), bubble);
    return chain;
}

/// Marks what hangs from the ceiling or from an anchor through bubbles that `holds` accepts, and answers the rest.
template <class Holds>
BubbleList MBubbleMng::findLoose(Holds holds) {
    const auto accept = [&](const MBubble*, const MBubble* neighbor) { return holds(neighbor); };
    clearSelected();
    _anchored.clear();
    const auto isMarked = [this](int index) { return _board.at(index) && _board.at(index)->isSelected(); };

    // Every burst runs this search. Most bubbles hang from one just above them, which a single pass downwards finds
    // at a fraction of a flood's cost; the floods are left with the rest.
    BubbleList loose;
    for (auto [index, bubble] : _board) {
        const auto around = MMap::NeighborIndexes(index);
        // Bubbles in the top row count as held without asking `holds`, so even one about to burst
        // is a starting point here.
        if (index < MMap::kColumns)
            take(bubble, _anchored);
        else if ((isMarked(around[0]) || isMarked(around[1])) && fillsOneCell(bubble) && bubble->isValid() &&
                 holds(bubble))
            bubble->setSelected(true);
        else
            loose.push_back(bubble);
    }
    // The quick pass marks bubbles without listing them. Only a marked bubble beside a loose one
    // can lead the flood any further, so just those are added as starting points. One may be added
    // several times, which costs time but changes nothing, since flood skips marked neighbours.
    for (const MBubble* bubble : loose) {
        for (const int index : MMap::NeighborIndexes(bubble->getCellIndex())) {
            if (isMarked(index))
                _anchored.push_back(_board.at(index));
        }
    }
    flood(_anchored, 0, accept);

    // Sky bubbles that the ceiling does not reach hold themselves up. The second flood begins at
    // the first of them, so the members already walked are not walked again.
    const size_t firstInAir = _anchored.size();
    for (MBubble* bubble : loose) {
        if (!bubble->isSelected() && MBubble::isSkyBubble(bubble->getID()) && !bubble->isExplode())
            take(bubble, _anchored);
    }
    flood(_anchored, firstInAir, accept);
    // The filter reads the marks to drop what turned out to be held, so it has to run before they
    // are cleared.
    std::erase_if(loose, std::not_fn(isLoose));
    clearSelected();
    return loose;
}

// Treats bubbles that are exploding, waiting to explode or already timed as gone, and times
// whatever then hangs free. The gaps add up: from 0.5 the first bubble gets 0.545 and the second
// 0.588. Zero stands for no time, and a bubble that has one keeps it.
void MBubbleMng::updateAroundBubbleTime(float time) {
    const auto hasNoTime = [](const MBubble* bubble) { return bubble->getExplodeDelayTime() == 0; };
    const auto stays = [&](const MBubble* bubble) {
        return !bubble->isExplode() && !bubble->isWaitExplode() && hasNoTime(bubble);
    };
    FallRhythm rhythm;
    for (MBubble* bubble : findLoose(stays)) {
        if (hasNoTime(bubble))
            bubble->setExplodeDelayTime(time += rhythm.nextGap());
    }
}

float MBubbleMng::dropBubbles(float time) {
    return dropUnanchored(time, nullptr);
}

float MBubbleMng::dropBubbles_validate(float time) {
    // On a rotating level the shot bursts if it is left hanging; elsewhere the null matches no
    // bubble and all of them fall.
    return dropUnanchored(time, MMapData::getInstance()->getIsRotateLevel() ? _shot.get() : nullptr);
}

float MBubbleMng::dropUnanchored(float time, const MBubble* burstsInstead) {
    GameModelController* game = GameModelController::getInstance();
    game->resetCurDropNum();
    FallRhythm rhythm;
    float end = time;
    int fallen = 0;
    for (MBubble* bubble : findLoose([](const MBubble*) { return true; })) {
        // A buddy bursts instead of falling, and may take others with it.
        if (!bubble->isOnGrid())
            continue;
        const float assigned = bubble->getExplodeDelayTime();
        if (bubble == burstsInstead)
            end = std::max(end, bubble->explode(time));
        else
            end = std::max(end, bubble->drop(assigned != 0 ? assigned : time + rhythm.nextGap()));
        ++fallen;
    }

    game->setDropNumStatistics(static_cast<float>(fallen));
    if (fallen > 0)
        game->gainDrop();
    else
        game->missDrop();
    return end;
}

// Drops every valid bubble that is not yet exploding, held or not. Fewer than 11 show no combo, 11
// to 19 a small one and 20 or more a big one. The flag behind `comboShown` is only ever set to
// true, so the caller must start it at false.
float MBubbleMng::dropAllBubbles(float time, bool* comboShown) {
    GameModelController::getInstance()->resetCurDropNum();
    FallRhythm rhythm;
    float end = std::max(time, 0.0f);
    int fallen = 0;
    for (auto [index, bubble] : _board) {
        if (!bubble->isValid() || bubble->isExplode())
            continue;
        time += rhythm.nextGap();
        end = std::max(end, bubble->drop(time) + (MBubble::holdsBuddy(bubble->getID()) ? kBuddyRescueTime : 0));
        ++fallen;
    }
    if (fallen < kDropsOfSmallCombo)
        return end;

    using enum GameCenterController::ComboType;
    if (comboShown)
        *comboShown = true;
    return std::max(
        end, GameCenterController::getInstance()->playComboEffect(fallen < kDropsOfBigCombo ? Small : Big, time));
}

float MBubbleMng::changeAllGrey() {
    constexpr float earliest = 0.1f;
    GameModelController::getInstance()->resetCurDropNum();
    float delay = 0;
    float gap = 0.15f;
    int row = -1;
    for (auto [index, bubble] : _board.descending()) {
        if (!bubble->isValid() || bubble->isExplode() || !bubble->isViewSizeIn())
            continue;
        // A new row adds the current gap, which then shrinks: the first three rows turn at 0.15,
        // 0.29 and 0.42 s. Rows with nothing to turn take no time, because the row changes only on
        // a bubble that passed the tests above.
        if (std::exchange(row, index / MMap::kColumns) != index / MMap::kColumns) {
            delay = std::max(delay + gap, earliest);
            gap -= 0.01f;
        }
        bubble->showLater(delay, [bubble = bubble] { bubble->change2Gray(); });
    }
    return delay;
}

bool MBubbleMng::isWithinReach(const MBubble* bubble) const {
    return GameModelController::getInstance()->getGameLevel() > kLastLevelOfScreenRule || bubble->isDesignScreenIn();
}

float MBubbleMng::explodeSampleColorBubbles(Vec2, int id, float time) {
    for (auto [index, bubble] : _board) {
        const int ownId = bubble->getID();
        const bool matches = ownId == id || (ownId < BubbleId::Neutral && BubbleId::colorOf(ownId) == id);
        if (matches && bubble->isValid() && !bubble->isSleep() && isWithinReach(bubble)) {
            bubble->explode(time);
            bubble->playEffect({"ShootEffect106"});
        }
    }
    // The queue is checked before the fall, so bubbles that are about to drop still count as
    // targets for a colour.
    renewShootBubbles();
    dropBubbles(time);
    return time;
}
