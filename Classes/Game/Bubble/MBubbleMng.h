#pragma once

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MMap.h"

#include <map>

/// The board: which bubble stands in which cell, the searches over it, and the course of a turn.
class MBubbleMng : public engine::Ref {
public:
    static MBubbleMng* getInstance();

    /// Builds the board from the loader's map on the game layer's battle layer.
    virtual void configUI(engine::Node* battleLayer, const BubbleMap& bubbles);
    void reset();
    void removeAllBubbleFromLayer();

    /// To be called wherever the board changes. Fails checked builds in a task of `showLater`, for which no loss waits.
    static void expectChange();

    const BubbleMap& getBubbleMap() const { return _board; }
    MBubble* getBubbleWithGrid(engine::Vec2 cell) const { return _board.at(MMap::Grid2Index(cell)); }
    /// The bubble that a cell stands for: for a hidden cell the multi-cell bubble that covers it.
    MBubble* getOwnerOfCell(int index) const {
        MBubble* bubble = _board.at(index);
        return bubble && bubble->getID() == BubbleId::Hidden ? _board.at(bubble->getHeadIndex()) : bubble;
    }
    /// The shot of the turn under way.
    MBubble* getPreBubble() const { return _shot; }
    int getSumOfBubbles() const { return _bubbleCount; }
    int getNumOfBuddyBubbles() const;
    int getNumOfMaxBuddyBubbles() const;
    /// -1 on an empty board.
    int getLowestRow() const;
    /// A colour of the board with equal chance; 0 when there is none.
    int drawBoardColor() const;
    /// The same for a bubble that changes: `current` only when there is no other, and also the colour of a bubble that
    /// has burst and stays.
    int drawNextColor(int current) const;
    void clearSelected() { MBubble::clearAllSelected(); }

    void preAddBubbleWithGrid(MBubble* bubble, engine::Vec2 cell);
    void putBubbleInGrid(MBubble* bubble, engine::Vec2 cell, bool replace);
    void putBubbleInGridFadeIn(MBubble* bubble, engine::Vec2 cell, float seconds);
    /// The bubble flies into its cell, from a point or from the bottom of the screen.
    void addBubbleInGrid(MBubble* bubble, engine::Vec2 cell, engine::Vec2 from);
    void addBubbleInGrid2(MBubble* bubble, engine::Vec2 cell);
    /// Empties the cell for a bubble that is about to take it; any other leaves by `MBubble::leaveGrid`.
    void deleteBubbleWithGrid(engine::Vec2 cell);
    /// Takes the cell's bubble off the board and the screen.
    void deleteBubbleWithLayer(engine::Vec2 cell);

    /// The chain through a cell, breadth first, starting with the cell's own bubble.
    BubbleList getChainedBubbles(engine::Vec2 cell);
    /// The coloured bubbles that `bubble` would chain if it stood in the cell, itself first.
    BubbleList getChainedBubblesForNoSpecialBubble(engine::Vec2 cell, MBubble* bubble);
    /// The valid, unmarked neighbours of a cell, whatever they are.
    static BubbleList getReladatedWithBubble(engine::Vec2 cell) {
        return MBubble::getRelatedMBubbles(cell, BubbleId::None, true, true);
    }
    /// Lets fall what hangs from nothing; answers when the last fall ends.
    float dropBubbles(float time);
    float dropBubbles_validate(float time);
    /// Gives the bubbles that the bursts under way will cut off their times of falling.
    void updateAroundBubbleTime(float time);
    float dropAllBubbles(float time, bool* comboShown = nullptr);
    float changeAllGrey();
    float explodeSampleColorBubbles(engine::Vec2 cell, int id, float time);

    void shootStartBubblesLogic();
    /// Resolves the turn of the shot given to `preAddBubbleWithGrid`.
    void validateBubble();
    /// Resolves a side shot; the turn steps wait for the main one.
    void validateBubble(engine::Vec2 cell);
    /// Resolves the turn of a shot that found no cell.
    void missShot();
    /// After a change that came later than its turn: lets fall what it cut off, and tests for the end again.
    void validateDelay(float dropTime = 0, float checkDelay = 0);
    void shootEndBubblesLogic(float end, float wait);
    void renewShootBubbles();
    float handleComboEffect(float time);
    void setWallBubbleAnim(engine::Vec2 screenPoint);
    /// Tells every bubble that the player has used an item.
    void applyItem(int itemType);

