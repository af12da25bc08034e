/*
 * Checks how an aim line is traced and where its shot lands, on boards of bare ids with no game
 * running, and how wall bubbles bend a line. Board keeps the cells, the height and an optional
 * turn, and gives them to PathTracer as an AimField. A test traces a path first and then asks for
 * its landing cell, which is looked up on the board as it is at that moment. Small boards pin down
 * single rules, and random ones check what must hold for every aim.
 */
#include "Classes/Game/GameUI/Shooter/PathTracer.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Bubble/MMap.h"
#include "Classes/Game/Bubble/Obstacle/WallReflection.h"
#include "engine/base/Random.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr Vec2 kOrigin{320, 230};
constexpr int kLevelWall = BubbleId::LevelWall;

/// A board of bare ids under a ceiling whose middle lies at `top`.
class Board {
public:
    explicit Board(float top = 1000) : _scroll(top + MMap::TileSize.height / 2) {
        // Row 0 is filled from wall to wall with occupants flagged false, whereas put flags them
        // true.
        for (int column = 0; column < MMap::kColumns; ++column)
            _cells[column] = {BubbleId::Neutral, false};
    }

    void put(Vec2 cell, int id) { _cells[MMap::Grid2Index(cell)] = {id, true}; }
    bool holds(Vec2 cell) const { return _cells.contains(MMap::Grid2Index(cell)); }
    // The pivot is kept as a point on the screen. A turn of 0 degrees moves nothing but still
    // makes the board a turned one, which sets passesInvalid.
    void turn(Vec2 pivotCell, float degrees) { _turn = {screenOf(pivotCell), degrees}; }

    /// Where the middle of the cell is seen.
    Vec2 screenOf(Vec2 cell) const {
        const Vec2 unturned = MMap::Grid2Location(cell) + Vec2(0, _scroll);
        // Turns the offset from the pivot, clockwise for positive degrees. At 90 degrees a cell
        // that was 58 to the right of the pivot is seen 58 below it.
        return _turn ? _turn->first + (unturned - _turn->first).rotated(-toRadians(_turn->second)) : unturned;
    }

    // The callback reads the cells through this board, so the board has to outlive the tracer.
    PathTracer tracer() const {
        return PathTracer({.origin = kOrigin,
                           .bounds = {.left = 29, .right = 609, .bottom = 230, .top = std::trunc(_scroll - 25)},
                           .scroll = _scroll,
                           .pivot = _turn ? _turn->first : Vec2(),
                           .angle = _turn ? _turn->second : 0,
                           .passesInvalid = _turn.has_value(),
                           .occupantAt = [this](const Vec2& cell) -> std::optional<AimField::Occupant> {
                               const auto found = _cells.find(MMap::Grid2Index(cell));
                               return found == _cells.end() ? std::nullopt : std::optional(found->second);
                           }});
    }

private:
    float _scroll;
    std::optional<std::pair<Vec2, float>> _turn;
    std::map<int, AimField::Occupant> _cells;
};

MATCHER_P(IsNear, point, "") {
    return arg.distance(point) < 0.5f;
}

Board randomBoard(Random& chance, bool turned) {
    const int rows = chance.between(1, 12);
    // Deeper boards hang higher: the ceiling is at 580 or more for one row and at 1130 or more for
    // twelve, which leaves room above the launcher.
    Board board(chance.range(530 + rows * 50, 1150));
    const int density = chance.between(10, 90);
    for (int index = MMap::kColumns; index < (rows + 1) * MMap::kColumns; ++index) {
        const Vec2 cell = MMap::Index2Grid(index);
        // Even rows have no cell in column 10, so they hold ten bubbles and odd rows eleven.
        if (chance.below(100) >= density || (cell.x == 10 && index / MMap::kColumns % 2 == 0))
            continue;
        constexpr std::array kOthers = {131, 136, 141, 142, 154, 156, 157, 159};
        board.put(cell, chance.below(6) == 0 ? kOthers[chance.below(kOthers.size())] : chance.below(7));
    }
    if (turned)
        board.turn({5, (rows + 1) / 2}, chance.range(-360, 360));
    return board;
}

} // namespace

