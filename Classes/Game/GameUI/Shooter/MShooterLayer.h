#pragma once

#include "Classes/Game/Bubble/BubbleData.h"
#include "Classes/Game/GameUI/Shooter/AimPath.h"
#include "Classes/Game/GameUI/Shooter/BubbleQueue.h"
#include "engine/base/Ref.h"
#include "engine/scene/Layer.h"

#include <array>
#include <deque>

namespace engine {
class Sprite;
}
class MBubble;
class MEFXShootingRole;
class MoveAimLine;

/// The launcher: follows the finger with a traced path, flies the loaded bubble along it, hands the landing to the
/// board and keeps the queue of loaded bubbles. Its parts lie in MShooterLayer_*.cpp; the geometry is `PathTracer`'s.
///
/// To shoot without a touch: `if (launcher->canShoot()) { launcher->updateCollimation(target); launcher->fire(); }`
class MShooterLayer : public engine::Layer {
public:
    enum ShootRoleState : int { kLevelOver = 0, kLevelLost = 1, kUnchanged = 2, kBreathe = 3 };
    enum BlastKind { kNoBlast = 0, kBombBlast = 1, kFireBlast = 2, kSnakeBlast = 3 };
    enum MarkerKind { kSideMarker0 = 0, kSideMarker1 = 1, kBlastMarker = 2, kSnakeMarker = 3 };
    /// The index of the main path; the side paths are 0 and 1.
    static constexpr int kMainPath = -1;

    MShooterLayer();
    ~MShooterLayer() override;

    static MShooterLayer* Layer(MEFXShootingRole* role);
    using engine::Layer::init;
    bool init(MEFXShootingRole* role);
    void onExit() override;
    void update(float dt) override;

    /// Readies the launcher for a level whose bubbles have just been loaded.
    void setShooterLayerContent();
    /// Drops everything of the last attempt.
    void resetShootLayer();

    // Touches. Playback ends a touch that never began, with none.
    virtual void openTouch();
    virtual void closeTouch();
    bool onTouchBegan(engine::Touch* touch) override;
    void onTouchMoved(engine::Touch* touch) override;
    void onTouchEnded(engine::Touch* touch) override;
    void onTouchCancelled(engine::Touch* touch) override;

    // Aiming.
    void updateCollimation(const engine::Vec2& target);
    void aim(int index);
    void aim_wheel(int index);
    /// Where a shot of this slope would rest; (-1, 0) when nowhere.
    engine::Vec2 aim_Check(float slope) const;
    void clearPath();
    void clearAirBubbleEffect();
    const AimPath& getPath() const { return _path; }
    /// The part of a path that the player is shown.
    std::vector<engine::Vec2> getAimLinePointArray(const std::vector<engine::Vec2>& path) const;
    /// From where the last path rested to where it was heading.
    const AimSegment& getLastSegment() const { return _lastSegment; }
    bool getIsThreeAimLine() const { return _threeAimLine; }
    void setIsThreeAimLine(bool on) { _threeAimLine = on; }

    // Shooting.
    /// Whether a release would send a bubble off now.
    bool canShoot() const;
    /// Sends off the side shots and the main shot along the paths aimed.
    void fire();
    void shoot();
    void shoot(int index);
    /// The bubble that is seen to fly: a copy of the one in the hand, made when it is first asked for.
    MBubble* getShootActionBubble();
    void beforeShoot();
    void beforeShootFinished();
    void shootCompleted();
    void shootCompleted0() { sideShotCompleted(0); }
    void shootCompleted1() { sideShotCompleted(1); }
    void shootCompletedAll();
    /// Ends the main flight where it is and leaves the turn to the caller. Answers the id of the bubble, if one flew.
    std::optional<int> interceptShot();
    virtual void playBounceSound();
    /// False from a release or the start of a swap until that is over.
    bool isReady() const { return _state == State::Ready; }
    /// Bars the launcher, or frees it again. A shot on its way frees it by itself.
    void setIsReady(bool ready);
    /// Whether the main shot is in the air.
    bool isFlying() const { return _state == State::Flying; }

    // The queue.
    void initShootBubble();
    virtual void usePre1AsShoot();
    virtual void refreshShootBubble();
    virtual void swithBubble();
    void renewBubbles();
    void updateBubblesStatus();
    /// Puts another bubble into the hand and remembers the plain one that it replaces.
    void setShootBubble(MBubble* bubble);
    void recoverShootBubble();
    void setShootRoleState(int state);
    MBubble* getShootBubble() const;
    MBubble* getPre1() const;
    MBubble* getPre2() const;
    /// The hand, the first and the second waiting bubble; null where there is none.
    std::array<MBubble*, 3> getAllShootBubble() const;
    void pre1WithoutPre2CallBack(MBubble* joining);
    void ballChangeOverCallBack();

