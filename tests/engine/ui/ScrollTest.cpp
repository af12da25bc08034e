/*
 * Checks how a scroll view limits and flings its offset, and how a table creates, reuses and loses
 * its cells. The fixture is data source and delegate at once: cellCount and onCellAsked steer what
 * the table is told, while cellsMade, touched and lastHeard record what it did. A swipe is a drag,
 * an optional rest, the release and three seconds to settle, so offsets are read after the motion.
 */
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Scene.h"
#include "engine/ui/TableView.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace support;

namespace {

struct Scrolling : testing::Test, TableViewDataSource, TableViewDelegate {
    Scene* scene = freshStage();
    int cellCount = 100;
    std::function<void(TableView*)> onCellAsked;
    int cellsMade = 0;
    int touched = -1;
    Vec2 lastHeard;

    ~Scrolling() override { scene->removeAllChildren(); }

    int numberOfCellsInTableView(TableView*) override { return cellCount; }
    Size cellSizeForTable(TableView*) override { return {640, 100}; }
    TableViewCell* tableCellAtIndex(TableView* table, int) override {
        // The hook is taken out before it runs, because it may call reloadData and so cause cells
        // to be asked for again; left in place it could call itself over and over.
        if (const auto mischief = std::exchange(onCellAsked, nullptr))
            mischief(table);
        TableViewCell* spare = table->dequeueCell();
        cellsMade += !spare;
        return spare ? spare : TableViewCell::create();
    }
    void tableCellTouched(TableView*, TableViewCell* cell) override { touched = cell->getIdx(); }
    void scrollViewDidScroll(ScrollView* view) override { lastHeard = view->getContentOffset(); }

    ScrollView* map() {
        ScrollView* view = ScrollView::create({640, 1136});
        view->setContentSize({640, 5000});
        view->setDirection(ScrollView::Direction::Vertical);
        view->setMapMinOffset(0);
        view->setMapMaxOffset(100);
        view->setDelegate(this);
        scene->addChild(view);
        return view;
    }
    static void swipe(Vec2 from, Vec2 to, float restSeconds = 0) {
        drag(from, to);
        runFor(restSeconds);
        EventDispatcher::getInstance()->touchEnded(to);
        runFor(3);
    }
};

TEST_F(Scrolling, OffsetsBeyondTheMapLimitsAreDroppedOrWithoutBouncingClamped) {
    ScrollView* view = map();
    // The lowest offset is 1136 - 5000 = -3864, and the map limit of 100 widens it to -3964. A
    // refused offset leaves the previous one standing, so the order of the pairs matters: -3965
    // keeps -3964, and 1 keeps 0.
    for (const auto& [asked, result] : {std::pair{-3964, -3964}, {-3965, -3964}, {0, 0}, {1, 0}}) {
        view->setContentOffset({0, asked});
        EXPECT_EQ(view->getContentOffset().y, result);
    }
    view->setBounceable(false);
    view->setContentOffset({0, -9999});
    EXPECT_EQ(view->getContentOffset().y, -3864);
}

TEST_F(Scrolling, AFlingGlidesOnARestingFingerDoesNotAndBothEndWithinBounds) {
    ScrollView* view = map();
    // Half a second of rest uses up the finger's speed, so the content moves by the 300 of the
    // drag and no further. The next swipe has no rest: it drags from -300 to -600 and glides on to
    // about -1250.
    swipe({300, 800}, {300, 500}, 0.5f);
    EXPECT_NEAR(view->getContentOffset().y, -300, 1);
    swipe({300, 800}, {300, 500});
    EXPECT_NEAR(view->getContentOffset().y, -1250, 50);
    for (int again = 0; again < 3; ++again)
        swipe({300, 1000}, {300, 200});
    EXPECT_EQ(view->getContentOffset(), Vec2(0, -3864));
    EXPECT_EQ(lastHeard, view->getContentOffset());
    for (int again = 0; again < 3; ++again)
        swipe({300, 200}, {300, 1000});
    EXPECT_EQ(view->getContentOffset(), Vec2()) << "right up to a limit that leaves no room to bounce";
}

TEST_F(Scrolling, AViewThatMissedTheEndOfATouchTakesTheNextOne) {
    ScrollView* view = map();
    drag({300, 800}, {300, 700});
    view->setTouchEnabled(false);
    // The view is disabled when this end comes, so it still holds the first touch. The next swipe
    // must be taken all the same and add its 300 to the 100 already dragged.
    EventDispatcher::getInstance()->touchEnded({300, 700});
    view->setTouchEnabled(true);
    swipe({300, 800}, {300, 500}, 0.5f);
    EXPECT_NEAR(view->getContentOffset().y, -400, 1);
}

TEST_F(Scrolling, ATableMayGetItsSourceLateAndLoseCellsWhileItAsksForThem) {
    auto* table = create<TableView>();
    table->setViewSize({640, 450});
    table->setDataSource(this);
    scene->addChild(table);
    ASSERT_NE(table->cellAtIndex(4), nullptr);

    // Shrinks the table to two cells and reloads it while it is waiting for the cell it asked for.
    // Two cells are 200 high, so at offset -200 both lie outside the view and no child may be left
    // over; back at zero both show.
    onCellAsked = [this](TableView* asking) {
        cellCount = 2;
        asking->reloadData();
    };
    table->setContentOffset({0, -200});
    EXPECT_EQ(table->getContainer()->getChildrenCount(), 0);
    table->setContentOffset({});
    EXPECT_EQ(table->getContainer()->getChildrenCount(), 2);
}

TEST_F(Scrolling, ATableReusesItsCellsAndTellsTapsFromDrags) {
    TableView* table = TableView::create(this, {640, 450});
    table->setVerticalFillOrder(TableView::VerticalFillOrder::TopDown);
    table->setDelegate(this);
    scene->addChild(table);
    tap(Vec2(300, 440));
    EXPECT_EQ(std::exchange(touched, -1), 0);

    // Each swipe moves the table by 400, or four cells, so after five of them cell 20 is at the
    // top, where cell 0 was.
    for (int again = 0; again < 5; ++again)
        swipe({300, 20}, {300, 420}, 0.5f);
    EXPECT_EQ(touched, -1);
    tap(Vec2(300, 400));
    EXPECT_EQ(touched, 20);
    // A view 450 high can touch six cells of 100 at once, for example from 75 to 525, so more than
    // six would mean that spare cells were not reused.
    EXPECT_LE(cellsMade, 6);
}

} // namespace
