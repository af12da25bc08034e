/*
 * Puts a skeleton into the scene: loads it, advances its animations with each update and sends a
 * quad for each visible slot to the renderer. Files go through `changeSkeleton` to the `init` that
 * takes data, which swaps the skeleton and resets the animation state. `update` then writes the
 * pose that `draw` reads. The node may be empty, so methods that use the skeleton test for it
 * first.
 */
#include "runtimes/skeleton/SkeletonNode.h"

#include "engine/render/Renderer.h"
#include "runtimes/skeleton/Atlas.h"

using namespace engine;

namespace skeleton {

bool SkeletonNode::init(const std::string& dataFile, const std::string& atlasFile, float scale) {
    // Both names are kept so that a later `setDataFile` or `setAtlasFile` can pair its file with
    // the other one.
    _dataFile = dataFile;
    _atlasFile = atlasFile;
    changeSkeleton(dataFile, atlasFile, scale);
    return _skeleton.has_value();
}

bool SkeletonNode::init(std::shared_ptr<const SkeletonData> data) {
    _skeleton.reset();
    if (data)
        _skeleton.emplace(std::move(data));
    // Runs for null data too, so tracks set for the former skeleton do not carry over. It comes
    // after the swap, so an override already sees the new skeleton.
    initialize();
    return _skeleton.has_value();
}

void SkeletonNode::setDataFile(const std::string& file) {
    _dataFile = file;
    changeSkeleton(_dataFile, _atlasFile, 1);
}

void SkeletonNode::setAtlasFile(const std::string& file) {
    _atlasFile = file;
    changeSkeleton(_dataFile, _atlasFile, 1);
}

void SkeletonNode::changeSkeleton(const std::string& dataFile, const std::string& atlasFile, float scale) {
    if (dataFile.empty() || atlasFile.empty())
        return;
    const auto atlas = Atlas::load(atlasFile);
    // The atlas is needed only while the data are read, because attachments hold their frames by
    // `RefPtr`. A failed atlas passes null on, which empties the node.
    init(atlas ? SkeletonData::load(dataFile, *atlas, scale) : nullptr);
}

const Animation* SkeletonNode::findAnimation(const std::string& name) const {
    return _skeleton ? _skeleton->getData().findAnimation(name) : nullptr;
}

TrackEntry* SkeletonNode::setAnimation(int track, const std::string& name, bool loop) {
    // Emptying a track and an unknown name both return null, but the unknown name leaves the track
    // as it was.
    if (isNoName(name))
        setEmptyAnimation(track, 0);
    else if (const Animation* animation = findAnimation(name))
        return _state.setAnimation(track, *animation, loop);
    return nullptr;
}

void SkeletonNode::setSkin(const std::string& name) {
    if (_skeleton)
        _skeleton->setSkin(name);
}

void SkeletonNode::setToSetupPose() {
    if (_skeleton)
        _skeleton->setToSetupPose();
}

void SkeletonNode::setSlotsToSetupPose() {
    if (_skeleton)
        _skeleton->setSlotsToSetupPose();
}

void SkeletonNode::showSetupPose() {
    setEmptyAnimations(0);
    update(0);
}

void SkeletonNode::play(const SkeletonFrame& frame) {
    if (isNoName(frame.name))
        return showSetupPose();
    clearTracks();
    // `Skeleton::apply` leaves alone what the animation has no tracks for, so parts moved by the
    // previous animation could otherwise keep their place.
    setToSetupPose();
    setAnimation(0, frame.name, frame.loop);
    scheduleUpdate();
    // Updates come before actions, so this frame would otherwise still show the old pose.
    update(0);
}

void SkeletonNode::onEnter() {
    Node::onEnter();
    scheduleUpdate();
}

void SkeletonNode::onExit() {
    unscheduleUpdate();
    Node::onExit();
}

void SkeletonNode::update(float dt) {
    if (!_skeleton)
        return;
    // Local placements come first and world axes second; the other way round, `draw` would show
    // the bones one update late.
    _state.advance(dt, *_skeleton);
    _skeleton->updateWorldTransform();
}

void SkeletonNode::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    if (!_skeleton)
        return;
    for (const Slot& slot : _skeleton->getDrawOrder()) {
        const Attachment* attachment = _skeleton->getAttachment(slot);
        const uint8_t opacity = toByte(slot.opacity * getDisplayedOpacity() / 255);
        // `quadOf` dereferences the frame, so a slot without one must be skipped before that call.
        if (!attachment || !attachment->frame || opacity == 0)
            continue;
        Texture* texture = attachment->frame->getTexture();
        // Vertex colour and blend function must both follow the texture's kind of alpha; a
        // mismatch gives wrong brightness in translucent parts.
        const bool premultiplied = texture->hasPremultipliedAlpha();
        Quad quad = _skeleton->quadOf(slot, *attachment);
        quad.setColor(vertexColor(getDisplayedColor(), opacity, premultiplied));
        const BlendFunc blend = premultiplied ? BlendFunc::kPremultiplied : BlendFunc::kPlain;
        renderer.addQuad({texture, getProgramState(), blend, getGlobalZOrder()}, quad, transform);
    }
}

} // namespace skeleton
