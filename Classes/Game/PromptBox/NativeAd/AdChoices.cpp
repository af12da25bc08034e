#include "Classes/Game/PromptBox/NativeAd/AdChoices.h"

#include "Classes/Game/Home/ScreenKit.h"
#include "Classes/Game/PromptBox/NativeAd/NativeAdEvent.h"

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
        change("1to2", State::Expanded);
        restartTimer();
        break;
    case State::Expanded:
        _state = State::Tapped;
        restartTimer();
        reportNativeAd(NativeAdEvent::AdChoices, _placement);
        break;
    case State::Tapped: collapse(); break;
    }
}

void AdChoices::change(const std::string& timeline, State state) {
    _state = state;
    _busy = true;
    screen::play(this, timeline, [this] { _busy = false; });
}

void AdChoices::collapse() {
    unschedule(kTimer);
    change("2to1", State::Collapsed);
}

void AdChoices::restartTimer() {
    scheduleOnce([this](float) { collapse(); }, kOpenSeconds, kTimer);
}
