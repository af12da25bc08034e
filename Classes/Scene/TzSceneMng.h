#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace engine {
class Node;
class Scene;
} // namespace engine

class CreateBubbleItem;
class MMainUsedScene;
class MNorGameScene;

/// Owns the UI scene and the game scene, and switches between them behind the cloud transition.
class TzSceneMng : public engine::Ref {
public:
    enum GameState { kStateUI = 0, kStateGame = 1 };

    /// What the middle of a cloud transition switches to.
    enum Target { kTargetGame = 0, kTargetLevelDialog = 1, kTargetMap = 3 };

    static TzSceneMng* getInstance();

    /// Shows the first scene of the process.
    void startGame();
    void openHomeScreen();
    /// Builds a game scene for the current game model, unless a level runs already.
    void startMainGame();
    /// Leaves the level for the map.
    void openUIIslandScene();
    /// The same, and offers that level again.
    void openUILevelScene(int offset);

    MMainUsedScene* getUIScene() const;
    /// Null whenever no level runs.
    MNorGameScene* getGameScene() const;

    /// Lets the clouds close over the running scene, switches to the target and lets them open again.
    void startScene(int target);
    void startSceneFinished(engine::Node* closed);
    void startSceneAdFinished(engine::Node* closed);

    void runScene(engine::Scene* scene);

    // For callers outside this repository.
    /// Takes clouds away that have opened; those of `startScene` go by themselves.
    void startSceneFinished2(engine::Node* opened);
    int getGameState() const { return _gameState; }
    bool getIsStartFinished() const { return _startFinished; }
    void setIsStartFinished(bool finished) { _startFinished = finished; }
    /// One of three cloud effects, with a tip for the player.
    CreateBubbleItem* randomAnim();
    void resetGameByGameVideo();
    void setGameScene(MNorGameScene* scene);
    void setUIScene(MMainUsedScene* scene);
    void startGameWithLevelData(int, const std::string&) {}

private:
    TzSceneMng();
    ~TzSceneMng() override;

    void switchToTarget();

    engine::RefPtr<MMainUsedScene> _uiScene;
    engine::WeakPtr<MNorGameScene> _gameScene;
    GameState _gameState = kStateUI;
    int _target = kTargetGame;
    bool _startFinished = false;
};
