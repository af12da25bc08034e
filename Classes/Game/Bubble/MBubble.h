#pragma once

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Bubble/BubbleKind.h"
#include "Classes/Game/Bubble/BubbleLook.h"
#include "Classes/Game/Bubble/CustomMap.h"
#include "engine/scene/Layer.h"

#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

/// What a shot did for the combo.
enum class BubbleComboState { Break = -1, Keep = 0, Burst = 1 };

/// The moments of a turn at which every bubble of the board is asked to act, in their order.
enum class TurnPhase { ShotStart, CountDown, Spawn, ChangeColor };

/// A bubble on the board or in the launcher, and the base of every special kind.
///
/// What is seen of it is its `BubbleLook`, on which every setter repeats itself.
///
/// Most rules act on the board at once and only their looks are delayed: a `float` argument is the number of seconds
/// from now at which a thing is to be seen, and a `float` result tells the turn how long to wait for it. A rule that
/// itself comes later goes through `after`, never through an action, and what only shows it through `showLater`.
class MBubble : public engine::Layer, public BubbleId::Predicates {
public:
    /// Replaces the whole course of `explode`; may move the time on.
    using ExplodeHook = std::function<void(MBubble*, float& time)>;

    /// A plain bubble, whatever the id; `MBubLoader::matchBubble` makes the kinds. Null without a game scene.
    static MBubble* create(int id, BubbleMode mode = BubbleMode::Sprite);
    static std::string frameNameOf(int id);

    MBubble();
    ~MBubble() override;

    using Layer::init;
    bool init(int id, BubbleMode mode) { return initWithID(id, mode); }
    virtual bool initWithID(int id, BubbleMode mode, const char* frameName = nullptr);
    /// The bubble that flies when the launcher fires this one.
    virtual MBubble* copy();
    /// Loads ahead what the burst will need.
    virtual void cache();

    // Identity.
    int getID() const { return _id; }
    virtual void setID(int id);
    bool isSpecial() const { return isSpecialBubble(_id); }
    /// The id that the bubble is about to take, or its own.
    int getNextId() const { return _nextId == BubbleId::None ? _id : _nextId; }
    void setNextId(int id) { _nextId = id; }
    /// Gives the cell to a new bubble of the next id.
    virtual void putBubbleForNextId();
    void putBubbleForNextIdDelay();
    /// Takes the next id itself.
    virtual void setBubbleForNextId() { setID(getNextId()); }
    void setBubbleForNextIdDelay();
    void changePolluteBubble();

    // State.
    bool isValid() const { return _valid; }
    virtual void setIsValid(bool valid) { _valid = valid; }
    bool isExplode() const { return _exploding; }
    bool isWaitExplode() const { return _waitsToExplode; }
    float getWaitExplodeSec() const { return _waitExplodeDelay; }
    /// When the bubble falls if the bursts under way cut it off; 0 while nobody has said.
    float getExplodeDelayTime() const { return _explodeDelay; }
    void setExplodeDelayTime(float seconds) { _explodeDelay = seconds; }
    /// The earliest time at which a blast has reached the bubble.
    float getTempExplodeTime() const { return _tempExplodeTime; }
    void setTempExplodeTime(float seconds);
    void setIsValidateBubble(bool value) { _validateBubble = value; }
    bool isStriked() const { return _struck; }
    void setIsStriked(bool struck) { _struck = struck; }
    void setIsPowerShootBubble(bool value) { _powerShot = value; }
    BubbleComboState getShootComboState() const { return _comboState; }
    void setShootComboState(BubbleComboState state) { _comboState = state; }
    void setStepBubbleType() { _stepBubble = true; }
    void setExplodeHook(ExplodeHook hook) { _explodeHook = std::move(hook); }

    /// The scratch mark of the searches. A mark is the number of the search that set it, so clearing all is one step.
    bool isSelected() const { return _mark == _currentMark; }
    void setSelected(bool selected) { _mark = selected ? _currentMark : 0; }
    static void clearAllSelected() { ++_currentMark; }

