#pragma once

#include "engine/scene/Layer.h"

namespace engine {

class MenuItemImage;

/// A layer that activates the item among its children on which the finger is lifted.
class Menu : public Layer {
public:
    static Menu* create() { return engine::create<Menu>(); }

    bool init() override;
    bool onTouchBegan(Touch* touch) override;
    void onTouchMoved(Touch* touch) override;
    void onTouchEnded(Touch* touch) override;
    void onTouchCancelled(Touch* touch) override;

private:
    MenuItemImage* itemAt(const Touch& touch) const;
    void select(MenuItemImage* item);

    WeakPtr<MenuItemImage> _selectedItem;
};

} // namespace engine
