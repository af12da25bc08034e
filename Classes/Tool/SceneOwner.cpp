/*
 * Connects a scene file's root to its named nodes, callback names and timelines. While the file is
 * read, nodes and handlers are matched by name; afterwards the root takes its player and passes
 * the rest down to nested owners. A play operation first clears the previous callbacks, then
 * stores its own and starts the timeline, and the player reports the end back through the
 * delegate. That report arrives only while the node is on stage.
 */
#include "Classes/Tool/SceneOwner.h"

#include "engine/action/Actions.h"
#include "engine/base/Log.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;

namespace {

template <class Table>
typename Table::mapped_type lookUp(const Table& table, const typename Table::key_type& key) {
    // A missing key gives an empty value, which serves as a null node, no handler or no player,
    // and the table does not grow.
    const auto entry = table.find(key);
    return entry == table.end() ? typename Table::mapped_type() : entry->second;
}

} // namespace

bool SceneOwner::onAssignKIVMemberVariable(Ref* target, const std::string& name, Node* node) {
    // Only names meant for this owner are taken. Refusing the owner itself also keeps
    // `setAnimManager` from descending into the same node again.
    if (target != ownerNode() || node == ownerNode() || name.empty())
        return false;
    _namedNodes.emplace(name, node);
    if (const auto member = _members.find(name); member != _members.end() && !member->second.store(node))
        reportMember(name, member->second.place);
    return true;
}

void SceneOwner::reportUnboundMembers() const {
    for (const auto& [name, member] : _members)
        if (member.required && !_namedNodes.contains(name))
            reportMember(name, member.place);
}

void SceneOwner::reportMember(const std::string& name, std::source_location place) {
    log::assertion("the scene file has no \"" + name + "\" of the kind needed", place);
}

Node* SceneOwner::namedNode(const std::string& name) const {
    return lookUp(_namedNodes, name);
}

nimbrel::ControlHandler SceneOwner::onResolveKIVControlSelector(Ref* target, const std::string& name) {
    return target == ownerNode() ? lookUp(_controls, name) : nullptr;
}

void SceneOwner::setAnimManager(const Players& players) {
    setAnimationManager(lookUp(*players, ownerNode()));
    for (const auto& [name, node] : _namedNodes)
        if (auto* nested = dynamic_cast<SceneOwner*>(node.get()))
            nested->setAnimManager(players);
}

void SceneOwner::setAnimationManager(nimbrel::KIVAnimationManager* player) {
    // Lets go of the old player first, or it would go on reporting to this node.
    setPlayerDelegate(false);
    _player = player;
    setPlayerDelegate(ownerNode()->isRunning());
}

// The player holds its delegate and the node holds the player, so the two may be tied only while the node is on stage.
void SceneOwner::setPlayerDelegate(bool onStage) {
    // Off stage, the delegate is cleared only if it is still this object, so another one's
    // registration survives.
    if (_player && (onStage || _player->getDelegate() == this))
        _player->setDelegate(onStage ? this : nullptr);
}

void SceneOwner::setAnimationSpeed(float speed) {
    if (_player)
        _player->setAnimationSpeed(speed);
}

float SceneOwner::getAnimTime(const std::string& name) const {
    return _player ? _player->getSequenceDuration(name) : 0;
}

void SceneOwner::runTimeline(const std::string& name) {
    if (_player)
        _player->runAnimationsForSequenceNamed(name);
}

void SceneOwner::playAnim(const std::string& name, Done done, bool removeWhenDone, float delay,
                          bool visibleDuringDelay) {
    // Must come before the assignments, since it clears the same fields.
    resetVar();
    _done = std::move(done);
    _removeWhenDone = removeWhenDone;
    await(name, delay, visibleDuringDelay);
}

void SceneOwner::playAnimN(const std::string& name, DoneWithNode done, float delay, bool visibleDuringDelay) {
    resetVar();
    _doneWithNode = std::move(done);
    await(name, delay, visibleDuringDelay);
}

void SceneOwner::await(const std::string& name, float delay, bool visibleDuringDelay) {
    _awaitedTimeline = name;
    // A delay of 0 starts the timeline within this call; 0.5 sets the visibility asked for and
    // starts it half a second later.
    if (delay <= 0)
        return playAnimDelayFinished();
    ownerNode()->setVisible(visibleDuringDelay);
    ownerNode()->runAction(act::after(delay, [this] { playAnimDelayFinished(); }));
}

void SceneOwner::playAnimDelayFinished() {
    if (!_player)
        return;
    ownerNode()->setVisible(true);
    // Passes a copy, because a play operation started during the run may overwrite
    // `_awaitedTimeline`.
    runTimeline(std::string(_awaitedTimeline));
}

void SceneOwner::iPlayAnim(const std::string& name) {
    resetVar();
    runTimeline(name);
}

void SceneOwner::iPlayAnim(const std::string& name, std::function<void(float)> callback, const std::string& key) {
    iPlayAnim(name);
    // Relies on a timer of the timeline's length, not on the player's completion report.
    if (callback)
        ownerNode()->scheduleOnce(std::move(callback), iAnimTime(name), key);
}

void SceneOwner::iPlayAnimOnce(const std::string& name) {
    const auto remove = [this](float) { ownerNode()->removeFromParent(); };
    iPlayAnim(name, remove, "iPlayAnimOnce_REMOVE");
}

void SceneOwner::resetVar() {
    ++_playCount;
    _done = nullptr;
    _doneWithNode = nullptr;
    _removeWhenDone = false;
}

void SceneOwner::completedAnimationSequenceNamed(const std::string& name, int, int) {
    if (name != _awaitedTimeline)
        return;
    // A callback may drop the last reference to the node, or replace itself by starting the next timeline.
    const RefPtr<Node> node = ownerNode();
    // If the count is 4 and `done` plays another timeline, it becomes 5. The comparisons below
    // then fail, so the new play's callback and removal flag are not used for the old ending.
    const unsigned play = _playCount;
    if (const Done done = _done)
        done();
    if (const DoneWithNode done = _doneWithNode; done && play == _playCount)
        done(node);
    if (_removeWhenDone && play == _playCount)
        node->removeFromParent();
}
