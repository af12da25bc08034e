/*
 * Runs the badge as a cycle from Collapsed to Expanded to Tapped and back. _busy shuts taps out
 * while a timeline plays, and the first two taps start a five-second timer that collapses the
 * badge if nothing follows.
 */
#include "Classes/Game/PromptBox/NativeAd/AdChoices.h"

#include "Classes/Game/PromptBox/NativeAd/NativeAdEvent.h"
#include "Classes/Game/ScreenKit.h"

namespace {

constexpr float kOpenSeconds = 5;
constexpr const char* kTimer = "collapse";

} // namespace

AdChoices::AdChoices() {
    bindControl("onAdChoicesClick", &AdChoices::onAdChoicesClick);
}

AdChoices* AdChoices::Layer() {
    return SceneFile("AdChoices").read<AdChoices>();
}

void AdChoices::onAdChoicesClick() {
    if (_placement.empty() || _busy)
        return;
    switch (_state) {
    case State::Collapsed:
        play("1to2", [this] { refeshAnimState(); });
        // The wait starts with the tap, so the five seconds include the opening timeline.
        restartTimer();
        break;
    case State::Expanded:
        _state = State::Tapped;
        restartTimer();
        reportNativeAd(NativeAdEvent::AdChoices, _placement);
        break;
    case State::Tapped:
        // Without this the timer would play the collapse a second time.
        unschedule(kTimer);
        play("2to1", [this] { refeshAnimState(); });
        break;
    }
}

void AdChoices::play(const std::string& timeline, std::function<void()> done) {
    _busy = true;
    screen::play(this, timeline, std::move(done));
}

void AdChoices::refeshAnimState() {
    _busy = false;
    _state = _state == State::Collapsed ? State::Expanded : State::Collapsed;
}

void AdChoices::updateTime1() {
    play("2to1", [this] { _busy = false; });
    // Set directly, not through refeshAnimState(): that toggles, and would turn Collapsed back
    // into Expanded when the timeline ends.
    _state = State::Collapsed;
}

void AdChoices::restartTimer() {
    scheduleOnce([this](float) { updateTime1(); }, kOpenSeconds, kTimer);
}
