#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

#include <string>

namespace engine {
class Node;
}
class CreateBubbleItem;
class MBubble;

/// Shows the board's short-lived effects and sees to it that they remove themselves. An effect whose host, scene file
/// or timeline is missing is not shown.
class AnimationController {
public:
    static AnimationController* getInstance();

    /// The host of effects in screen coordinates; the game scene adds it to its camera layer.
    engine::Node* createAnimationNode();
    /// The host of effects in board coordinates; the game layer adds it to its rotation layer.
    engine::Node* createAnimationBubbleNode();
    void cacheAnimation(const std::string& file);
    /// What a travelling effect begins and ends with: it is shown, and removed.
    static void animationStart(engine::Node* effect);
    static void animationFinished(engine::Node* effect);

    /// These play a timeline once and answer the effect, or null when it is not shown.
    CreateBubbleItem* playAnimationForNode(engine::Node* host, const std::string& file, const std::string& timeline,
                                           engine::Vec2 position, int z = 0);
    CreateBubbleItem* playBubbleAnimation(const std::string& file, const std::string& timeline, engine::Vec2 position,
                                          bool onTop = false);
    CreateBubbleItem* playScreenAnimation(const std::string& file, const std::string& timeline, engine::Vec2 position,
                                          bool onTop = false);

    /// `color` is 0-7, or 8 for a bubble without one.
    void playAnimationExplodeScoreEffect(engine::Vec2 position, int score, int color, float delay);
    void playAnimationExplodeScreenScoreEffect(engine::Vec2 position, int score, int color, float delay);
    /// Where a falling bubble meets the water.
    void playSeaSplash(engine::Vec2 position);

    /// A swallowed shot sinks into a bog, or onto spikes.
    void playAnimationBog2(engine::Vec2 from, engine::Vec2 to, float seconds, int id);
    void playAnimationStab(engine::Vec2 from, engine::Vec2 to, float seconds, int id);
    /// Shots gained or lost fly to the counter.
    void playAnimationStep(engine::Vec2 from, engine::Vec2 to, float seconds, const std::string& timeline);
    void playAnimationLaser(engine::Vec2 from, engine::Vec2 to, float delay, float seconds);
    void playAnimationTimePosion(engine::Vec2 from, engine::Vec2 to);
    void playAnimatiionArtistBubble(engine::Vec2 from, engine::Vec2 to);
    /// The effect's particles take the colour of the id.
    void playAnimationColorBubble(const std::string& file, const std::string& timeline, engine::Vec2 position, int id);
    void playAnimationScreenColorBubble(const std::string& file, const std::string& timeline, engine::Vec2 position,
                                        int id);

    // For callers outside this repository.
    engine::Node* getAnimationNode() const;
    engine::Node* getAnimationBubbleNode() const;
    /// A host that no effect uses.
    engine::Node* createAnimationBatchNode(const std::string& name);
    CreateBubbleItem* playTopScreenAnimation(const std::string& file, const std::string& timeline,
                                             engine::Vec2 position);
    void playAnimationBogBezier(MBubble* bubble, bool alternate);
    void playAnimationGold(engine::Vec2 position);
    void playScreenAnimationStarBubble(engine::Vec2 to, float seconds);

private:
    AnimationController() = default;

    void playAnimationTimePosionFinish(engine::Vec2 position);
    void playScreenAnimationStarBubbleFinish(engine::Vec2 position);

    engine::WeakPtr<engine::Node> _screenHost;
    engine::WeakPtr<engine::Node> _boardHost;
};
