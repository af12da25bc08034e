/*
 * Presents a won level and leads the player out of it. Layer only reads the popup; the caller has
 * to call setContent, which starts the stars timeline and the count-up that update carries on
 * until the score is reached. Next and Close go to the map after an interstitial, Retry opens the
 * retry dialog over this popup. The flag _left lets only one of these ways take effect.
 */
#include "Classes/Game/GameUI/MGameOverLayer.h"

#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameRestartLayer.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/KivInterstitialAd/GorvanGameOverIconAdLayer.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/Strings.h"
#include "engine/text/Label.h"
#include "engine/ui/Control.h"

using namespace engine;

namespace {

/// Besides its steps, the shown score grows by its own size in this time.
constexpr double kGrowthSeconds = 0.365;

// No stars still play "win_1_stars", so the name never asks for a timeline of 0 stars.
std::string starsTimeline() {
    return format("win_%d_stars", std::max(screen::game()->getStars(), 1));
}

/// Small steps at both ends of the count, large ones in between.
int countingStep(int shown, int target) {
    // For a target of 5000 the step is 10 at 50, 100 at 500 and 1000 at 2500. The 1200 needs 10000
    // or more on both sides, so it comes only with targets from 20000 up.
    const int nearestEnd = std::min(shown, target - shown);
    for (const int step : {10, 100, 1000}) {
        if (nearestEnd < step * 10)
            return step;
    }
    return 1200;
}

} // namespace

MGameOverLayer::MGameOverLayer() {
    bindMember("lbLevel", _levelLabel);
    bindMember("lbScore", _scoreLabel);
    bindMember("m_pLyWrapper", _wrapper);
    bindMember("sbxGuideFinger", _finger);
    bindMember("tableView", _adHolder);
    bindMember("btnNext", _buttons[0]);
    bindMember("btnRetry", _buttons[1]);
    bindMember("btnClose", _buttons[2]);
    bindControl("onNextClick", &MGameOverLayer::onNextClick);
    bindControl("onRetryClick", &MGameOverLayer::onRetryClick);
    bindControl("onCloseClick", &MGameOverLayer::onCloseClick);
}

MGameOverLayer* MGameOverLayer::Layer() {
    return screen::readOrBare<MGameOverLayer>(SceneFile("MGameOverWinLayer"));
}

void MGameOverLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
    CoreFunc::swallowTouches(this);
    screen::closeByKeys(this, [this] { onCloseClick(); });
}

void MGameOverLayer::setContent() {
    screen::setVisible(_finger, true);
    screen::setNumber(_scoreLabel, 0);
    screen::setNumber(_levelLabel, screen::game()->getLevel() + 1);
    // Taken before the updates start, so that the first one measures from here and not from tick
    // 0.
    _lastTicks = Clock::processorTicks();
    scheduleUpdate();
    showSuccess();
    if (_adHolder)
        screen::addTo(_adHolder, GorvanGameOverIconAdLayer::Layer());

    // Without a single button the player would be stuck before a popup that offers no choice, so
    // it moves on by itself.
    if (std::ranges::none_of(_buttons, &WeakPtr<Control>::get))
        onNextClick();
}

void MGameOverLayer::showSuccess() {
    playAnim(starsTimeline());
}

void MGameOverLayer::update(float) {
    changeScoreNumber(_shownScore, screen::game()->getScore(), _scoreLabel);
}

// The growth alone would never leave 0, so a fixed step follows it. With 1000 shown, a target of
// 5000 and 0.365 seconds gone, the label reads 2000; the step of 1000 then stores 3000 for the
// next call.
void MGameOverLayer::changeScoreNumber(int& shown, int target, Label* label) {
    const int64_t now = Clock::processorTicks();
    const double elapsed = static_cast<double>(now - std::exchange(_lastTicks, now)) / Clock::kProcessorTicksPerSecond;
    // Limited to the target while still a double, so a long pause cannot push the value beyond the
    // range of int.
    shown = static_cast<int>(std::min<double>(shown * (1 + elapsed / kGrowthSeconds), target));
    screen::setNumber(label, shown);

    shown = std::min(shown + countingStep(shown, target), target);
    if (shown == target) {
        // The label is otherwise one step behind, and no further update comes to write the final
        // score.
        screen::setNumber(label, target);
        unscheduleUpdate();
    }
}

void MGameOverLayer::onNextClick() {
    leaveForMap(false);
}

void MGameOverLayer::onCloseClick() {
    leaveForMap(true);
}

void MGameOverLayer::leaveForMap(bool closed) {
    // Checked here to spare a player who has left the ad, and again by leave() when the ad has
    // closed, since Retry may have been pressed meanwhile.
    if (_left)
        return;
    screen::showLevelInterstitial(this, [this, closed] {
        if (!leave())
            return;
        TzSceneMng::getInstance()->startScene(TzSceneMng::kTargetMap);
        if (closed)
            MMapData::getInstance()->setIsCloseCLick(true);
    });
}

void MGameOverLayer::onRetryClick() {
    // The flag is set at once, so an interstitial still open from Next or Close leads nowhere when
    // it ends. The popup stays on stage as the covered node of the dialog.
    if (!leave())
        return;
    screen::playThen(this, starsTimeline() + "_close", [this] { MGameRestartLayer::openOver(this); });
}

void MGameOverLayer::showAd() {
    for (Control* button : _buttons)
        screen::setEnabled(button, true);
    showPopularize(0);
}
