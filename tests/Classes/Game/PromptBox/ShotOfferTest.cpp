/*
 * Plays short scripts of taps, waits and video answers against the offer of extra shots, and
 * checks that each script ends in one outcome. The level is brought to zero shots and the offer
 * opened; then each letter of the script causes one event, followed by a frame. Afterwards the
 * shot count, the layers of a lost game and the offer's open flag are compared, and all three must
 * agree with the expected outcome.
 */
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "tests/support/Classes/MenuGame.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

using namespace engine;
using namespace support;

namespace {

/// Keeps the video's callbacks, for answers in any order and number.
struct WaywardAds : FakeAds {
    // Answers nothing by itself. A second video replaces the callbacks of the first, so later
    // letters answer the latest one.
    void showVideo(const std::string&, std::function<void()> onReward, std::function<void()> onClose) override {
        reward = std::move(onReward);
        close = std::move(onClose);
    }

    // Empty until a video has been shown, and calling an empty function throws; a script therefore
    // needs a v before its first r or c.
    std::function<void()> reward;
    std::function<void()> close;
};

enum class Outcome { Shots, Lost, StillOpen };

struct Case {
    const char* name;
    /// v video button, x close button, r reward, c video closed, n no video ready from now on, w a long wait.
    std::string happenings;
    Outcome outcome;
};

class ShotOffer : public MenuGame, public testing::WithParamInterface<Case> {};

TEST_P(ShotOffer, EndsInExactlyOneWay) {
    enterLevel(2);
    runFor(5);
    WaywardAds ads;
    GameModelController* game = GameModelController::getInstance();
    // Starting from zero makes the reward countable: 10 means that it was given once, 20 would
    // mean twice.
    game->setStepNum(0);
    PromptBoxController::getController()->openAdd5BubbleLayer();
    runFor(1);

    for (const char happening : GetParam().happenings) {
        switch (happening) {
        case 'v': tap(find("sbxVideobtn")); break;
        case 'x': press(find("Add5BubbleLayer"), "onCloseClick"); break;
        case 'r': ads.reward(); break;
        case 'c': ads.close(); break;
        case 'n': ads.videoReady = false; break;
        // Longer than the offer's countdown, as the script w ends in a loss.
        case 'w': runFor(20); break;
        }
        tick();
    }
    // Gives the layers that follow a loss time to appear.
    runFor(6);

    const Outcome outcome = GetParam().outcome;
    EXPECT_EQ(game->getStepNum(), outcome == Outcome::Shots ? 10 : 0);
    EXPECT_EQ(find("MGameOverFailLayer") || find("MGameRestartLayer"), outcome == Outcome::Lost);
    EXPECT_EQ(PromptBoxController::getController()->isAdd5BubbleLayer(), outcome == Outcome::StillOpen);
}

// The pair vw and w shows that a started video holds the countdown: the first stays open, the
// second is lost. In vcr the reward still counts after the video was closed, while in vxwr it
// comes after the offer has ended and gives nothing.
INSTANTIATE_TEST_SUITE_P(Answers, ShotOffer,
                         testing::ValuesIn(std::vector<Case>{
                             {"RewardedTwice", "vrrc", Outcome::Shots},
                             {"RewardedAfterTheCountdown", "vwrc", Outcome::Shots},
                             {"RewardedAfterTheClose", "vncr", Outcome::Shots},
                             {"RewardedThoughItHadFailed", "vcr", Outcome::Shots},
                             {"RewardedAtTheSecondTry", "vcvrc", Outcome::Shots},
                             {"NoVideoAndThenClosed", "nvx", Outcome::Shots},
                             {"NeverAnswered", "vw", Outcome::StillOpen},
                             {"NeverAnsweredAndClosed", "vwxx", Outcome::Lost},
                             {"RewardedAfterTheEnd", "vxwr", Outcome::Lost},
                             {"CancelledWithoutAnotherVideo", "vncc", Outcome::Lost},
                             {"RunOut", "w", Outcome::Lost},
                         }),
                         [](const auto& info) { return info.param.name; });

} // namespace
