#pragma once

#include "engine/action/Action.h"
#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {
class Node;
} // namespace engine
class GameModel;
class LevelOutcome;
class MBubLoader;
class MBubble;
enum class LevelEnd;
enum class MDeadType;

/// Runs one level from entry to win or loss, and moves the camera over it.
class GameCenterController : public engine::Ref {
public:
    enum class GameStatus { Ended = 0, Resumed = 1, Playing = 2 };
    enum class ComboType { Small = 0, Big = 1 };
    /// The game itself enters every level as `Board`; `Rings` plays the ring level of that number over the board.
    enum class Gameplay { Board, Rings };

    /// Where shots start, in world coordinates. The shooter character sets it.
    static inline engine::Vec2 Origin;

    static GameCenterController* getInstance();

    void beforeEnterGame(Gameplay gameplay = Gameplay::Board);
    void restart(Gameplay gameplay = Gameplay::Board);
    void reset();
    void gameCache();
    void pause();
    /// Ended also while the last shot is judged and more shots are offered.
    GameStatus getGameStatus() const;
    void setGameStatus(GameStatus status);
    /// Null outside a level.
    MBubLoader* getBubbleLoader() const { return _loader.get(); }
    bool getGameplayModelRing() const { return _gameplay == Gameplay::Rings; }
    void setShootBubble(MBubble* bubble);
    bool useItem(int type) const;
    /// Calls `task` after the delay, unless the level has been left or started anew; the level is not lost before. All
    /// that bears on the game and comes late comes this way, never through an action: those stop with their node and
    /// tie by frames.
    void after(float seconds, std::function<void()> task);
    /// The same for what is only seen, heard or scored. No loss waits for it, so it must leave the board alone, which
    /// checked builds enforce.
    void showLater(float seconds, std::function<void()> show);

    /// The test after a turn whose effects end in `delay` seconds.
    bool checkGameOver(float delay);
    bool checkNormalLevelOver(float delay);
    bool checkNoBuddyLevelOver(float delay);
    bool checkRollRingLevelOver(float delay);
    /// Whether only buddies that no colour can free are left.
    bool checkSpecialGameOver() const;

    /// Out of shots: offers more, or fails.
    void gameLastTen();
    /// A special rule ends play, though shots are left: `gameLastTen` or `gameFailed` comes next.
    void killGame(MDeadType cause);
    void gameFailed();
    /// Opens the popup of the loss, takes the life that it costs, and reports it; once per level entry.
    void gameAfterFailed();
    static bool doesLossCostLife();
    /// At the cost of a life the player leaves the level for the map, where a retry finds it offered again. Whatever is
    /// still under way can neither win nor lose it.
    void quit(bool forRetry);
    /// Won, lost or given up. Unlike running out of shots, this is final.
    bool isDecided() const;

    float popBonusBubbles(float delay);
    void beforeGameSuccess(float delay);
    void popFinished();
    void gameSuccess();
    /// Saves what the celebration has added to the win, opens its popup and reports it; once per level entry.
    void gameSuccessAnimFinished();
    void box2dDropFinished();
    void showYouWinFinish();

    void initCameraPostion();
    void moveCameraDown();
    void moveCameraDownFinish();
    /// Shows the top of the board and comes back.
    void moveCameraUpDown();
    void speedupMoveCamera();
    engine::Action* getCameraMoveUpAction() const;
    engine::Action* getCameraMoveDownAction() const;
    /// The pans under way, which a touch may hurry, and what runs at their ends; null when there is none.
    engine::Action* getMoveUp() const { return _moveUp; }
    void setMoveUp(engine::Action* action) { _moveUp = action; }
    engine::Action* getMoveDown() const { return _moveDown; }
    void setMoveDown(engine::Action* action) { _moveDown = action; }
    engine::Action* getMoveUpCallback() const { return _moveUpCallback; }
    void setMoveUpCallback(engine::Action* action) { _moveUpCallback = action; }
    engine::Action* getMoveDownCallback() const { return _moveDownCallback; }
    void setMoveDownCallback(engine::Action* action) { _moveDownCallback = action; }
    void enterGame();
    /// The shooter is in place: grants the shots of an item, reports the start and starts the recorder.
    void beginLevel();
    /// Reports the start to the Java side instead, and grants nothing.
    void announceLevelStart();

