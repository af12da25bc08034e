/*
 * Checks the game against a small model of its rules on random boards. One test lands the same
 * shots on the board and in the model and compares the ids that remain; the other compares the
 * launcher's draws with the model's, after seeding the shared generator alike for both. The
 * fixture builds each board in the model first, drops what does not hang, and loads the rest into
 * the game as text. Boards and shots come from a generator of the fixture's own, so that seeding
 * the shared one does not disturb them.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Device.h"
#include "engine/base/Random.h"
#include "tests/support/Classes/TextBoard.h"

using engine::Random;

namespace {

using Cells = std::set<int>;

// Adding a bool to it gives a level on either side of the limit: 164, where stars and the choice
// of colours heed the visible rows, or 165, where they heed the whole board.
constexpr int kLastLevelThatSeesOnlyTheScreen = 164;

/// The rules of plain play told a second time, over nothing but ids: what a shot does to colours, ice, iron, stones and
/// stars, and what the launcher makes of the board.
struct Model {
    // Keyed by row * 11 + column, without the ceiling in row 0. The order matters: draw() walks it
    // backwards to find the lowest bubble of a column.
    std::map<int, int> ids;
    // These cells join no chain and give the launcher no weight, but they still hold what hangs
    // from them.
    Cells asleep;
    /// The rows that bubbles are seen in, by the height of the screen and by that of the design.
    int firstRowOnScreen = 0;
    int firstRowOfDesign = 0;
    // Zero or below: each draw of a colour takes 3 off its entry, which makes a repeat less
    // likely.
    std::array<int, 7> biases{};

    static bool isColored(int id) { return id < 100; }
    static bool isDark(int id) { return id / 10 == 5; }

    std::vector<int> around(int cell) const {
        const int row = cell / 11;
        const int column = cell % 11;
        // Even rows are shifted half a cell to the right, so a cell there touches column and
        // column + 1 in the rows above and below; in an odd row it is column - 1 and column. Cell
        // 11 can thus have two neighbours, 12 and 22.
        const int left = row % 2 == 0 ? column : column - 1;
        std::vector<int> found;
        for (const auto& [x, y] : {std::pair{left, row - 1},
                                   {left + 1, row - 1},
                                   {column - 1, row},
                                   {column + 1, row},
                                   {left, row + 1},
                                   {left + 1, row + 1}}) {
            if (x >= 0 && x < 11 && y > 0 && ids.contains(y * 11 + x))
                found.push_back(y * 11 + x);
        }
        return found;
    }

    // Flood fill. The growing set also marks what has been visited, so each cell is opened once
    // and the search ends. The predicate has a direction: it is asked whether next may join by way
    // of cell.
    template <class Joins>
    Cells spread(Cells from, Joins joins) const {
        std::vector<int> open(from.begin(), from.end());
        while (!open.empty()) {
            const int cell = open.back();
            open.pop_back();
            for (const int next : around(cell)) {
                if (joins(cell, next) && from.insert(next).second)
                    open.push_back(next);
            }
        }
        return from;
    }

    // The starting cell belongs to the chain whatever it is. Ice may be reached but not passed
    // through, which is why the member's own id is tested first.
    Cells chainFrom(int cell) const {
        return spread({cell}, [this](int member, int next) {
            const int id = ids.at(member);
            const int nextId = ids.at(next);
            if (id == BubbleId::Ice || asleep.contains(next))
                return false;
            return nextId == BubbleId::Ice ||
                   (isColored(nextId) && !isDark(nextId) && isColored(id) && nextId % 10 == id % 10);
        });
    }

    int countingMembers(const Cells& chain) const {
        return std::ranges::count_if(chain, [this](int cell) { return ids.at(cell) != BubbleId::Ice; });
    }

    /// Lands a shot; answers the ice that has thawed only to fall.
    Cells land(int cell, int color, bool seesAll) {
        ids[cell] = color;
        // Taken before anything is removed, so that a star's burst cannot break up the chain
        // through which ice thaws.
        const Cells chain = chainFrom(cell);
        Cells gone;
        for (const int next : around(cell)) {
            if (ids[next] == BubbleId::Star)
                gone.insert({cell, next});
        }
        const bool starred = !gone.empty();
        for (const auto& [other, id] : ids) {
            // The last digit decides, so a shot of colour 1 also takes a 21.
            if (starred && isColored(id) && id % 10 == color && (seesAll || other / 11 >= firstRowOfDesign))
                gone.insert(other);
        }
        Cells thawed;
        if (countingMembers(chain) >= 3) {
            for (const int member : chain) {
                if (ids[member] == BubbleId::Ice)
                    thawed.insert(member);
                else if (!starred || member == cell)
                    gone.insert(member);
            }
        }
        // Bursts leave the map before the fall is judged, since they no longer hold anything. Ice
        // is never among them, so colouring it afterwards brings no burst bubble back.
        for (const int each : gone)
            ids.erase(each);
        for (const int each : thawed)
            ids[each] = color;
        return letFall(thawed);
    }

    // Keeps what is connected to row 1 or to a stone, through cells of any kind, and erases the
    // rest. The answer is the part of the thawed cells that was not held.
    Cells letFall(const Cells& thawed) {
        Cells held;
        for (const auto& [cell, id] : ids) {
            if (cell / 11 == 1 || id == BubbleId::Stone)
                held.insert(cell);
        }
        held = spread(held, [](int, int) { return true; });
        std::erase_if(ids, [&](const auto& entry) { return !held.contains(entry.first); });
        Cells fallen;
        std::ranges::set_difference(thawed, held, std::inserter(fallen, fallen.end()));
        return fallen;
    }

    bool offers(int color, bool seesAll) const {
        return std::ranges::any_of(ids, [&](const auto& entry) {
            return isColored(entry.second) && entry.second % 10 == color &&
                   (seesAll || entry.first / 11 >= firstRowOfDesign);
        });
    }

    /// The launcher's next colour, from its own stream of chance.
    int draw(const std::vector<int>& queued) {
        std::array<int, 7> weights{};
        for (const auto& [cell, id] : ids) {
            // A colour weighs 10 if one of its bubbles is in a visible row, and 3 if it is found
            // only above; once at 10 it is not lowered again.
            if (isColored(id) && !asleep.contains(cell) && weights[id % 10] != 10)
                weights[id % 10] = cell / 11 >= firstRowOnScreen ? 10 : 3;
        }
        for (int color = 0; color < 7; ++color)
            biases[color] = weights[color] == 0 ? 0 : biases[color];
        // Each queued bubble costs its colour 5, but only while the weight is positive: 10 goes to
        // 5 and then to 0, whereas 3 goes to -2 and stays there.
        for (const int color : queued)
            weights[color] -= weights[color] >= 1 ? 5 : 0;
        for (int column = 0; column < 11; ++column) {
            const auto lowest =
                std::find_if(ids.rbegin(), ids.rend(), [=](const auto& entry) { return entry.first % 11 == column; });
            // The lowest bubble of a column can be hit, so its colour gains 3, or 6 if a shot
            // would complete three with it.
            if (lowest != ids.rend() && isColored(lowest->second) && !asleep.contains(lowest->first))
                weights[lowest->second % 10] += countingMembers(chainFrom(lowest->first)) > 1 ? 6 : 3;
        }
        // A negative sum becomes 1, so such a colour keeps a small chance, while a sum of exactly
        // 0 rules it out. A visible colour queued once, lowest in one column on its own and drawn
        // once before has 10 - 5 + 3 - 3 = 5.
        for (int color = 0; color < 7; ++color)
            weights[color] = weights[color] + biases[color] < 0 ? 1 : weights[color] + biases[color];
        const int picked = CoreFunc::GetRandomIndexForRatioArray(weights.data(), 7);
        biases[picked] -= 3;
        bool anyLeft = false;
        for (int color = 0; color < 7; ++color)
            anyLeft |= biases[color] >= 0 && weights[color] != 0;
        // Once each colour that still has weight has been drawn since the last reset, the biases
        // start again from zero.
        if (!anyLeft)
            biases = {};
        return picked;
    }
};

/// On a display taller than the design, and with rows above what is seen of the board.
class RandomBoards : public support::TextBoard {
protected:
    static constexpr int kRows = 20;

    // Set in the constructor because googletest runs that before SetUp().
    RandomBoards() { engine::Device::current().displaySize = {640, 1420}; }

    int drawId() {
        constexpr std::array special{BubbleId::Ice,  BubbleId::Ice,   BubbleId::Iron,
                                     BubbleId::Star, BubbleId::Stone, BubbleId::Iron};
        const int color = _random.below(4);
        switch (_random.below(10)) {
        case 0: return special[_random.below(special.size())];
        case 1: return BubbleId::Poison3 + color;
        case 2: return BubbleId::Light + color;
        default: return color;
        }
    }

    /// A board on which everything hangs.
    void loadRandomBoard() {
        model = {};
        for (int row = 1; row <= kRows; ++row) {
            // Odd rows have 11 cells and even rows 10.
            for (int column = 0; column < 11 - (row + 1) % 2; ++column) {
                if (_random.below(row == 1 ? 2 : 5) > 0)
                    model.ids[row * 11 + column] = drawId();
            }
        }
        // One colour is only to be had above what is seen.
        model.ids[11] = 4;
        // Without this the text could hold bubbles that hang from nothing, and the first turn
        // would start from a board that the model does not describe.
        model.letFall({});
        std::string grid;
        for (int row = 1; row <= kRows; ++row) {
            for (int column = 0; column < 11 - (row + 1) % 2; ++column) {
                const auto found = model.ids.find(row * 11 + column);
                grid += found == model.ids.end() ? ". " : std::to_string(found->second) + ' ';
            }
            grid += row < kRows ? "/ " : "";
        }
        load(grid);
        free.clear();
        look();
    }

    /// At what the player sees of the board at rest.
    void look() {
        // The offset has to be brought up to date first, as the rows below are computed from it.
        board().updateRestingOffset();
        const auto firstRowBelow = [](float top) {
            int row = 1;
            while (MMap::Grid2Location({0, row}).y + board().getRestingOffset() >= top)
                ++row;
            return row;
        };
        model.firstRowOnScreen = firstRowBelow(stage::size().height * 0.95f);
        model.firstRowOfDesign = firstRowBelow(stage::size().width * 1136 / 640 * 0.95f);
        // Columns are added and never taken out until the next board, because a marker stays
        // visible even if a later shot fills the cell again.
        for (int column = 0; column < 11; ++column) {
            if (!model.ids.contains(11 + column))
                free.insert(column);
        }
    }

    /// A free cell that touches a bubble, more often than not one next to a star.
    int drawFreeCell() {
        std::vector<int> cells;
        for (int cell = 11; cell < (kRows + 2) * 11; ++cell) {
            if (cell % 11 == 10 && cell / 11 % 2 == 0)
                continue;
            const std::vector<int> neighbors = model.around(cell);
            const auto isStar = [&](int next) { return model.ids[next] == BubbleId::Star; };
            // A cell is entered nine times if it touches a star, which raises its odds in the even
            // draw below.
            if (!model.ids.contains(cell) && !neighbors.empty())
                cells.insert(cells.end(), std::ranges::any_of(neighbors, isStar) ? 9 : 1, cell);
        }
        return cells[_random.below(cells.size())];
    }

    static std::map<int, int> idsOnBoard() {
        std::map<int, int> ids;
        for (const auto [index, bubble] : board().getBubbleMap()) {
            // The ceiling's own row is left out, as the model has no entries for it.
            if (index >= MMap::kColumns)
                ids[index] = bubble->getID();
        }
        return ids;
    }

    static int countSpiders() {
        int spiders = 0;
        for (const auto [index, bubble] : board().getBubbleMap())
            spiders += bubble->isSpdr();
        return spiders;
    }

    Model model;
    /// The columns whose cell under the ceiling has been free.
    Cells free;
    Random _random{77};
};

TEST_F(RandomBoards, ShotsDoWhatTheRulesSay) {
    for (int round = 0; round < support::longRun(8, 400); ++round) {
        loadRandomBoard();
        const bool seesAll = round % 2 == 1;
        for (int shot = 0; shot < 4; ++shot) {
            Cells spiders;
            for (const auto [index, bubble] : board().getBubbleMap()) {
                if (index >= MMap::kColumns && _random.below(8) == 0)
                    bubble->setSpdr(true);
                // Spiders from earlier shots are still on the board, so the set is gathered anew
                // and not just from those placed now.
                if (bubble->isSpdr())
                    spiders.insert(index);
            }
            const int cell = drawFreeCell();
            const int color = _random.below(4);
            SCOPED_TRACE(testing::Message() << "round " << round << ", colour " << color << " to cell " << cell);
            const Cells fallenIce = model.land(cell, color, seesAll);
            // There is no such level to be entered, so its number stands only while the turn is resolved.
            game().setLevel(kLastLevelThatSeesOnlyTheScreen + seesAll);
            land(color, MMap::Index2Grid(cell));
            game().setLevel(LevelIndex);
            settle();
            ASSERT_EQ(idsOnBoard(), model.ids);

            // Ice falls only once it has thawed, and a spider may have come to it by then.
            std::erase_if(spiders, [this](int index) { return !model.ids.contains(index); });
            if (fallenIce.empty()) {
                // Only the number is compared, since spiders walk to other bubbles during a turn.
                EXPECT_EQ(countSpiders(), std::ssize(spiders));
            }
            look();
            for (const auto& [column, marker] : board().getNoBuddyMap())
                EXPECT_EQ(marker->isVisible(), free.contains(column)) << "column " << column;
        }
    }
}

TEST_F(RandomBoards, TheLauncherDrawsAndKeepsColoursByTheRules) {
    int renewals = 0;
    for (int round = 0; round < support::longRun(40, 2000); ++round) {
        SCOPED_TRACE(round);
        loadRandomBoard();
        const bool seesAll = round % 2 == 1;
        game().setLevel(kLastLevelThatSeesOnlyTheScreen + seesAll);
        std::vector<int> queued;
        for (MBubble* bubble : stage::launcher()->getAllShootBubble()) {
            if (!bubble)
                continue;
            // Colour 4 exists in a single cell of the top row, so on a level that heeds only the
            // visible rows it is missing from the offer and forces a renewal.
            bubble->setID(_random.below(5));
            queued.push_back(bubble->getID());
        }
        const bool isMissing = !std::ranges::all_of(queued, [&](int color) { return model.offers(color, seesAll); });
        renewals += isMissing;
        const uint64_t seed = _random.nextUnsigned();
        Random::shared().seed(seed);
        board().renewShootBubbles();
        // If the renewal drew nothing, the shared generator still gives the first number of a
        // fresh one with the same seed; a different number shows that a colour was drawn.
        EXPECT_EQ(Random::shared().nextUnsigned() != Random(seed).nextUnsigned(), isMissing);

        // Read again because the renewal may have replaced colours, and the queue lowers the
        // weights.
        queued.clear();
        for (const MBubble* bubble : stage::launcher()->getAllShootBubble()) {
            if (bubble)
                queued.push_back(bubble->getID());
        }
        // Put to sleep after the renewal, which is judged by offers(), where sleep plays no part.
        for (const auto& [cell, id] : model.ids) {
            if (_random.below(6) == 0) {
                model.asleep.insert(cell);
                board().getBubbleMap().at(cell)->addChainMaster(0);
            }
        }
        const auto loader = MBubLoader::create();
        // One loader serves the whole series, since each draw depends on the biases that the
        // earlier ones left.
        for (int draw = 0; draw < 20; ++draw) {
            const uint64_t drawSeed = _random.nextUnsigned();
            Random::shared().seed(drawSeed);
            const int drawn = loader->getBubbleIDForShooter();
            Random::shared().seed(drawSeed);
            ASSERT_EQ(drawn, model.draw(queued)) << "draw " << draw;
        }
    }
    // Guards the test itself: without a single renewal half of what it checks would never have
    // happened.
    EXPECT_GT(renewals, 0);
}

} // namespace
