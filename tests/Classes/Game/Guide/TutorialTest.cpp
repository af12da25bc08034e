/*
 * Checks the step-by-step guide overlay, the first hint of level 1 and the counter behind the
 * game-over prompt. Most tests write a tutorial of their own through start(), which puts a
 * property list and a scene in place and then starts the guide on the map. They go on by taps and
 * by running time, and read progress from the layer's current timeline and from the finished mark
 * kept by the guide controller. The hint tests enter the real level instead, and the counter test
 * needs no scene.
 */
#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Guide/MGuideController.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "engine/base/Strings.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace support;

namespace {

// The only tutorial start() writes has this key, so kKey + 1 serves as a key without steps.
constexpr int kKey = 20003;
constexpr Vec2 kInside{150, 150};
constexpr Vec2 kOutside{400, 400};

class Tutorial : public MenuGame {
protected:
    // The area names a node under controlNode. Left empty, it is still written as lockNode, and a
    // tap anywhere then counts as valid.
    struct Step {
        const char* anim;
        const char* action;
        const char* area = "";
    };

    // The extra text is raw property list content that lands beside the steps in the tutorial's
    // own dictionary.
    void start(std::initializer_list<Step> steps, const std::string& extra = {}) {
        std::string text = extra;
        // Steps count from 1, so the first is step1 and the listener hears of it as 1.
        for (int number = 1; const Step& step : steps) {
            text += format("<key>step%d</key><dict><key>anim</key><string>%s</string><key>actionType</key>"
                           "<string>%s</string><key>lockNode</key><string>%s</string></dict>",
                           number++, step.anim, step.action, step.area);
        }
        overlay.write("GuideLevel.plist",
                      format("<plist><dict><key>%d</key><dict>%s</dict></dict></plist>", kKey, text.c_str()));
        // Each timeline lasts 1, which is why the tests run for 1.1 to get past an animated step.
        putScene("GuideLevelLayer02", R"(<scene><timeline for="name in a b c" name="{name}" length="1"/>
            <Layer class="GuideLevelLayer02" size="100% 100%"><Node name="controlNode">
              <Node for="i in 1..2" name="touch_{i}" at="{i * 100} 100" size="100 100"/>
            </Node></Layer></scene>)");
        goToMapAt(1);
        guide()->startGuideLayer(kKey);
    }

    /// Opens the menu during the opening of level 1, and its question whether to give up when the hint is due.
    void pauseTheOpening() {
        enterLevel(1);
        MSettingController::getController()->openView();
        runFor(15);
        EXPECT_FALSE(find("Level01"));
        press(find("MSettingView"), "onQuitClick");
        ASSERT_TRUE(waitFor("HertLayer"));
    }

