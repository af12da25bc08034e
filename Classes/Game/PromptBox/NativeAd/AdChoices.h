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

    void change(const std::string& timeline, State state);
    void collapse();
    void restartTimer();

    std::string _placement;
    State _state = State::Collapsed;
    bool _busy = false;
};

using AdChoicesLoader = LoaderOf<AdChoices>;
