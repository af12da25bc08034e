/*
 * Adds two bubbles to the board as this one goes off. forceExplode puts the same charge time
 * before the explosion and before the adding. Each new bubble then gets a random column, an id
 * from the loader's choice for the shooter, and the cell that getDestPos finds. Once the game is
 * won nothing is added.
 */
#include "Classes/Game/Bubble/Spawn/MBubble_AddBubble2.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Model/GameModelController.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.preloadSounds = {"Current.mp3"}};
constexpr float kChargeTime = 22.0f / 30;
constexpr int kNewBubbles = 2;
constexpr int kRowInEmptyColumn = 4;

} // namespace

bool MBubble_AddBubble2::init(int id) {
    return initWithKind(id, kKind);
}

float MBubble_AddBubble2::forceExplode(float time) {
    // The charge is about 0.73, so a call with time 0.5 puts both the adding and the explosion at
    // about 1.23.
    after(time + kChargeTime, addRandomTwoBubbles);
    return MBubble::forceExplode(time + kChargeTime);
}

void MBubble_AddBubble2::addRandomTwoBubbles() {
    if (GameModelController::getInstance()->isGameWin())
        return;
    // The last column does not fit on the screen in even rows.
    for (int count = 0; count < kNewBubbles; ++count)
        createBubbleAndShoot(chance::below(MMap::kColumns - 1));
}

void MBubble_AddBubble2::createBubbleAndShoot(int column) {
    if (MBubble* bubble =
            MBubble::create(GameCenterController::getInstance()->getBubbleLoader()->getBubbleIDForShooter()))
        MBubbleMng::getInstance()->addBubbleInGrid2(bubble, getDestPos(column));
}

Vec2 MBubble_AddBubble2::getDestPos(int column) {
    const MBubbleMng* board = MBubbleMng::getInstance();
    // Going up from the lowest row, the first bubble met is the column's lowest: if it is in row
    // 6, the new one goes to row 7. Row 0 isn't searched, so a column with nothing below it counts
    // as empty.
    for (int row = board->getLowestRow(); row >= 1; --row) {
        if (board->getBubbleWithGrid({column, row}))
            return {column, row + 1};
    }
    return {column, kRowInEmptyColumn};
}
