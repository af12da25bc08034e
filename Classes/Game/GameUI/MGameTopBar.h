#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/scene/Layer.h"

#include <array>

namespace engine {
class Label;
class ProgressTimer;
} // namespace engine
class CreateBubbleItem;

/// The bar above the board: score, progress toward three stars, the level's target and the pause button.
class MGameTopBar : public SceneFileNode<engine::Layer> {
public:
    MGameTopBar();

    static MGameTopBar* Layer();
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;
    void onPauseClicked();

    /// Places the star marks by the level's standards.
    void initScore();
    /// Back to no score and no stars, for another attempt.
    void renewGameTop();
    /// Shows the model's score.
    void updateScore();
    void updateStars();
    /// The score's share of the three-star standard, not limited to 1. Lights the stars newly reached.
    float score2Percent(int score);
    void playAnimAddStar(int index);

    void setTargetFriendString(bool walk);
    /// For a rescued buddy of the colour `id`.
    void setTargetFriendStringWithID(int id);
    void playBlueBoxAnim(int id);
    CreateBubbleItem* getTargetFriend() const;
    /// Where rescued buddies fly to.
    engine::Vec2 getFriendWorldPositon() const;

    void smartScale();

    // For callers outside this repository.
    void setStars(int stars);
    void playAnimAddHouse();

private:
    struct StarMark {
        engine::WeakPtr<engine::Node> place;
        engine::WeakPtr<engine::Node> unlit;
        engine::WeakPtr<engine::Node> lit;
        bool reached = false;
    };

    void flyStarToMark(engine::Node* effect, int index);
    void lightMark(int index);
    void addTargetIcon();
    void showBuddyCount();

    engine::WeakPtr<engine::Label> _scoreLabel;
    engine::WeakPtr<engine::ProgressTimer> _progress;
    engine::WeakPtr<engine::Node> _starsFrame;
    std::array<StarMark, 3> _marks;
    engine::WeakPtr<engine::Label> _targetLabel;
    engine::WeakPtr<engine::Label> _reachedLabel;
    engine::WeakPtr<engine::Node> _iconHolder;
    engine::WeakPtr<CreateBubbleItem> _icon;
    engine::WeakPtr<engine::Node> _mask;
    int _threeStarScore = 0;
};

using MGameTopBarLoader = LoaderOf<MGameTopBar>;
