/*
 * Checks how SBXReader treats the older .sbxi layer files, where they differ from scenes read by
 * KIVReader. The fixture swaps in the older node library, and showLayer stores the text, reads it
 * and puts the root on the stage, so that time and taps reach it. The tests then run the clock and
 * look at recorded calls, frames, opacity and sounds.
 */
#include "engine/audio/Audio.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/NotificationCenter.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/draw/Sprite.h"
#include "nimbrel/nodes/EXControlButton.h"
#include "nimbrel/sbx/SBXReader.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/RecordingOwner.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace nimbrel;
using namespace support;
using testing::ElementsAre;

namespace {

struct OlderLayerFile : testing::Test, SceneFiles {
    // The library must be replaced before a scene is read, and Ad registered on the new one; the
    // tests cast the root to RecordingOwner and rely on that.
    OlderLayerFile() {
        library = SBXReader::newDefaultNodeLoaderLibrary();
        library->registerNodeLoader<LoaderOf<RecordingOwner>>("Ad");
    }

    void showLayer(std::string_view xml) {
        // Stored with the ending but asked for without it, so the reader has to add .sbxi itself.
        addScene("banner.sbxi", xml);
        SBXReader reader(library);
        root = reader.readNodeGraphFromFile("banner");
        ASSERT_TRUE(root);
        EXPECT_EQ(reader.getAnimationManager()->getSBXFileName(), "banner.sbxi");
        stage->addChild(root);
    }
};

TEST_F(OlderLayerFile, HasItsOwnNodeKindsAndSubFilesAndDoesNotCascade) {
    addFrame("a.png");
    SpriteFrame* b = addFrame("b.png");
    addScene("cell.sbxi", "<Node/>");
    showLayer(R"(<scene> <timeline name="t" autoplay="true"/> <Layer class="Ad" opacity="0">
        <KIVNodeButton class="EXControlButton" name="get" at="100 100" size="50 50" scaleRatio="0.8" onClick="onGet"/>
        <ProgressTimer class="SBXProgressTimer" name="bar"> <property name="progressFrame" type="SpriteFrame" value="a"/>
            <track in="t" property="progressFrame" type="SpriteFrame" keys="0: a; 0.1: b"/> </ProgressTimer>
        <ParticleSystemQuad name="dust" frame="a"/> <KIVFile name="cell" file="cell"/>
    </Layer> </scene>)");
    auto& ad = dynamic_cast<RecordingOwner&>(*root);
    // Reading the calls also clears them, so what was recorded while loading does not mix with the
    // tap below.
    ad.heard();
    tap(&get<EXControlButton>("get"));
    // Long enough to pass the bar's key at 0.1 and the end of the timeline.
    runFor(0.2f);

    EXPECT_THAT(ad.heard(), ElementsAre("onGet 32", "end t"));
    EXPECT_EQ(get<ProgressTimer>("bar").getSprite()->getSpriteFrame(), b);
    EXPECT_EQ(get<ParticleSystem>("dust").getPositionType(), ParticleSystem::PositionType::Grouped);
    EXPECT_EQ(KIVAnimationManager::fromNode(&get("cell"))->getKIVFileName(), "cell");
    // The layer around it has opacity 0, so a full 255 here shows that opacity is not handed down.
    EXPECT_EQ(get("cell").getDisplayedOpacity(), 255);
}

TEST_F(OlderLayerFile, AViewThatIsItsOwnPlayersDelegateStillDies) {
    showLayer(R"(<Layer class="Ad"/>)");
    // The view now holds a player that refers back to the view; if that reference kept it alive,
    // the view would outlast its removal.
    player().setDelegate(&dynamic_cast<RecordingOwner&>(*root));
    root->removeFromParent();
    tick();
    EXPECT_FALSE(root);
}

TEST_F(OlderLayerFile, SoundsGoStraightToTheAudioEngine) {
    std::vector<Audio::Voice> voices;
    int notified = 0;
    Audio::getInstance()->setPlayListener([&](const Audio::Voice& voice) { voices.push_back(voice); });
    NotificationCenter::getInstance()->addObserver(stage, "SBX_PLAY_SOUND",
                                                   [&](const Notification& note) { notified = note.value.asInt(); });
    // Both settings come before showLayer because the timeline starts by itself. The prefix goes
    // straight before the name, so pop.mp3 is asked for as ads/pop.mp3.
    EngineConfig::setSbxEfxPrefix("ads/");
    EngineConfig::setPushNotificationWhenSBXSoundPlayed(true);
    showLayer(
        R"(<scene> <timeline name="t" autoplay="true"> <sound at="0.1" file="pop.mp3"/> </timeline> <Node/> </scene>)");
    runFor(0.2f);
    ASSERT_EQ(voices.size(), 1u);
    EXPECT_EQ(voices[0].file, "ads/pop.mp3");
    // The notification carries the id of the voice that was started, which ties it to this very
    // sound.
    EXPECT_EQ(notified, voices[0].id);
}

} // namespace
