#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

namespace engine {
class ControlButton;
} // namespace engine

/// The quit-level dialog: after an interstitial the player leaves the level, at the cost of a life.
class HertLayer : public Dialog {
public:
    HertLayer();

    static HertLayer* Layer(bool forRetry);
    void playCloseAnim() override;

private:
    void setContent();
    void onCloseClick();
    void onOkClick();
    void leaveLevel();

    engine::WeakPtr<engine::ControlButton> _closeButton;
    engine::WeakPtr<engine::ControlButton> _okButton;
    bool _forRetry = false;
    bool _leaving = false;
};

using HertLayerLoader = LoaderOf<HertLayer>;
