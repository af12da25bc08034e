#pragma once

#include "engine/scene/Node.h"

#include <functional>

namespace engine {

class Sprite;
class SpriteFrame;

/// One choice of a menu, with a picture for each state.
class MenuItemImage : public Node {
public:
    using Callback = std::function<void(Ref* sender)>;

    static MenuItemImage* create() { return engine::create<MenuItemImage>(); }

    bool init() override;

    /// Gives the item its size.
    void setNormalSpriteFrame(SpriteFrame* frame);
    void setSelectedSpriteFrame(SpriteFrame* frame);
    void setDisabledSpriteFrame(SpriteFrame* frame);
    void setEnabled(bool enabled);
    bool isEnabled() const { return _enabled; }
    void setSelected(bool selected);
    void setCallback(Callback callback) { _callback = std::move(callback); }
    /// Calls the callback, unless the item is disabled.
    void activate();

private:
    void refresh();

    RefPtr<Sprite> _picture;
    RefPtr<SpriteFrame> _normalFrame;
    RefPtr<SpriteFrame> _selectedFrame;
    RefPtr<SpriteFrame> _disabledFrame;
    Callback _callback;
    bool _enabled = true;
    bool _selected = false;
};

} // namespace engine
