#pragma once

#include "engine/ui/Widget.h"

namespace engine {

class EditBox;
class KeyListener;
class Label;
class NineSliceSprite;

class EditBoxDelegate {
public:
    virtual ~EditBoxDelegate() = default;

    virtual void editBoxEditingDidBegin(EditBox*) {}
    virtual void editBoxEditingDidEnd(EditBox*) {}
    virtual void editBoxTextChanged(EditBox*, const std::string& /*text*/) {}
    virtual void editBoxReturn(EditBox*) {}
};

/// One line of text input. A touch opens it for typing; enter or the back key closes it.
class EditBox : public Widget {
public:
    enum class InputMode { Any = 0, EmailAddress, Numeric, PhoneNumber, Url, Decimal, SingleLine };
    enum class InputFlag { Plain, Password, CapitalPerWord };

    static EditBox* create(Size size, const std::string& background = {}, TextureSource source = TextureSource::File);

    bool init() override { return initWithSizeAndBackgroundSprite({100, 30}, {}, TextureSource::File); }
    bool initWithSizeAndBackgroundSprite(Size size, const std::string& name, TextureSource source);
    void onExit() override;

    /// An empty name leaves the box without a background picture.
    void loadBackgroundTexture(const std::string& name, TextureSource source);
    NineSliceSprite* getBackground() const { return _background; }

    /// Cut to the maximum length; the delegate is not told.
    void setText(const std::string& text);
    const std::string& getText() const { return _text; }
    void setPlaceHolder(std::string text);
    const std::string& getPlaceHolder() const { return _placeHolder; }
    /// In characters; below 1 there is no limit.
    void setMaxLength(int length) { _maxLength = length; }
    int getMaxLength() const { return _maxLength; }
    void setInputMode(InputMode mode) { _inputMode = mode; }
    void setInputFlag(InputFlag flag);
    InputFlag getInputFlag() const { return _inputFlag; }
    void setFontName(const std::string& name);
    void setFontSize(int size);
    int getFontSize() const { return _fontSize; }
    void setFontColor(Color4B color);

    /// Not held.
    void setDelegate(EditBoxDelegate* delegate) { _delegate = delegate; }
    EditBoxDelegate* getDelegate() const { return _delegate; }

    void openKeyboard();
    void closeKeyboard();
    bool isEditing() const { return _keys != nullptr; }

protected:
    void refresh() override;
    void onClicked() override { openKeyboard(); }

private:
    void type(std::string_view typed);
    void pressKey(KeyEvent& key);
    void edit(const std::string& text);

    RefPtr<NineSliceSprite> _background;
    RefPtr<Label> _label;
    RefPtr<KeyListener> _keys;
    WeakPtr<EditBoxDelegate> _delegate;
    std::string _text;
    std::string _placeHolder;
    Color4B _fontColor{255, 255, 255, 255};
    InputMode _inputMode = InputMode::Any;
    InputFlag _inputFlag = InputFlag::Plain;
    int _fontSize = 20;
    int _maxLength = 0;
};

} // namespace engine
