#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class Label;
class ParticleSystem;
} // namespace engine

class LifeCounter;
class LifeValueNode;
class LifeValueNode2;
class QCoreBtn;

/// The bar along the top of the map: lives, settings, store update and house-ad icon. Its timer drives the refill.
class MTopBar : public QCoreLayer {
public:
    /// Where `changeToLevelLayer` takes the lives counter.
    enum CounterPlace { kIntoParent = 1, kHome = 2, kOntoLevelDialog = 3 };

    MTopBar();

    /// The bar has one counter, of the form that its scene file gives it; the getter of the other answers null.
    LifeValueNode* getLifeValueNode() const;
    LifeValueNode2* getLifeValueNode2() const;
    /// In world space.
    engine::Vec2 getCounterCenter() const;
    /// Gives the counter another parent; it keeps its place on screen.
    void changeToLevelLayer(int place, engine::Node* parent);

    void updateTime(float = 0);
    void updateInfo();
    /// Refreshes the bar, and makes sure that its timer runs.
    void playEnterAnim();
    /// Hearts have arrived.
    void playAddAnim();
    void smartScale();
    void onLifeAddClick();

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void setAnimManager(const Players& players) override;
    void onEnter() override;
    void onExit() override;

    // For callers outside this repository.
    void playOutAnim() {}

private:
    void onUpdateCellClick();
    void showRecordedUser(int direction);

    engine::WeakPtr<LifeCounter> _counter;
    engine::WeakPtr<engine::Node> _counterHome;
    engine::WeakPtr<engine::ParticleSystem> _addEffect;
    engine::WeakPtr<engine::Node> _heartBox;
    engine::WeakPtr<QCoreBtn> _updateButton;
    engine::WeakPtr<engine::Node> _replayPanel;
    engine::WeakPtr<engine::Label> _replayText;
};

using MTopBarLoader = LoaderOf<MTopBar>;
