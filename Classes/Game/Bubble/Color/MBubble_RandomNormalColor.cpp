/*
 * Gives a bubble a random colour at creation and passes that colour through the screen recorder,
 * so that a playback shows the recorded one.
 */
#include "Classes/Game/Bubble/Color/MBubble_RandomNormalColor.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Record/ScreenRecordController.h"

using namespace engine;

namespace {

int throughRecorder(int color) {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    if (recorder->isPlayingBack())
        return recorder->getRandomNormalColorId();
    if (recorder->isRecording())
        recorder->setRandomNormalColorId(color);
    return color;
}

} // namespace

bool MBubble_RandomNormalColor::init() {
    // The argument is evaluated first, so a colour is drawn even in playback, where the recorded
    // one replaces it.
    return initWithID(throughRecorder(getRandomIDForBubble()), BubbleMode::Sprite);
}

int MBubble_RandomNormalColor::getRandomIDForBubble() {
    return chance::oneOf(MBubLoader::getRandomBubbleInScreen());
}
