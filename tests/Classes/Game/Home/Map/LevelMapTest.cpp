/*
 * Tests the usual level map, a table of cells that are used again and again as the player scrolls
 * through the levels. Each test opens the map at a given last level, then taps, scrolls or returns
 * from a level with some stars, and checks buttons, the marker and the level dialog. After a win
 * the screen is locked while the marker moves on and the next level is offered. Levels count from
 * 0, and what the player reads is one more.
 */
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/Map/MapItemCell.h"
#include "Classes/Game/Home/Map/MapItemLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/VqPlantformController.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/GorvanServerConfig.h"
#include "tests/support/Classes/MenuGame.h"

#include <set>

using namespace engine;
using namespace support;

namespace {

class LevelMap : public MenuGame {
protected:
    // Runs before any test body, so the plain scene is there when the map first loads.
    LevelMap() { putPlainMap(); }

    static MLevelLayer* dialog() { return MapLevelController::getInstance()->getMLevelLayer(); }
    // Turns a level's place on the map into the screen point that a tap needs.
    static Vec2 onScreen(int level) { return map()->convertToWorldSpace(map()->getOffsetByLevel(level)); }
    // Stays in the map's own coordinates, so it can be compared with getOffsetByLevel() however
    // far the map is scrolled.
    static Vec2 marker() { return map()->getChildByName("marker")->getPosition(); }
};

// A level that begins a cell gives that cell's number, and any other gives -1. The first cells
// differ in length, and at 50 the numbers start again at 0.
TEST_F(LevelMap, KnowsWhichLevelsOpenANewCell) {
    goToMapAt(0);
    const std::pair<int, int> cases[] = {{10, 1}, {22, 2}, {32, 3}, {40, 4}, {50, 0}, {80, 0}, {15, -1}, {79, -1}};
    for (const auto& [level, cell] : cases)
        EXPECT_EQ(map()->isUnLockMap(level), cell) << level;
    VqPlantformController::getInstance()->setUnLockMapAnimType(2);
    EXPECT_EQ(map()->isUnLockMap(10), 0);
}

TEST_F(LevelMap, ShowsEachLevelOfALaterPeriodWithItsOwnNumberAndLook) {
    goToMapAt(55);
    EXPECT_EQ(onScreen(55).y, 568);
    for (int level = 50; level < 62; ++level) {
        EXPECT_EQ(map()->getMapItemLabel(level)->getString(), std::to_string(level + 1));
        // Only levels before the current one show their number and the second look. Level 55
        // itself does not.
        EXPECT_EQ(map()->getMapItemLabel(level)->isVisible(), level < 55);
        EXPECT_EQ(timelineOf(map()->getMapItemLevel(level)), level < 55 ? "normal2" : "normal");
    }
}

TEST_F(LevelMap, OpensAnUnlockedLevelAndShakesALockedOne) {
    goToMapAt(3);
    tap(onScreen(7));
    EXPECT_EQ(timelineOf(map()->getMapItemLevel(7)), "change3");
    // A tap 40 above the button must miss it.
    tap(onScreen(2) + Vec2(0, 40));
    EXPECT_FALSE(dialog());
    tap(onScreen(2));
    EXPECT_EQ(textOf(dialog(), "lbLevel"), "3");
}

// Level 10 is the first of its cell. The tap has to get through to it although the cell below
// reaches over that place.
TEST_F(LevelMap, OpensALevelThatLiesWhereTheCellBelowOverlaps) {
    goToMapAt(10);
    tap(onScreen(10));
    EXPECT_EQ(textOf(dialog(), "lbLevel"), "11");
}

TEST_F(LevelMap, HidesNoButtonOfAnotherPeriodForTheCurrentLevel) {
    MHomeLayer* home = goToMapAt(45);
    MPlayerData::getInstance()->setLastEnterLevel(3);
    home->playMainLayerEnterAnim();
    EXPECT_TRUE(map()->getMapItemLevel(5)->isVisible());
}

TEST_F(LevelMap, ServesAllLevelsWithFourCellsAndShowsNonePastTheLast) {
    MHomeLayer* home = goToMapAt(kLevels);
    std::set<const Node*> cells;
    for (int level = 0; level < kLevels; level += 3) {
        // Only cells near the view carry levels, so the map must scroll there before a button is
        // asked for.
        home->toLevelLocation(level, false, 0);
        ASSERT_TRUE(map()->getMapItemLevel(level) && map()->getMapItemLevel(level)->isRunning()) << level;
        cells.insert(map()->getMapItemLevel(level)->getParent());
    }
    // All levels together were shown by just four different parents.
    EXPECT_EQ(cells.size(), 4u);
    EXPECT_TRUE(map()->getMapItemLevel(kLevels - 1)->isVisible());
    EXPECT_FALSE(map()->getMapItemLevel(kLevels)->isVisible());
    EXPECT_FALSE(map()->getMapItemLabel(kLevels)->isVisible());

    // A number far too high leads to the last level.
    home->editBoxTextChanged(nullptr, "99999999");
    home->editBoxReturn(nullptr);
    runFor(1.5f);
    EXPECT_NEAR(onScreen(kLevels - 1).y, 568, 0.1);
}

TEST_F(LevelMap, ScrollsIntoANewCellAfterAWinAndOffersItsFirstLevel) {
    goToMapAt(9);
    returnFromLevel(9, 2);
    const QCoreLayer* won = map()->getMapItemLevel(9);
    // Two stars light the second and leave the third dark.
    EXPECT_EQ(won->getSbxVarByName<Sprite>("star2")->getSpriteFrame()->getName(), "win_star_up.png");
    EXPECT_EQ(won->getSbxVarByName<Sprite>("star3")->getSpriteFrame()->getName(), "win_star_down.png");

    runFor(1);
    tap(onScreen(9));
    EXPECT_FALSE(dialog()) << "the screen is locked meanwhile";
    ASSERT_TRUE(runUntil(dialog));
    EXPECT_EQ(textOf(dialog(), "lbLevel"), "11");
    EXPECT_EQ(marker(), map()->getOffsetByLevel(10));
    // The new level has scrolled into view but lies below the height of 568 used for a centred
    // level.
    EXPECT_LT(onScreen(10).y, 568);
}

TEST_F(LevelMap, ZoomsBackAndGoesOnToTheNewLevelInTheZoomingVariant) {
    goToMapAt(3);
    MPlayerData::getInstance()->unLockLevel(5);
    // Called directly to start the zoom, which doubles the scale.
    map()->onCallFunc(map());
    runFor(1);
    EXPECT_EQ(map()->getScale(), 2);
    map()->playPassLevelAnimFinish2(100, 1, 0);
    // Long enough to zoom back to 1, settle at the height given by the 100 above and move the
    // marker from level 3 to 4.
    runFor(5);
    EXPECT_EQ(map()->getScale(), 1);
    EXPECT_EQ(map()->getPositionY(), -100);
    EXPECT_EQ(marker(), map()->getOffsetByLevel(4));
}

TEST_F(LevelMap, LeadsToTheStoreAtEveryTapWhileANewerVersionIsAnnounced) {
    goToMapAt(3);
    EXPECT_FALSE(find("sbxVersionUpdateCell")->isVisible());
    // The parameters are a JSON text inside a JSON string, hence the escaped quotes.
    GorvanServerConfig::getInstance()->updateJsonParameters(R"({"parameters": "{\"GV\": \"999999\"}"})");
    // Entering a level and coming back builds the map anew, now with the announcement known.
    enterLevel(2);
    TzSceneMng::getInstance()->openUIIslandScene();
    tick(2);
    for (const size_t taps : {1, 2}) {
        tap(find("sbxVersionUpdateCell")->getWorldPosition());
        runFor(1);
        // The calls add up, so the second tap must bring the count to 2.
        EXPECT_EQ(java.calls("showUpdateGameDialog").size(), taps);
    }
}

TEST_F(LevelMap, KeepsTheMarkerOnTheFinalLevelOnceThatIsWon) {
    goToMapAt(kLevels - 1);
    returnFromLevel(kLevels - 1, 3);
    ASSERT_TRUE(waitFor("SaveSignIn")) << "every hundredth level invites the player to sign in";
    runFor(0.5);
    tap(find("SaveSignIn")->findDescendant("btnClose"));
    runFor(3);
    EXPECT_FALSE(dialog()) << "no level follows";
    EXPECT_EQ(marker(), map()->getOffsetByLevel(kLevels - 1));
}

// The marker rests 10 above the level's place, and repeated losses must not move it further.
TEST_F(LevelMap, StaysAsItIsAfterLostLevels) {
    goToMapAt(4);
    for (int attempt = 0; attempt < 3; ++attempt) {
        returnFromLevel(4, 0);
        runFor(3);
        EXPECT_FALSE(dialog());
        EXPECT_EQ(marker(), map()->getOffsetByLevel(4) + Vec2(0, 10));
    }
}

TEST_F(LevelMap, IsNotLeftLockedByASecondReturnDuringThePassSequence) {
    goToMapAt(3);
    returnFromLevel(3, 1);
    // Still within the first sequence, so the second return cuts into it. A dialog at the end
    // shows that the lock was lifted all the same.
    runFor(0.7f);
    returnFromLevel(4, 1);
    runFor(5);
    tap(onScreen(4));
    EXPECT_TRUE(dialog());
}

} // namespace
