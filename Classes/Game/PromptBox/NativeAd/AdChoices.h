#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The badge of a native ad. A tap expands it, a second asks for the ad-choices information, and a third, or some
/// seconds without one, collapses it.
class AdChoices : public QCoreLayer {
public:
    AdChoices();

    static AdChoices* Layer();
    /// Until then the badge ignores taps.
    void initWithAdPos(const std::string& placement) { _placement = placement; }
    void onAdChoicesClick();

private:
    enum class State { Collapsed, Expanded, Tapped };

    /// Taps are ignored until `done` ends that.
    void play(const std::string& timeline, std::function<void()> done);
    /// The timeline that a tap started has ended.
    void refeshAnimState();
    /// No tap has come in time.
    void updateTime1();
    void restartTimer();

    std::string _placement;
    State _state = State::Collapsed;
    bool _busy = false;
};

using AdChoicesLoader = LoaderOf<AdChoices>;
