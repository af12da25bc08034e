#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

/// The rate-us dialog. Both its answers lead to the store.
class EvaluateLayer : public Dialog {
public:
    EvaluateLayer();

    /// The origin only picks the names of the analytics events.
    static EvaluateLayer* Layer(bool outsideMap);
    void playCloseAnim() override;
    void onEnter() override;

private:
    void onCloseClick();
    void answer(const std::string& event);

    bool _outsideMap = false;
};

using EvaluateLayerLoader = LoaderOf<EvaluateLayer>;
