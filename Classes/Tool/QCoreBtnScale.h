#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/ui/ControlButton.h"

/// A button with a scene file of its own, which shrinks while it is pressed. It takes one click and stays closed until
/// `ResetButton`, and for good once it has left the stage.
class QCoreBtnScale : public SceneFileNode<engine::ControlButton> {
public:
    void setButtonCallback(nimbrel::ControlHandler callback) { _buttonCallback = std::move(callback); }
    virtual void ResetButton() { _clickable = true; }
    void onButtonClick(engine::Ref* sender, engine::ControlEvent event);

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void onExit() override;
    /// The button keeps the look that its file gives it.
    void needsLayout() override {}

    // For callers outside this repository.
    static QCoreBtnScale* Layer(const std::string& name);

private:
    nimbrel::ControlHandler _buttonCallback;
    HandlerId _clickHandler = 0;
    bool _clickable = true;
};

using QCoreBtnScaleLoader = LoaderOf<QCoreBtnScale>;
