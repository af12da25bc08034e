/*
 * Plays the sequences of one scene file. A play stops the running sequence, resets the nodes to
 * the first frame, and then runs the channels and a completion delay as actions on the root node.
 * When that delay ends, sequenceCompleted() reports and may play the chained sequence. Plays,
 * stops and refreshes share replaceRunningSequence(). Reports run foreign code that may itself
 * play, stop or remove the scene, so state is swapped before anyone is told, and a request counter
 * shows whether something newer has begun.
 */
#include "nimbrel/timeline/KIVAnimationManager.h"

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"
#include "nimbrel/timeline/UnderWay.h"

#include <utility>

using namespace engine;

namespace nimbrel {
namespace {

using Delegate = KIVAnimationManagerDelegate;

// Goes down the whole tree, and so also into embedded files with players of their own. A tagged
// action that is not a Speed keeps its pace.
void setTrackSpeed(Node* node, float speed) {
    for (Action* action : node->getActionsByTag(KIVAnimationManager::kTrackTag)) {
        if (auto* track = dynamic_cast<Speed*>(action))
            track->setSpeed(speed);
    }
    for (Node* child : node->getChildren())
        setTrackSpeed(child, speed);
}

/// Any report may remove the scene, and the player with it; both stay until the step that reports has returned.
struct Hold {
    explicit Hold(KIVAnimationManager* held) : player(held), root(held->getRootNode()) {}