    static GuideLevelController* guide() { return GuideLevelController::getInstence(); }
    static Node* layer() { return find("GuideLevelLayer02"); }
};

// An animated step ignores taps and moves on at its end. A clickValidNext step needs a tap in its
// area, while clickNext takes one outside touch_2 as well. The finished mark comes only with the
// close of the last step.
TEST_F(Tutorial, GoesThroughItsStepsAndIsThenFinished) {
    start({{"a", "animNext"},
           {"b", "clickValidNext", "touch_1"},
           {"c", "clickNext", "touch_2"},
           {"a", "clickValidClose"}});
    tap(kInside);
    EXPECT_EQ(timelineOf(layer()), "a");
    runFor(1.1f);
    tap(kOutside);
    EXPECT_EQ(timelineOf(layer()), "b");
    tap(kInside);
    EXPECT_EQ(timelineOf(layer()), "c");
    tap(kOutside);
    EXPECT_FALSE(guide()->isGuideLevelFinished(kKey));
    tap(kOutside);
    EXPECT_FALSE(layer());
    EXPECT_TRUE(guide()->isGuideLevelFinished(kKey));
}

TEST_F(Tutorial, ComesBackWhenMarkedSo) {
    start({{"a", "animClose"}}, "<key>isEveryTime</key><false/>");
    runFor(1.1f);
    EXPECT_FALSE(layer());
    EXPECT_FALSE(guide()->isGuideLevelFinished(kKey));
}

// The second start replaces the open tutorial. The tap then leads to a step whose timeline the
// scene lacks, which closes the layer without the finished mark. A key without any steps opens
// nothing and counts as finished.
TEST_F(Tutorial, ClosesUnfinishedAtAStepThatCannotBePlayed) {
    start({{"a", "clickNext"}, {"missing", "clickClose"}});
    guide()->startGuideLayer(kKey);
    tap(kOutside);
    EXPECT_FALSE(layer()) << "nor does the tutorial that it replaced stay behind";
    EXPECT_FALSE(guide()->isGuideLevelFinished(kKey));

    guide()->startGuideLayer(kKey + 1);
    EXPECT_FALSE(layer());
    EXPECT_TRUE(guide()->isGuideLevelFinished(kKey + 1));
}

TEST_F(Tutorial, HandsATouchInItsAreaToAListenerThatMayCloseIt) {
    struct Listener : GuideLevelListener {
        void onTouchClickCallback(Touch*, int key, int step) override {
            heard.emplace_back(key, step);
            // Called while the tap is still being handled, this ends the one-step tutorial under
            // the guide's feet.
            guide()->nextStep();
        }
        std::vector<std::pair<int, int>> heard;
    } listener;
    start({{"a", "clickValidNext", "touch_1"}});
    guide()->setGuideLevelListener(&listener);
    tap(kOutside);
    tap(kInside);
    // A single entry shows that the tap outside the area was not reported.
    EXPECT_THAT(listener.heard, testing::ElementsAre(testing::Pair(kKey, 1)));
    EXPECT_FALSE(layer());
    EXPECT_TRUE(guide()->isGuideLevelFinished(kKey));
}

TEST_F(Tutorial, LetsTheFirstHintBeDismissedWithoutItsButtonAndTimelines) {
    putBareScene("Level01");
    enterLevel(1);
    ASSERT_TRUE(waitFor("Level01"));
    tap(kOutside);
    EXPECT_FALSE(find("Level01"));
}

TEST_F(Tutorial, TheFirstHintWaitsForTheEndOfAPause) {
    pauseTheOpening();
    runFor(1);
    EXPECT_FALSE(find("Level01"));
    press(find("HertLayer"), "onCloseClick");
    EXPECT_TRUE(waitFor("Level01", 1));
}

TEST_F(Tutorial, TheFirstHintStaysAwayFromWhoGivesUpInAPause) {
    pauseTheOpening();
    press(find("HertLayer"), "onOkClick");
    EXPECT_FALSE(waitFor("Level01", 3));
}

TEST(GameOverCount, RaisesTheRunFlagByType) {
    MGuideController* guide = MGuideController::getInstance();
    const auto runsAt = [&](int type, int level) {
        guide->setType(type);
        std::vector<int> calls;
        for (int call = 1; call <= 14; ++call) {
            // Clearing the flag before each call makes the list name exactly the calls that raised
            // it.
            guide->setRun(false);
            guide->gameOverCount(level);
            if (guide->isRun())
                calls.push_back(call);
        }
        return calls;
    };
    EXPECT_THAT(runsAt(1, 0), testing::IsEmpty());
    // Type 1 raises the flag only once this is set, and then at every seventh call.
    guide->setDie(true);
    EXPECT_THAT(runsAt(1, 0), testing::ElementsAre(7, 14));
    EXPECT_EQ(runsAt(2, 0).size(), 8u);
    EXPECT_THAT(runsAt(3, 38), testing::IsEmpty());
    // For type 3 the level decides: 38 gives no hit in 14 calls, 39 gives one at each.
    EXPECT_EQ(runsAt(3, 39).size(), 14u);
}

} // namespace
