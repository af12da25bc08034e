/*
 * Lays out a combined bubble's blast as a list of timed stages, without touching the board.
 * planCombinedBlast() picks a recipe by id, and Plan appends the stages through chained calls,
 * turning relative rows into absolute ones. The order of those calls matters: the bubbles are
 * collected stage by stage, and the first stage to reach one keeps it.
 */
#include "Classes/Game/Bubble/Blast/BlastPlan.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Bubble/MMap.h"

namespace {

using enum BlastStage::Shape;

/// Between the stages of one wave.
constexpr float kBeat = 0.1f;

// Converts frames at 30 a second into seconds: frames(24) is 0.8.
constexpr float frames(int count) {
    return static_cast<float>(count) / 30;
}

/// Composes stages. Rows are given relative to the bubble's own.
class Plan {
public:
    explicit Plan(engine::Vec2 cell) : _column(static_cast<int>(cell.x)), _row(static_cast<int>(cell.y)) {}
    // Lets each case of the switch return its chained Plan& as a vector; the stages are copied out
    // before the local plan dies.
    operator std::vector<BlastStage>() const { return _stages; }

    // Only stages added here set isCore; the other builders leave it false.
    Plan& core(BlastStage::Shape shape, float time) {
        _stages.push_back({shape, {_column, _row}, time, time, true});
        return *this;
    }

    Plan& snakes(std::initializer_list<int> columnOffsets, float time, float effectTime) {
        for (const int offset : columnOffsets)
            _stages.push_back({Snake, {_column + offset, _row}, time, effectTime});
        return *this;
    }

    /// Lines that all start at once, while their effects follow one another.
    Plan& lines(std::initializer_list<int> rows, float time, float effectTime) {
        // With rows -1, 0, 1 and frames(25) for both times, the blasts all start from 0.83 s,
        // while the effects show at 0.83, 0.93 and 1.03 s.
        for (const int row : rows) {
            _stages.push_back({Flash, {_column, _row + row}, time, effectTime});
            effectTime += kBeat;
        }
        return *this;
    }

    Plan& twinFires(int row, float time) {
        return add(Fire, isOdd(row) ? 3 : 2, row, time).add(Fire, 8, row, time + kBeat);
    }
    Plan& twinBombs(int row, float time) {
        return add(Bomb, 9, row, time).add(Bomb, isOdd(row) ? 2 : 1, row, time + kBeat);
    }

    /// Snakes across the whole width, in every column or every other one.
    Plan& denseFence(int row, float time) { return snakeRow(row, 0, MMap::kColumns, 1, time); }
    Plan& fence(int row, float time) { return snakeRow(row, isOdd(row) ? 0 : 1, MMap::kColumns + 1, 2, time); }

    /// Lines spreading upwards and downwards from the bubble's row.
    Plan& sweeps(int reach, float time) {
        add(Flash, _column, 0, time);
        // A reach of 3 gives seven lines: the bubble's own row at time, then one pair per beat,
        // the last 0.3 s later.
        for (int distance = 1; distance <= reach; ++distance) {
            const float later = time + static_cast<float>(distance) * kBeat;
            add(Flash, _column, -distance, later).add(Flash, _column, distance, later);
        }
        return *this;
    }

private:
    // Takes a relative row but tests the absolute one, so the same recipe shifts its columns with
    // the row the bubble sits in.
    bool isOdd(int row) const { return MMap::IsNotBubbleOffsetForY(_row + row); }

    Plan& add(BlastStage::Shape shape, int column, int row, float time) {
        _stages.push_back({shape, {column, _row + row}, time, time});
        return *this;
    }

    // lastColumn is included, so denseFence() also places a snake in column kColumns, one past the
    // last that findRow() visits.
    Plan& snakeRow(int row, int firstColumn, int lastColumn, int spacing, float time) {
        for (int column = firstColumn; column <= lastColumn; column += spacing)
            add(Snake, column, row, time);
        return *this;
    }

    int _column;
    int _row;
    std::vector<BlastStage> _stages;
};

} // namespace

std::vector<BlastStage> planCombinedBlast(int id, engine::Vec2 cell) {
    Plan plan(cell);
    switch (id) {
    case BubbleId::ThreeFire: return plan.core(Fire, 0);
    case BubbleId::FireSnake: return plan.core(Fire, 0).snakes({0, -1, 1}, frames(25), frames(25));
    case BubbleId::FireFlash: return plan.core(Fire, 0).lines({-1, 0, 1}, frames(25), frames(25));
    case BubbleId::ThreeBombSnake: return plan.core(Bomb, 0).core(Snake, frames(24));
    case BubbleId::ThreeBombFlash: return plan.core(Bomb, 0).lines({-1, 0}, 0, frames(24));
    case BubbleId::FlashSnake: return plan.lines({-1, 0, 1}, 0, 0).snakes({-1, 0, 1}, frames(19), frames(25));
    case BubbleId::FireBombSnake: return plan.twinFires(0, 0).twinBombs(-2, frames(28)).denseFence(3, frames(55));
    case BubbleId::FireBombFlash: return plan.twinFires(0, 0).twinBombs(-2, frames(28)).sweeps(3, frames(55));
    case BubbleId::FireSnakeFlash: return plan.twinFires(0, 0).fence(3, frames(28)).sweeps(3, frames(78));
    case BubbleId::BombSnakeFlash: return plan.twinBombs(-2, 0).fence(3, frames(27)).sweeps(3, frames(77));
    case BubbleId::JokerDragon:
        // The fires start at 0 and 0.1 s in row -2, the bombs at 0.93 and 1.03 s in row -4, the
        // fence at 1.83 s in row +5, and the lines spread from 3.5 to 4.0 s.
        return plan.twinFires(-2, 0).twinBombs(-4, frames(28)).fence(5, frames(55)).sweeps(5, frames(105));
    default: return {};
    }
}