    RefPtr<KIVAnimationManager> player;
    // Members are destroyed in reverse order, so the root is let go while the player is still
    // held.
    RefPtr<Node> root;
};

} // namespace

KIVAnimationManager* KIVAnimationManager::fromNode(Node* node) {
    return node ? dynamic_cast<KIVAnimationManager*>(node->getUserObject()) : nullptr;
}

// The root may outlive the player, so its actions are stopped here. The listener hears only of the
// release; no stop is reported and the completion callback is not called.
KIVAnimationManager::~KIVAnimationManager() {
    if (_rootNode)
        _rootNode->stopAllActions();
    if (_listener)
        _listener->animManagerReleased();
}

void KIVAnimationManager::runAnimationsForSequenceIdTweenDuration(int id, float tween, CompletionCallback callback,
                                                                  Delegate* listener) {
    play(id, Start::Fresh, tween, std::move(callback), listener);
}

void KIVAnimationManager::play(int id, Start start, float tween, CompletionCallback callback, Delegate* listener) {
    const RefPtr<KIVSequence> sequence = getSequence(id);
    if (!sequence)
        return;
    const Hold hold(this);
    // Held weakly because the reports of the stop below may destroy the listener before it is put
    // in place.
    const WeakPtr<Delegate> waiting = listener;
    if (!replaceRunningSequence(sequence, std::move(callback)) || !resetAllChildrenAnimtion(id, start, tween)) {
        // A report has stopped this sequence before its listener was in place.
        if (const RefPtr<Ref> held = dynamic_cast<Ref*>(waiting.get()); waiting)
            waiting->stopAnimationSequenceNamed(sequence->getName(), id, _previousTag);
        return;
    }

    // Set only now: replaceRunningSequence() reports to the listener in place and drops it, so an
    // earlier assignment would tell the new listener of the old sequence's stop.
    _listener = waiting;
    runOnRoot(actionForCallbackChannel(sequence->getCallbackChannel()), start);
    runOnRoot(actionForSoundChannel(sequence->getSoundChannel()), start);
    runOnRoot(actionForWiseChannel(sequence->getWiseChannel()), start);
    runOnRoot(actionForShakeChannel(sequence->getShakeChannel()), start);
    // A sequence of 2 seconds with a tween of 0.5 completes after 2.5 seconds.
    runOnRoot(act::after(sequence->getDuration() + tween, whileAlive(this, [this] { sequenceCompleted(); })), start);
}

void KIVAnimationManager::runAnimationsForSequenceNamedTweenDuration(const std::string& name, float tween,
                                                                     CompletionCallback callback) {
    if (const int id = getSequenceId(name); id != kNoSequence)
        runAnimationsForSequenceIdTweenDuration(id, tween, std::move(callback));
}

void KIVAnimationManager::runAnimations(const std::string& name, float tween) {
    runAnimationsForSequenceNamedTweenDuration(name, tween);
}

void KIVAnimationManager::runAnimations(int id, float tween) {
    runAnimationsForSequenceIdTweenDuration(id, tween);
}

void KIVAnimationManager::runAnimationsWithTag(int id, int tag) {
    // Checked before the tags move, since a play of an unknown id would do nothing and leave them
    // shifted.
    if (!getSequence(id))
        return;
    // The stop report uses the previous tag and completion the current one. If tag 5 is played
    // while a sequence with tag 3 runs, the stop brings 3 and the later end brings 5.
    _previousTag = std::exchange(_currentTag, tag);
    runAnimations(id, 0);
}

void KIVAnimationManager::runAnimationsWithListen(int id, Delegate* listener) {
    runAnimationsForSequenceIdTweenDuration(id, 0, {}, listener);
}

void KIVAnimationManager::stopAllNodeAction() {
    const Hold hold(this);
    // Nothing new is started, so the stop report has to carry the tag of the sequence that is
    // running now.
    _previousTag = _currentTag;
    if (!replaceRunningSequence(nullptr, {}))
        return;
    // Entries that hold base values but no sequences are left alone. On the others every action
    // stops, whoever started it.
    for (const AnimatedNode& entry : _nodes) {
        if (entry.node && !entry.sequences.empty())
            entry.node->stopAllActions();
    }
}

void KIVAnimationManager::refreshStatusOnFirstFream(int id, float tween) {
    const Hold hold(this);
    if (replaceRunningSequence(nullptr, {}))
        resetAllChildrenAnimtion(id, Start::Still, tween);
}

/// False when a report of the stop has itself played or stopped something: that later wish stands.
bool KIVAnimationManager::replaceRunningSequence(KIVSequence* sequence, CompletionCallback callback) {
    // If this is request 7 and a report plays something, the counter stands at 8 on return; the
    // result is then false and the caller leaves the newer play untouched.
    const unsigned request = ++_requests;
    // The new sequence and callback are in place before the old ones are told. A report that plays
    // again thus finds them as the running ones and stops them with a report of their own.
    const RefPtr<KIVSequence> stopped = std::exchange(_runningSequence, sequence);
    const CompletionCallback stoppedCallback = std::exchange(_callback, std::move(callback));
    // Comes before the reports, so that the old completion delay is gone when foreign code runs.
    stopRootNodeAction();
    if (stopped) {
        if (stoppedCallback)
            stoppedCallback(_rootNode, AnimationCompleteType::Stopped);
        report(*stopped, _previousTag, {&Delegate::stopAnimationSequenceNamed});
    }
    return request == _requests;
}

void KIVAnimationManager::stopRootNodeAction() {
    // The list is emptied before the actions are stopped. Its pointers are weak, so those already
    // destroyed are passed over.
    for (const WeakPtr<Action>& action : std::exchange(_rootActions, {})) {
        if (action && _rootNode)
            _rootNode->stopAction(action);
    }
}

void KIVAnimationManager::sequenceCompleted() {
    const Hold hold(this);
    // Cleared before the reports, so that a play begun by one of them does not also report this
    // finished sequence as stopped. The sequence is used unchecked: a completion delay is stopped
    // along with its sequence, so one must be running here.
    const RefPtr<KIVSequence> sequence = std::exchange(_runningSequence, nullptr);
    CompletionCallback callback = std::exchange(_callback, {});
    _lastCompletedSequenceName = sequence->getName();

    const int next = sequence->getChainedSequenceId();
    // A chained id that no sequence has counts as the end, and the callback then gets Finished.
    const bool chains = next != kNoSequence && getSequence(next);
    if (callback)
        callback(_rootNode, chains ? AnimationCompleteType::Chained : AnimationCompleteType::Finished);
    if (!chains)
        return report(*sequence, _currentTag, {&Delegate::completedAnimationSequenceNamed});
    report(*sequence, _currentTag,
           {&Delegate::completedAnimationAndPlayNextSequenceNamed, &Delegate::completedAnimationSequenceNamed});
    // The callback travels along the chain: when A leads to B, it gets Chained after A and
    // Finished after B. The listener does not, as the report has already dropped it. Anything that
    // a report has started is stopped by this play.
    play(next, Start::Chained, 0, std::move(callback), nullptr);
}

void KIVAnimationManager::report(const KIVSequence& sequence, int tag, std::initializer_list<Report> reports) {
    const auto tell = [&](Delegate* receiver) {
        if (!receiver)
            return;
        // Keeps a counted receiver alive through the loop, as the first of two reports may release
        // it.
        const RefPtr<Ref> held = dynamic_cast<Ref*>(receiver);
        for (const Report report : reports)
            (receiver->*report)(sequence.getName(), sequence.getSequenceId(), tag);
    };
    auto* rootDelegate = dynamic_cast<Delegate*>(_rootNode.get());
    tell(rootDelegate ? rootDelegate : _delegate.get());
    // Removed from the field before it is called, so a listener that registers anew from within
    // its report stays registered.
    tell(std::exchange(_listener, nullptr));
}

void KIVAnimationManager::runOnRoot(Action* action, Start start) {
    if (!action || !_rootNode)
        return;
    if (start == Start::Chained)
        action = autoreleased<UnderWay>(action, 1.0f);
    // The tag differs from that of the tracks, so updateSpeed() passes these actions by. The weak
    // pointer lets a finished action be freed.
    _rootActions.emplace_back(_rootNode->runAction(act::tagged(kChannelTag, action)));
}

void KIVAnimationManager::setDelegate(Delegate* delegate) {
    _delegate = delegate;
    // A subclass can answer false to keep only the weak pointer, which avoids a cycle when the
    // delegate owns the player. Replacing the delegate releases the one retained before.
    _retainedDelegate = retainsDelegate() ? dynamic_cast<Ref*>(delegate) : nullptr;
}

void KIVAnimationManager::addDocumentCallbackNode(Node* node) {
    _documentCallbacks.nodes.emplace_back(node);
}

void KIVAnimationManager::updateSpeed(float speed) {
    _speed = speed;
    if (_rootNode)
        setTrackSpeed(_rootNode, speed);
}

KIVSequence* KIVAnimationManager::getSequence(int id) const {
    // With duplicate ids the first in the list wins; the search by name does the same.
    const auto found = std::ranges::find(_sequences, id, &KIVSequence::getSequenceId);
    return found == _sequences.end() ? nullptr : found->get();
}

KIVSequence* KIVAnimationManager::findSequence(const std::string& name) const {
    const auto found = std::ranges::find(_sequences, name, &KIVSequence::getName);
    return found == _sequences.end() ? nullptr : found->get();
}

int KIVAnimationManager::getSequenceId(const std::string& name) const {
    const KIVSequence* sequence = findSequence(name);
    return sequence ? sequence->getSequenceId() : kNoSequence;
}

float KIVAnimationManager::getSequenceDuration(const std::string& name) const {
    const KIVSequence* sequence = findSequence(name);
    return sequence ? sequence->getDuration() : 0;
}

const char* KIVAnimationManager::getRunningSequenceName() const {
    // The text belongs to the sequence, so the pointer is good only as long as that sequence and
    // its name last.
    return _runningSequence ? _runningSequence->getName().c_str() : nullptr;
}

Node* KIVAnimationManager::getRootNode() const {
    return _rootNode;
}

void KIVAnimationManager::setRootNode(Node* node) {
    _rootNode = node;
}

Size KIVAnimationManager::getContainerSize(const Node* parent) const {
    // A null parent stands for the place above the root, whose size the player has been given.
    return parent ? parent->getContentSize() : _rootContainerSize;
}

} // namespace nimbrel
