#pragma once

#include "engine/base/Color.h"
#include "engine/base/Ref.h"

#include <array>
#include <string>

namespace engine {
class Node;
class Sprite;
} // namespace engine
class CreateBubbleItem;
class MBubble;

/// What is seen of a bubble: its sprite and its item, and what covers them. These nodes live on the game layer's
/// sub-layers, so that like is drawn with like, and follow the bubble, which draws nothing itself.
///
/// A cover is made when it is first shown. What has no scene or no file to show it does nothing.
class BubbleLook {
public:
    static constexpr const char* kSpiderFile = "SpdrItem";
    /// The sign of what an item has disarmed.
    static constexpr const char* kBanFrame = "_nono.png";

    explicit BubbleLook(const MBubble& bubble);
    ~BubbleLook();
    BubbleLook(const BubbleLook&) = delete;
    BubbleLook& operator=(const BubbleLook&) = delete;

    engine::Sprite* getSprite() const;
    CreateBubbleItem* getItem() const;
    engine::Node* getItemHolder() const { return _itemHolder; }
    engine::Node* getSkeleton() const { return _skeleton; }
    /// The node that shows the bubble itself.
    engine::Node* getBody() const;

    void addSprite(const std::string& frameName);
    void removeSprite();
    /// Null for none.
    void setItem(CreateBubbleItem* item, int z);
    void removeItem();
    /// An item out of sight rests. True when it has come back.
    bool wakeItem();
    void restItem();
    void setSkeleton(engine::Node* skeleton);
    void removeSkeleton();

    void showSnow(bool on);
    void showChain(int slot, bool on);
    void showSpider(bool on);
    void playSpider(const char* timeline);
    void disarmSpider();
    void showBlastMarker(bool on);
    void setTint(engine::Color3B tint);

    /// Each cover has reasons of its own to be hidden, so showing the bubble leaves them alone.
    void setVisible(bool visible);
    void moveTo(engine::Node* layer, int z);
    static void move(engine::Node* node, engine::Node* layer, int z);
    void remove();
    template <class Function>
    void forEach(Function apply) const {
        for (engine::Node* node : getNodes()) {
            if (node)
                apply(node);
        }
    }

private:
    static constexpr int kChainSlots = 3;

    /// Null for what there is not.
    std::array<engine::Node*, 5 + kChainSlots> getNodes() const;
    void attach(engine::Node* node, engine::Node* layer, int z);
    void makeItemHolder();

    const MBubble& _bubble;
    engine::RefPtr<engine::Sprite> _sprite;
    engine::RefPtr<engine::Node> _itemHolder;
    engine::RefPtr<CreateBubbleItem> _item;
    engine::RefPtr<engine::Node> _skeleton;
    engine::RefPtr<engine::Sprite> _snow;
    std::array<engine::RefPtr<engine::Sprite>, kChainSlots> _chains;
    engine::RefPtr<engine::Node> _spiderHolder;
    engine::RefPtr<CreateBubbleItem> _spider;
    engine::RefPtr<CreateBubbleItem> _blastMarker;
};
