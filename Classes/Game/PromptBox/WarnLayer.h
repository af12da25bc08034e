#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

/// The warning box: one line of text, in the node "label", and a button that alone closes it.
class WarnLayer : public Dialog {
public:
    WarnLayer();

    static WarnLayer* Layer(const std::string& file);
    void playCloseAnim() override;

    // For callers outside this repository.
    /// The box keeps touches from what lies below it anyway.
    void setContent() {}

private:
    void onLoaded() override { setKeyboardEnabled(false); }
};

using WarnLayerLoader = LoaderOf<WarnLayer>;
