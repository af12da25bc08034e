#include "Classes/Game/Bubble/Spawn/MBubble_AddBubble2.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/GameModelController.h"

using namespace engine;

namespace {

constexpr BubbleKind Kind{.preloadSounds = {"Current.mp3"}};
constexpr float ChargeTime = 22.0f / 30;
constexpr int NewBubbles = 2;
constexpr int RowInEmptyColumn = 4;

} // namespace

bool MBubble_AddBubble2::init(int id) {
    return initWithKind(id, Kind);
}

float MBubble_AddBubble2::forceExplode(float time) {
    after(time + ChargeTime, addRandomTwoBubbles);
    return MBubble::forceExplode(time + ChargeTime);
}

void MBubble_AddBubble2::addRandomTwoBubbles() {
    if (GameModelController::getInstance()->isGameWin())
        return;
    for (int count = 0; count < NewBubbles; ++count) {
        // The last column does not fit on the screen in even rows.
        const Vec2 cell = getDestPos(chance::below(MMap::Columns - 1));
        if (MBubble* bubble =
                MBubble::create(GameCenterController::getInstance()->getBubbleLoader()->getBubbleIDForShooter()))
            MBubbleMng::getInstance()->addBubbleInGrid2(bubble, cell);
    }
}

Vec2 MBubble_AddBubble2::getDestPos(int column) {
    const MBubbleMng* board = MBubbleMng::getInstance();
    for (int row = board->getLowestRow(); row >= 1; --row) {
        if (board->getBubbleWithGrid({column, row}))
            return {column, row + 1};
    }
    return {column, RowInEmptyColumn};
}
