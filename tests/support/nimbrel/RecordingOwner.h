/*
 * Acts as the owner of a scene and writes down, in order, what the reader, the animation manager
 * and the controls tell it. While a scene is read, the assign and resolve methods are asked for
 * members and callbacks; the handlers they return add further lines when they fire later. All
 * lines pass through one method, which also runs the hook of the test. Taking the lines with heard
 * empties the list, so a test can check one step at a time.
 */
#pragma once

#include "engine/scene/Layer.h"
#include "nimbrel/reader/KIVReader.h"

#include <utility>

namespace support {

/// A scene owner that notes all it is told, one line each. It resolves every callback name but "unknown".
class RecordingOwner : public engine::Layer,
                       public nimbrel::KIVMemberVariableAssigner,
                       public nimbrel::KIVSelectorResolver,
                       public nimbrel::NodeLoaderListener,
                       public nimbrel::KIVAnimationManagerDelegate {
public:
    using Lines = std::vector<std::string>;

    /// The lines since the last call.
    Lines heard() { return std::exchange(_lines, {}); }

    // The answer given for each member variable; set it to false to play an owner that refuses
    // them. The line is noted either way.
    bool takesMembers = true;
    /// Runs after each line has been noted.
    std::function<void(const std::string&)> react;

    bool onAssignKIVMemberVariable(Ref*, const std::string& name, Node*) override {
        note("member " + name);
        return takesMembers;
    }
    bool onAssignKIVCustomProperty(Ref*, const std::string& name, const engine::Value& value) override {
        note("custom " + name + "=" + value.asString());
        return true;
    }
    void onNodeLoaded(Node* node, nimbrel::NodeLoader*) override { note("loaded " + node->getName()); }

    nimbrel::MenuItemHandler onResolveKIVMenuItemSelector(Ref*, const std::string& name) override {
        return handler<Ref*>(name);
    }
    nimbrel::CallFuncHandler onResolveKIVCallFuncSelector(Ref*, const std::string& name) override {
        return handler<Node*>(name);
    }
    nimbrel::ControlHandler onResolveKIVControlSelector(Ref*, const std::string& name) override {
        return handler<Ref*, engine::ControlEvent>(name);
    }
    nimbrel::WidgetHandler onResolveKIVUISliderSelector(Ref*, const std::string& name) override {
        return handler<Ref*, int>(name);
    }
    nimbrel::WidgetHandler onResolveKIVUICheckBoxSelector(Ref*, const std::string& name) override {
        return handler<Ref*, int>(name);
    }
    nimbrel::EditBoxHandler onResolveKIVUIEditBoxSelector(Ref*, const std::string& name) override {
        return handler<Ref*>(name);
    }

    void completedAnimationSequenceNamed(const std::string& name, int, int tag) override { note("end", name, tag); }
    void completedAnimationAndPlayNextSequenceNamed(const std::string& name, int, int tag) override {
        note("chain", name, tag);
    }
    void stopAnimationSequenceNamed(const std::string& name, int, int tag) override { note("stop", name, tag); }
    void animManagerReleased() override { note("released"); }

private:
    // The hook gets the caller's string, not the element in the list, so it may call heard and
    // empty the list.
    void note(const std::string& line) {
        _lines.push_back(line);
        if (react)
            react(line);
    }
    void note(const std::string& what, const std::string& sequence, int tag) {
        // A tag of 0 is left out: "end idle", but "end idle #7" for tag 7.
        note(what + " " + sequence + (tag ? " #" + std::to_string(tag) : ""));
    }

    /// A handler's line is its name, followed by the number of the event if it gets one.
    template <class Sender, class... Event>
    std::function<void(Sender, Event...)> handler(const std::string& name) {
        // An empty function tells the reader that the name could not be resolved. Resolving in
        // itself adds no line.
        if (name == "unknown")
            return {};
        // Holds a bare pointer to the owner, which therefore has to outlive the nodes that can
        // still fire the handler.
        return [this, name](Sender, Event... event) {
            // A slider callback onSlide with 70 gives "onSlide 70"; without an event the fold
            // leaves the name alone.
            note((name + ... + (" " + std::to_string(static_cast<int>(event)))));
        };
    }

    Lines _lines;
};

} // namespace support