TEST(PathTracer, ReflectsOffBothWallsAndRestsUnderTheCeiling) {
    const Board board(1500);
    // Slope 1 climbs as far as it goes sideways. From (320, 230) it is 289 to the right wall, so
    // the bounce is at 519; crossing the 580 to the left wall lifts it to 1099. The fourth point
    // is the rest under the ceiling.
    const AimPath path = board.tracer().trace(1);
    ASSERT_EQ(path.points.size(), 4u);
    EXPECT_THAT(path.points[1], IsNear(Vec2(609, 519)));
    EXPECT_THAT(path.points[2], IsNear(Vec2(29, 1099)));
    EXPECT_EQ(board.tracer().landingCell(path), Vec2(6, 1));
}

TEST(PathTracer, AimsStraightUp) {
    Board board;
    board.put({5, 5}, 3);
    // The target has the same x as the origin, so there is no finite slope to work with.
    const AimPath path = board.tracer().traceTo({320, 600});
    EXPECT_EQ(path.points.size(), 2u);
    EXPECT_EQ(path.struckCell, Vec2(5, 5));
}

TEST(PathTracer, GivesUpAfterTwentySearches) {
    // Each crossing of 580 climbs only 116, so the ceiling is far out of reach when the searches
    // run out. The 21 points are the start and one for each search.
    const AimPath path = Board(20000).tracer().trace(0.2f);
    EXPECT_EQ(path.points.size(), 21u);
    EXPECT_TRUE(path.lastSegment);
}

TEST(PathTracer, PassesAirAndMayLandInIt) {
    Board board;
    board.put({5, 1}, BubbleId::Air);
    board.put({5, 7}, BubbleId::CoinBuddy);
    const AimPath path = board.tracer().traceTo({320, 600});
    // The cells are listed in the order of flight, from the lower one up. The coin buddy is passed
    // like air.
    EXPECT_THAT(path.airCells, ElementsAre(Vec2(5, 7), Vec2(5, 1)));
    EXPECT_EQ(board.tracer().landingCell(path), Vec2(5, 1));
}

TEST(PathTracer, AWallBubbleSendsTheShotBackToTheLaunchLine) {
    Board board;
    for (int column = 0; column < MMap::kColumns; ++column)
        board.put({column, 9}, kLevelWall);
    const AimPath path = board.tracer().trace(4);
    EXPECT_THAT(path.wallCells, ElementsAre(Vec2(6, 9)));
    EXPECT_EQ(path.points.back().y, 230);
    // The shot is turned downwards but keeps moving to the right.
    EXPECT_GT(path.points.back().x, path.points[1].x);
    EXPECT_FALSE(path.lastSegment);
}

TEST(PathTracer, SwingsTheBoardTheWayTheShotPushesIt) {
    Board board;
    for (int column = 2; column <= 8; ++column)
        board.put({column, 5}, 0);
    // Zero degrees leaves the cells where they are but lets the board swing.
    board.turn({5, 5}, 0);
    const auto swingAt = [&](int column) { return board.tracer().traceTo(board.screenOf({column, 5})).swing; };
    EXPECT_NEAR(swingAt(5), 0, 0.01);
    // A hit left of the pivot pushes that side up, which is clockwise and positive. The same hit
    // on the right gives the opposite swing, and one through the pivot gives none.
    EXPECT_NEAR(swingAt(3), 12.6, 0.1) << "clockwise";
    EXPECT_NEAR(swingAt(7), -12.6, 0.1);
}

TEST(PathTracer, ASecondShotForTheSameCellTakesTheOneBeside) {
    Board board;
    board.put({5, 5}, 0);
    const AimPath path = board.tracer().traceTo({330, 750});
    ASSERT_EQ(board.tracer().landingCell(path), Vec2(5, 6));
    board.put({5, 6}, 0);
    // The path is the one traced before (5, 6) was filled. Only the choice of cell is made again,
    // so the line need not be traced anew for a taken cell.
    EXPECT_EQ(board.tracer().landingCell(path), Vec2(4, 6));
}

