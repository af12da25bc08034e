#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// A modal screen: it takes every touch while it is open, and closes once, through a timeline.
class Dialog : public QCoreLayer {
public:
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) final;
    /// With the keyboard enabled, any key closes the dialog and reaches nothing below it.
    void onKeyReleased(engine::KeyEvent& key) override;

    /// Closes as the close button does.
    virtual void playCloseAnim() = 0;

protected:
    /// The members are bound.
    virtual void onLoaded() {}
    /// A touch that none of the dialog's buttons took.
    virtual void onTouched(engine::Touch*) {}

    /// Plays the timeline and then calls `closed`, which takes the dialog away. Only the first call counts.
    void closeWith(const std::string& timeline, std::function<void()> closed);
    bool isClosing() const { return _closing; }

private:
    bool _closing = false;
};
