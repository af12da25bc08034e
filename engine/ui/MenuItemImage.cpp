#include "engine/ui/MenuItemImage.h"

#include "engine/draw/Sprite.h"

namespace engine {

bool MenuItemImage::init() {
    _picture = engine::create<Sprite>();
    _picture->setAnchorPoint({});
    addProtectedChild(_picture, -1);
    setAnchorPoint({0.5, 0.5});
    setCascadeOpacityEnabled(true);
    setCascadeColorEnabled(true);
    return true;
}

void MenuItemImage::setNormalSpriteFrame(SpriteFrame* frame) {
    _normalFrame = frame;
    setContentSize(frame ? frame->getOriginalSize() : Size());
    refresh();
}

void MenuItemImage::setSelectedSpriteFrame(SpriteFrame* frame) {
    _selectedFrame = frame;
    refresh();
}

void MenuItemImage::setDisabledSpriteFrame(SpriteFrame* frame) {
    _disabledFrame = frame;
    refresh();
}

void MenuItemImage::setEnabled(bool enabled) {
    _enabled = enabled;
    refresh();
}

void MenuItemImage::setSelected(bool selected) {
    _selected = selected;
    refresh();
}

void MenuItemImage::activate() {
    const RefPtr<Node> self = this;
    if (const Callback callback = _callback; callback && _enabled)
        callback(this);
}

void MenuItemImage::refresh() {
    const RefPtr<SpriteFrame>& frame = !_enabled ? _disabledFrame : _selected ? _selectedFrame : _normalFrame;
    _picture->setSpriteFrame(frame ? frame : _normalFrame);
}

} // namespace engine
