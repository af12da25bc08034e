/*
 * Lives through a week of play with unreliable servers and ads, and checks that the app never gets
 * stuck, loses no reached level and does not pile up resources. UnrulyRun drives one run of the
 * app: it upsets the peers, finds a level by tapping, lets a computer player finish it and then
 * does random things. Week first strings together short runs that are killed, then makes one long
 * run and compares its Holdings early and late. Installation carries the data folder, the clock
 * and the reported levels from run to run. Random choices come from seeds derived from the test
 * parameter.
 */
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "desktop/App.h"
#include "desktop/player/ComputerPlayer.h"
#include "desktop/script/NodeQuery.h"
#include "desktop/server/Server.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "java/standin/AdNetwork.h"
#include "java/standin/MethodTable.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>
#include <malloc.h>

#include <filesystem>

using namespace desktop;
using namespace engine;
using support::Installation;
using support::longRun;
namespace fs = std::filesystem;

namespace {

constexpr double kHour = 3600;
// Sessions are spaced evenly, which puts six hours between one and the next.
constexpr int kSessionsADay = 4;
constexpr float kFrame = 1.0f / 12;

standin::Server& server() {
    return *standin::Server::getInstance();
}

/// What must not grow with time.
struct Holdings {
    std::ptrdiff_t threads = std::ranges::distance(fs::directory_iterator("/proc/self/task"));
    // The iterator's own open directory is counted as well, but equally in each measurement, so it
    // cancels out in a comparison.
    std::ptrdiff_t descriptors = std::ranges::distance(fs::directory_iterator("/proc/self/fd"));
    // Adds the bytes in use within malloc's arenas to those in blocks that were mapped separately.
    std::size_t heapBytes = mallinfo2().uordblks + mallinfo2().hblkhd; ///< The sanitizers' heap reads as none.
    std::uintmax_t settingsBytes = 0;

    explicit Holdings(const std::string& dataFolder) {
        // With an error code to fill in, file_size does not throw when the file cannot be read.
        std::error_code none;
        settingsBytes = fs::file_size(dataFolder + "/preferences/VexelPrefsFile.xml", none);
    }
};

/// One run of the app with every service on, in the hands of somebody who is now careful and now careless, among
/// servers and ad networks that fail at random.
class UnrulyRun {
public:
    // One seed feeds both the app and the player's whims, so a failing run can be repeated from
    // the test parameter.
    UnrulyRun(const Installation& installation, std::uint64_t seed)
        : _app({.dataFolder = installation.dataFolder(), .seed = seed, .hasServices = true}, App::Mode::Scripted),
          _chance(seed) {
        // The clock has to be set before launch, so that the app starts at the time the
        // installation has reached.
        Clock::fix(installation.wallSeconds());
        log::setLevel(log::Level::Warn);
        server().setObserver({});
        _app.launch();
    }

    void playSession() {
        // The peers change their behaviour before each level, so the way into it and the play
        // itself both meet the new faults.
        for (int level = longRun(1, 3); level > 0; --level) {
            upsetThePeers();
            findTheWayIntoALevel();
            playIt();
            for (int whims = longRun(15, 40); whims > 0; --whims)
                doAnything();
        }
        EXPECT_THAT(server().complaints(), testing::IsEmpty());
        _requests += std::ssize(server().requests());
        // Only the number is kept. Dropping the requests stops the server's record from growing
        // through a long run and keeps the complaints of a session with that session.
        server().forgetRequests();
    }

    /// For about a quarter of a day, after which the clock is sometimes found set back.
    void stayAway() {
        _app.enterBackground();
        Clock::advance(24 * kHour / kSessionsADay);
        // About one absence in five ends with the wall clock up to two hours back, a case that
        // timers based on the time of day must survive.
        if (_chance.below(5) == 0)
            Clock::shiftWall(-_chance.range(0, 2 * kHour));
        _app.enterForeground();
    }

    std::ptrdiff_t requests() const { return _requests; }
    int adsSeen() const { return _adsSeen; }

private:
    void tick() {
        const bool wasCovered = java::AdNetwork::getInstance()->fullScreenAd().has_value();
        _app.tick(kFrame);
        // Counts the moment an ad appears, not the frames it stays: an ad covering fifty frames
        // adds one.
        _adsSeen += !wasCovered && java::AdNetwork::getInstance()->fullScreenAd();
    }

    // Waiting goes through tick(), so ads that open meanwhile are counted as well.
    void wait(double seconds) {
        tickFor([this] { tick(); }, seconds);
    }

