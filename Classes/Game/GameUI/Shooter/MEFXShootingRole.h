#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class ControlButton;
}
class CosPlayRole;
class GuideFingerLayer;
class MShooterLayer;
class Role;
class ShootLabelEffect;

/// The shooter character: holds the launcher, turns with the aim, shows the shots left and acts on the level's cues.
class MEFXShootingRole : public QCoreLayer {
public:
    MEFXShootingRole();

    static MEFXShootingRole* Layer();
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    virtual void addShootLayer();
    void addRole();

    MShooterLayer* getShooterLayer() const;
    /// The pivot of the aim, which holds the loaded bubble.
    engine::Node* getNodeTouch() const { return _pivot; }
    /// The figure, which holds the waiting bubbles at the two places below.
    engine::Node* getSpShooter() const { return _figure; }
    engine::Vec2 getBubble1Position() const;
    engine::Vec2 getBubble2Position() const;
    GuideFingerLayer* getGuideFinger() const;
    /// The swap button is off until the level's start, or its tutorial, switches it on.
    void setSwapEnabled(bool enabled);
    void onBtnChangeClicked();

    /// Turns toward the touch and has the launcher aim there; false when that is out of range.
    bool moveSlingshot(engine::Touch* touch, bool = true);
    /// Turns back to upright, at once or after a pause.
    void playShootAnim(bool now);
    /// Puts the bubble that flies into the board's space.
    void toShootActionBubble();

    /// Starts the level.
    void playInAnim() { playInAnimFinished(); }
    void playInAnimFinished();

    void shoot();
    void win();
    void lose();
    void resetMefxShootRole();
    /// A timeline of the costume; "diy" ends the shooting pose.
    void playCosPlayRoleAnim(const std::string& name);
    /// Reloads with a bubble of that id; answers how long that takes.
    float playShootBoxAnim(int id);

    void updateBubbleStepNum(int count);
    /// The number of shots left, at which step effects aim, and its position in its parent.
    engine::Node* getLbStepNum() const;
    engine::Vec2 getLbStepNumPosition() const;
    void playCure(int count, float delay);
    /// `count` is negative.
    void playPoisoning(int count);

    // The intros of the items taken into the level. Each starts at `delay` and moves it on.
    void addAimLineEffect(float& delay);
    void addThreeTurnEffect(float& delay);
    void addBubbleEffect(float& delay);
    void playCureIn();

    // For callers outside this repository.
    /// Whether a shot is in the air, or somebody has said so, which bars the launcher.
    bool getIsFlying() const;
    void setIsFlying(bool flying);
    void moveActionFinished();
    void playRoleComboAction();
    void addAimLineSoundEffect();
    void onAddThreeTurnEffect();

private:
    static void grow(engine::Node* bubble);

    void standInForMissingPlaces();
    /// Whether letting go now would press the button, and so must not shoot.
    bool isOnSwapButton(const engine::Touch& touch) const;
    std::array<engine::Node*, 4> turningParts() const;
    void leaveAimRange();
    void flyThirdBubbleIn(const engine::Vec2& worldPoint);
    void playOnLabel(void (ShootLabelEffect::*play)(), const std::string& number, float delay);

    engine::WeakPtr<engine::Node> _figure;
    engine::WeakPtr<engine::Node> _pivot;
    engine::WeakPtr<engine::Node> _floor;
    engine::WeakPtr<engine::Node> _place1;
    engine::WeakPtr<engine::Node> _place2;
    engine::WeakPtr<engine::Node> _costumeHolder;
    engine::WeakPtr<Role> _arms;
    engine::WeakPtr<QCoreLayer> _cannon;
    engine::WeakPtr<engine::ControlButton> _swapButton;
    engine::WeakPtr<GuideFingerLayer> _guideFinger;
    engine::WeakPtr<ShootLabelEffect> _shotLabel;
    engine::WeakPtr<MShooterLayer> _launcher;
    engine::WeakPtr<CosPlayRole> _costume;
    bool _outOfRange = false;
    bool _flying = false;
};

using MEFXShootingRoleLoader = LoaderOf<MEFXShootingRole>;
