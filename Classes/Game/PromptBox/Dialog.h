#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class Label;
}

/// A modal screen: it takes every touch while it is open, and closes once, through a timeline.
class Dialog : public QCoreLayer {
public:
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) final;
    /// Any key closes the dialog and reaches nothing below it, unless `onLoaded` has switched the keyboard off.
    void onKeyReleased(engine::KeyEvent& key) override;

    /// Closes as the close button does.
    virtual void playCloseAnim() = 0;

protected:
    /// Has the label of that name show the game's text of that id.
    void bindText(const std::string& name, std::string id,
                  std::source_location place = std::source_location::current());
    /// Has the node of that name scaled down on a short screen.
    void bindWrapper(const std::string& name, std::source_location place = std::source_location::current());

    /// The members are bound.
    virtual void onLoaded() {}

    /// Plays the timeline and then calls `closed`, which takes the dialog away. Only the first call counts.
    void closeWith(const std::string& timeline, std::function<void()> closed);
    bool isClosing() const { return _closing; }

private:
    struct Text {
        engine::WeakPtr<engine::Label> label;
        std::string id;
    };

    std::map<std::string, Text> _texts;
    engine::WeakPtr<engine::Node> _wrapper;
    bool _closing = false;
};