    void upsetThePeers() {
        const auto* every = standin::Server::kEveryRoute;
        const int times = _chance.below(12);
        // Faults from the last round are cleared first, so at most one kind is active at a time.
        server().behave();
        // Cases 4 to 7 are left out on purpose of the switch, so about half of the rounds have a
        // server that behaves.
        switch (_chance.below(8)) {
        case 0: server().refuse(every); break;
        case 1: server().refuse(every, times, 503); break;
        case 2: server().garble(every, times); break;
        case 3: server().delay(every, _chance.range(1, 90), times); break;
        }
        // Members in a braced list are evaluated in order, so the draws fall the same way for the
        // same seed. About one ad in four is not filled, and one round in five has ads that take
        // 120 seconds to answer.
        java::AdNetwork::getInstance()->setDefault({.fills = _chance.below(4) > 0,
                                                    .price = _chance.range(0, 12),
                                                    .delay = _chance.below(5) == 0 ? 120 : _chance.range(0, 3),
                                                    .rewards = _chance.below(4) > 0,
                                                    .doubled = _chance.below(4) == 0,
                                                    .reportsPaidEvent = _chance.below(2) == 0,
                                                    .closesAfter = _chance.range(1, 8)});
        java::MethodTable::getInstance()->replace("isNetworkAvailable", java::always(_chance.below(8) > 0));
    }

    /// With nothing but a finger and the back key.
    void findTheWayIntoALevel() {
        constexpr double kPatienceSeconds = 1800;
        // canShoot() itself tries a shot, so leaving this loop means that the level has really
        // accepted one.
        for (const double end = Clock::monotonicSeconds() + kPatienceSeconds; !canShoot(); wait(0.7)) {
            if (Clock::monotonicSeconds() > end) {
                printTree(std::cout, *Director::getInstance()->getRunningScene());
                throw std::runtime_error("the screen is locked");
            }
            // Running out of lives would bar the way for hours of game time, so the player is
            // given two more.
            if (MPlayerData::getInstance()->getLife() == 0)
                MPlayerData::getInstance()->addLife(2);
            // An occasional random act can also lead away from a level, and the way back must then
            // be found again.
            if (_chance.below(8) == 0)
                doAnything();
            else
                tapAWayOn();
        }
    }

    /// Mostly the topmost one.
    void tapAWayOn() {
        std::vector<Node*> ways;
        for (const char* name :
             {"btnConsent", "sbxQCoreBtn", "btnNext", "btnStart", "marker", "closeBtn", "btnClose", "nodeClose"})
            std::ranges::copy(findShown(name), std::back_inserter(ways));
        // Nodes that are not above one another keep the order of the names in the list, so the
        // choice stays repeatable.
        std::ranges::stable_sort(ways, [](const Node* a, const Node* b) { return a != b && a->isDrawnAbove(b); });
        // A shown marker is also among the ways, so front() has something to return here.
        if (const auto marker = findShown("marker"); !marker.empty() && ways.front() == marker.front())
            scrollTo(*marker.front());
        if (const auto start = findShown("btnStart"); !start.empty() && _chance.below(2) == 0)
            return support::tap(start.front());
        // Half of the time the topmost way is taken, otherwise any way or none. With three ways
        // below(4) may give 3, which is past the end and leads to the tap on a fixed point. With
        // no ways the choice is 0, which is past the end too.
        const int choice = _chance.below(2) == 0 ? 0 : _chance.below(static_cast<int>(ways.size()) + 1);
        if (choice < std::ssize(ways))
            support::tap(ways[choice]);
        else
            support::tap({320, 400});
    }

    void scrollTo(const Node& node) {
        // A marker at y 1100 gives -532, which is clamped to -400, so the drag ends at 168 and the
        // rest is left for a later round. Within 430 of the middle no scrolling is needed.
        const float offset = 568 - middleOf(node).y;
        if (std::abs(offset) < 430)
            return;
        const Vec2 end{320, 568 + std::clamp(offset, -400.0f, 400.0f)};
        support::drag({320, 568}, end);
        EventDispatcher::getInstance()->touchEnded(end);
    }

    /// The proof is a shot that leaves.
    bool canShoot() {
        // Nothing is tapped unless a launcher exists and is ready, since its readiness before the
        // tap is what the last line compares against.
        if (!stage::launcher() || !stage::launcher()->canShoot() || !stage::launcher()->isReady())
            return false;
        support::tap({_chance.range(100, 540), 700});
        // The launcher is fetched again because the tap may have led out of the level.
        return stage::launcher() && !stage::launcher()->isReady();
    }

    void playIt() {
        using enum ComputerPlayer::Style;
        ComputerPlayer player([this] { tick(); }, _chance.below(4) == 0 ? Random : Careful, _chance.next());
        for (int interruptions = 0;; ++interruptions) {
            try {
                player.playToEnd();
                break;
            } catch (const std::runtime_error&) {
                // The computer player cannot close an ad that has come over the level.
                if (interruptions == 3)
                    throw;
                findTheWayIntoALevel();
            }
        }
        // Ten seconds pass before the level is reported, so a report promises a level that must
        // survive a kill from then on.
        wait(10);
        Installation::report(MPlayerData::getInstance()->getLastLevel());
    }