TEST(PathTracer, EveryAimLandsInAFreeCellWhereItsLineEndsAndNextToWhatItStruck) {
    Random chance(7);
    int struck = 0;
    const int boards = support::longRun(100, 2000);
    for (int round = 0; round < boards; ++round) {
        const bool turned = round % 2 == 1;
        const Board board = randomBoard(chance, turned);
        const PathTracer tracer = board.tracer();
        for (int aim = 0; aim < 50; ++aim) {
            // The angle is measured from straight up, while trace wants rise over run: 45 degrees
            // gives 1 and 80 degrees about 0.18.
            const AimPath path = tracer.trace(1 / std::tan(toRadians(chance.range(-80, 80))));
            const std::optional<Vec2> cell = tracer.landingCell(path);
            SCOPED_TRACE(testing::Message() << "board " << round << ", aim " << aim);
            ASSERT_LE(path.points.size(), 21u);
            if (!cell) {
                ASSERT_TRUE(turned) << "only a turned board can be missed";
                continue;
            }
            ASSERT_TRUE(tracer.isFree(*cell));
            // A shot that rests beside a turned board is drawn in to its edge; any other lies within its tile.
            if (!turned || tracer.cellAt(path.points.back()).y > 0) {
                const float reach = turned && cell->x == 0 ? 63.2 : 39;
                ASSERT_LE(board.screenOf(*cell).distance(path.points.back()), reach);
            }
            if (path.struckCell) {
                ++struck;
                ASSERT_TRUE(board.holds(*path.struckCell));
                ASSERT_LE(board.screenOf(*cell).distance(board.screenOf(*path.struckCell)), 58.1);
            }
        }
    }
    // On average more than 25 of the 50 aims at each board must strike a bubble, or the checks
    // above would have tested too little.
    EXPECT_GT(struck, boards * 25);
}

TEST(WallReflection, LeavesByTheRunAndTheSideOfEntry) {
    constexpr AimBounds bounds{.left = 29, .right = 609, .bottom = 200, .top = 900};
    struct Case {
        int id, side;
        float slope, newSlope;
        Vec2 end;
    };
    // The end is where the line from (100, 300) with the new slope meets the bounds. In the first
    // case slope -1 runs 71 to the left wall and so climbs to 371. The side picks the direction:
    // 141 gives the same slope from side 4, but leaves downwards to (200, 200).
    for (const Case& bend : std::initializer_list<Case>{
             {141, 2, 1, -1, {29, 371}},
             {142, 3, -1, 1, {609, 809}},
             {143, 0, -2, 2, {400, 900}},
             {141, 4, 1, -1, {200, 200}},
             {141, 5, -1, 1, {29, 229}},
             {154, 4, 2, -2, {150, 200}},
             {155, 5, 1, 3.732f, {260.8f, 900}},
             {156, 0, 1, -3.732f, {29, 565}},
             {156, 2, -1, -0.268f, {29, 319}},
             {157, 1, 1, 0.268f, {609, 436.4f}},
             {158, 4, -1, 3.732f, {73.2f, 200}},
             {159, 5, -2, 2, {50, 200}},
         }) {
        SCOPED_TRACE(testing::Message() << bend.id << " from side " << bend.side);
        Vec2 end;
        float slope = bend.slope;
        ASSERT_TRUE(reflectOffWall(bend.id, bend.side, bounds, {100, 300}, end, slope));
        EXPECT_NEAR(slope, bend.newSlope, 0.001);
        EXPECT_THAT(end, IsNear(bend.end));
    }

    for (const auto& [id, side] : {std::pair{141, 6}, {141, -1}, {144, 0}}) {
        // The outputs start with values of their own, so that a refusal which still writes to them
        // is noticed. Sides run from 0 to 5.
        Vec2 end(1, 2);
        float slope = 3;
        EXPECT_FALSE(reflectOffWall(id, side, bounds, {100, 300}, end, slope));
        EXPECT_EQ(end, Vec2(1, 2));
        EXPECT_EQ(slope, 3);
    }
}
