/*
 * Checks MMap's board geometry: conversions between cell index, grid position and location, steps
 * to neighbours, points that lie on no cell, and rotation. Conversions are run forth and back,
 * neighbours are checked by a second method and by distance, and a few fixed values pin the origin
 * and the offset of the rows.
 */
#include "Classes/Game/Bubble/MMap.h"

#include <gtest/gtest.h>

using engine::Vec2;

TEST(Geometry, EveryCellSurvivesTheWayThroughItsLocationAndIndex) {
    for (int index = 0; index < MMap::kColumns * MMap::kRows; ++index) {
        const Vec2 cell = MMap::Index2Grid(index);
        ASSERT_EQ(MMap::Grid2Index(cell), index);
        ASSERT_EQ(MMap::Location2Grid(MMap::Grid2Location(cell)), cell) << index;
    }
    // Rows lie 50 apart, and an odd row starts 29 further left than an even one.
    EXPECT_EQ(MMap::Grid2Location({0, 0}), Vec2(58.9f, -25));
    EXPECT_EQ(MMap::Grid2Location({0, 1}), Vec2(29.9f, -75));
}

TEST(Geometry, NeighboursTouchAndNeverWrapRoundTheBoard) {
    for (int index = 0; index < 4 * MMap::kColumns; ++index) {
        const auto neighbors = MMap::NeighborIndexes(index);
        for (int direction = 0; direction < MMapDirection::Count; ++direction) {
            const int neighbor = MMap::IndexWithDirection(index, MMapDirection::At(direction));
            // A missing neighbour may be any negative number in the array, so it is raised to -1
            // before the comparison.
            ASSERT_EQ(std::max(neighbors[direction], -1), neighbor) << index << " towards " << direction;
            if (neighbor < 0)
                continue;
            const Vec2 from = MMap::Grid2Location(MMap::Index2Grid(index));
            // A slanted step is 29 across and 50 down, about 57.8, hence the tolerance around 58.
            ASSERT_NEAR(from.distance(MMap::Grid2Location(MMap::Index2Grid(neighbor))), 58, 0.3);
        }
    }
    EXPECT_EQ(MMap::GridWithDirection({5, 1}, MMapDirection::TopLeft), Vec2(4, 0));
    EXPECT_EQ(MMap::GridWithDirection({5, 2}, MMapDirection::TopRight), Vec2(6, 1));
    EXPECT_EQ(MMap::IndexWithDirection(11, MMapDirection::TopRight), 0);
}

TEST(Geometry, PointsOutsideTheBoardHaveNoCell) {
    EXPECT_EQ(MMap::Location2Grid({-30, -75}), Vec2(0, 1)) << "less than a tile to the left still counts";
    for (const Vec2 point : {Vec2(-60, -75), Vec2(640, -75), Vec2(100, 10), Vec2(100, -50100), Vec2(NAN, NAN)})
        EXPECT_EQ(MMap::Location2Grid(point), MMap::kNoCell) << point.x << ", " << point.y;
    EXPECT_EQ(MMap::ScreenLocation2Grid2({100, 60}).y, -2);
    EXPECT_EQ(MMap::Grid2Index({11, 0}), -1);
    // A row above the board is not turned into -1: -1 * 11 + 3 gives -8, so a caller has to test
    // for a negative index.
    EXPECT_EQ(MMap::Grid2Index({3, -1}), -8);
}

TEST(Geometry, RotationIsClockwiseAndSoundLevelWithTheCentre) {
    const Vec2 center{320.3f, 700.7f};
    for (float distance = 0; distance < 300; distance += 0.7f) {
        const Vec2 turned = MMap::ScreenLocationRotation(center - Vec2{distance, 0}, center, 90);
        ASSERT_LT(turned.distance(center + Vec2{0, distance}), 0.01f) << distance;
    }
}
