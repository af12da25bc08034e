#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

/// The help-us prompt: the player keeps the ads, or stops them for the day.
class AdPromptLayer : public Dialog {
public:
    AdPromptLayer();

    static AdPromptLayer* Layer();
    void playCloseAnim() override;
    void onEnter() override;

private:
    void onLoaded() override;
    void onCloseAdClick(engine::Ref* button);
    void onHelpClick(engine::Ref* button) { answer(button, "AdPromptHelpUs"); }
    void answer(engine::Ref* button, const char* event);
};

using AdPromptLayerLoader = LoaderOf<AdPromptLayer>;
