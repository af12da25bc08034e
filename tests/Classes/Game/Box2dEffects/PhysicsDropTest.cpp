/*
 * Drops bubbles through the physics layer and checks where they end and what they score. The
 * fixture loads small scenes of pegs and drums, plays a level and registers itself with the
 * effects controller as listener. For each bubble that dies it notes how many are still falling,
 * then passes the call on to the game layer, so that the score is counted as in play.
 */
#include "Classes/Game/Box2dEffects/Box2dEffectsController.h"
#include "Classes/Game/Box2dEffects/MGameDropLayer.h"
#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/QCoreLayer.h"
#include "tests/support/Classes/PlayedLevel.h"

using namespace engine;
using namespace support;

namespace {

class PhysicsDrop : public PlayedLevel, Box2dEffectsListener {
protected:
    /// Two flat pegs on screen, the sixth and the seventh, and the drop line below them.
    void SetUp() override {
        putScene("Drum", R"(<scene> <timeline name="2" length="30"/> <Layer class="QCoreLayer"/> </scene>)");
        putScene("BarrelLayer", R"(<Layer class="BarrelLayer">
            <Node name="b2boxLayerEffect"/> <Node name="dropLayer"/> <Node name="dropLine" at="0 40"/>
            <let pegs="-50 -40 -30 -20 -10 200 420 650 660 670"/>
            <Node for="i in 1..10" name="b2ball_{i}" at="{pegs[i - 1]} 300" size="20 10"/>
            <KIVFile for="i in 1..5" name="sbxDrum{i}" file="Drum"/>
        </Layer>)");
        play("10 1 2");
        layer = effects.createGameDropLayer("");
        stage::scene()->addChild(layer);
        effects.setBox2dEffectsListener(this);
    }
    // The controller is a shared instance that outlives the fixture, so it must not keep a pointer
    // to it.
    ~PhysicsDrop() override { effects.setBox2dEffectsListener(nullptr); }

    MBubble* bubbleAt(Vec2 position) {
        MBubble* bubble = MBubble::create(0);
        bubble->toOtherLayer(layer->getDropLayer());
        bubble->setPosition(position);
        return bubble;
    }

    bool drumPlays(int number) const {
        return screen::isPlaying(layer->getSbxVarByName<QCoreLayer>("sbxDrum" + std::to_string(number)), "2");
    }

    Box2dEffectsController& effects = *Box2dEffectsController::getInstance();
    MGameDropLayer* layer = nullptr;
    std::vector<int> stillFalling;

private:
    void box2dBubbleDieCallback(const Vec2& position, int score, int falling, Box2dBubble* bubble) override {
        stillFalling.push_back(falling);
        stage::gameLayer()->box2dBubbleDieCallback(position, score, falling, bubble);
    }
};

} // namespace

TEST_F(PhysicsDrop, EveryBubbleEndsInADrumAndScores) {
    effects.addDropBubble(bubbleAt({320, 700}));
    effects.addDropBubble(bubbleAt({320, 700}));
    effects.addShootBubble(bubbleAt({200, 500}));
    // A null bubble must bring no callback: only the other three count down, from two still
    // falling to none.
    effects.addDropBubble(nullptr);
    ASSERT_TRUE(runUntil([this] { return stillFalling.size() == 3; }));
    EXPECT_EQ(stillFalling, (std::vector{2, 1, 0}));
    EXPECT_EQ(game()->getScore(), 300);
    EXPECT_EQ(layer->getDropLayer()->getChildrenCount(), 0);
}

TEST_F(PhysicsDrop, ABubbleAtRestOnAnOddPegIsPushedOffToTheLeft) {
    // The bubble starts exactly above the centre of the seventh peg, at x 420, where it could lie
    // balanced for good; drum 3 rather than 4 shows the side it was pushed to.
    layer->addBubble(bubbleAt({420, 340}));
    ASSERT_TRUE(runUntil([this] { return !stillFalling.empty(); }));
    EXPECT_TRUE(drumPlays(3));
    EXPECT_FALSE(drumPlays(4));
}
