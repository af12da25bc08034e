#pragma once

#include "Classes/Game/PromptBox/DialogSlot.h"

class EvaluateLayer;

/// The owner of the rate-us dialog. The map offers it after ten newly unlocked levels, until the player has answered.
class EvaluateController : public engine::Ref {
public:
    static EvaluateController* getInstance();

    /// Replaces one that is open.
    void open(bool outsideMap);
    /// Opens the dialog and restarts the count if its time has come; answers whether it did.
    bool openOnMapIfDue(int lastLevel);
    bool isOpen() const { return _dialog.isOpen(); }
    void closeEvaluateFinish();

    /// Opens the store's rating flow.
    void showEvaluateGame();
    /// The map never asks again.
    void setAnswered();

    // The count of this run. It changes only while the current level is one of the later ones.
    bool isShow() const;
    void setShowTimes(int unlocks);
    void addPlayTimes() { setShowTimes(_unlocks + 1); }
    void subPlayTimes() { setShowTimes(std::max(_unlocks - 1, 0)); }

    // For callers outside this repository.
    /// Only its own buttons and keys close the dialog.
    void closeEvaluate() {}
    void open_delay() {}
    int getShowTimes() const { return _unlocks; }

private:
    EvaluateController() = default;

    DialogSlot<EvaluateLayer> _dialog;
    int _unlocks = 0;
};
