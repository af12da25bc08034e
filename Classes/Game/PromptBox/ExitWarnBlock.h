#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

/// Asks whether to leave the game.
class ExitWarnBlock : public Dialog {
public:
    ExitWarnBlock();

    static ExitWarnBlock* Layer();
    void playCloseAnim() override;
    /// Adds the shooter character, looking sad.
    void addRole();

private:
    void onOkClick(engine::Ref* button);
    void onCloseClick(engine::Ref* button);

    engine::WeakPtr<engine::Node> _roleHolder;
};

using ExitWarnBlockLoader = LoaderOf<ExitWarnBlock>;
