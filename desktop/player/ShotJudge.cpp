/*
 * Rates one landing place by working out which bubbles would vanish. The constructor takes a
 * snapshot of the board and measures how near each cell is to a goal. A rating then collects the
 * vanishing cells in one set of marks: air bubbles passed, blasts of struck neighbours, and the
 * colour chain. From those marks it finds what loses its hold and falls, and adds up the worth of
 * both groups. The board itself is not changed, so many shots can be compared on one snapshot.
 */
#include "desktop/player/ShotJudge.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Model/MMapData.h"

using namespace engine;
using namespace BubbleId;

namespace desktop {
namespace {

constexpr size_t kSmallestChain = 3;
constexpr float kGoalWorth = 8;
constexpr float kNearnessWorth = 3;
constexpr float kStepsWorth = 7;
constexpr float kThawWorth = 1.5f;
constexpr float kPairWorth = 1;
/// For every neighbour of a shot that stays.
constexpr float kCoverCost = 0.15f;

/// Whether `other` goes when a shot lands next to the kind in the cell.
bool isInBlast(const MBubble& struck, int shotId, const MBubble& other) {
    // Distances are counted in tile widths, with a tenth to spare for rounding: below 1.1 lies the
    // first ring of neighbours, below 2.1 the second as well.
    const Vec2 from = MMap::Grid2Location(struck.gridLocation());
    const Vec2 to = MMap::Grid2Location(other.gridLocation());
    const float rings = from.distance(to) / MMap::TileSize.width;
    switch (struck.getID()) {
    case Bomb:
    case Bomb2: return rings < 1.1f;
    case Fire:
    case Fire2: return rings < 2.1f;
    case Flash:
    case Flash2: return from.y == to.y;
    case Star: return other.getID() < Neutral && colorOf(other.getID()) == shotId && other.isScreenIn();
    default: return false;
    }
}

/// What it is worth to land next to a kind, besides the bubbles that go at once.
float worthOfStriking(int id) {
    const Kind* kind = kindOf(id);
    return kind ? kind->appeal : 0;
}

float worthOfBursting(int id) {
    return is(id, GivesShots) ? kStepsWorth : is(id, TakesShots) ? -kStepsWorth : 0;
}

bool isGoal(const MBubble& bubble) {
    // Without buddies the goal is row 1, the first below row 0. Row 0 only holds up the others
    // here: it is neither struck nor counted as cleared.
    return MMapData::getInstance()->getIsHaveBuddyLevel() ? MBubble::holdsBuddy(bubble.getID())
                                                          : bubble.getCellIndex() / MMap::kColumns == 1;
}

} // namespace

ShotJudge::ShotJudge() {
    const auto* board = MBubbleMng::getInstance();
    _cells.resize((board->getLowestRow() + 2) * MMap::kColumns);
    _nearness.resize(_cells.size());
    for (int cell = 0; cell < std::ssize(_cells); ++cell) {
        _cells[cell] = board->getOwnerOfCell(cell);
        if (!_cells[cell] || !isGoal(*_cells[cell]))
            continue;
        const Vec2 goal = MMap::Grid2Location(MMap::Index2Grid(cell));
        // The nearest goal decides. The goal's own cell gets 1, a cell one tile away 0.5, and one
        // three tiles away 0.25.
        for (int other = 0; other < std::ssize(_cells); ++other) {
            const float tiles = goal.distance(MMap::Grid2Location(MMap::Index2Grid(other))) / MMap::TileSize.width;
            _nearness[other] = std::max(_nearness[other], 1 / (1 + tiles));
        }
    }
}

const MBubble* ShotJudge::at(int cell) const {
    return cell >= 0 && cell < std::ssize(_cells) ? _cells[cell] : nullptr;
}

std::vector<int> ShotJudge::neighborsOf(int cell) const {
    std::vector<int> taken;
    for (const int neighbor : MMap::NeighborIndexes(cell)) {
        if (neighbor >= MMap::kColumns && at(neighbor))
            taken.push_back(neighbor);
    }
    return taken;
}

template <class Accept>
void ShotJudge::flood(std::vector<int>& cells, Marks& seen, Accept accept) const {
    // The list is both queue and result: cells added at its end are visited later in the same
    // loop. Marking them when they are added keeps duplicates out.
    for (size_t next = 0; next < cells.size(); ++next) {
        for (const int neighbor : MMap::NeighborIndexes(cells[next])) {
            if (at(neighbor) && !seen[neighbor] && accept(*at(neighbor))) {
                seen[neighbor] = true;
                cells.push_back(neighbor);
            }
        }
    }
}

// A cell below the snapshot touches nothing and is worth 0.
float ShotJudge::worthOf(int id, int cell, std::span<const int> passed) const {
    if (cell >= std::ssize(_cells))
        return 0;
    Marks gone(_cells.size());
    for (const int air : passed)
        gone[air] = true;

    float worth = 0;
    bool swallowed = false;
    const std::vector<int> neighbors = neighborsOf(cell);
    for (const int neighbor : neighbors) {
        worth += strike(neighbor, id, gone);
        swallowed |= at(neighbor)->getID() == Bog;
    }

    // Next to a Bog the shot forms no chain and gets neither the pair's bonus nor the cost of
    // covering; what it strikes still counts.
    const std::vector<int> chain = swallowed ? std::vector<int>() : chainFrom(cell, id);
    if (chain.size() >= kSmallestChain) {
        for (const int member : chain) {
            gone[member] = true;
            // A thawing bubble counts once for each chain member it touches, so one between two
            // members brings 3.
            for (const int neighbor : neighborsOf(member))
                worth += MBubble::isRoundExplodeBubble(at(neighbor)->getID()) ? kThawWorth : 0;
        }
    } else if (!swallowed) {
        // A pair at nearness 0.5 with two neighbours brings 1 * 1.5 - 0.15 * 2 = 1.2; with no
        // match the same place costs 0.3.
        worth += (chain.size() > 1 ? kPairWorth : 0) * (1 + _nearness[cell]) - kCoverCost * neighbors.size();
    }
    return worth + worthOfLoss(gone);
}

std::vector<int> ShotJudge::chainFrom(int cell, int id) const {
    // The chain starts with the shot itself, so two matching bubbles on the board make the
    // smallest chain of three.
    std::vector<int> chain{cell};
    Marks seen(_cells.size());
    flood(chain, seen, [id](const MBubble& bubble) { return !bubble.isSpecial() && bubble.isChained(id); });
    return chain;
}

float ShotJudge::strike(int cell, int shotId, Marks& gone) const {
    const MBubble& struck = *at(cell);
    if (is(struck.getID(), SpendsShot | LetsShotsPass | GoesWhenStruck)) {
        for (int other = MMap::kColumns; other < std::ssize(_cells); ++other) {
            // A bubble that owns several cells is found in each by its address, and all of them
            // are marked.
            if (at(other) && (at(other) == &struck || isInBlast(struck, shotId, *at(other))))
                gone[other] = true;
        }
    }
    return worthOfStriking(struck.getID());
}

float ShotJudge::worthOfLoss(const Marks& gone) const {
    // Vanished bubbles start out as seen, so that the flood cannot pass through them. What it does
    // not reach from row 0 or a sky bubble falls.
    Marks seen = gone;
    std::vector<int> held;
    for (int cell = 0; cell < std::ssize(_cells); ++cell) {
        if (at(cell) && !gone[cell] && (cell < MMap::kColumns || MBubble::isSkyBubble(at(cell)->getID()))) {
            seen[cell] = true;
            held.push_back(cell);
        }
    }
    flood(held, seen, [](const MBubble&) { return true; });

    float worth = 0;
    for (int cell = MMap::kColumns; cell < std::ssize(_cells); ++cell) {
        // The bonus or penalty in shots applies to what bursts, not to what falls.
        if (at(cell) && gone[cell])
            worth += worthOfCell(cell) + worthOfBursting(at(cell)->getID());
        else if (at(cell) && !seen[cell])
            worth += worthOfCell(cell);
    }
    return worth;
}

float ShotJudge::worthOfCell(int cell) const {
    // An urgent cell is worth 9. Another is worth 1 to 4, for example 2.5 at nearness 0.5.
    const bool urgent = isGoal(*at(cell)) || is(at(cell)->getID(), GetsWorse);
    return 1 + (urgent ? kGoalWorth : kNearnessWorth * _nearness[cell]);
}

} // namespace desktop
