#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"
#include "nimbrel/timeline/KIVAnimationManagerDelegate.h"
#include "nimbrel/timeline/KIVSequence.h"
#include "nimbrel/timeline/RecordedCallbacks.h"

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {
class Action;
class Node;
class SpriteFrame;
} // namespace engine

namespace nimbrel {

enum class AnimationCompleteType {
    Chained,  ///< Finished; the chained sequence follows.
    Finished, ///< Finished; nothing follows.
    Stopped,  ///< Stopped before its end.
};

/// The timeline player of one scene file. It points weakly to every node, so any of them may be removed at any time.
class KIVAnimationManager : public engine::Ref {
public:
    using CompletionCallback = std::function<void(engine::Node* root, AnimationCompleteType)>;
    using Sequences = std::vector<engine::RefPtr<KIVSequence>>;
    using Properties = std::map<std::string, engine::RefPtr<KIVSequenceProperty>>;
    using PropertiesBySequence = std::map<int, Properties>;

    static constexpr int kTrackTag = 101;
    static constexpr int kChannelTag = 102;

    /// The player of the file whose root `node` is, else null.
    static KIVAnimationManager* fromNode(engine::Node* node);

    ~KIVAnimationManager() override;
    bool init() { return true; }

    /// Stops the running sequence and every action of every node that any sequence animates, then plays. The tween
    /// delays tracks and completion but not the channels. An unknown name or id does nothing.
    void runAnimationsForSequenceIdTweenDuration(int id, float tween, CompletionCallback callback = {},
                                                 KIVAnimationManagerDelegate* listener = nullptr);
    void runAnimationsForSequenceNamedTweenDuration(const std::string& name, float tween,
                                                    CompletionCallback callback = {});
    void runAnimationsForSequenceNamed(const std::string& name) { runAnimations(name); }
    void runAnimations(const std::string& name, float tween = 0);
    void runAnimations(int id, float tween);
    /// The tag comes back with the reports.
    void runAnimationsWithTag(int id, int tag);
    /// The listener, which is not retained, hears the next end or stop and is then dropped.
    void runAnimationsWithListen(int id, KIVAnimationManagerDelegate* listener);
    void stopAllNodeAction();
    /// Stops, and shows the first frame of a sequence without playing it.
    void refreshStatusOnFirstFream(int id, float tween);

    /// Retained when it is a counted object. A root node that is a delegate itself is told instead.
    void setDelegate(KIVAnimationManagerDelegate* delegate);
    KIVAnimationManagerDelegate* getDelegate() const { return _delegate; }
    KIVAnimationManagerDelegate* getListener() const { return _listener; }
    void removeListener() { _listener = nullptr; }

    /// Of tracks started from now on. Channels and completion keep their own time.
    void setAnimationSpeed(float speed) { _speed = speed; }

    Sequences& getSequences() { return _sequences; }
    KIVSequence* getSequence(int id) const;
    /// `kNoSequence` for an unknown name.
    int getSequenceId(const std::string& name) const;
    /// 0 for an unknown name.
    float getSequenceDuration(const std::string& name) const;
    /// Null when nothing runs.
    const char* getRunningSequenceName() const;
    int getAutoPlaySequenceId() const { return _autoPlaySequenceId; }
    void setAutoPlaySequenceId(int id) { _autoPlaySequenceId = id; }

    engine::Node* getRootNode() const;
    void setRootNode(engine::Node* node);
    void setOwner(engine::Ref* owner) { _owner = owner; }
    /// Before a file is read, or read anew after a failure.
    void forgetScene();
    void setRootContainerSize(engine::Size size) { _rootContainerSize = size; }
    /// What positions of the children of `parent` refer to.
    engine::Size getContainerSize(const engine::Node* parent) const;
    const std::string& getKIVFileName() const { return _fileName; }
    void setKIVFileName(const std::string& name) { _fileName = name; }

    void addNode(engine::Node* node, PropertiesBySequence properties);
    /// The living nodes that some sequence animates, in the order of the file.
    std::vector<engine::Node*> getAnimatedNodes() const;
    const PropertiesBySequence* getNodeSequences(const engine::Node* node) const;
    /// A base value is what the file gives a property outside any sequence.
    void setBaseValue(engine::Value value, engine::Node* node, const std::string& name);
    const engine::Value& getBaseValue(const engine::Node* node, const std::string& name) const;
    void setObject(engine::Ref* object, engine::Node* node, const std::string& name);
    engine::Ref* getObject(const engine::Node* node, const std::string& name) const;
    void moveAnimationsFromNode(engine::Node* from, engine::Node* to);

    void setKIVRootPath(const std::string& path) { _rootPath = path; }
    void setReaderPlist(const std::set<std::string>& sheetNames, const std::set<std::string>& secondSet);
    const std::set<std::string>& getReaderPlist() const { return _sheetNames; }
    void addDisplayFrameKeykframe(KIVKeyframe* keyframe) { _displayFrameKeyframes.emplace_back(keyframe); }
    void addSpriteFrameForNode(engine::Node* node, const std::string& name, const std::string& frameName,
                               const std::string& sheetName);
    engine::SpriteFrame* getSpriteFrameByName(const std::string& frameName, const std::string& sheetName,
                                              bool useDefault) const;
    /// Looks all frames of keyframes and base values up again, after their sheets were replaced.
    void resetSpriteFrameOfAllChildrenAnimtion();

