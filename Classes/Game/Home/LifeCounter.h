#pragma once

#include "Classes/Tool/QCoreLayer.h"

#include <optional>

namespace engine {
class ControlButton;
class Label;
} // namespace engine

/// What both forms of the lives counter share: the count, the countdown and the tick that refills the lives.
class LifeCounter : public QCoreLayer {
public:
    /// The tick, once a second.
    void updateTime();
    void updateInfo();
    /// Refreshes a counter that is lent out, too.
    virtual void updateInfoManual();
    void coverTime() { showRefill(false); }
    /// A counter that a dialog has borrowed only passes the tick on.
    void setInPlace(bool inPlace) { _inPlace = inPlace; }

    virtual void onLifeAddClick() = 0;

    // For callers outside this repository.
    /// Both show "+count".
    void playAnimAdd(int count) { playGain("add", count); }
    void playAnimAdd1(int count) { playGain("add1", count); }

protected:
    LifeCounter();

    /// Switches on or off what is there only while lives are missing.
    virtual void showRefill(bool shown);
    void showCountdown(bool shown);
    engine::Node* plusMark() const { return _plusMark; }

    // During an animation the count on screen lags behind the lives.
    int addShownCount(int count);
    void setShownCount(int count);
    void resetShownCount();

private:
    void refresh();
    void playGain(const std::string& timeline, int count);

    engine::WeakPtr<engine::Node> _plusMark;
    engine::WeakPtr<engine::ControlButton> _addButton;
    engine::WeakPtr<engine::Label> _count;
    engine::WeakPtr<engine::Label> _minutes;
    engine::WeakPtr<engine::Label> _separator;
    engine::WeakPtr<engine::Label> _seconds;
    engine::WeakPtr<engine::Label> _gain;
    int _shownCount = 0;
    bool _inPlace = true;
    /// What the last tick has switched; the first one always does.
    std::optional<bool> _refillShown;
};
