/*
 * Taps about at random in a short level and on the screens around it, and fails when the game
 * stops taking shots. Each turn of the loop, doSomething picks one act by chance and lets a little
 * time pass, and the test body compares the shot count before and after. Ads are closed first, and
 * outside a level half of the turns are steered back towards one, so that most of the time goes
 * into play.
 */
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/GameApplication.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "tests/support/Classes/PlayedLevel.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

using namespace engine;
using namespace support;

namespace {

/// Short enough to be won and lost often, with something of everything that a shot can meet.
const std::string kLevel = "steps 6\n stars 300 900\n"
                           "0 0 1 1 10 0 2 2 1 11 1\n 1 2 172 0 0 111 2 1 1 0\n 2 2 . 131 . . . 154 . 30 0";

/// Seconds of tapping after which a game that has taken no shot counts as locked.
constexpr double kPatience = 180;

// A hidden node shuts out everything below it, as its children cannot be seen either. A disabled
// button is skipped itself, but its children are still searched.
void collectButtons(Node* node, std::vector<Node*>& buttons) {
    if (!node->isVisible())
        return;
    if (const auto* button = dynamic_cast<Control*>(node); button && button->isEnabled())
        buttons.push_back(node);
    for (Node* child : node->getChildren())
        collectButtons(child, buttons);
}

class RandomTaps : public PlayedLevel, public testing::WithParamInterface<int> {
protected:
    void doSomething() {
        // Of a hundred whims 55 tap any point, 38 a button, 3 press back, 2 send the app to the
        // background and return, and the last 2 only let time pass.
        const int whim = _chance.below(100);
        if (_ads.getAdShowing() || _ads.getAdShowingVideo()) {
            // An ad covers the screen until it closes.
            _ads.closeInterstitial();
            _ads.closeVideo(_chance.below(2) == 0);
        } else if (!stage::scene() && _chance.below(2) == 0) {
            headForALevel();
        } else if (whim < 55) {
            tap(Vec2(_chance.range(0, 640), _chance.range(0, 1136)));
        } else if (whim < 93) {
            if (const std::vector<Node*> found = buttons(); !found.empty())
                tap(found[_chance.below(static_cast<int>(found.size()))]);
        } else if (whim < 96) {
            pressBack();
        } else if (whim < 98) {
            app->applicationDidEnterBackground();
            app->applicationWillEnterForeground();
            app->applicationDidBecomeActive();
        }
        tick(_chance.below(4) == 0 ? 0 : _chance.below(40));
    }

    /// Keeps the time spent on the map short.
    static void headForALevel() {
        // Where the app would have quit, the test goes on.
        if (Director::getInstance()->isEnding())
            screen::remove(find("ExitWarnBlock"));
        // A marker this high is pulled down into reach by dragging the map before it is tapped.
        if (const Node* marker = find("marker"); marker && marker->getWorldPosition().y > 1000) {
            drag({320, 900}, {320, 300});
            EventDispatcher::getInstance()->touchEnded({320, 300});
        }
        // Each name is looked up afresh, since the tap before may have closed or opened something.
        for (const char* name : {"closeBtn", "btnStart", "marker"}) {
            if (const Node* node = find(name); node && node->isShown())
                tap(node);
        }
    }

    static std::vector<Node*> buttons() {
        std::vector<Node*> found;
        collectButtons(Director::getInstance()->getRunningScene(), found);
        return found;
    }

    // Goes into the failure message, to tell which layers and buttons were on the screen when the
    // game stuck.
    static std::string whatIsShown() {
        std::string names;
        for (const Node* child : Director::getInstance()->getRunningScene()->getChildren())
            names += format("%s(%d) ", child->getName().c_str(), child->getLocalZOrder());
        for (const Node* button : buttons())
            names += button->getName() + " ";
        return names;
    }

private:
    // The test parameter is the seed, so a failing run can be repeated with the same choices.
    Random _chance{static_cast<uint64_t>(GetParam())};
    FakeAds _ads;
};

} // namespace

TEST_P(RandomTaps, NeverLockTheGame) {
    play(kLevel, {.number = 42});
    auto* player = MPlayerData::getInstance();
    const double start = Clock::monotonicSeconds();
    double lastShot = start;
    int shots = 0;

    // Four of these make an hour.
    while (Clock::monotonicSeconds() < start + longRun(45, 900)) {
        const int before = player->getShootBubbleNum();
        doSomething();
        if (player->getShootBubbleNum() > before) {
            lastShot = Clock::monotonicSeconds();
            ++shots;
        }
        // Lost levels use up lives, and without new ones no level could be started, which would
        // look like a lock.
        if (player->getLife() == 0)
            player->addLife(2);
        ASSERT_LT(Clock::monotonicSeconds() - lastShot, kPatience) << whatIsShown();
    }
    // A run of 45 seconds is over long before the patience of 180 can run out, so there this line
    // is what catches a game that took no shot.
    EXPECT_GT(shots, 0);
    RecordProperty("shots", shots);
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomTaps, testing::Range(0, 4));
