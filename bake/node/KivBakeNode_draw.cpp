/*
 * Turns the current frame into draw commands. `draw`, or a carrier through `drawAttachedNode`,
 * leads to `drawSelfFunc`, which settles the father's offset and then submits a fade or a plain
 * bake, slot by slot, to `CommandBuff`. For a plain bake, `resetPlayInfo` must have prepared the
 * records of the model shown. These keep the vertices drawn last, from which `playMixAnimation`
 * starts a fade. Textures and skins set here take the place of the baked ones.
 */
#include "bake/node/CommandBuff.h"
#include "bake/node/KivBakeNode.h"
#include "bake/node/KivMixAnimationBakeModel.h"
#include "engine/base/Log.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

#include <utility>

using namespace engine;

namespace {

constexpr std::string_view kSpeechSlot = "slot_duihua";

void replace(RefPtr<Texture>& kept, Texture* texture) {
    const RefPtr<Texture> old = std::exchange(kept, texture);
    // `old` keeps the former texture alive during the removal. Setting the same texture again must
    // not drop it from the cache.
    if (old != texture)
        TextureCache::getInstance()->removeTexture(old);
}

} // namespace

void KivBakeNode::setTexture(Texture* texture) {
    replace(_texture, texture);
}

void KivBakeNode::addBigTexMap(const std::string& name, Texture* texture) {
    log::debug("A baked node keeps the texture %s", name.c_str());
    replace(_bigTextures[name], texture);
}

void KivBakeNode::removeBigTexMap(const std::string& name) {
    log::debug("A baked node lets go of the texture %s", name.c_str());
    if (auto entry = _bigTextures.extract(name))
        replace(entry.mapped(), nullptr);
}

void KivBakeNode::changeSlotTex(const std::string& slotName, const KivSkinInfo& skin) {
    _skins[slotName] = skin;
    // Else the new texture would be drawn with the old coordinates.
    for (auto& [key, play] : _playRecords) {
        // Records of earlier animations stay, so more than one may bear the name.
        if (play.slotName == slotName)
            play.initialised = false;
    }
}

const KivSkinInfo* KivBakeNode::skinOf(const KivSlotBakeModel& slot) const {
    const auto found = _skins.empty() ? _skins.end() : _skins.find(slot.getSlotName());
    return found == _skins.end() ? nullptr : &found->second;
}

void KivBakeNode::mergeTwoVert(std::span<Vertex> vertices, std::span<const Vertex> goals, Vec2 offset) const {
    // Vertices beyond the shorter list stay as they are, without the offset.
    const size_t count = std::min(vertices.size(), goals.size());
    // A slot has one colour, so its first vertex speaks for all.
    const bool colorChanges = count > 0 && vertices[0].color != goals[0].color;
    for (size_t i = 0; i < count; ++i) {
        // From 10 to 18 at a fraction of 0.25, with an offset of 5, gives 17.
        vertices[i].x = offset.x + between(vertices[i].x, goals[i].x, _frameFraction);
        vertices[i].y = offset.y + between(vertices[i].y, goals[i].y, _frameFraction);
        if (colorChanges)
            vertices[i].color = between(vertices[i].color, goals[i].color, _frameFraction);
    }
}

void KivBakeNode::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    if (_selfDraw)
        drawSelfFunc(renderer, transform);
}

// The first draw after a reset derives the frame from the clock again. This matters if no update
// came between: position 1 then turns `_currentFrame` from 1 to 2. The flag is cleared even if the
// node is paused or finished.
void KivBakeNode::drawSelfFunc(Renderer& renderer, const Mat4& transform) {
    if (!_model)
        return;
    // An end that is due waits for the next update: a listener must not change the tree while it is being drawn.
    if (std::exchange(_firstUpdatePending, false) && !_finished && !_paused)
        setFramePosition(_framePosition);
    // Kept in a member because `playMixAnimation` later subtracts it from the same vertices.
    _drawOffset = followFather();
    if (_model->isMixAnimation())
        drawMixBake(renderer, transform);
    else
        drawBake(renderer, transform);
}

void KivBakeNode::drawBake(Renderer& renderer, const Mat4& transform) {
    Mat4 own = transform;
    // Only the copy is mirrored; attached nodes get the transform as it came.
    if (_flipX)
        own.m[0] = -own.m[0];
    for (int position = 0, count = _model->getSlotCount(); position < count; ++position) {
        const KivSlotBakeModel& slot = _model->getSlotByDrawOrder(position, _currentFrame, _drawOrderCursor);
        // Drawn before the slot and so behind it, even in frames that hide the slot.
        if (_playRecordTable[slot.getSlotIndex()]->attached)
            drawAttachedNode(slot.getSlotName(), renderer, transform);
        if (slot.slotShoudBeDrawSlot())
            drawSlot(slot, renderer, own);
    }
}

void KivBakeNode::drawSlot(const KivSlotBakeModel& slot, Renderer& renderer, const Mat4& transform) {
    BKAE_FRAME_PLAY& play = *_playRecordTable[slot.getSlotIndex()];
    if (slot.getFrameSkip(_currentFrame))
        return slot.setFrameSkip(_currentFrame, play);
    if (updateCalUV)
        play.initialised = false;
    const KivSkinInfo* skin = skinOf(slot);
    slot.getTriangles(_currentFrame, play, _drawOffset, _frameFraction, skin);
    if (slot.getSlotName() == kSpeechSlot)
        _speechPos = _drawOffset;

    const SpriteFrame* picture =
        skin ? SpriteFrameCache::getInstance()->getSpriteFrameByName(skin->spriteFrameName) : nullptr;
    // The skin's picture goes first, then the node's texture, then the slot's own. A bake loaded
    // from a file has none of its own, so it depends on the first two.
    Texture* texture = picture ? picture->getTexture() : _texture.get();
    const DrawState state{texture ? texture : slot.getTexture(_currentFrame), getProgramState(),
                          slot.getBlendFunc(_currentFrame), getGlobalZOrder()};
    CommandBuff::getInstance()->addCommand(renderer, state, play.triangles(), transform);
}

void KivBakeNode::drawMixBake(Renderer& renderer, const Mat4& transform) {
    KivMixAnimationBakeModel& fade = mix();
    for (const int key : fade.getMixBakeFrameArrAllKey()) {
        // Here the fade's texture goes before the node's, the reverse of the order in `drawSlot`.
        Texture* texture = fade.getTexture(key);
        const DrawState state{texture ? texture : _texture.get(), getProgramState(), fade.getBlendFunc(key),
                              getGlobalZOrder()};
        CommandBuff::getInstance()->addCommand(renderer, state, fade.getTriangles(key, _framePosition, _drawOffset),
                                               transform);
    }
}