    // Bindings of this file's root that a script is to resolve; only kept here.
    void addDocumentCallbackNode(engine::Node* node);
    void addDocumentCallbackName(const std::string& name) { _documentCallbacks.names.emplace_back(name); }
    void addDocumentCallbackControlEvents(int events) { _documentCallbacks.controlEvents.emplace_back(events); }
    const RecordedCallbacks& getDocumentCallbacks() const { return _documentCallbacks; }

    // For callers outside this repository.
    /// Builds, without running it, one action of a node's tracks in a sequence, its path moved by `offset`.
    engine::Action* getNodeAniByName(const std::string& sequenceName, engine::Node* node, engine::Vec2 offset);
    float getAnimationSpeed() const { return _speed; }
    /// Changes the running tracks too, those of embedded files included.
    void updateSpeed(float speed);
    void setSequences(Sequences sequences) { _sequences = std::move(sequences); }
    const std::string& getLastCompletedSequenceName() const { return _lastCompletedSequenceName; }
    engine::Size getRootContainerSize() const { return _rootContainerSize; }

protected:
    virtual bool retainsDelegate() const { return true; }
    virtual engine::Action* actionForSound(const std::string& file) const;

private:
    struct BaseValue {
        engine::Value value;
        engine::RefPtr<engine::Ref> object;
        std::string frameName;
        std::string sheetName;
    };
    struct AnimatedNode {
        engine::WeakPtr<engine::Node> node;
        PropertiesBySequence sequences;
        std::map<std::string, BaseValue> baseValues;
    };
    /// What follows the first frame of a sequence.
    enum class Start { Still, Fresh, Chained };
    using Report = void (KIVAnimationManagerDelegate::*)(const std::string&, int, int);

    KIVSequence* findSequence(const std::string& name) const;
    AnimatedNode& entryOf(engine::Node* node);
    const AnimatedNode* findEntry(const engine::Node* node) const;
    const BaseValue* findBaseValue(const engine::Node* node, const std::string& name) const;

    void play(int id, Start start, float tween, CompletionCallback callback, KIVAnimationManagerDelegate* listener);
    bool replaceRunningSequence(KIVSequence* sequence, CompletionCallback callback);
    void stopRootNodeAction();
    void sequenceCompleted();
    void report(const KIVSequence& sequence, int tag, std::initializer_list<Report> reports);
    void runOnRoot(engine::Action* action, Start start);

    bool resetAllChildrenAnimtion(int id, Start start, float tween);
    void resetNode(const AnimatedNode& entry, int id, Start start, float tween);
    void setFirstFrame(engine::Node* node, const KIVSequenceProperty& property, float tween);
    void setAnimatedProperty(const std::string& name, engine::Node* node, const engine::Value& value,
                             engine::Ref* object, float tween);
    void runAction(engine::Node* node, const KIVSequenceProperty& property, Start start, float tween);

    engine::Action* actionForCallbackChannel(const KIVSequenceProperty* channel) const;
    engine::Action* actionForCallback(const std::string& name, TargetType type) const;
    engine::Action* actionForSoundChannel(const KIVSequenceProperty* channel) const;
    engine::Action* actionForWiseChannel(const KIVSequenceProperty* channel) const;
    engine::Action* actionForShakeChannel(const KIVSequenceProperty* channel) const;

    Sequences _sequences;
    std::deque<AnimatedNode> _nodes;
    std::unordered_map<const engine::Node*, std::size_t> _nodeIndex;
    engine::WeakPtr<engine::Node> _rootNode;
    engine::WeakPtr<engine::Ref> _owner;
    engine::Size _rootContainerSize;
    std::string _fileName;
    int _autoPlaySequenceId = kNoSequence;
    float _speed = 1;
    RecordedCallbacks _documentCallbacks;

    engine::RefPtr<KIVSequence> _runningSequence;
    CompletionCallback _callback;
    std::vector<engine::WeakPtr<engine::Action>> _rootActions;
    unsigned _requests = 0; ///< Counts plays and stops, so that one can tell that a report has overtaken it.
    std::string _lastCompletedSequenceName;
    int _previousTag = 0;
    int _currentTag = 0;

    engine::WeakPtr<KIVAnimationManagerDelegate> _delegate;
    engine::RefPtr<engine::Ref> _retainedDelegate;
    engine::WeakPtr<KIVAnimationManagerDelegate> _listener;

    std::string _rootPath;
    std::set<std::string> _sheetNames;
    std::set<std::string> _secondSheetNames;
    std::vector<engine::RefPtr<KIVKeyframe>> _displayFrameKeyframes;
};

} // namespace nimbrel
