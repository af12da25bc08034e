#include "engine/ui/Menu.h"

#include "engine/ui/MenuItemImage.h"

#include <ranges>

namespace engine {

bool Menu::init() {
    setTouchEnabled(true);
    return Layer::init();
}

bool Menu::onTouchBegan(Touch* touch) {
    select(isShown() ? itemAt(*touch) : nullptr);
    return _selectedItem != nullptr;
}

void Menu::onTouchMoved(Touch* touch) {
    select(itemAt(*touch));
}

void Menu::onTouchEnded(Touch*) {
    MenuItemImage* item = _selectedItem;
    select(nullptr);
    if (item)
        item->activate();
}

void Menu::onTouchCancelled(Touch*) {
    select(nullptr);
}

MenuItemImage* Menu::itemAt(const Touch& touch) const {
    for (Node* child : getChildren() | std::views::reverse) {
        auto* item = dynamic_cast<MenuItemImage*>(child);
        if (item && item->isVisible() && item->isEnabled() && item->containsWorldPoint(touch.getLocation()))
            return item;
    }
    return nullptr;
}

void Menu::select(MenuItemImage* item) {
    if (_selectedItem)
        _selectedItem->setSelected(false);
    _selectedItem = item;
    if (item)
        item->setSelected(true);
}

} // namespace engine
