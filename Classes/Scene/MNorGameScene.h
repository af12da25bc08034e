#pragma once

#include "Classes/Game/Model/Agenda.h"
#include "Classes/Scene/MNorUIScene.h"
#include "engine/scene/Layer.h"

namespace engine {
enum class ControlEvent : unsigned;
}

class AlertEffect;
class BuddyLayer;
class GameBackdropLayer;
class GameItemLayer;
class MEFXShootingRole;
class MGameLayer;
class MGameTopBar;
class MShooterLayer;

/// The scene of one level: it assembles the level's layers, lets everybody find them, and presents the level's
/// opening, its end and its screen effects.
class MNorGameScene : public MNorUIScene {
public:
    static MNorGameScene* create();

    /// Builds the layers and enters the level; false when a screen cannot be made.
    bool config() override;
    void update(float dt) override;

    Agenda& getAgenda() { return _agenda; }

    /// Holds the board's part of the screen; scaled on wide screens, and shaken.
    engine::Layer* getGameWrapperLayer() const { return _gameWrapper; }
    /// Inside the game wrapper; the camera moves it.
    engine::Layer* getCameraWrapperLayer() const { return _cameraWrapper; }
    GameBackdropLayer* getGameBackdropLayer() const;
    MGameLayer* getMGameLayer() const;
    MEFXShootingRole* getMEFXShootingRole() const;
    MGameTopBar* getMGameTopBar() const;
    MShooterLayer* getShootLayer() const;
    GameItemLayer* getGameItemLayer() const;
    BuddyLayer* getBuddyLayer() const;
    engine::Size getAfterSmartScaleContentSize() const;

    /// The opening: ready prompt, the items taken into the level, then the tutorial. Returns the wait for the tutorial.
    float showGameTips();
    /// Returns how long the prompt stays; 0 when none is shown.
    float showReadyGo();
    void showReadyGoFinish(engine::Node* prompt);
    void showBoxEffect();
    /// Plays the effects of the items taken into the level after the delay; returns when they will be over.
    float usedPowerEffect(float delay);
    void showGuideLayer();

    /// Opens the win or the fail popup.
    virtual void updateMGameOverLayer(bool win, int level = 0);

    /// Opens the launcher's touch input, once until `resetGameTouch`.
    virtual void initGameTouch();
    virtual void closeGameTouch();
    virtual void resetGameTouch() { _touchInitialised = false; }
    void openGameTouch();

    void shakeScreen();
    void openAlertEffect();
    void closeAlertEffect();
    void onOkClick(engine::Ref* sender, engine::ControlEvent event);

    // For callers outside this repository.
    /// For effects between the board and the shooter; made on first use.
    engine::Layer* getBGEffectLayer();
    void removeGameTouch() {}
    void updateBackgroundLayer();

private:
    void addWrappers();
    void addSideStrips();
    bool addScreens();

    Agenda _agenda;
    engine::WeakPtr<engine::Layer> _gameWrapper;
    engine::WeakPtr<engine::Layer> _cameraWrapper;
    engine::WeakPtr<engine::Layer> _pictureLayer;
    engine::WeakPtr<engine::Layer> _effectLayer;
    engine::WeakPtr<GameBackdropLayer> _backdrop;
    engine::WeakPtr<MGameLayer> _gameLayer;
    engine::WeakPtr<BuddyLayer> _buddyLayer;
    engine::WeakPtr<GameItemLayer> _itemLayer;
    engine::WeakPtr<MGameTopBar> _topBar;
    engine::WeakPtr<MEFXShootingRole> _shootingRole;
    engine::WeakPtr<AlertEffect> _alert;
    bool _touchInitialised = false;
    bool _readyPromptRunning = false;
    bool _shaking = false;
};
