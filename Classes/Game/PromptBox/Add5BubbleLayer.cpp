/*
 * Offers more shots for a video and leads to one of two ends. The close button, the end of the
 * countdown, or a video closed with no other one ready go through playCloseAnim() to gameFailed().
 * A reward goes through onReward(), which removes the offer and grants the shots; so does a tap
 * when no video can be shown. _videoShowing holds the countdown back and _granted keeps the reward
 * from being paid twice.
 */
#include "Classes/Game/PromptBox/Add5BubbleLayer.h"

#include "Classes/AdController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/QCoreBtnScale.h"
#include "Classes/VqPlantformController.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"

using namespace engine;

namespace {

constexpr const char* kPage = "LevelFail";
// The name of the timeline whose end counts as a refusal.
constexpr const char* kCountdown = "1";

ad::AdUtilsVideo* videos() {
    return ad::AdUtils::shared()->getVideoUtils();
}

void removeOffer() {
    PromptBoxController::getController()->closeAdd5BubbleLayerFinish();
}

void grantShots() {
    VqPlantformController::getInstance()->onVideoFinishCallBack("");
}

} // namespace

Add5BubbleLayer::Add5BubbleLayer() {
    bindText("lbDesc", "1200");
    bindMember("sbxVideobtn", _videoButton);
    bindWrapper("controlNode");
    bindControl("onCloseClick", [this] { playCloseAnim(); });
}

Add5BubbleLayer* Add5BubbleLayer::Layer() {
    return SceneFile("Add5BubbleLayer2").with<Add5BubbleLayer>("Add5BubbleLayer").read<Add5BubbleLayer>();
}

/// A key alone does not lose the level.
void Add5BubbleLayer::onLoaded() {
    setKeyboardEnabled(false);
    setContent();
}

void Add5BubbleLayer::setContent() {
    if (_videoButton)
        _videoButton->setButtonCallback([this](Ref*, ControlEvent) { onVideoClick(); });
}

void Add5BubbleLayer::playCloseAnim() {
    closeWith("out", [] {
        removeOffer();
        GameCenterController::getInstance()->gameFailed();
    });
}

void Add5BubbleLayer::completedAnimationSequenceNamed(const std::string& name, int, int) {
    if (name == kCountdown && !_videoShowing)
        playCloseAnim();
}

void Add5BubbleLayer::onVideoClick() {
    if (isClosing())
        return;
    AdController::getInstance()->setIsRequestRewardVideo(false);
    gtuser2::GTUser::getInstance()->clickPlacement("BeforeLevelFail");
    if (videos()->canShowVideo(kPage)) {
        // Set before showVideo(), because onVideoClosed() returns at once when the flag is not
        // set, and a close reported from within that call would be lost.
        _videoShowing = true;
        videos()->showVideo(kPage, whileAlive(this, [this] { onReward(); }),
                            whileAlive(this, [this] { onVideoClosed(); }));
    } else {
        _granted = true;
        // This claims the one close that Dialog allows, so a countdown that ends while "out2"
        // plays cannot lose the level.
        closeWith("out2", removeOffer);
        grantShots();
    }
}

/// A reward that follows the video's close still counts while the offer is on screen.
void Add5BubbleLayer::onReward() {
    // std::exchange sets the flag as it tests it: the first reward sees false and goes on, a
    // second sees true and stops. An offer that has left the scene returns before the flag is
    // touched.
    if (!getParent() || std::exchange(_granted, true))
        return;
    removeOffer();
    grantShots();
}

void Add5BubbleLayer::onVideoClosed() {
    if (!getParent() || !std::exchange(_videoShowing, false))
        return;
    // With another video ready the button is made usable again for a new try; without one the
    // offer ends as a refusal.
    if (videos()->canShowVideo(kPage))
        _videoButton->ResetButton();
    else
        playCloseAnim();
}
