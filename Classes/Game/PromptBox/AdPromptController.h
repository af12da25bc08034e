#pragma once

#include "Classes/Game/PromptBox/DialogSlot.h"

class AdPromptLayer;

/// The owner of the help-us prompt, which the Java side opens and counts.
class AdPromptController : public engine::Ref {
public:
    static AdPromptController* getInstance();

    /// Shows the prompt a moment later, in place of one that is open.
    void open();
    void close();
    void closeCurrentDayAd();

    void adPromptCount(int count) { _count = count; }
    void maxAdPromptNum(int count) { _maximum = count; }

    // For callers outside this repository.
    int getAdPromptCount() const { return _count; }
    int getMaxAdPromptNum() const { return _maximum; }

private:
    AdPromptController() = default;

    void open_delay(engine::Node* carrier);

    DialogSlot<AdPromptLayer> _prompt;
    int _count = 0;
    int _maximum = 0;
};