    // Place.
    /// The cell that the board gave the bubble; it stays known after the bubble has gone off. Negative if none.
    int getCellIndex() const { return _cellIndex; }
    void setCellIndex(int index) { _cellIndex = index; }
    virtual engine::Vec2 gridLocation() const;
    bool isOnGrid() const;
    /// Takes the bubble off the board, unless another bubble has its cell. It stays on screen to burst or fall, and is
    /// seen to leave at `time`.
    void leaveGrid(float time = 0);
    /// Gives the bubble's cell to `successor` and removes the bubble. False, and the successor is discarded, when
    /// it is null or the cell is no longer this bubble's.
    bool replaceOnGrid(MBubble* successor);
    engine::Vec2 getScreenPosition() const;
    /// Whether the bubble can be seen just now.
    bool isViewSizeIn() const;
    /// The middle of the bubble's cell, wherever a shove has it swinging.
    engine::Vec2 getRestingPosition() const;
    /// Its height on the screen with the board at rest. Rules go by this, as do the three tests below.
    float getRestingHeight() const;
    bool isScreenIn() const;
    bool isDesignScreenIn() const;
    /// Not above the part of the screen in which the level is played.
    bool hasScrolledIn() const;
    /// Less than ten rows above the lowest bubble.
    bool isNearBottom() const;

    // Neighbours and chains.
    /// The valid, unmarked neighbours in direction order: with `any` whether they match or not, with `chained` also
    /// those under a chain overlay.
    virtual BubbleList getRelatedMBubbles(bool any, bool chained);
    static BubbleList getRelatedMBubbles(engine::Vec2 cell, int id, bool any, bool chained);
    /// May this bubble join a chain that reaches it from a bubble of that id?
    virtual bool isChained(int chainId) const;
    /// The test by which `getRelatedMBubbles` takes this bubble as the neighbour of one with that id.
    bool isRelatedTo(int id, bool any, bool chained) const {
        return _valid && !isSelected() && (chained || !isChainType()) && (any || isChained(id));
    }
    virtual bool isChained(MBubble* other, int) const { return isChained(other->getID()); }
    bool isCanEliminate();
    /// Neither snow nor sleep keeps the bubble from taking part.
    bool canReact() const { return !_snow && !_asleep; }

    // The landed shot, in the order in which the turn calls.
    void getShootAnimArray(BubbleList& list);
    float striked();
    virtual float validate();
    virtual float afterExplodeStrike();
    void shootAnim(const BubbleList& list);
    float checkWaitState();
    static void playPopSound(int chainSize);
    /// Lets the shooter show what poison and cure did to the shots left in this turn.
    static void playToxinBubbleAnim();

    // Hooks through which the board reaches the kinds.
    /// A shot has landed next to the bubble and is about to be judged. Both are called; the second is for rules that
    /// act on the shot.
    virtual float onStriked(int /*shotId*/) { return 0; }
    virtual float onStriked(MBubble* /*shot*/) { return 0; }
    /// A shot next to the bubble has been judged and is still there.
    virtual float onAfterExplodeStrike(int /*shotId*/) { return 0; }
    virtual void takeTurn(TurnPhase) {}
    /// The player has used an in-game item of that type.
    virtual void onItemUsed(int itemType);
    /// The aim line has begun or ceased to pass through the bubble.
    virtual void setCrossedByAim(bool crossed);
    /// Going off under a flash line.
    virtual float explodeFlash(float time) { return explode(time); }
    /// The other cells of a multi-cell bubble; the loader fills them with hidden bubbles.
    virtual std::vector<int> getCoveredCells() const { return {}; }
    /// For a hidden bubble: the cell of the bubble that it stands for.
    virtual int getHeadIndex() const { return -1; }
    /// The colours, counted from 1, that a changing bubble goes through.
    virtual std::span<const int> getChangeIds() const { return {}; }
    /// Whether the shot of this turn has just given a cloud its colour.
    virtual bool getIsFirstStriked() const { return false; }
    virtual void setIsFirstStriked(bool) {}

    // Bursting.
    /// Sets the bubble off, once. Answers when the last bubble that it sets off in turn starts to go.
    virtual float explode(float time);
    /// What going off does to the board.
    virtual float forceExplode(float time);
    virtual void explodeEffect();
    virtual void explodeEffect(engine::Vec2 point);
    void explodeEffectDelay(float time);
    virtual float getExplodeEffectTime() const { return _kind->burstTime; }
    virtual void explodeScore(float time);
    virtual void explodeScoreDelay();
    virtual void explodeDeprecatedAirBubble(float time);
    /// Goes unseen and without a score, as a swallowed shot does.
    float shrink(float time, engine::Vec2 point);
    /// Leaves the screen after the delay.
    void vanish(Vanish style, float time);
    /// In a level without buddies a cell under the ceiling frees one.
    void playNoBuddyExplode(float time);
    virtual float amx_disappear(float time);
    /// The pop of a bonus bubble.
    virtual void amx_disappear_callback(float time);
    virtual void explodeSoundCallback();

