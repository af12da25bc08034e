#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

/// The warning box: one line of text, in the node "label", and a close button.
class WarnLayer : public Dialog {
public:
    WarnLayer();

    static WarnLayer* Layer(const std::string& file);
    void playCloseAnim() override;
};

using WarnLayerLoader = LoaderOf<WarnLayer>;
