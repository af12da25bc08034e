#include "engine/ui/ControlButton.h"

#include "engine/draw/NineSliceSprite.h"
#include "engine/text/Label.h"

#include <bit>

namespace engine {
namespace {

constexpr float kDefaultFontSize = 30;
constexpr float kTitleMargin = 8;

size_t indexOf(ControlState state) {
    return std::countr_zero(static_cast<unsigned>(state));
}

} // namespace

bool ControlButton::init() {
    _background = engine::create<NineSliceSprite>();
    _title = engine::create<Label>();
    addProtectedChild(_background, -2);
    addProtectedChild(_title, -1);
    setCascadeOpacityEnabled(true);
    setCascadeColorEnabled(true);
    return PressControl::init();
}

template <class T>
void ControlButton::set(std::optional<T> Look::*part, ControlState state, T value) {
    _looks[indexOf(state)].*part = std::move(value);
    needsLayout();
}

template <class T>
T ControlButton::get(std::optional<T> Look::*part, ControlState state, T fallback) const {
    return (_looks[indexOf(state)].*part).value_or((_looks.front().*part).value_or(fallback));
}

void ControlButton::setTitleForState(const std::string& title, ControlState state) {
    set(&Look::title, state, title);
}

std::string ControlButton::getTitleForState(ControlState state) const {
    return get(&Look::title, state);
}

void ControlButton::setTitleTTFForState(const std::string& font, ControlState state) {
    set(&Look::font, state, font);
}

void ControlButton::setTitleTTFSizeForState(float size, ControlState state) {
    set(&Look::fontSize, state, size);
}

void ControlButton::setTitleColorForState(Color3B color, ControlState state) {
    set(&Look::color, state, color);
}

void ControlButton::setBackgroundSpriteFrameForState(SpriteFrame* frame, ControlState state) {
    if (frame)
        set(&Look::background, state, RefPtr<SpriteFrame>(frame));
}

void ControlButton::setLabelAnchorPoint(Vec2 anchor) {
    _title->setAnchorPoint(anchor);
}

void ControlButton::needsLayout() {
    const ControlState state = getState();
    const RefPtr<SpriteFrame> frame = get(&Look::background, state);
    _background->setVisible(frame != nullptr);
    if (frame != _background->getSpriteFrame())
        _background->setSpriteFrame(frame);

    const Size preferred = getPreferredSize();
    const Size given = {preferred.width > 0 || !frame ? preferred.width : frame->getOriginalSize().width,
                        preferred.height > 0 || !frame ? preferred.height : frame->getOriginalSize().height};
    layOutTitle(state);
    _title->shrinkToWidth(std::max(0.0f, given.width - 2 * kTitleMargin));
    const Size size = {given.width > 0 ? given.width : _title->getContentSize().width,
                       given.height > 0 ? given.height : _title->getContentSize().height};

    setContentSize(size);
    _background->setPreferredSize(size);
    _background->setPosition(size.center());
    _title->setPosition(size.center());
}

void ControlButton::layOutTitle(ControlState state) {
    const std::string title = getTitleForState(state);
    if (!title.empty()) {
        const TTFConfig font{get(&Look::font, state), get(&Look::fontSize, state, kDefaultFontSize)};
        if (!_title->setTTFConfig(font))
            _title->setSystemFontSize(font.fontSize);
    }
    _title->setString(title);
    _title->setColor(get(&Look::color, state, Color3B::white()));
}

} // namespace engine
