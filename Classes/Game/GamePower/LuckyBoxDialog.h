#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/scene/Layer.h"

namespace engine {
class ControlButton;
}
class GamePowerLuckCell;

/// A modal dialog that hands out a prize in two presses of its button: the first opens the box, the second collects.
class LuckyBoxDialog : public SceneFileNode<engine::Layer> {
public:
    LuckyBoxDialog();

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    /// No key closes the dialog, since its prize would be lost, and none reaches the screen below.
    void onKeyReleased(engine::KeyEvent& key) override { key.stopPropagation(); }
    /// Whoever shows the dialog makes the first press.
    void onOkClick();
    void onAdDeclareClick();

protected:
    static constexpr const char* kSceneFile = "GamePowerInLuckLayer";

    /// Starts the opening and answers how long it takes.
    virtual float open() = 0;
    /// Gives the prize and answers how long the dialog stays after that.
    virtual float collect() = 0;
    virtual void onClosed() {}

    void showPrize(int type, int amount);

private:
    enum class Stage { Shut, Busy, Open };

    void setStage(Stage stage);

    engine::WeakPtr<engine::ControlButton> _okButton;
    engine::WeakPtr<GamePowerLuckCell> _prize;
    engine::WeakPtr<engine::Node> _wrapper;
    Stage _stage = Stage::Shut;
};