    // Falling.
    virtual float drop(float time);
    virtual float dropEffect(float time);
    virtual void dropEffect();
    virtual float getDropEffectTime() const { return 1; }
    virtual void dropExplodeEffect();
    virtual float getDropExplodeTime() const { return getExplodeEffectTime(); }
    virtual void dropScore(float time);
    void dropScore() { dropScore(getDropExplodeTime()); }
    virtual float amx_disappear_drop(float time) { return amx_disappear(time); }
    void toBox2dBubbleCallback();

    // Arriving.
    void playMoveAnim(engine::Vec2 from, engine::Vec2 to);
    void playMoveAnim2(engine::Vec2 from, engine::Vec2 to);
    void moveFinished();
    void bounceBouble();
    void playBubbleFadeIn(float seconds);

    // Snow.
    void initSnow(bool snow);
    /// Whether the bubble is under snow; with `melt` it no longer is afterwards.
    bool isSnow(bool melt);
    void dropSnow() { isSnow(true); }
    void removeRelatedBubbleSnow();

    // Spiders.
    bool isSpdr() const { return _spider; }
    void setSpdr(bool on);
    void addSpdrFormPosition(engine::Vec2 from);
    /// The spider is seen to arrive.
    void spdrGameOver();
    void removeSpdr();
    void spdrDrop();
    void setSpdrInvalid() { _look.disarmSpider(); }

    // Chain overlays and sleep.
    virtual void setChainType(int chainId, bool on);
    std::map<int, bool> getAllChainType() const;
    bool isChainType() const { return _chainTypes != 0; }
    void addChainMaster(int cellIndex);
    /// True when no master is left and the bubble wakes.
    bool removeChainMaster(int cellIndex);
    void removeChainMasterDelay() { playEffect({"ChainEffect"}); }
    bool isSleep() const { return _asleep; }
    virtual void setSleepState(bool asleep);
    void setNormalSleep(bool grey);
    bool isManualSleep() const { return _manualSleep; }
    void setManualSleepState(bool value) { _manualSleep = value; }

    // Look.
    virtual void setItem(CreateBubbleItem* item);
    virtual void setItem(CreateBubbleItem* item, int z);
    virtual void removeItem() { _look.removeItem(); }
    /// Null for a bubble without an item, and when the item's scene file is missing.
    virtual CreateBubbleItem* getItem() const { return _look.getItem(); }
    /// Where the look stands relative to the bubble.
    virtual engine::Vec2 getLookOffset() const { return {}; }
    virtual engine::Node* getItemNode() const { return _look.getItemHolder(); }
    virtual engine::Sprite* getBubbleSprite() const { return _look.getSprite(); }
    void setBubbleSprite(const std::string& frameName);
    virtual void setBubbleOpacity(float opacity);
    void setIsBombVisible(bool visible) { _look.showBlastMarker(visible); }
    void change2Gray();
    /// Takes the bubble and its look off the board's layers, keeping their place on screen.
    void toOtherLayer(engine::Node* layer, int z = 0);
    void toScreenLayer();
    virtual void onBubbleEnter();
    virtual void onBubbleExit();
    virtual void playEnterAnim();
    /// At the bubble, on the board or on the screen. Null when the effect is missing.
    CreateBubbleItem* playEffect(const BubbleEffect& effect) const;
    CreateBubbleItem* playEffectOnScreen(const BubbleEffect& effect, bool onTop = false) const;
    /// Both bear a missing item or timeline, which lasts 0 seconds.
    void playItemAnim(const std::string& timeline);
    float getItemAnimTime(const std::string& timeline) const;

    /// As the functions of `GameCenterController`, keeping the bubble alive until then. Stopping its actions does not
    /// cancel them.
    void after(float seconds, std::function<void()> task);
    void showLater(float seconds, std::function<void()> show);

