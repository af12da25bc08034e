/*
 * Shakes bubbles loose round a landed shot instead of blasting them. validate() goes through the
 * inner ring first and then the neighbours of each inner bubble, and a random draw decides whether
 * each one drops. The draws are tied to the screen recorder, so their number and order must stay
 * the same for a recorded game to play back alike.
 */
#include "Classes/Game/Bubble/Blast/MEarthquakeBubble.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Tool/Sound.h"

namespace {

constexpr const char* kRumble = "_ba_earthquake.mp3";
constexpr PowerKind kKind{
    .look = {.item = "EarthquakeBubbleItem",
             .idle = "normal",
             .burst = {"NormalEffect112", "112"},
             .burstsOnLanding = false,
             .burstTime = 35.0f / 30,
             .preloadSounds = {kRumble, "nangua.mp3"}},
    .scoresAsItem = true,
};
constexpr float kInnerFallTime = 19.0f / 30;
constexpr float kOuterFallTime = kInnerFallTime + 0.05f;

// The draw is 0, 1 or 2, and only 0 leaves the bubble hanging. Recording stores the raw number,
// and playback decides by the stored one instead of the fresh draw.
bool drawWhetherItFalls() {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    // Drawn in playback too, so that the board's later draws are those of the recorded game.
    const int outcome = chance::below(3);
    if (recorder->isPlayingBack())
        return recorder->getEarthquakeNum() != 0;
    if (recorder->isRecording())
        recorder->setEarthquakeNum(outcome);
    return outcome != 0;
}

} // namespace

bool MEarthquakeBubble::init() {
    return initWithPower(BubbleId::Earthquake, kKind);
}

float MEarthquakeBubble::validate() {
    setShootComboState(BubbleComboState::Keep);
    setIsValid(true);
    setVisible(true);
    clearAllSelected();
    const BubbleList innerRing = getRelatedMBubbles(true, false);
    explode(0);

    BubbleList fallen;
    const auto shake = [&](MBubble* bubble, float time) {
        // Skips bubbles that have already dropped. One that held on can be drawn again when
        // another inner bubble leads to it.
        if (bubble == this || std::ranges::count(fallen, bubble) > 0)
            return;
        // The draw comes before the chain test, so a chain bubble uses one up although it cannot
        // fall. Swapping the two would shift all later draws.
        if (drawWhetherItFalls() && !isChainBubble(bubble->getID())) {
            bubble->drop(time);
            fallen.push_back(bubble);
        }
    };
    for (MBubble* inner : innerRing)
        shake(inner, kInnerFallTime);
    for (MBubble* inner : innerRing) {
        for (MBubble* outer : inner->getRelatedMBubbles(true, false))
            shake(outer, kOuterFallTime);
    }

    GameModelController* game = GameModelController::getInstance();
    // Adds two for each fallen bubble: five add 10.
    game->setDropNumStatistics(game->getDropNumStatistics() + 2.0f * fallen.size());
    Sound::Shared()->playSoundEffect(kRumble);
    removeRelatedBubbleSnow();
    playToxinBubbleAnim();
    return kInnerFallTime;
}
