#pragma once

#include "Classes/Game/PromptBox/NativeAd/NativeAdBox.h"

namespace engine {
class ProgressTimer;
class Sprite;
} // namespace engine

class LifeValueNode2;

/// The heart ad box: beside a native ad a bar fills, the faster the more the player fans the fire, and then the lives
/// are topped up. Where the top bar has the second form of the lives counter, the box borrows it meanwhile.
class HeartAdsTest2 : public NativeAdBox {
public:
    HeartAdsTest2();

    static HeartAdsTest2* Layer();
    /// A player without lives has to wait for the reward.
    void playCloseAnim() override;
    /// The picture's longer side fills the holder.
    float scaleForNode(const engine::Node* image, const engine::Node* holder) const override;
    void update(float dt) override;

private:
    enum class Stage { None, Smoke, Mars, LastStretch };

    void setContent();
    void addProgressBar();
    void borrowCounter();
    void onFireClick();
    bool enterStage(Stage stage, float from, float to);
    void progressFinish();
    void addFire();
    void addFireFinish();
    void addFireCallBack();

    engine::WeakPtr<engine::Sprite> _barPicture;
    engine::WeakPtr<QCoreLayer> _character;
    engine::WeakPtr<QCoreLayer> _fire;
    engine::WeakPtr<QCoreLayer> _speedArrow;
    engine::WeakPtr<engine::Node> _fireButton;
    engine::WeakPtr<engine::Node> _withoutAd;
    engine::WeakPtr<engine::Node> _withAd;
    engine::WeakPtr<engine::Node> _fireFinger;
    engine::WeakPtr<engine::Node> _closeFinger;
    engine::WeakPtr<LifeValueNode2> _counter;
    engine::RefPtr<engine::ProgressTimer> _bar;
    Stage _stage = Stage::None;
    int _fanned = 0;
    int _reward = 0;
};

using HeartAdsTest2Loader = LoaderOf<HeartAdsTest2>;
