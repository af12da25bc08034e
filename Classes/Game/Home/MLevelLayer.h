#pragma once

#include "Classes/Game/PromptBox/Dialog.h"
#include "engine/ui/Control.h"

#include <optional>

namespace engine {
class ControlButton;
class Label;
} // namespace engine

class GamePowerLuckLayer;
class GuideFingerLayer;

/// The level-start dialog: number, stars, lucky box and start button. In playback mode it also has a tester's panel for
/// stepping through recorded plays.
class MLevelLayer : public Dialog {
public:
    MLevelLayer();

    static MLevelLayer* Layer();
    /// The level counts from 0.
    void setContent(int level);
    /// A click on the map has opened the dialog, and a second one there may follow.
    void setOpeningClick(engine::Vec2 place) { _openingClick = place; }

    /// Starts the level, if the player has a life or needs none.
    virtual void onStartClick(engine::Ref* sender = nullptr,
                              engine::ControlEvent event = engine::ControlEvent::TouchUpInside);
    void openGame();
    void playCloseAnim() override;

    void showGuideFingerLayer();
    /// The start button is always there, so the lucky box's request to bring it in changes nothing.
    void setBtnStartBtnVisble() {}

    void onEnter() override;

    // For callers outside this repository.
    GuideFingerLayer* getGuideFingerLayer() const { return _guideFinger; }

private:
    void onLoaded() override;
    void holdEarlyTaps();
    void passEarlyTap();
    bool loadReplay() const;
    void enterLevel();
    void showReplayPanel();
    void onLoadStartClick();
    void replayRecord(int direction);
    void onRecordTypeClick();
    void onRecordSpeedClick();

    engine::WeakPtr<engine::Label> _levelLabel;
    engine::WeakPtr<GamePowerLuckLayer> _luckyBox;
    engine::WeakPtr<GuideFingerLayer> _guideFinger;
    engine::WeakPtr<engine::Node> _finger;
    engine::WeakPtr<engine::Node> _replayPanel;
    engine::WeakPtr<engine::ControlButton> _replayFilter;
    engine::WeakPtr<engine::ControlButton> _replaySpeed;
    engine::WeakPtr<engine::Label> _replayCaption;
    std::optional<engine::Vec2> _openingClick;
    std::optional<engine::Touch> _earlyTap;
    bool _stands = false;
    int _level = 0;
    int _stars = 0;
    bool _startEnabled = true;
};

using MLevelLayerLoader = LoaderOf<MLevelLayer>;
