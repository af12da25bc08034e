#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class ControlButton;
}
class QCoreBtnScale;

/// The title screen. Four invisible corner buttons spell the code of the developer mode, which opens all levels.
class MainLayer : public QCoreLayer {
public:
    MainLayer();

    static MainLayer* LoadFromSBXI();
    /// Starts level 0 without dialog or transition.
    static void toOneLevel();

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void onKeyReleased(engine::KeyEvent& key) override;
    void onExit() override;

    void onStartClick();
    void onScreenRecordStateClick();

private:
    void setContent();
    void showDot();
    void showRecordState();
    void onDotClick();
    void submitDigits();

    engine::WeakPtr<engine::Node> _wrapper;
    engine::WeakPtr<QCoreBtnScale> _startButton;
    engine::WeakPtr<engine::Node> _developerPanel;
    engine::WeakPtr<engine::ControlButton> _recordToggle;
    engine::WeakPtr<QCoreLayer> _dot;
    /// Shown only where the deployment names an address.
    engine::WeakPtr<engine::Node> _privacyLink;
    std::string _digits;
};

using MainLayerLoader = LoaderOf<MainLayer>;
