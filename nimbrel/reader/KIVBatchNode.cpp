/*
 * Swaps the frames and particle textures in a node tree for those found in the player's current
 * sheets. setRootNode stores the tree and its player and registers this object under the player's
 * file name; mergeFinish then walks the tree and lets the player reset its own frames.
 */
#include "nimbrel/reader/KIVBatchNode.h"

#include "engine/draw/ParticleQuads.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;

namespace nimbrel {
namespace {

// Looks the shown frame up again by name and reports whether it was replaced. A missing sprite, a
// frame without a name or a name not found changes nothing.
bool refresh(Sprite* sprite, const SheetSet& sheets) {
    const SpriteFrame* shown = sprite ? sprite->getSpriteFrame() : nullptr;
    if (!shown || shown->getName().empty())
        return false;
    SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(shown->getName(), sheets);
    if (!frame)
        return false;
    // Saved and put back, so that the new frame cannot change how the sprite blends.
    const BlendFunc blend = sprite->getBlendFunc();
    sprite->setSpriteFrame(frame);
    sprite->setBlendFunc(blend);
    return true;
}

void refresh(ParticleQuads& particles, const SheetSet& sheets) {
    const BlendFunc blend = particles.getEmitter().getBlendFunc();
    particles.resetTextureByKeyInfo(sheets);
    particles.getEmitter().setBlendFunc(blend);
}

} // namespace

KIVBatchNode::~KIVBatchNode() {
    // Uses the name stored at registration, so the destructor does not need the player.
    KIVBatchNodeManager::getInstance()->removeListener(_fileName, this);
}

void KIVBatchNode::setRootNode(Node* root, KIVAnimationManager* player) {
    // While a root is held, further calls are ignored, so the object is not registered twice.
    if (_rootNode)
        return;
    _rootNode = root;
    _animationManager = player;
    _fileName = player->getKIVFileName();
    KIVBatchNodeManager::getInstance()->addListener(_fileName, this);
}

void KIVBatchNode::mergeFinish() {
    if (!_rootNode || !_animationManager)
        return;
    resetNode(_rootNode);
    _animationManager->resetSpriteFrameOfAllChildrenAnimtion();
}

void KIVBatchNode::resetNode(Node* node) {
    const SheetSet& sheets = _animationManager->getReaderPlist();
    if (auto* sprite = dynamic_cast<Sprite*>(node))
        refresh(sprite, sheets);
    else if (auto* particles = dynamic_cast<ParticleQuads*>(node))
        refresh(*particles, sheets);
    else if (auto* timer = dynamic_cast<ProgressTimer*>(node); timer && refresh(timer->getSprite(), sheets))
        timer->resetBySpriteFrame();

    // The test is made on the children and not on the node itself, so a root that has a batch
    // object is still refreshed.
    for (Node* child : node->getChildren()) {
        // A child with a batch object of its own belongs to another file.
        if (!child->getBatchNode())
            resetNode(child);
    }
}

} // namespace nimbrel
