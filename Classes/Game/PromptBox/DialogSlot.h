#pragma once

#include "Classes/Game/ScreenKit.h"
#include "engine/scene/Node.h"

/// Where a controller keeps its one dialog of a kind. The scene owns the dialog: however it leaves, the slot is empty.
template <class T>
class DialogSlot {
public:
    bool isOpen() const { return _dialog && _dialog->getParent(); }
    T* get() const { return isOpen() ? static_cast<T*>(_dialog.get()) : nullptr; }

    /// Builds a dialog and shows it, unless one is open or there is no parent. Answers the new dialog, if any.
    template <class Build>
    T* open(engine::Node* parent, int z, Build build) {
        T* dialog = parent && !isOpen() ? build() : nullptr;
        if (dialog) {
            _dialog = dialog;
            parent->addChild(dialog, z);
        }
        return dialog;
    }

    /// Answers whether a dialog was open. It lives to the end of the frame.
    bool remove() {
        const bool wasOpen = isOpen();
        screen::remove(std::exchange(_dialog, nullptr));
        return wasOpen;
    }

    void forget() { _dialog = nullptr; }

private:
    engine::WeakPtr<engine::Node> _dialog;
};