    void updateBombSnakeEffect(engine::Vec2 cell);
    void updateRainBowEffect(engine::Vec2 cell);
    void updateFireBombEffect(engine::Vec2 cell, bool innerOnly);
    void updateEarthQuakeEffect(engine::Vec2 cell);
    void clearBombArray(bool resetShake);
    bool getBubbleLight(engine::Vec2 cell, int id);

    /// The offset at which a player who had waited would have found the board at the last shot. Rules go by this,
    /// never by how far a scroll has got.
    float getRestingOffset() const { return _restingOffset; }
    void updateRestingOffset() { _restingOffset = scrollTargetFrom(_restingOffset); }
    float getCurrentOffset() const { return getBubbleLayerPosition().y; }
    engine::Vec2 getBubbleLayerPosition() const;
    /// A height, drawn anew each time, at which a falling bubble lands.
    float getButtomLine() const;
    bool isScreenIn(MBubble* bubble) const;
    /// The height of the ceiling while the lowest bubble is at its place above the launcher.
    float getTopYofBubbleLayer() const;
    float moveToRightPlace();
    void moveToRightPlaceDone();
    bool isMoveFinish() const { return _moveFinished; }
    engine::Vec2 getRotationPoint() const { return _rotationPoint; }
    void setRotationPoint(engine::Vec2 cell) { _rotationPoint = cell; }
    float getRotationLayerAngle() const;
    /// Turns the board further by the angle.
    void setRotationLayerAngle(float degrees);
    /// Bursts what a turning board has carried off the screen.
    void checkBubbleIsOutRange();

    /// In a level without buddies: by column, the marker that shows once the cell under the ceiling is free.
    const std::map<int, engine::RefPtr<engine::Node>>& getNoBuddyMap() const { return _noBuddyMarkers; }
    void addNoBuddyBubbleFlyDelay();
    /// Numbers the bonus pops of a win from 0.
    int nextBonusPop() { return _bonusPops++; }

    // For callers outside this repository.
    /// Turns every iron next to the shot towards it.
    void update_ID_102BubbleLogic();

private:
    MBubbleMng() = default;

    void store(MBubble* bubble, engine::Vec2 cell, engine::Node* parent);
    void evict(MBubble* bubble);
    void validateAfterStep();
    void count(const MBubble* bubble, int change);
    void add(MBubble* bubble, engine::Vec2 cell, engine::Node* parent);
    void addCeilingPicture();
    void addNoBuddyBubbleInTop();
    float startingCeiling() const;
    void placeBattleLayer();
    float scrollTargetFrom(float scroll) const;
    void endTurning();
    void showAngle(float degrees);

    template <class Accept>
    void flood(BubbleList& found, size_t first, Accept accept);
    template <class Holds>
    BubbleList findLoose(Holds holds);
    /// The chain that a bubble of that id would make in the cell, without that bubble.
    BubbleList findChainAround(engine::Vec2 cell, int id, bool withSpecials);
    bool isWithinReach(const MBubble* bubble) const;
    float dropUnanchored(float time, const MBubble* burstsInstead);

    void endTurn(float end, float wait);
    void runPhase(TurnPhase phase);
    void updateShootBubbleCombeLogic(float wait);
    void updatePlasterBubbleNum();
    void updateCreateBubbleLogic();
    void updateBubbleSpdrLogic();
    void updateBuddyBubbleState();
    void updateColorBubbleLogic();
    void updateWallBubbleLogic();
    void updateSkyBubble2Logic(float end);
    void updateNoBuddyFirstRow();
    bool offersColor(int color) const;

    void markForPreview(MBubble* bubble);

    BubbleMap _board;
    engine::WeakPtr<engine::Node> _battleLayer;
    engine::WeakPtr<engine::Node> _rotationLayer;
    engine::RefPtr<MBubble> _shot;
    int _bubbleCount = 0;
    int _buddyCount = 0;
    int _startingBuddyCount = 0;
    int _bonusPops = 0;
    bool _moveFinished = true;
    bool _validationAhead = false;
    /// Another scroll was asked for while one ran.
    bool _scrollWanted = false;
    float _restingOffset = 0;
    /// Where the turning that is under way will end.
    float _restingAngle = 0;
    engine::Vec2 _rotationPoint;
    std::map<int, engine::RefPtr<engine::Node>> _noBuddyMarkers;
    std::vector<engine::RefPtr<MBubble>> _preview;
    /// Scratch space of the anchor search.
    BubbleList _anchored;
};