    using Layer::setPosition;
    void setPosition(float x, float y) override;
    void setScale(float scale) override;
    void setScale(float x, float y) override;
    void setScaleX(float scale) override;
    void setScaleY(float scale) override;
    void setRotation(float degrees) override;
    void setRotationSkewX(float degrees) override;
    void setRotationSkewY(float degrees) override;
    void setAnchorPoint(const engine::Vec2& anchor) override;
    void setVisible(bool visible) override;
    void setOpacity(uint8_t opacity) override;
    void removeFromParent() override;
    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform, uint32_t parentFlags) override;

    // For callers outside this repository.
    float getNextIdDelayTime() const { return _nextIdDelay; }
    void setNextIdDelayTime(float seconds) { _nextIdDelay = seconds; }
    void setIsWaitExplode(bool waits) { _waitsToExplode = waits; }
    void setWaitExplodeSec(float seconds) { _waitExplodeDelay = seconds; }
    bool isValidateBubble() const { return _validateBubble; }
    bool getIsPowerShootBubble() const { return _powerShot; }
    void explodeDelayFinished();
    void handleShootAnim(const BubbleList& /*shoved*/) {}
    virtual void setItemBelowSprite(CreateBubbleItem* item);
    virtual void changetoBubbleItem(CreateBubbleItem* item);
    virtual void setItemSpine(engine::Node* skeleton) { _look.setSkeleton(skeleton); }
    virtual engine::Node* getItemSpine() const { return _look.getSkeleton(); }
    virtual void removeItemSpine() { _look.removeSkeleton(); }
    void changeItemLayer();

protected:
    static constexpr float kOpacityUnderAim = 100;

    /// The `init` of a kind: draws by item if the kind names one, else by sprite. `kind` must outlive the bubble.
    bool initWithKind(int id, const BubbleKind& kind);
    bool initWithKind(int id, const BubbleKind& kind, BubbleMode mode);
    virtual CreateBubbleItem* loadItem(const char* file);
    const BubbleKind& getKind() const { return *_kind; }

    /// In place of the jump of a fall: shows the effect and sinks out of sight.
    void collapse(const BubbleEffect& effect, float distance);
    /// The burst of the bubble's colour where it lands.
    void playColorBurstOnScreen() const;
    /// The score of a bubble that an item made, else the ordinary one.
    void scoreAsPowerShot(float time);
    /// The spider and the snow go when the bubble does.
    void shedCoverAfter(float time);
    /// Puts the sign on the bubble that an item has disarmed it.
    void showHarmless();
    void recordChainType(int chainId, bool on);

    void setExploding(bool exploding) { _exploding = exploding; }
    /// A changing bubble is about to be replaced and does not fall.
    void setChanging(bool changing) { _changing = changing; }

private:
    BubbleList getReactingNeighbors();
    bool isStillInPlay() const { return !_exploding && !_waitsToExplode; }
    void offerToSwallowers(const BubbleList& neighbors);
    void catchPollution(const BubbleList& neighbors);
    bool triggerStars();
    float burstChain(const BubbleList& chain, bool starBurstsIt);
    bool scheduleChange(int shotId, float time);
    bool hasColorBurst() const;
    void dropExplodeEffectStart();

    static inline uint64_t _currentMark = 1;

    // What the searches read stands together, in one cache line.
    uint64_t _mark = 0;
    int _id = 0;
    int _cellIndex = -1;
    float _explodeDelay = 0;
    bool _valid = false;
    bool _exploding = false;
    bool _waitsToExplode = false;
    bool _snow = false;
    bool _asleep = false;
    uint8_t _chainTypes = 0;
    const BubbleKind* _kind;

    int _nextId = BubbleId::None;
    /// The turn in which the bubble went, whose combo its score takes.
    size_t _scoringTurn = SIZE_MAX;
    float _nextIdDelay = 0;
    float _tempExplodeTime = 100;
    float _waitExplodeDelay = 0;
    BubbleComboState _comboState = BubbleComboState::Break;
    BubbleMode _mode = BubbleMode::Sprite;
    bool _changing = false;
    bool _validateBubble = false;
    bool _spider = false;
    bool _stepBubble = false;
    bool _onBoard = true;
    bool _struck = false;
    bool _powerShot = false;
    bool _manualSleep = false;
    std::vector<int> _chainMasters;
    ExplodeHook _explodeHook;
    BubbleLook _look{*this};
};
