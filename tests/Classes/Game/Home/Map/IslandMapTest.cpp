/*
 * Tests the island variant of the level map, in which MapLayer carries buttons and labels and
 * MapLayer2 the scenery behind them. The fixture opens the usual map, empties the home layer and
 * builds this pair in its place. Wins are written straight into the player data, after which a
 * test calls the island's own steps in order: refresh the current button, prepare, then play the
 * sequence that ends in the next level's dialog. Levels are counted from 0, while labels and
 * dialogs show one more.
 */
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/Map/Island/MapLayer.h"
#include "Classes/Game/Home/Map/Island/MapLayer2.h"
#include "Classes/Game/Home/Map/Island/MapSceneryLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/VqPlantformController.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace support;

namespace {

class IslandMap : public MenuGame {
protected:
    // The scenery must be attached and set as content before the island scrolls to the level, and
    // its start offset is adjusted last, for the place then reached.
    void showAt(int lastLevel) {
        MHomeLayer* home = goToMapAt(lastLevel);
        home->removeAllChildren();
        island = MapLayer::Layer();
        scenery = MapLayer2::Layer();
        // The order of -1 draws the scenery behind the island's own nodes.
        island->addChild(scenery, -1);
        island->setContent(scenery);
        home->addChild(island);
        island->toLevelLocation(lastLevel, false, 0);
        scenery->adjustStartMapOffset();
    }

    // Stores a result without playing. The island shows nothing of it until a test calls its
    // update methods.
    void win(int level, int stars) {
        MPlayerLevel* record = MPlayerLevel::create();
        record->setStars(stars);
        MPlayerData::getInstance()->savePlayerData(level, record);
        GameModelController::getInstance()->saveStar(stars);
    }

    /// The number on the label that stands at the level's place.
    std::string numberAt(int level) const {
        const Vec2 place = island->convertToWorldSpace(island->getTempBtnForLevel(level));
        // Buttons and labels share this slot number, each with its own base, so level and tag are
        // linked only through it.
        const int slot = island->getMapBtnTag(level);
        const Node* button = island->getCurrentBatchNode(level)->getChildByTag(30000 + slot);
        const auto* label = dynamic_cast<Label*>(island->getCurrentLableNode(level)->getChildByTag(40000 + slot));
        // A label counts only if it stands within 10 of the place worked out for the level. A cell
        // that was not moved along would give "none".
        const bool isThere = button && label && label->getWorldPosition().distance(place) < 10;
        return isThere ? label->getString() : "none";
    }

    static MLevelLayer* dialog() { return MapLevelController::getInstance()->getMLevelLayer(); }
    // Tells whether a child with one of these tags is in the UI scene. Asked at the end of a
    // sequence, it shows that nothing was left behind to block the screen.
    static bool isLocked() {
        return std::ranges::any_of(std::array{1314, 6169, 6665, 8888},
                                   [](int tag) { return screen::uiScene()->getChildByTag(tag) != nullptr; });
    }

