/*
 * Checks multiplier, score and drop combo for combos within and beyond the tables of
 * GameModelController.
 */
#include "Classes/Game/Model/GameModelController.h"

#include <gtest/gtest.h>

TEST(GameModel, TheComboTablesGoOnBeyondTheirEnds) {
    struct Case {
        int combo, multiple, score, dropCombo;
    };
    GameModelController* game = GameModelController::getInstance();
    // After combo 12 each further one adds 2000 to the score: 17 gives 2200 + 5 * 2000 = 12200.
    for (const Case& c :
         {Case{0, 1, 0, 0}, Case{1, 1, 0, 0}, Case{3, 2, 150, 2}, Case{11, 5, 2200, 10}, Case{12, 5, 2200, 11},
          Case{13, 5, 4200, 12}, Case{17, 7, 12200, 16}, Case{18, 7, 14200, 17}}) {
        game->setCombo(c.combo);
        EXPECT_EQ(game->getComboMultiple(), c.multiple) << c.combo;
        EXPECT_EQ(game->getComboScore(), c.score) << c.combo;
        EXPECT_EQ(game->getDropCombo(), c.dropCombo) << c.combo;
    }
}
