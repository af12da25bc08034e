#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/ui/ControlButton.h"

/// The rate button of scene files: its one click closes the home settings into the rate-us dialog.
class EvaluateButton : public SceneFileNode<engine::ControlButton> {
public:
    static EvaluateButton* LoadFromSBXI();

    bool onAssignKIVMemberVariable(engine::Ref* target, const std::string& name, engine::Node* node) override;
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    /// It keeps the look of its scene file.
    void needsLayout() override {}
    void onButtonClick();

private:
    HandlerId _clickHandler = 0;
};

using EvaluateButtonLoader = LoaderOf<EvaluateButton>;
