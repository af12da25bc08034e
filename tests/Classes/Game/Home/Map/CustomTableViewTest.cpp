/*
 * Exercises a scrolling table that keeps cells only for the rows in view and reuses those that
 * leave it. The fixture is both data source and delegate: the table asks it for counts, sizes and
 * cells, and reports taps back to it. Tests set the counts first, call build(), then scroll by
 * content offset and read the indices of the cells in the container. A negative offset of 1010
 * shows the content from 1010 to 1260.
 */
#include "Classes/Game/Home/Map/CustomTableView.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Row : CustomTableViewCell {
    // Keeps the level number the table passes in, so a test can tell that the cell was refreshed
    // for its new row.
    void refreshUi(int first) override { firstLevel = first; }

    int firstLevel = -1;
};

/// Rows 100 apart that reach 20 into the next, in a view 250 high.
class Table : public testing::Test, public CustomTableViewDataSource, public CustomTableViewDelegate {
protected:
    // Row 0 lies at the bottom at offset zero. Changes to withheld must come before this if they
    // are to affect the first filling.
    void build() {
        table = CustomTableView::create(this, {200, 250});
        table->setDelegate(this);
        freshStage()->addChild(table);
        table->setContentOffset({0, 0});
        tick(2);
    }

    std::vector<int> placed() const {
        std::vector<int> indices;
        for (Node* child : table->getContainer()->getChildren())
            indices.push_back(dynamic_cast<Row*>(child)->getIdx());
        // Children stand in the order they were added or drawn, not by row.
        std::ranges::sort(indices);
        return indices;
    }

    int numberOfCellsInTableView(CustomTableView*) override { return rows; }
    int numberOfUnlockCellsInTableView(CustomTableView*) override { return unlocked; }
    Size tableCellSizeForIndex(CustomTableView*, int) override { return {200, 100}; }
    // Taller than the spacing of 100, so row i covers 100 * i to 100 * i + 120.
    Size tableCellContentSizeForIndex(CustomTableView*, int) override { return {200, 120}; }
    int tableCellLevelNumForIndex(CustomTableView*, int index) override { return 10 * index; }
    // Takes a free cell before making one, so made counts only the cells that reuse could not
    // supply.
    CustomTableViewCell* tableCellAtIndex(CustomTableView* view, int index) override {
        if (index == withheld)
            return nullptr;
        CustomTableViewCell* free = view->dequeueCell();
        return free ? free : (++made, autoreleased<Row>());
    }
    void tableCellTouchedHandle(CustomTableView*, CustomTableViewCell* cell, Touch*) override {
        taps.push_back(cell->getIdx());
    }

    RefPtr<CustomTableView> table;
    std::vector<int> taps;
    int rows = 50;
    int unlocked = 0;
    int withheld = -1;
    int made = 0;
};

// At 100 and 120 rows 0 and 1 both match, and at 121 only row 1. Below the content the answer is
// row 0, and past the top of the last row, 4900 + 120, it is -1.
TEST_F(Table, FindsTheLowerOrHigherOfTwoOverlappingCells) {
    build();
    const struct {
        float y;
        int lower;
        int higher;
    } cases[] = {{-30, 0, 0}, {50, 0, 0}, {100, 0, 1}, {120, 0, 1}, {121, 1, 1}, {5020, 49, 49}, {5021, -1, -1}};
    for (const auto& [y, lower, higher] : cases) {
        EXPECT_EQ(table->_indexFromOffset({0, y}, true), lower) << y;
        EXPECT_EQ(table->_indexFromOffset({0, y}, false), higher) << y;
    }
    // An index past the end is held to the row count: 50 rows of 100.
    EXPECT_EQ(table->_offsetFromIndex(99'999'999).y, 5000);
}

TEST_F(Table, PlacesOnlyTheCellsInViewAndReusesThem) {
    build();
    EXPECT_THAT(placed(), ElementsAre(0, 1, 2));
    table->setContentOffset({0, -1010});
    // Row 9 reaches up to 1020 and so still shows at 1010.
    EXPECT_THAT(placed(), ElementsAre(9, 10, 11, 12));
    EXPECT_EQ(dynamic_cast<Row*>(table->cellAtIndex(11))->firstLevel, 110);
    // The lower row covers the overlap.
    EXPECT_TRUE(table->cellAtIndex(9)->isDrawnAbove(table->cellAtIndex(10)));
    EXPECT_EQ(made, 4);

    table->setContentOffset({0, -4750});
    EXPECT_THAT(placed(), ElementsAre(47, 48, 49));
    // The cell is matched by the remainder of its last index: 9 divided by 4 leaves 1, not 3.
    EXPECT_EQ(table->dequeueCellByID(3, 4), nullptr) << "only the cell last at 9 is free";
    EXPECT_EQ(table->dequeueCellByID(1, 4)->getIdx(), 9);
}

TEST_F(Table, FillsARowThatCameBackEmptyAtTheNextScroll) {
    withheld = 1;
    build();
    EXPECT_THAT(placed(), ElementsAre(0, 2));
    withheld = -1;
    // Any scroll, even by 1, asks again for a row that got no cell.
    table->setContentOffset({0, -1});
    EXPECT_THAT(placed(), ElementsAre(0, 1, 2));
}

TEST_F(Table, ShiftsItsCellsForAnInsertionOrRemovalAndFillsFromEitherEnd) {
    build();
    const CustomTableViewCell* second = table->cellAtIndex(1);
    // The data source has to give the new count before the table is told of the insertion.
    ++rows;
    table->insertCellAtIndex(1);
    // The old rows 1 and 2 move up by one. Row 3 now starts at 300, outside the view, but stays
    // placed for the moment.
    EXPECT_THAT(placed(), ElementsAre(0, 1, 2, 3));
    EXPECT_EQ(second->getPositionY(), 200);
    --rows;
    table->removeCellAtIndex(1);
    EXPECT_EQ(table->cellAtIndex(1), second);

    table->setVerticalFillOrder(CustomTableView::VerticalFillOrder::TopDown);
    EXPECT_THAT(placed(), ElementsAre(47, 48, 49));
    // Filled from the top, the last row lies at the bottom of the content.
    EXPECT_EQ(table->cellAtIndex(49)->getPositionY(), 0);
}

TEST_F(Table, EndsShortlyAfterTheUnlockedCells) {
    build();
    table->_customUpdateContentSize();
    EXPECT_EQ(table->getContentSize(), Size(0, 500));
    unlocked = 3;
    table->_customUpdateContentSize();
    // Three unlocked rows reach 320, and 500 is added beyond them.
    EXPECT_EQ(table->getContentSize(), Size(200, 820));

    rows = 0;
    table->reloadData();
    EXPECT_THAT(placed(), IsEmpty());
    EXPECT_EQ(table->getContentSize(), Size());
}

TEST_F(Table, TellsATapFromADragAndFromCatchingAFling) {
    build();
    tap({50, 110});
    // Rows 0 and 1 overlap at 110, and the lower one gets the tap.
    EXPECT_THAT(taps, ElementsAre(0));

    drag({50, 240}, {50, 20}, 4);
    // Letting go right after the quick drag leaves the table moving. The next tap only stops it,
    // and the one after that counts again.
    EventDispatcher::getInstance()->touchEnded({50, 20});
    tick(3);
    tap({50, 50});
    EXPECT_THAT(taps, ElementsAre(0));

    tick(3);
    tap({50, 50});
    EXPECT_EQ(taps.size(), 2u);
}

} // namespace