    // Previews of what a power bubble would hit.
    BlastKind isBombEffect() const;
    bool handleBombEffect();
    bool handleRainBallEffect();
    bool handleEarthQuakeEffect();
    void showBombEffect(const engine::Vec2& point, int kind);
    void clearPropsEffect();

    // Turning boards, and the hints of the first level.
    /// Turns the board by the swing of the last aim.
    void power();
    void showBubbleLight();
    void checkBubbleLight();

    // For callers outside this repository.
    /// The id of the plain bubble that is ready to be shot, else -1.
    int getBubbleID() const;
    void pre1WithPre2CallBack(MBubble* joining);
    void getpre2BubbleNoStep();
    void showGuideFinger(bool visible);

private:
    /// Only when ready does a bubble leave the launcher, and nothing can be aimed while the main shot flies.
    enum class State {
        Ready,
        Barred,
        Flying,
        /// The turn waits for the side shots.
        Landed,
        /// The same, but the turn is with whoever caught the main shot.
        Intercepted,
    };

    /// What is seen of the queue's last move.
    enum class Loading {
        Done,
        /// A bubble is on its way into the hand, which cannot shoot it yet.
        ToHand,
        /// The hand is loaded, and a bubble is on its way to those that wait.
        Waiting,
        /// The level is over, and the queue stays empty.
        Closed,
    };

    struct PastAim {
        engine::Vec2 target;
        std::optional<engine::Vec2> cell;
    };

    struct SideShot {
        AimPath path;
        engine::RefPtr<MBubble> bubble;
        std::optional<engine::Vec2> cell;
    };

    static void discard(engine::RefPtr<MBubble>& bubble);

    int loadedId() const;
    /// Whether the bubble in the hand is one whose whole path and blast are shown.
    bool holdsAimedPower() const;
    bool isLevelInPlay() const;

    void startPose();
    void endPose();
    void cancelAim();
    void rememberAim();
    void forgiveWobble();
    void followBoard();
    void erasePaths();
    std::vector<engine::Vec2> airCells() const;
    void drawAimLines(float dt);

    std::optional<engine::Vec2> settleLandingCell();
    void recordShot(const engine::Vec2& cell);
    void reserveCell(MBubble* shot, const engine::Vec2& cell);
    void flySideShot(int index);
    void flyMainShot(const std::optional<engine::Vec2>& cell);
    void endFlight(State end);
    void sideShotCompleted(int index);
    void playTurn();
    void dropFlights();

    void loadRecordedQueue();
    void renewForRings();
    void layOutWaiting();
    void layOutHand();
    void fillQueue();
    void showMoveUp(bool twoWaited);
    void bringIn(MBubble* newcomer, float wait, const engine::Vec2& place);
    void popIntoHand(MBubble* bubble, float seconds, bool anticipate);
    void finishMoveUp();
    void clearQueue();
    engine::Vec2 handPointIn(const engine::Node* space) const;

    void showPreviews();
    void previewBlast(BlastKind kind, const engine::Vec2& cell);

    /// The character holds the launcher and outlives it.
    MEFXShootingRole* _role = nullptr;

    bool _poseStarted = false;
    engine::Vec2 _touchStart;
    /// The last aims of this touch, oldest first.
    std::deque<PastAim> _history;

    bool _threeAimLine = false;
    /// The target under the finger, also while the hand is empty and nothing can be traced.
    std::optional<engine::Vec2> _target;
    float _slope = 0;
    AimPath _path;
    AimSegment _lastSegment;
    float _swingAngle = 0;
    MoveAimLine* _mainLine = nullptr;
    std::array<MoveAimLine*, 2> _sideLines = {};

    State _state = State::Ready;
    /// The bubble from the hand, which is seen on the first segment, and the copy that flies in the board's space.
    engine::RefPtr<MBubble> _detached;
    engine::RefPtr<MBubble> _flying;
    /// Where the main shot will stay; none when it leaves the board again.
    std::optional<engine::Vec2> _landingCell;
    std::array<SideShot, 2> _sides;
    std::vector<engine::Vec2> _passedAirCells;
    std::vector<engine::RefPtr<MBubble>> _displacedAir;

    BubbleQueue _queue;
    Loading _loading = Loading::Done;
    std::optional<BubbleData> _saved;

    engine::Sprite* _mainMarker = nullptr;
    std::array<engine::Sprite*, 2> _sideMarkers = {};
};
