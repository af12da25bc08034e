#include "engine/ui/EditBox.h"

#include "engine/draw/NineSliceSprite.h"
#include "engine/input/EventDispatcher.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kTextMargin = 6;

bool beginsCharacter(char byte) {
    return (byte & 0xc0) != 0x80;
}

int characterCount(std::string_view text) {
    return static_cast<int>(std::ranges::count_if(text, beginsCharacter));
}

std::string firstCharacters(const std::string& text, int count) {
    return {text.begin(), std::ranges::find_if(text, [&](char byte) { return beginsCharacter(byte) && count-- <= 0; })};
}

bool accepts(EditBox::InputMode mode, char byte) {
    const auto among = [byte](std::string_view allowed) { return allowed.find(byte) != allowed.npos; };
    switch (mode) {
    case EditBox::InputMode::Numeric: return among("-0123456789");
    case EditBox::InputMode::Decimal: return among("-.0123456789");
    case EditBox::InputMode::PhoneNumber: return among("+-() 0123456789");
    default: return !among("\r\n");
    }
}

} // namespace

EditBox* EditBox::create(Size size, const std::string& background, TextureSource source) {
    auto* box = autoreleased<EditBox>();
    return box->initWithSizeAndBackgroundSprite(size, background, source) ? box : nullptr;
}

bool EditBox::initWithSizeAndBackgroundSprite(Size size, const std::string& name, TextureSource source) {
    _background = engine::create<NineSliceSprite>();
    _label = engine::create<Label>();
    _label->setAnchorPoint({0, 0.5});
    _label->setSystemFontSize(static_cast<float>(_fontSize));
    addProtectedChild(_background, -1);
    addProtectedChild(_label, -1);
    loadBackgroundTexture(name, source);
    setContentSize(size);
    return Widget::init();
}

void EditBox::onExit() {
    closeKeyboard();
    Widget::onExit();
}

void EditBox::loadBackgroundTexture(const std::string& name, TextureSource source) {
    SpriteFrame* frame = findPicture(name, source);
    _background->setVisible(frame != nullptr);
    _background->setSpriteFrame(frame);
    refresh();
}

void EditBox::setText(const std::string& text) {
    _text = _maxLength > 0 ? firstCharacters(text, _maxLength) : text;
    refresh();
}

void EditBox::setPlaceHolder(std::string text) {
    _placeHolder = std::move(text);
    refresh();
}

void EditBox::setInputFlag(InputFlag flag) {
    _inputFlag = flag;
    refresh();
}

void EditBox::setFontName(const std::string& name) {
    _label->setSystemFontName(name);
}

void EditBox::setFontSize(int size) {
    _fontSize = size;
    _label->setSystemFontSize(static_cast<float>(size));
}

void EditBox::setFontColor(Color4B color) {
    _fontColor = color;
    refresh();
}

void EditBox::openKeyboard() {
    if (_keys || !isRunning())
        return;
    _keys = makeRef<KeyListener>();
    _keys->onText = whileAlive(this, [this](std::string_view typed) { type(typed); });
    _keys->onPressed = whileAlive(this, [this](KeyEvent& key) { pressKey(key); });
    _keys->onReleased = whileAlive(this, [this](KeyEvent& key) {
        key.stopPropagation();
        if (key.code == KeyCode::Back || key.code == KeyCode::Enter)
            closeKeyboard();
    });
    EventDispatcher::getInstance()->addListener(_keys, -1);
    refresh();
    if (_delegate)
        _delegate->editBoxEditingDidBegin(this);
}

void EditBox::closeKeyboard() {
    if (!_keys)
        return;
    std::exchange(_keys, nullptr)->remove();
    refresh();
    if (_delegate)
        _delegate->editBoxEditingDidEnd(this);
}

void EditBox::type(std::string_view typed) {
    std::string text = _text;
    for (char byte : typed) {
        const bool beginsWord = text.empty() || text.back() == ' ';
        if (_inputFlag == InputFlag::CapitalPerWord && beginsWord && byte >= 'a' && byte <= 'z')
            byte += 'A' - 'a';
        if (accepts(_inputMode, byte))
            text += byte;
    }
    edit(text);
}

void EditBox::pressKey(KeyEvent& key) {
    key.stopPropagation();
    if (key.code == KeyCode::Backspace)
        edit(firstCharacters(_text, characterCount(_text) - 1));
    else if (key.code == KeyCode::Enter && _delegate)
        _delegate->editBoxReturn(this);
}

void EditBox::edit(const std::string& text) {
    const std::string before = _text;
    setText(text);
    if (_text != before && _delegate)
        _delegate->editBoxTextChanged(this, _text);
}

void EditBox::refresh() {
    const Size size = getContentSize();
    _background->setPreferredSize(size);
    _background->setPosition(size.center());

    const bool showsPlaceHolder = _text.empty() && !isEditing();
    const std::string shown = _inputFlag == InputFlag::Password ? std::string(characterCount(_text), '*') : _text;
    _label->setString(showsPlaceHolder ? _placeHolder : isEditing() ? shown + '|' : shown);
    _label->setColor(_fontColor.rgb());
    _label->setOpacity(showsPlaceHolder ? _fontColor.a / 2 : _fontColor.a);
    _label->shrinkToWidth(std::max(0.0f, size.width - 2 * kTextMargin));
    _label->setPosition(kTextMargin, size.height / 2);
}

} // namespace engine
