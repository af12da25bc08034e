/*
 * Loads a bubble's look from a scene file and plays its timelines, either by name or as an endless
 * random series of "normal" ones. Named plays go straight to SceneOwner. The random series keeps
 * itself going: playRandAnimInRange starts one timeline, and each completion calls back and draws
 * the next. resetVar ends the series by clearing its mode and callback.
 */
#include "Classes/Tool/CreateBubbleItem.h"

#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

#include <algorithm>

using namespace engine;

CreateBubbleItem* CreateBubbleItem::LoadFromSBXI(const std::string& name) {
    return SceneFile(name, nimbrel::NodeLoaderLibrary::newDefaultNodeLoaderLibrary()).read<CreateBubbleItem>();
}

bool CreateBubbleItem::onAssignKIVMemberVariable(Ref* target, const std::string& name, Node* node) {
    if (target != this || name != "controlNode1")
        return SceneOwner::onAssignKIVMemberVariable(target, name, node);
    if (!node)
        log::assertion("\"controlNode1\" names no node");
    // Held weakly, so this member does not keep the node alive.
    _controlNode = node;
    return true;
}

void CreateBubbleItem::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    // Relies on "controlNode1" having been assigned by now.
    CoreFunc::SmartScaleHeightNoContentSize(_controlNode);
}

void CreateBubbleItem::playAnim(const std::string& name, Done done, bool removeWhenDone, float delay,
                                bool visibleDuringDelay) {
    SceneOwner::playAnim(name, std::move(done), removeWhenDone, delay, visibleDuringDelay);
}

void CreateBubbleItem::playAnimN(const std::string& name, DoneWithNode done, float delay, bool visibleDuringDelay) {
    SceneOwner::playAnimN(name, std::move(done), delay, visibleDuringDelay);
}

void CreateBubbleItem::playAnimDelayFinished() {
    setVisible(true);
    SceneOwner::playAnimDelayFinished();
}

void CreateBubbleItem::playRandAnimInRange(Done done) {
    const auto isIdle = [](const auto& sequence) { return sequence->getName().find("normal") != std::string::npos; };
    auto* player = getKIVAnimationManager();
    // The count serves as the highest number to draw, so the timelines must be named "normal1" to
    // "normalN" without gaps, and no other name may contain "normal".
    _randomRange = player ? static_cast<int>(std::ranges::count_if(player->getSequences(), isIdle)) : 0;
    if (_randomRange == 0)
        return log::assertion("the item has no \"normal\" timeline");
    // Mode and callback are set before the timeline starts, since its completion reads both.
    _randomMode = true;
    _randomDone = std::move(done);
    runTimeline(drawTimeline());
}

// Decoration: how many items are on screen must not change what the rest of the game draws.
std::string CreateBubbleItem::drawTimeline() const {
    return format("normal%d", Random::effects().between(1, _randomRange));
}

void CreateBubbleItem::resetVar() {
    SceneOwner::resetVar();
    _randomMode = false;
    _randomDone = nullptr;
}

void CreateBubbleItem::completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) {
    if (!_randomMode)
        return SceneOwner::completedAnimationSequenceNamed(name, sequenceId, tag);
    // The callback may release the item or replace _randomDone, so both the item and the callback
    // are held here until the call is over.
    const RefPtr<Node> self = this;
    const unsigned play = playCount();
    if (const Done done = _randomDone)
        done();
    // A changed count means the callback started a play of its own, which a new random timeline
    // must not override.
    if (play == playCount())
        runTimeline(drawTimeline());
}
