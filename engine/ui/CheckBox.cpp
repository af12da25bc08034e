/*
 * Shows a box and its mark as two sprites and flips the selection on a click. Loading a picture or
 * changing the selection ends in `refresh`, which picks both frames anew, so `init` must have
 * created the sprites before.
 */
#include "engine/ui/CheckBox.h"

#include "engine/draw/Sprite.h"

namespace engine {

bool CheckBox::init() {
    _background = engine::create<Sprite>();
    _mark = engine::create<Sprite>();
    addProtectedChild(_background, -1);
    addProtectedChild(_mark, -1);
    return Widget::init();
}

void CheckBox::loadPicture(Picture picture, const std::string& name, TextureSource source) {
    SpriteFrame* frame = _pictures[static_cast<size_t>(picture)] = findPicture(name, source);
    // The qualified call bypasses any override of `setContentSize`.
    if (frame && picture == Picture::Background)
        Node::setContentSize(frame->getOriginalSize());
    refresh();
}

void CheckBox::setSelected(bool isSelected) {
    _selected = isSelected;
    refresh();
}

void CheckBox::onClicked() {
    setSelected(!_selected);
    // Sent after the flip, so listeners already read the new state.
    sendEvent(_selected ? Selected : Unselected);
}

SpriteFrame* CheckBox::pictureOr(Picture wanted, Picture fallback) const {
    SpriteFrame* frame = _pictures[static_cast<size_t>(wanted)];
    return frame ? frame : _pictures[static_cast<size_t>(fallback)].get();
}

void CheckBox::refresh() {
    using enum Picture;
    // Not being bright outranks the selection; a selected box then still shows its mark.
    const Picture backing = !isBright() ? DisabledBackground : _selected ? SelectedBackground : Background;
    _background->setSpriteFrame(pictureOr(backing, Background));
    _mark->setSpriteFrame(pictureOr(isBright() ? Mark : DisabledMark, Mark));
    _mark->setVisible(_selected);
    _background->setPosition(getContentSize().center());
    _mark->setPosition(getContentSize().center());
}

} // namespace engine
