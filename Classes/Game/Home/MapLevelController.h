#pragma once

#include "Classes/Game/PromptBox/DialogSlot.h"

class MLevelLayer;

/// Opens and closes the level-start dialog, and keeps what the game screens need to know of the player's choice.
class MapLevelController : public engine::Ref {
public:
    static MapLevelController* getInstance();

    /// Prepares a fresh game for a level, counted from 0, and offers it. Nothing while a dialog is open.
    void openLevelLayer(int level);
    void closeLevelLayerFinished() { _dialog.remove(); }
    /// Null unless one is open.
    MLevelLayer* getMLevelLayer() const;

    /// Scrolls the map to a level after a game.
    void beforeOpenIsland(int level);

    /// Selects the set of level files.
    int getGameLevelType() const { return _gameLevelType; }
    void setGameLevelType(int type) { _gameLevelType = type; }
    /// The backdrop of the current level, 1 to 4.
    int getBgLevelType() const;

    bool getIsUsePower() const { return _usePower; }
    /// Set from the title screen's start until the map is next entered from a level.
    bool getIsLevelStart() const { return _levelStart; }
    void setIsLevelStart(bool started) { _levelStart = started; }

    // For callers outside this repository.
    void closeLevelLayer();
    void setIsUsePower(bool use) { _usePower = use; }
    int getFriendNum() const { return _friendNum; }
    void setFriendNum(int count) { _friendNum = count; }
    int getGameFriendNum() const { return _gameFriendNum; }
    void setGameFriendNum(int count) { _gameFriendNum = count; }
    int getIsGuideLevelShow() const { return _guideLevelShow; }
    void setIsGuideLevelShow(int shown) { _guideLevelShow = shown; }
    bool getIsBackKeyCanTouch() const { return _backKeyCanTouch; }
    void setIsBackKeyCanTouch(bool can) { _backKeyCanTouch = can; }
    void onBackDelay() { _backKeyCanTouch = true; }

private:
    MapLevelController() = default;

    DialogSlot<MLevelLayer> _dialog;
    int _gameLevelType = 3;
    int _friendNum = 0;
    int _gameFriendNum = 0;
    int _guideLevelShow = 0;
    bool _usePower = false;
    bool _levelStart = false;
    bool _backKeyCanTouch = false;
};
