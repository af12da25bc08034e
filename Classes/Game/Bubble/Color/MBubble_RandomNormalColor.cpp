#include "Classes/Game/Bubble/Color/MBubble_RandomNormalColor.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Record/ScreenRecordController.h"

using namespace engine;

namespace {

int drawColor() {
    const int color = chance::oneOf(MBubLoader::getRandomBubbleInScreen());
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    if (recorder->isPlayingBack())
        return recorder->getRandomNormalColorId();
    if (recorder->isRecording())
        recorder->setRandomNormalColorId(color);
    return color;
}

} // namespace

bool MBubble_RandomNormalColor::init() {
    return initWithID(drawColor(), BubbleMode::Sprite);
}