    /// A shot has left: costs a step.
    void efx_roleShoot();
    void efx_roleLose();
    void efx_roleWin();
    void efx_roleBreathe() {}
    void lastTenBall();
    float playComboEffect(ComboType, float /*time*/) { return 0; }
    void playComboRoleEffect(const std::string& name);

    // For callers outside this repository.
    void resume() {}
    void efx_roleHurry() {}
    void showExitWarning() {}
    void gameOverRetry() {}
    void returnMainScene() {}
    void onRetryBack() {}
    void openSetting() {}
    void clickBubbleGuide() {}
    void lockForTime() {}
    void beforeGameFailed(float delay);
    void dropAllBubblesFinished() { popBonusBubbles(_winDelay); }
    bool isPopFinished() const;
    bool isBox2dDropFinished() const;
    void showYouWin(bool finish);
    void gameLevelPass();
    void level1AnimCallBack(engine::Node*) { moveCameraDown(); }
    void handleEnterGame() { enterGame(); }
    /// Both remove the node whose animation has ended.
    void playComboEffectFinish(engine::Node* effect);
    void lockFinished(engine::Node* lock);
    void exitWithOutWarning_Retry();
    void exitWithOutWarning_Main();
    void next() { exitWithOutWarning_Retry(); }
    int getGameWinCount() const { return _winCount; }
    void setGameWinCount(int count) { _winCount = count; }
    int getGameFailCount() const { return _failCount; }
    void setGameFailCount(int count) { _failCount = count; }
    int getGamePauseCount() const { return _pauseCount; }
    void setGamePauseCount(int count) { _pauseCount = count; }
    int getShowAdThreshold() const { return _showAdThreshold; }
    void setShowAdThreshold(int threshold) { _showAdThreshold = threshold; }
    bool getIsPlayFbGameOver() const { return _playedGameOver; }
    void setIsPlayFbGameOver(bool value) { _playedGameOver = value; }

private:
    enum class Goal { Buddies, FirstRow };

    GameCenterController();
    ~GameCenterController() override;

    LevelOutcome& outcome() const;
    /// Ends play and closes the pause menu. False when the attempt already has its one end.
    bool decide(LevelEnd end);
    void afterLastEffect(std::function<void()> close);
    void syncItemsWithRecorder(int level);
    void layOutBoard(engine::Node* battleLayer, int level);
    bool concludeTurn(Goal goal, bool won, float delay);
    void winLevel(Goal goal, float delay, bool cheer);
    void runOutOfSteps(Goal goal, float delay);
    void judgeLastShot(Goal goal);
    bool isReached(Goal goal) const;
    void saveResult();
    void openEndPopup(bool won);
    float getCameraTopY() const;
    float getCameraTravelTime(float distance) const;

    std::unique_ptr<MBubLoader> _loader;
    Gameplay _gameplay = Gameplay::Board;
    float _cameraSpeed = 1;
    float _winDelay = 0;
    engine::RefPtr<engine::Action> _moveUp;
    engine::RefPtr<engine::Action> _moveDown;
    engine::RefPtr<engine::Action> _moveUpCallback;
    engine::RefPtr<engine::Action> _moveDownCallback;
    /// The attempt on stage. A retry prepares the next one while this one's end is still shown.
    engine::RefPtr<GameModel> _game;
    /// What the player had won in the level before this attempt.
    int _starsBefore = 0;
    bool _playedGameOver = false;
    int _winCount = 0;
    int _failCount = 0;
    int _pauseCount = 0;
    int _showAdThreshold = 0;
};
