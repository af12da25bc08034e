#pragma once

#include "engine/draw/NineSliceSprite.h"
#include "engine/ui/EditBox.h"

#include <functional>

/// Turns an edit box's notifications into the two callbacks that scene files bind. Both get the box.
class KIVEditBoxDelegate : public engine::EditBoxDelegate {
public:
    using Callback = std::function<void(engine::Ref* sender)>;

    void setTextChangeEvent(Callback callback) { _textChangeEvent = std::move(callback); }
    void setReturnEvent(Callback callback) { _returnEvent = std::move(callback); }

    void editBoxTextChanged(engine::EditBox* box, const std::string&) override { call(_textChangeEvent, box); }
    void editBoxReturn(engine::EditBox* box) override { call(_returnEvent, box); }

private:
    // By value: a callback may replace itself.
    static void call(Callback callback, engine::EditBox* box) {
        if (callback)
            callback(box);
    }

    Callback _textChangeEvent;
    Callback _returnEvent;
};

/// The edit box of scene files, which can slice its background and brings a delegate of its own.
class KIVEditBox : public engine::EditBox {
public:
    /// Makes the box's own delegate the one that is told.
    KIVEditBoxDelegate& useOwnDelegate() {
        setDelegate(&_ownDelegate);
        return _ownDelegate;
    }

    void setInsetLeft(float points) { getBackground()->setInsetLeft(points); }
    void setInsetTop(float points) { getBackground()->setInsetTop(points); }
    void setInsetRight(float points) { getBackground()->setInsetRight(points); }
    void setInsetBottom(float points) { getBackground()->setInsetBottom(points); }
    float getInsetLeft() const { return getBackground()->getInsetLeft(); }
    float getInsetTop() const { return getBackground()->getInsetTop(); }
    float getInsetRight() const { return getBackground()->getInsetRight(); }
    float getInsetBottom() const { return getBackground()->getInsetBottom(); }

private:
    KIVEditBoxDelegate _ownDelegate;
};
