/*
 * Runs the effects of the board through the AnimationController and judges them by what lies in
 * its two nodes, by the log and by the sounds played. A test loads a board from text, starts an
 * effect or lands a shot, lets time run, and then looks at the children of those nodes or at the
 * board. The second fixture builds on the first and puts a listener on both ways by which a sound
 * is started, so that it can count how often each file was heard. The nodes and the audio objects
 * are shared singletons, so what one round leaves in them has to be cleared before the next is
 * measured.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/BuddyLayer.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/audio/Audio.h"
#include "engine/base/Strings.h"
#include "engine/text/Label.h"
#include "nimbrel/host/KivAudio.h"
#include "tests/support/Classes/TextBoard.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

#include <ranges>

using engine::Vec2;
using support::runFor;

namespace {

// Reads the effects' two nodes. The helpers are static so that lambdas without a capture, as those
// handed to runUntil, can call them.
class Effects : public support::TextBoard {
protected:
    // Counts direct children of both nodes, whatever they are: a score's pop-up counts as much as
    // a blast. For a count without those, see showsAnEffect().
    static int shown() {
        return effects().getAnimationNode()->getChildrenCount() +
               effects().getAnimationBubbleNode()->getChildrenCount();
    }
    /// Scores come late, and a creator's look lies among the effects.
    static bool showsAnEffect() {
        // The label "font1" marks a score's pop-up, and the name "CreateBubbleItem" the look of a
        // creator. Neither proves that the kind under test has shown something itself.
        const auto isEffect = [](const engine::Node* each) {
            return !each->findDescendant("font1") && each->getName() != "CreateBubbleItem";
        };
        return std::ranges::any_of(effects().getAnimationNode()->getChildren(), isEffect) ||
               std::ranges::any_of(effects().getAnimationBubbleNode()->getChildren(), isEffect);
    }
    static AnimationController& effects() { return *AnimationController::getInstance(); }
};

// Plays the effects strictly one after another. The next starts when both nodes are empty again,
// so a count above 0 can come from no other effect than the one just played.
TEST_F(Effects, EveryOneShowsAndThenRemovesItself) {
    load("129");
    constexpr Vec2 from{100, 700};
    constexpr Vec2 to{300, 200};
    // The calls are stored and run later, one for each round of the loop. The flung bog therefore
    // looks up its bubble, the 129 in the first row of the text, at the moment it is played.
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
        // An ASSERT, because an effect that stays would make the check above pass for whichever
        // comes next.
        ASSERT_TRUE(support::runUntil([] { return shown() == 0; }, 5)) << name;
    }
    // An unknown timeline yields null, and the half-made effect must not stay in a node either.
    EXPECT_EQ(effects().playBubbleAnimation("NormalEffect0", "no such timeline", from), nullptr);
    EXPECT_EQ(shown(), 0);
}

// The scene is 10 by 10, so a mark at 50% would lie at (5, 5) if the tracks were laid out for the
// scene's own size. It has to lie at the middle of the stage instead.
TEST_F(Effects, OneOnTheScreenLaysItsTracksOutForTheScreensSize) {
    putScene("Centred", R"(<scene><timeline name="open" length="1"/><Layer class="Centred" size="10 10">
                           <Node name="mark" at="50% 50%" at.open="0: 50% 50%; 1: 50% 50%"/></Layer></scene>)");
    load("0");
    CreateBubbleItem* effect = effects().playScreenAnimation("Centred", "open", {});
    // Halfway through the timeline of length 1, so the position comes from the track "at.open" and
    // not just from the plain attribute "at".
    runFor(0.5f);
    EXPECT_LT(effect->findDescendant("mark")->getPosition().distance(stage::size().center()), 1);
}

// Missing pictures, scenes or timelines show up as lines in the log, so the test bursts and drops
// one bubble of each id that can be made and expects the log to stay empty.
TEST_F(Effects, EveryKindHasAllThatItShowsWhenItBurstsOrFalls) {
    load("0");
    // Made after load(), so that it collects what the bubbles cause and not what loading the board
    // writes.
    const support::LogCapture log;
    for (int id = 0; id < std::ssize(BubbleId::kPlaces); ++id) {
        // The chain pieces have one picture for all their colours.
        MBubble* bubble =
            !MBubble::isChainBubble2(id) || BubbleId::colorOf(id) == 0 ? MBubLoader::matchBubble(id) : nullptr;
        // Null stands both for the chain pieces passed over above and for ids from which
        // matchBubble makes nothing.
        if (!bubble)
            continue;
        board().putBubbleInGrid(bubble, {5, 5}, false);
        bubble->cache();
        // Both ends are played on the same bubble while it is still on the board. It is deleted
        // after them, which frees {5, 5} for the next id.
        bubble->explodeEffect();
        bubble->dropExplodeEffect();
        board().deleteBubbleWithLayer({5, 5});
        // The log is not emptied between rounds, so the test stops at the first line and names the
        // id that wrote it. Going on would blame the ids after it too.
        ASSERT_EQ(log.lines(), std::vector<std::string>{}) << BubbleId::kindOf(id)->name << ' ' << id;
        effects().getAnimationNode()->removeAllChildren();
        effects().getAnimationBubbleNode()->removeAllChildren();
    }
    // The waves of the combined blasts come later.
    runFor(7);
    EXPECT_EQ(log.lines(), std::vector<std::string>{});
    // The counter-check: a timeline that does not exist must leave exactly one line. Without it, a
    // capture that hears nothing would let the whole test pass.
    effects().playBubbleAnimation("NormalEffect0", "no such timeline", {});
    EXPECT_EQ(log.countOf("no such timeline"), 1);
}

/// Hears the code and the scenes, but neither a landing nor a level's greeting.
class Ear : public kivprotocol::KivAudioImpl {
public:
    void playAudio(const std::string& name) override {
        // The first is looked for anywhere in the name, so its variants are left out as well. The
        // second has to be the whole name.
        if (name.find("_fantan") == name.npos && name != "tanchu")
            ++sounds[name];
    }
    // The highest count of a single file, not the sum: two files heard once give 1, one file heard
    // twice gives 2. The test for an empty map is needed because std::ranges::max must not be
    // given an empty range.
    int loudest() const { return sounds.empty() ? 0 : std::ranges::max(std::views::values(sounds)); }

    std::map<std::string, int> sounds;
};

// Adds the ear to the fixture. Its tests clear the tally themselves before the step that they
// measure.
class HeardEffects : public Effects {
protected:
    // Sounds asked of KivAudio and voices started by the engine end in the same tally. The ear
    // already exists here, since members are initialised before the constructor's body runs.
    HeardEffects() {
        kivprotocol::KivAudio::getInstance()->setAudioImpl(ear);
        engine::Audio::getInstance()->setPlayListener([this](const auto& voice) { ear->playAudio(voice.file); });
    }
    // The listener holds this fixture's address, so it has to go before the fixture does. The
    // plain implementation is put back so that the next test does not play into this ear.
    ~HeardEffects() override {
        engine::Audio::getInstance()->setPlayListener({});
        kivprotocol::KivAudio::getInstance()->setAudioImpl(std::make_shared<kivprotocol::KivAudioImpl>());
    }

    /// The board with nothing but that kind to hear.
    MBubble* hang(const BubbleId::Kind& kind) {
        // Puts the first id of the kind in column 4 of the text's second row, which is at(4, 2).
        // Loading may itself show or sound something, so nodes and tally are emptied before the
        // bubble is handed out.
        load(engine::format("100 . . . 100 . . . . . 11 / . . . . %d", kind.firstId));
        effects().getAnimationNode()->removeAllChildren();
        effects().getAnimationBubbleNode()->removeAllChildren();
        ear->sounds.clear();
        return at(4, 2);
    }

    const std::shared_ptr<Ear> ear = std::make_shared<Ear>();
};

// Shoots up to three times at each kind that can be made. A hit that changes nothing may be
// silent; one that takes the shot in or changes the kind has to be heard.
TEST_F(HeardEffects, WhateverAShotDoesToAKindIsHeard) {
    load("0");
    for (const BubbleId::Kind& kind : BubbleId::kKinds) {
        if (!MBubLoader::matchBubble(kind.firstId))
            continue;
        hang(kind);
        // A large kind also covers cells below its own, so the shot at it goes one row lower, to
        // row 4 instead of row 3.
        const Vec2 beside{4, kind.traits & BubbleId::IsLarge ? 4 : 3};
        // Stops early when the cell is empty, because there is nothing left to hit.
        for (int hit = 1; hit <= 3 && at(4, 2); ++hit) {
            // Kinds are compared, not ids: a bubble that takes another id of the same kind does
            // not count as changed.
            const auto* before = BubbleId::kindOf(at(4, 2)->getID());
            ear->sounds.clear();
            land(7, beside);
            runFor(1.2f);
            const bool isSwallowed = !board().getBubbleWithGrid(beside);
            const bool hasChanged = !at(4, 2) || BubbleId::kindOf(at(4, 2)->getID()) != before;
            EXPECT_TRUE(ear->loudest() > 0 || !(isSwallowed || hasChanged)) << kind.name << ", hit " << hit;
            // A shot that still hangs there would occupy the cell that the next hit needs.
            board().deleteBubbleWithLayer(beside);
        }
    }
}

// Sets the bubble off directly, without a shot, so no sound of a shot or a chain mixes in.
TEST_F(HeardEffects, AKindThatABlastSetsOffIsHeardOnce) {
    using namespace BubbleId;
    load("0");
    for (const Kind& kind : kKinds) {
        // This bubble is made to ask for its properties. The one that explodes is built anew by
        // hang().
        const MBubble* bubble = MBubLoader::matchBubble(kind.firstId);
        // Colours are heard by the chain, and a freed buddy sings by itself.
        const bool isColor = bubble && !bubble->isSpecial() && !(kind.traits & (TakesShots | GivesShots));
        if (!bubble || isColor || kind.traits & HoldsBuddy)
            continue;
        hang(kind)->explode(0);
        runFor(0.1f);
        // Exactly one means that something was heard and no file twice; several files heard once
        // each would pass. Where no effect shows, the sound is not judged.
        EXPECT_TRUE(ear->loudest() == 1 || !showsAnEffect()) << kind.name;
    }
}

// Points are added in the call itself, while the pop-up exists from the start but stays hidden for
// the delay of 0.3. It is looked at after 0.28 and again after 0.34.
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

// Seven scores at one height, with doubled places and places at both edges, have to be moved
// sideways until they are readable.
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
        // Just x may be shifted to make room; the height stays as given.
        EXPECT_EQ(popUp->getPositionY(), 350);
        // The screen is 640 wide. A label 60 wide may thus have its middle between 30 and 610.
        EXPECT_THAT(middle.x, testing::AllOf(testing::Ge(size.width / 2), testing::Le(640 - size.width / 2)));
        // The height is set to 20 for all, and they lie at one height, so whether two overlap is
        // decided by x and the width.
        const engine::Rect digits(middle.x - size.width / 2, middle.y - 10, size.width, 20);
        EXPECT_TRUE(std::ranges::none_of(numbers, [&](const engine::Rect& other) { return other.intersects(digits); }));
        numbers.push_back(digits);
    }
    // The checks in the loop say nothing about a pop-up that is missing, so the number is checked
    // as well.
    EXPECT_EQ(numbers.size(), 7u);
}

// The count right after landing is exact: a buddy that set off twice would make it 3. After 6
// seconds neither the fliers nor anything in the bomb layer may be left.
TEST_F(Effects, EachFreedBuddyFliesOnceAndARainbowLeavesNothingBehind) {
    load("11 115 113 / *110");
    land();
    EXPECT_EQ(stage::buddyLayer()->getChildrenCount(), 2);
    runFor(6);
    EXPECT_EQ(stage::buddyLayer()->getChildrenCount(), 0);
    EXPECT_EQ(stage::gameLayer()->getBombEffectLayer()->getChildrenCount(), 0);
}

// With an empty node in place of these scenes no timeline can report its end. The shots must still
// change the board as they would with them.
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
    // The board is compared once, after the last shot, so a bubble stuck behind any of the scenes
    // shows up here. The 138 of column 8, for one, has to read 3 after the shot of that colour
    // beside it.
    expectBoard(". . . . . . . . 3 . x0.1 / . . . . . . . 3 . x0");
}

} // namespace
