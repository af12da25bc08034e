#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/BuddyLayer.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/audio/Audio.h"
#include "engine/text/Label.h"
#include "nimbrel/host/KivAudio.h"
#include "tests/support/Classes/TextBoard.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

using engine::Vec2;
using support::runFor;

namespace {

class Effects : public support::TextBoard {
protected:
    static int shown() {
        return effects().getAnimationNode()->getChildrenCount() +
               effects().getAnimationBubbleNode()->getChildrenCount();
    }
    /// Scores come late, and a creator's look lies among the effects.
    static bool showsAnEffect() {
        const auto isEffect = [](const engine::Node* each) {
            return !each->findDescendant("font1") && each->getName() != "CreateBubbleItem";
        };
        return std::ranges::any_of(effects().getAnimationNode()->getChildren(), isEffect) ||
               std::ranges::any_of(effects().getAnimationBubbleNode()->getChildren(), isEffect);
    }
    static AnimationController& effects() { return *AnimationController::getInstance(); }
};

TEST_F(Effects, EveryOneShowsAndThenRemovesItself) {
    load("129");
    constexpr Vec2 from{100, 700};
    constexpr Vec2 to{300, 200};
    const std::pair<const char*, std::function<void()>> all[]{
        {"board", [=] { effects().playBubbleAnimation("NormalEffect0", "0", from); }},
        {"screen", [=] { effects().playScreenAnimation("NormalEffect0", "0", from); }},
        {"bog", [=] { effects().playAnimationBog2(from, to, 0.5f, 1); }},
        {"spikes", [=] { effects().playAnimationStab(from, to, 0.5f, 1); }},
        {"steps", [=] { effects().playAnimationStep(from, to, 1, "fly_add3"); }},
        {"laser", [=] { effects().playAnimationLaser(from, to, 0.3f, 0.5f); }},
        {"time poison", [=] { effects().playAnimationTimePosion(from, to); }},
        {"artist", [=] { effects().playAnimatiionArtistBubble(from, to); }},
        {"colour", [=] { effects().playAnimationColorBubble("NormalEffect1000", "1", from, 1015); }},
        {"gold", [=] { effects().playAnimationGold(from); }},
        {"star", [=] { effects().playScreenAnimationStarBubble(to, 1); }},
        {"flung bog", [=] { effects().playAnimationBogBezier(at(0, 1), false); }},
    };
    for (const auto& [name, play] : all) {
        play();
        EXPECT_GT(shown(), 0) << name;
        ASSERT_TRUE(support::runUntil([] { return shown() == 0; }, 5)) << name;
    }
    EXPECT_EQ(effects().playBubbleAnimation("NormalEffect0", "no such timeline", from), nullptr);
    EXPECT_EQ(shown(), 0);
}

TEST_F(Effects, OneOnTheScreenLaysItsTracksOutForTheScreensSize) {
    putScene("Centred", R"(<scene><timeline name="open" length="1"/><Layer class="Centred" size="10 10">
                           <Node name="mark" at="50% 50%" at.open="0: 50% 50%; 1: 50% 50%"/></Layer></scene>)");
    load("0");
    CreateBubbleItem* effect = effects().playScreenAnimation("Centred", "open", {});
    runFor(0.5f);
    EXPECT_LT(effect->findDescendant("mark")->getPosition().distance(stage::size().center()), 1);
}

TEST_F(Effects, EveryKindHasAllThatItShowsWhenItBurstsOrFalls) {
    load("0");
    const support::LogCapture log;
    for (int id = 0; id < std::ssize(BubbleId::kPlaces); ++id) {
        // The chain pieces have one picture for all their colours.
        MBubble* bubble =
            !MBubble::isChainBubble2(id) || BubbleId::colorOf(id) == 0 ? MBubLoader::matchBubble(id) : nullptr;
        if (!bubble)
            continue;
        board().putBubbleInGrid(bubble, {5, 5}, false);
        bubble->cache();
        bubble->explodeEffect();
        bubble->dropExplodeEffect();
        board().deleteBubbleWithLayer({5, 5});
        ASSERT_EQ(log.lines(), std::vector<std::string>{}) << BubbleId::kindOf(id)->name << ' ' << id;
        effects().getAnimationNode()->removeAllChildren();
        effects().getAnimationBubbleNode()->removeAllChildren();
    }
    // The waves of the combined blasts come later.
    runFor(7);
    EXPECT_EQ(log.lines(), std::vector<std::string>{});
    effects().playBubbleAnimation("NormalEffect0", "no such timeline", {});
    EXPECT_EQ(log.countOf("no such timeline"), 1);
}

/// Hears the code and the scenes.
class Ear : public kivprotocol::KivAudioImpl {
public:
    void playAudio(const std::string&) override { ++sounds; }
    int sounds = 0;
};

TEST_F(Effects, EveryKindThatShowsMoreThanItsColourIsHeard) {
    using namespace BubbleId;
    const auto ear = std::make_shared<Ear>();
    kivprotocol::KivAudio::getInstance()->setAudioImpl(ear);
    engine::Audio::getInstance()->setPlayListener([&](const auto&) { ++ear->sounds; });
    load("0");
    for (const Kind& kind : kKinds) {
        MBubble* bubble = MBubLoader::matchBubble(kind.firstId);
        // Colours are heard by the chain, and a freed buddy sings by itself.
        const bool isColor = bubble && !bubble->isSpecial() && !(kind.traits & (TakesShots | GivesShots));
        if (!bubble || isColor || kind.traits & HoldsBuddy)
            continue;
        board().putBubbleInGrid(bubble, {5, 5}, false);
        ear->sounds = 0;
        bubble->explode(0);
        runFor(0.1f);
        EXPECT_TRUE(ear->sounds > 0 || !showsAnEffect()) << kind.name;
        // The dragon's waves, above all.
        settle();
        board().deleteBubbleWithLayer({5, 5});
        effects().getAnimationNode()->removeAllChildren();
        effects().getAnimationBubbleNode()->removeAllChildren();
    }
    engine::Audio::getInstance()->setPlayListener({});
    kivprotocol::KivAudio::getInstance()->setAudioImpl(std::make_shared<kivprotocol::KivAudioImpl>());
}

TEST_F(Effects, AScoreCountsAtOnceAndShowsAfterItsDelay) {
    load("0");
    game().addScore({100, -100}, 56, BubbleId::Rainbow, 0.3f);
    EXPECT_EQ(game().getGameScore(), 56);
    auto& popUp = dynamic_cast<CreateBubbleItem&>(*effects().getAnimationBubbleNode()->getChildren().at(0));
    EXPECT_EQ(popUp.getByName<engine::Label>("font1")->getString(), "56");
    runFor(0.28f);
    EXPECT_FALSE(popUp.isVisible());
    runFor(0.06f);
    EXPECT_TRUE(popUp.isVisible());
}

TEST_F(Effects, ScoresOnTheScreenKeepOffItsEdgesAndEachOther) {
    load("0");
    for (const float x : {0.f, 0.f, 320.f, 320.f, 325.f, 330.f, 639.f})
        game().addScreenScore({x, 350}, 280, 1, 0);
    runFor(0.3f);
    std::vector<engine::Rect> numbers;
    for (const auto& popUp : effects().getAnimationNode()->getChildren()) {
        const engine::Node* label = popUp->findDescendant("font1");
        const engine::Size size = label->getContentSize();
        const Vec2 middle = label->getWorldPosition();
        EXPECT_EQ(popUp->getPositionY(), 350);
        EXPECT_THAT(middle.x, testing::AllOf(testing::Ge(size.width / 2), testing::Le(640 - size.width / 2)));
        const engine::Rect digits(middle.x - size.width / 2, middle.y - 10, size.width, 20);
        EXPECT_TRUE(std::ranges::none_of(numbers, [&](const engine::Rect& other) { return other.intersects(digits); }));
        numbers.push_back(digits);
    }
    EXPECT_EQ(numbers.size(), 7u);
}

TEST_F(Effects, EachFreedBuddyFliesOnceAndARainbowLeavesNothingBehind) {
    load("11 115 113 / *110");
    land();
    EXPECT_EQ(stage::buddyLayer()->getChildrenCount(), 2);
    runFor(6);
    EXPECT_EQ(stage::buddyLayer()->getChildrenCount(), 0);
    EXPECT_EQ(stage::gameLayer()->getBombEffectLayer()->getChildrenCount(), 0);
}

TEST_F(Effects, NoRuleWaitsForASceneFileThatCannotBeRead) {
    for (const char* file : {"ball_129Item", "ball_119Item", "ball_110Item", "ball_138Item", "BuddyItem", "BlueBlue",
                             "NormalEffect110_particle", "NormalEffect110_1", "NormalEffect110_change"})
        putScene(file, "<Node/>");
    load("129 0 . 119 . . . . 138 . 128");
    for (int shot = 0; shot < 3; ++shot)
        shoot(1, {0, 2});
    shoot(110, {1, 2});
    shoot(2, {3, 2});
    shoot(3, {7, 2});
    shoot(4, {9, 2});
    expectBoard(". . . . . . . . 3 . x0.1 / . . . . . . . 3 . x0");
}

} // namespace
