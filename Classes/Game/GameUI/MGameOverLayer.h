#pragma once

#include "Classes/Tool/QCoreLayer.h"

#include <array>
#include <cstdint>
#include <utility>

namespace engine {
class Control;
class Label;
} // namespace engine

/// The popup of a won level: counts the score up, shows the stars, and offers Next, Retry and Close.
class MGameOverLayer : public QCoreLayer {
public:
    MGameOverLayer();

    static MGameOverLayer* Layer();
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void setContent();
    void showSuccess();
    void update(float dt) override;
    /// One step of the count-up.
    void changeScoreNumber(int& shown, int target, engine::Label* label);

    void onNextClick();
    void onRetryClick();
    void onCloseClick();

    // For callers outside this repository.
    void showAd();

private:
    void leaveForMap(bool closed);
    /// False when the player has already left this way or the other: an ad may end long after its button was pressed.
    bool leave() { return !std::exchange(_left, true); }

    engine::WeakPtr<engine::Label> _levelLabel;
    engine::WeakPtr<engine::Label> _scoreLabel;
    engine::WeakPtr<engine::Node> _wrapper;
    engine::WeakPtr<engine::Node> _finger;
    engine::WeakPtr<engine::Node> _adHolder;
    std::array<engine::WeakPtr<engine::Control>, 3> _buttons;
    int _shownScore = 0;
    int64_t _lastTicks = 0;
    bool _left = false;
};

using MGameOverLayerLoader = LoaderOf<MGameOverLayer>;
