#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

namespace engine {
class Label;
}
class QCoreBtnScale;

/// Shows the lives and the time to the next one; its main button grants hearts.
class HeartVideoLayer : public Dialog {
public:
    HeartVideoLayer();

    static HeartVideoLayer* Layer();
    void playCloseAnim() override { playCloseAnim(false); }
    void playCloseAnim(bool grant);

private:
    void setContent();
    void updateTime();

    engine::WeakPtr<engine::Label> _minutes;
    engine::WeakPtr<engine::Label> _seconds;
    engine::WeakPtr<engine::Label> _lives;
    engine::WeakPtr<engine::Label> _description;
    engine::WeakPtr<QCoreBtnScale> _grantButton;
    bool _granted = false;
};

using HeartVideoLayerLoader = LoaderOf<HeartVideoLayer>;
