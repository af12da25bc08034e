/*
 * Taps and drags across loaded buttons and compares what the owner hears and which sounds play.
 * The owner's heard() returns only what arrived since it was last read, so each expectation covers
 * just the touches before it.
 */
#include "engine/input/EventDispatcher.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/RecordingAudio.h"
#include "tests/support/nimbrel/RecordingOwner.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;

namespace {

struct Touching : testing::Test, SceneFiles {
    RefPtr<RecordingOwner> owner = create<RecordingOwner>();
};

TEST_F(Touching, ABlockingLayerShieldsWhatIsBelowOnlyWhileItShows) {
    show(R"(<Node> <ControlButton name="below" at="100 100" size="80 80" onClick="owner:onBelow"/>
        <Node name="dialog"> <BlockTouchLayer isTouchEnabled="false"/> <ControlButton name="above" at="300 100" size="80 80" onClick="owner:onAbove"/> </Node>
    </Node>)",
         owner);
    // The layer must swallow this tap although its file says isTouchEnabled="false"; only "above"
    // is heard.
    tap(&get("below"));
    tap(&get("above"));
    EXPECT_THAT(owner->heard(), ElementsAre("onAbove 32"));
    get("dialog").setVisible(false);
    tap(&get("below"));
    EXPECT_THAT(owner->heard(), ElementsAre("onBelow 32"));
}

TEST_F(Touching, ANodeButtonSoundsAndGivesUpBeyondItsTravelLimit) {
    const auto audio = RecordingAudio::install();
    // Listens for drag exit, up inside and up outside.
    show(R"(<KIVNodeButton at="200 200" size="200 200" onClick="owner:on 112" touchMoveCancel="true"
        touchMoveCancelDistance="30" wiseOnTouchDown="ui down" wiseOnTouchUpInside="ui up pitch=2"/>)",
         owner);
    // The button is 200 wide, so the finger stays on it and only the limit can cancel. A travel of
    // exactly 30 still clicks (32); 30.5 brings drag exit (16), then up outside (64), and no up
    // sound.
    const auto pressAndTravel = [](float distance) {
        drag({200, 200}, {200 + distance, 200}, 1);
        EventDispatcher::getInstance()->touchEnded({200 + distance, 200});
    };
    pressAndTravel(30);
    EXPECT_THAT(owner->heard(), ElementsAre("on 32"));
    pressAndTravel(30.5f);
    EXPECT_THAT(owner->heard(), ElementsAre("on 16", "on 64"));
    EXPECT_THAT(audio->played, ElementsAre("ui down", "ui up pitch=2/100", "ui down"));
}

} // namespace
