#pragma once

#include "Classes/Game/Guide/GuideLevelListener.h"
#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/base/Value.h"
#include "engine/scene/Layer.h"

namespace engine {
class ControlButton;
class Label;
class Sprite;
} // namespace engine
class MBubble;

/// One button of the item bar. It arms a power bubble or fires a one-shot item, and is a lucky box while it is empty.
class MGameItemCell : public SceneFileNode<engine::Layer>, public GuideLevelListener {
public:
    enum State { kReady, kUsed, kArmed, kLuckyBox, kSpent, kOpening, kWaiting };

    MGameItemCell();
    /// Prizes won inside the level do not outlive it.
    ~MGameItemCell() override;

    static MGameItemCell* Layer();
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) override;

    /// "itemid" is the item's type, "range" how many a purchase adds.
    void setContent(const engine::ValueMap& content);
    /// Plays the idle look of the lucky box and reports it as shown.
    void setContent();
    int getItemId() const { return _itemId; }
    void setItemId(int type);
    int getBubbleIdFormItemId() const;
    State getState() const { return _state; }
    void setState(State state);
    using SceneFileNode::playAnim;
    /// Brings the button up to date when play begins.
    void playAnim();

    void onUseItemClick();
    void onTouchClickCallback(engine::Touch* touch, int level, int step) override;
    /// Loads the bubble into the launcher, or takes the armed one back.
    void activeItem(MBubble* bubble);
    /// The item's shot has landed.
    void useItem();
    void subItemNum();
    void useItemChangeBubbleLogic(int type);

    void luckItem();
    bool checkIsSpecialBox() const;
    void addTempItem(int amount);
    void deleteAllTempItem();

    void updateTime(float dt);
    void endCountdown();

    // For callers outside this repository.
    void luckItemHandelDelay(int type);
    void cancleAddTempItem(int amount);
    void addItemNum(int bubbleId);
    void buySuccess();
    void startCountdown();
    void setGuideFinger();
    float getItemIconScale() const;

private:
    static constexpr const char* kFingerSound = "_jinengman.mp3";

    int count() const;
    void changeCount(int delta);
    void showCountOrBox();
    void act();
    void toggleArmed();
    static void takeBackOtherItem();
    void playIdle();
    void showBoxReady(bool ready);
    void reportShown();
    void openLuckyBox();

    engine::WeakPtr<engine::ControlButton> _button;
    engine::WeakPtr<engine::Sprite> _icon;
    engine::WeakPtr<engine::Label> _countLabel;
    engine::WeakPtr<engine::Label> _countdownLabel;
    engine::WeakPtr<engine::Node> _usedMark;
    engine::WeakPtr<engine::Node> _addMark;
    engine::WeakPtr<engine::Node> _newMark;
    engine::WeakPtr<engine::Node> _itemLook;
    engine::WeakPtr<engine::Node> _boxLook;
    engine::WeakPtr<engine::Node> _boxReadyLook;
    engine::WeakPtr<engine::Node> _boxWaitingLook;
    engine::WeakPtr<engine::Node> _openingLook;
    engine::WeakPtr<engine::Node> _finger;

    State _state = kWaiting;
    int _itemId = 0;
    /// The type that the button was made for, which names its lucky box.
    int _boxType = 0;
    int _range = 0;
    int _temporaryCount = 0;
    bool _special = false;
    bool _firstShow = false;
    bool _canOpenLuck = true;
};

using MGameItemCellLoader = LoaderOf<MGameItemCell>;
