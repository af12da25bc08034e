#include "Classes/Game/Controller/AnimationController.h"
#include "tests/support/Classes/TextBoard.h"

#include <benchmark/benchmark.h>

namespace {

class Table : public support::TextBoard {
public:
    using TextBoard::board;
    using TextBoard::Judged;
    using TextBoard::load;

    static Table& get() {
        static auto* table = new Table;
        return *table;
    }

private:
    void TestBody() override {}
};

/// Searches a board that is full to its last row. With one colour the chain, too, is the whole board.
void chainAndDropSearch(benchmark::State& state) {
    Table::get().load(".");
    MBubbleMng& board = Table::board();
    const int colors = static_cast<int>(state.range(0));
    for (int index = MMap::kColumns; index < MMap::kColumns * MMap::kRows; ++index)
        board.putBubbleInGrid(MBubble::create(index / 3 % colors), MMap::Index2Grid(index), false);

    for (auto _ : state) {
        benchmark::DoNotOptimize(board.getChainedBubbles({5, MMap::kRows - 1}));
        benchmark::DoNotOptimize(board.dropBubbles(0));
    }
}
BENCHMARK(chainAndDropSearch)->ArgName("colors")->Arg(5)->Arg(1)->Unit(benchmark::kMicrosecond);

/// A shot on a board of 129 bubbles that bursts six and cuts three off, from its start to the end test. With
/// effects it includes building the scene file of the one burst that shows at once.
void resolveShot(benchmark::State& state) {
    std::string grid = "10 0 0 2 2 3 3 4 4 0 12";
    for (int row = 2; row <= 11; ++row)
        grid += row % 2 == 0 ? " / 0 0 2 2 3 3 4 4 0 0" : " / 3 4 4 0 0 2 2 3 3 4 4";
    grid += " / 3 3 1 1 1 1 1 4 4 0 / . . . . 2 3 2";
    MBubbleMng& board = Table::board();

    for (auto _ : state) {
        state.PauseTiming();
        Table::get().load(grid, Table::Judged::Yes);
        if (state.range(0) == 0)
            AnimationController::getInstance()->getAnimationBubbleNode()->removeFromParent();
        support::tick();
        MBubble* shot = MBubble::create(1);
        state.ResumeTiming();

        board.shootStartBubblesLogic();
        board.preAddBubbleWithGrid(shot, {3, 13});
        board.validateBubble();
    }
    state.counters["left"] = board.getSumOfBubbles() - MMap::kColumns;
}
BENCHMARK(resolveShot)->ArgName("effects")->Arg(0)->Arg(1)->Iterations(300)->Unit(benchmark::kMicrosecond);

} // namespace
