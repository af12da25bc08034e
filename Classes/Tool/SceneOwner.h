#pragma once

#include "engine/base/Ref.h"
#include "engine/scene/Node.h"
#include "nimbrel/reader/KIVMemberVariableAssigner.h"
#include "nimbrel/reader/KIVSelectorResolver.h"
#include "nimbrel/reader/NodeLoaderListener.h"
#include "nimbrel/timeline/KIVAnimationManagerDelegate.h"

#include <functional>
#include <map>
#include <memory>
#include <source_location>
#include <string>

namespace nimbrel {
class KIVAnimationManager;
}

/// What the root node of a scene file does for its file: it keeps the named nodes, answers to the callback names and
/// plays the timelines. Screens derive from it through `QCoreLayer` or `SceneFileNode`, and say what they need:
///
///     PauseBox::PauseBox() {
///         bindMember("lbLevel", _levelLabel);
///         bindControl("onResumeClick", &PauseBox::resume);
///     }
///     PauseBox* PauseBox::Layer() { return SceneFile("PauseBox").read<PauseBox>(); }
class SceneOwner : public nimbrel::KIVSelectorResolver,
                   public nimbrel::KIVMemberVariableAssigner,
                   public nimbrel::NodeLoaderListener,
                   public nimbrel::KIVAnimationManagerDelegate {
public:
    using Players = std::shared_ptr<std::map<engine::Node*, engine::RefPtr<nimbrel::KIVAnimationManager>>>;
    using Done = std::function<void()>;
    using DoneWithNode = std::function<void(engine::Node*)>;

    /// The node that the file binds under the name; null when there is none, or one of another kind.
    template <class T = engine::Node>
    T* getSbxVarByName(const std::string& name, std::source_location place = std::source_location::current()) const {
        engine::Node* node = namedNode(name);
        T* typed = dynamic_cast<T*>(node);
        if (node && !typed)
            reportMember(name, place);
        return typed;
    }

    /// Takes this node's player from those of one read, and hands them on to the named nodes that own a file too.
    virtual void setAnimManager(const Players& players);
    void setAnimationManager(nimbrel::KIVAnimationManager* player);
    nimbrel::KIVAnimationManager* getKIVAnimationManager() const { return _player; }
    void setAnimationSpeed(float speed);

    /// In seconds; 0 for a timeline that the file does not have.
    virtual float getAnimTime(const std::string& name) const;
    virtual float iAnimTime(const std::string& name) const { return getAnimTime(name); }

    // Every play operation drops the callbacks of the one before. They stay armed after they have run, so they come
    // again with each round of a looping timeline; they may play another timeline or remove the node.
    virtual void playAnim(const std::string& name, Done done = {}, bool removeWhenDone = false, float delay = 0,
                          bool visibleDuringDelay = false);
    virtual void playAnimN(const std::string& name, DoneWithNode done, float delay = 0,
                           bool visibleDuringDelay = false);
    virtual void iPlayAnim(const std::string& name);
    /// Calls back after the timeline's duration, as a timer under the key.
    virtual void iPlayAnim(const std::string& name, std::function<void(float)> callback, const std::string& key);
    virtual void playAnimDelayFinished();
    virtual void resetVar();

    /// Writes the assertion line for each required member that the file did not name.
    void reportUnboundMembers() const;

    bool onAssignKIVMemberVariable(engine::Ref* target, const std::string& name, engine::Node* node) override;
    nimbrel::ControlHandler onResolveKIVControlSelector(engine::Ref* target, const std::string& name) override;
    void onNodeLoaded(engine::Node*, nimbrel::NodeLoader*) override {}
    void completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) override;

    // For callers outside this repository.
    /// Removes the node after the timeline's duration.
    virtual void iPlayAnimOnce(const std::string& name);

protected:
    /// Has the node of that name stored in a pointer member. One that is missing or of another kind leaves the member
    /// null and writes the assertion line.
    template <class Pointer>
    void bindMember(std::string name, Pointer& member, std::source_location place = std::source_location::current()) {
        _members.insert_or_assign(std::move(name), Member{storeIn(member), place, true});
    }
    /// The same for a node that the file need not have.
    template <class Pointer>
    void bindOptionalMember(std::string name, Pointer& member,
                            std::source_location place = std::source_location::current()) {
        _members.insert_or_assign(std::move(name), Member{storeIn(member), place, false});
    }

    /// Answers to a callback name with a member function or a closure that takes (sender, event), (sender) or nothing.
    template <class Handler>
    void bindControl(std::string name, Handler handler) {
        _controls[std::move(name)] = [bound = boundToThis(handler)](engine::Ref* sender, engine::ControlEvent event) {
            callWithLeading(bound, sender, event);
        };
    }
    void unbindControl(const std::string& name) { _controls.erase(name); }

    virtual engine::Node* ownerNode() = 0;
    engine::Node* namedNode(const std::string& name) const;
    void runTimeline(const std::string& name);
    void setPlayerDelegate(bool onStage);
    /// Changes with every play operation: tells whether a callback has started something else.
    unsigned playCount() const { return _playCount; }

private:
    struct Member {
        std::function<bool(engine::Node*)> store;
        std::source_location place;
        bool required;
    };

    template <class Pointer>
    static auto storeIn(Pointer& member) {
        return [&member](engine::Node* node) {
            auto* typed = dynamic_cast<std::remove_reference_t<decltype(*member)>*>(node);
            member = typed;
            return typed != nullptr;
        };
    }

    template <class Owner, class Result, class... Args>
    auto boundToThis(Result (Owner::*method)(Args...)) {
        return [owner = static_cast<Owner*>(this), method](Args... args) { (owner->*method)(args...); };
    }
    template <class Closure>
    static Closure boundToThis(Closure closure) {
        return closure;
    }

    template <class Handler>
    static void callWithLeading(const Handler& handler, engine::Ref* sender, engine::ControlEvent event) {
        if constexpr (std::is_invocable_v<Handler, engine::Ref*, engine::ControlEvent>)
            handler(sender, event);
        else if constexpr (std::is_invocable_v<Handler, engine::Ref*>)
            handler(sender);
        else
            handler();
    }

    static void reportMember(const std::string& name, std::source_location place);
    void await(const std::string& name, float delay, bool visibleDuringDelay);

    std::map<std::string, engine::WeakPtr<engine::Node>> _namedNodes;
    std::map<std::string, Member> _members;
    std::map<std::string, nimbrel::ControlHandler> _controls;
    engine::RefPtr<nimbrel::KIVAnimationManager> _player;
    std::string _awaitedTimeline;
    Done _done;
    DoneWithNode _doneWithNode;
    bool _removeWhenDone = false;
    unsigned _playCount = 0;
};
