/*
 * In the spawn phase of a turn, puts one new bubble into a free cell near the creator. The turn
 * handler checks that the creator is in view and low enough, then a cell and an id are drawn and
 * passed through the screen recorder, which either stores the draw or replaces it with a recorded
 * one. The cell travels as a grid index, so that the recorder can keep it as a plain int, and
 * becomes a grid point again when the bubble is added.
 */
#include "Classes/Game/Bubble/Spawn/MCreateBubble.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Spawn/FreeCells.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/Record/ScreenRecordController.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.item = "ball_117Item",
                           .idle = "normal",
                           .burst = {"NormalEffect117", "117"},
                           .burstTime = 13.0f / 30,
                           .vanish = Vanish::Hide,
                           .preloadSounds = {"sound_ball_117.mp3"}};
constexpr int kReach = 5;
constexpr Vec2 kMouthOffset{3, 33};

struct Offspring {
    int index;
    int id;
};

// The sign of a recorded index is tested before the map is read with it. If the record does not
// fit, playback goes on with the fresh draw.
Offspring throughRecorder(Offspring drawn) {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    if (recorder->isRecording()) {
        recorder->setCreateBubbleIdx(drawn.index);
        recorder->setCreateBubbleId(drawn.id);
    } else if (recorder->isPlayingBack()) {
        const Offspring recorded{recorder->getCreateBubbleIdx(), recorder->getCreateBubbleId()};
        // A record that has run out, or belongs to another board, names a cell that is not free.
        if (recorded.index >= 0 && !MBubbleMng::getInstance()->getBubbleMap().at(recorded.index))
            return recorded;
    }
    return drawn;
}

} // namespace

bool MCreateBubble::init() {
    return initWithKind(BubbleId::Creator, kKind);
}

void MCreateBubble::takeTurn(TurnPhase phase) {
    if (phase == TurnPhase::Spawn && hasScrolledIn() && isNearBottom())
        createNewBubble();
}

void MCreateBubble::createNewBubble() {
    // Without a free cell the turn ends before the animation, the draw and the recorder, so
    // nothing is recorded for it.
    const std::vector<BubbleNode> cells = findFreeCells(this, kReach, false);
    if (cells.empty())
        return;
    playItemAnim("shoot");
    const Offspring offspring =
        throughRecorder({MMap::Grid2Index(chance::oneOf(cells).getPoint()),
                         GameCenterController::getInstance()->getBubbleLoader()->getBubbleIDForShooter()});
    // The last argument is the creator's mouth: for a creator at (100, 200) it is (103, 233).
    if (MBubble* bubble = MBubble::create(offspring.id))
        MBubbleMng::getInstance()->addBubbleInGrid(bubble, MMap::Index2Grid(offspring.index),
                                                   getPosition() + kMouthOffset);
}

void MCreateBubble::onItemUsed(int itemType) {
    MBubble::onItemUsed(itemType);
    if (itemType == power::kCreatorGuard)
        setPowerState();
}