    MapLayer* island = nullptr;
    MapLayer2* scenery = nullptr;
};

TEST_F(IslandMap, KeepsItsNumberingWhileItsTwoCellsTakeTurns) {
    showAt(133);
    for (const int direction : {MapLayer2::kDown, MapLayer2::kUp}) {
        for (int step = 0; step <= 133; ++step) {
            // The first pass walks down from 133 to 0 and the second back up, so both cells change
            // places in either direction.
            const int level = direction == MapLayer2::kUp ? step : 133 - step;
            island->toLevelLocation(level, false, 0);
            // The scenery learns the direction only after the island has moved to the level.
            scenery->updateMap(direction);
            ASSERT_EQ(numberAt(level), std::to_string(level + 1));
        }
    }
    tap(island->convertToWorldSpace(island->getTempBtnForLevel(134)));
    EXPECT_FALSE(dialog()) << "locked";
    // The loop has ended at 133 again, so level 132 is near and its button can be hit.
    tap(island->convertToWorldSpace(island->getTempBtnForLevel(132)));
    EXPECT_EQ(textOf(dialog(), "lbLevel"), "133");
}

TEST_F(IslandMap, ShowsThreeEmptyStarsAndNoNumberPastTheLastLevel) {
    showAt(3);
    const auto shown = [](const Node* group) { return std::ranges::count_if(group->getChildren(), &Node::isVisible); };
    const Node* buttons = island->getCurrentBatchNode(kLevels);
    const Node* labels = island->getCurrentLableNode(kLevels);
    const auto before = std::pair(shown(buttons), shown(labels));
    // The last level is kLevels - 1, so this index is one too far. Only the three empty stars may
    // appear, and no label with them.
    island->setIslandData(kLevels);
    EXPECT_EQ(std::pair(shown(buttons) - 3, shown(labels)), before);
}

TEST_F(IslandMap, LeadsFromAWinToTheNextLevel) {
    showAt(19);
    win(19, 3);
    island->updateCurBtn();
    island->beforeShowLevel();
    island->showLevelState();
    runFor(2);
    // Level 20 is the first of a new ten, so its dialog comes later than this.
    EXPECT_FALSE(dialog()) << "a new ten waits for the cloud";
    ASSERT_TRUE(runUntil(dialog));
    EXPECT_EQ(textOf(dialog(), "lbLevel"), "21");
    EXPECT_FALSE(isLocked());
}

TEST_F(IslandMap, ShowsOnlyStarsThatAreNew) {
    showAt(4);
    win(4, 3);
    MPlayerData::getInstance()->setGainStars(2);
    // The record holds 3 stars, 2 of them new, so the show runs from 1 to 3. With none new it
    // returns 0.
    EXPECT_GT(island->showStarBtn(), 0);
    EXPECT_EQ(timelineOf(find("LevelStarShow")), "1-3");
    MPlayerData::getInstance()->setGainStars(0);
    EXPECT_EQ(island->showStarBtn(), 0);
}

TEST_F(IslandMap, TellsTheSpiderStoryAndThenBurnsAWebForALife) {
    // Set before the map is built, so that the whole sequence runs in this variant.
    VqPlantformController::getInstance()->setHertPowerType(6);
    showAt(9);
    MPlayerData::getInstance()->setLife(5);
    win(9, 1);
    island->playCurLevelEffect();
    PromptBoxController* prompts = PromptBoxController::getController();
    ASSERT_TRUE(runUntil([&] { return prompts->isHeartAdsTest2(); }));
    // The sequence costs two lives in all: one is gone when the prompt opens, the other by the
    // time the level dialog appears.
    EXPECT_EQ(MPlayerData::getInstance()->getLife(), 4);
    EXPECT_FALSE(isLocked());

    prompts->closeHeartAdsTest2Finish();
    // Takes the sequence on from where the prompt stopped it.
    island->heartType6handle();
    ASSERT_TRUE(runUntil(dialog));
    EXPECT_EQ(MPlayerData::getInstance()->getLife(), 3);
    EXPECT_FALSE(isLocked());
}

TEST_F(IslandMap, StaysEmptyWithoutPlaces) {
    // Put in place before the island loads its scene. Each step must then run through without
    // places and leave no lock.
    putBareScene("MapLayer");
    showAt(3);
    win(3, 1);
    island->updateCurBtn();
    island->beforeShowLevel();
    island->showLevelState();
    runFor(1);
    EXPECT_FALSE(isLocked());
}

// Four cells serve all rows in turn: row 9 leaves 1 when divided by 4 and gets the second cell,
// row 10 the third.
TEST_F(IslandMap, RepeatsTheSceneryCellsDownATable) {
    goToMapAt(0);
    MapSceneryLayer* layer = MapSceneryLayer::LoadWithCellNum(4, "MapScenery");
    CustomTableView* table = CustomTableView::createWithSBX(layer, {640, 1136}, layer);
    // Scrolls 10 into row 9, at 600 for each row.
    table->setContentOffset({0, -600 * 9 - 10});
    EXPECT_EQ(table->cellAtIndex(9), layer->getSbxVarByName("sbxMapItem2"));
    EXPECT_EQ(table->cellAtIndex(10), layer->getSbxVarByName("sbxMapItem3"));
}

} // namespace
