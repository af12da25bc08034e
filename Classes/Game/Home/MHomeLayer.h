#pragma once

#include "Classes/Tool/QCoreLayer.h"
#include "engine/ui/EditBox.h"

class MapItemLayer;
class MTopBar;

/// The map home: the level map under its top bar. After a level it leads the player on to the next one.
class MHomeLayer : public QCoreLayer, public engine::EditBoxDelegate {
public:
    MHomeLayer();

    static MHomeLayer* Layer();
    MTopBar* getMTopBar() const { return _topBar; }
    MapItemLayer* getMapItemLayer() const { return _map; }
    void setContent() { updateMTopBar(); }
    void updateMTopBar();

    /// The entry from the title screen.
    void playMainLayerEnterAnim();
    /// The entry from a level.
    void playEnterAnim();
    /// The next step of the way from a passed level to the next one's dialog.
    void _playNextLogic();
    /// The player has started a level, which the steps that are left must not replace by the next one.
    void endNextLogic() { _step = kEnded; }
    /// Scrolls to a level, counted from 0.
    void toLevelLocation(int level, bool animated, float duration);

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void onEnter() override;
    void onKeyReleased(engine::KeyEvent& key) override;
    void editBoxTextChanged(engine::EditBox* box, const std::string& text) override;
    void editBoxReturn(engine::EditBox* box) override;

    // For callers outside this repository.
    void addSubMap() {}
    void addMapScenery() {}
    void showNextLevelAnim() {}

private:
    enum Step { kPassLevel, kSignIn, kConflictCheck, kNextLevel, kEnded };

    void addMap();
    void showJumpBox();
    void showSpiderWalkOnce();
    std::function<void()> nextStep();
    void saveToCloud();

    engine::WeakPtr<engine::Layer> _mapHolder;
    engine::WeakPtr<MTopBar> _topBar;
    engine::WeakPtr<engine::Node> _jumpBoxHolder;
    engine::WeakPtr<MapItemLayer> _map;
    std::string _typedLevel;
    int _step = kPassLevel;
};

using MHomeLayerLoader = LoaderOf<MHomeLayer>;