    void doAnything() {
        // Splits a hundred into 40 taps anywhere, 40 taps on an enabled button, 15 presses of the
        // back key and 5 trips to the background.
        const int whim = _chance.below(100);
        if (whim < 40) {
            support::tap({_chance.range(0, 640), _chance.range(0, 1136)});
        } else if (whim < 80) {
            std::vector<Node*> buttons;
            collectButtons(Director::getInstance()->getRunningScene(), buttons);
            if (!buttons.empty())
                support::tap(buttons[_chance.below(static_cast<int>(buttons.size()))]);
        } else if (whim < 95) {
            _app.pressKey(KeyCode::Back);
            _app.releaseKey(KeyCode::Back);
        } else {
            _app.enterBackground();
            Clock::advance(_chance.range(0, 200));
            _app.enterForeground();
        }
        wait(_chance.range(0, 1));
    }

    /// This player never quits.
    static void collectButtons(Node* node, std::vector<Node*>& buttons) {
        // Returning here drops the whole subtree, so buttons inside an invisible parent are not
        // offered either.
        if (!node || !node->isVisible() || node->getName() == "ExitWarnBlock")
            return;
        if (const auto* button = dynamic_cast<Control*>(node); button && button->isEnabled())
            buttons.push_back(node);
        for (Node* child : node->getChildren())
            collectButtons(child, buttons);
    }

    App _app;
    Random _chance;
    std::ptrdiff_t _requests = 0;
    int _adsSeen = 0;
};

class Week : public testing::TestWithParam<int> {
protected:
    void expectNoLevelLost() const {
        // The first run has no reports and is held to 0. More than the last report is fine, as a
        // run may be killed after a level was saved but before it was reported.
        const int reached = _installation.reports().empty() ? 0 : _installation.reports().back().asInt();
        EXPECT_GE(MPlayerData::getInstance()->getLastLevel(), reached);
    }

    Installation _installation;
};

} // namespace

// Three days in runs of one session, each killed in the middle of the next; then four days in one run.
TEST_P(Week, WithEveryServiceOnLocksNoScreenLosesNoLevelAndHoardsNothing) {
    Random chance(GetParam());
    for (int session = longRun(2, 3 * kSessionsADay); session > 0; --session) {
        // The seed is drawn in the capture, outside the body, so chance moves on from session to
        // session whatever becomes of the run.
        _installation.runHost(chance.below(150'000), [&, seed = chance.next()] {
            UnrulyRun run(_installation, seed);
            expectNoLevelLost();
            run.playSession();
            Installation::armKill();
            run.playSession();
            // Reached if the second session ends before the armed kill strikes, so the run is cut
            // off without a shutdown in either case.
            Installation::killNow();
        });
        _installation.pass(24 * kHour / kSessionsADay);
    }

    _installation.runHost({}, [&] {
        UnrulyRun run(_installation, chance.next());
        expectNoLevelLost();
        const auto holdingsAfter = [&](int sessions) {
            // Each session is followed by an absence, so holdings are measured after a return from
            // the background and not in the middle of a level.
            for (; sessions > 0; --sessions) {
                run.playSession();
                run.stayAway();
            }
            return Holdings(_installation.dataFolder());
        };
        // The first measurement comes after some play, so the cost of starting up is part of the
        // baseline. In the long form one day is followed by three more.
        const Holdings early = holdingsAfter(longRun(1, kSessionsADay));
        const Holdings late = holdingsAfter(longRun(1, 3 * kSessionsADay));
        // Workers start when they are first needed, and further levels bring further pictures and saves.
        EXPECT_LE(late.threads, early.threads + 4);
        EXPECT_LE(late.descriptors, early.descriptors + 2);
        // The allowances are 8 MiB of heap here and 64 KiB of settings below.
        EXPECT_LE(late.heapBytes, early.heapBytes + (8 << 20));
        EXPECT_LE(late.settingsBytes, early.settingsBytes + (64 << 10));
        // Guards against an idle run, in which nothing would grow because nothing was used.
        EXPECT_GT(run.requests(), 10);
        EXPECT_GE(run.adsSeen(), longRun(0, 5));
        std::printf("level %d, %d ads, %td requests; threads %td to %td, descriptors %td to %td, heap %zu to %zu KB, "
                    "settings %ju to %ju KB\n",
                    MPlayerData::getInstance()->getLastLevel() + 1, run.adsSeen(), run.requests(), early.threads,
                    late.threads, early.descriptors, late.descriptors, early.heapBytes >> 10, late.heapBytes >> 10,
                    early.settingsBytes >> 10, late.settingsBytes >> 10);
        Installation::killNow();
    });
}

INSTANTIATE_TEST_SUITE_P(Seeds, Week, testing::Range(1, 4));
