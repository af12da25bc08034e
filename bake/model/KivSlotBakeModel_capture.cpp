/*
 * Records one slot of a running animation, frame by frame, as lists of changes. Each visible frame
 * passes through `bakeFrameInfo` and `_setTriangles` to `record`, which stores a value only if it
 * differs from the last one and then flags the frame's change byte. `startBakeOneFrame` must have
 * added that byte before. `finishBake` ends the capture and has the lookup by frame built.
 */
#include "bake/model/KivSlotBakeModel.h"

using namespace engine;
using enum SlotChannels::Change;

namespace {

/// Compares the first, the middle and the last entry only.
template <class Set>
bool agreeAtThreePlaces(const Set& a, const Set& b) {
    const size_t middle = a.size() / 2;
    // The sizes come first, or `b[middle]` could lie beyond the end. Of four entries, 0, 2 and 3
    // are compared.
    return a.size() == b.size() &&
           (a.empty() || (a.front() == b.front() && a[middle] == b[middle] && a.back() == b.back()));
}

constexpr auto& _uvVectIsEqual = agreeAtThreePlaces<UVSet>;
constexpr auto& _indicesVectIsEqual = agreeAtThreePlaces<IndexSet>;

} // namespace

void KivSlotBakeModel::markChange(SlotChannels::Change change) {
    _data.frameChangeArr.at(_data.frameChangeArr.size() - 1) |= change;
}

template <class T, class Equal>
void KivSlotBakeModel::record(std::vector<T>& list, T value, SlotChannels::Change change, Equal equal) {
    // Alphas of 255, 255 and 128 leave the list {255, 128}, with `kAlpha` set in the third frame's
    // byte alone.
    if (!list.empty()) {
        if (equal(list.back(), value))
            return;
        markChange(change);
    }
    list.push_back(std::move(value));
}

void KivSlotBakeModel::bakeFrameInfo(const std::string& attachmentName, const std::string& textureName,
                                     Texture* texture, const BlendFunc& blendFunc, const Triangles& triangles) {
    // The last attachment name stays, so the same attachment takes no new texture or UVs when it
    // comes back.
    if (triangles.vertices.empty())
        return bakeFrameSkip();
    const bool attachmentChanged = attachmentName != _lastAttachmentName;
    _lastAttachmentName = attachmentName;
    _data.slotTexName = textureName;
    if (attachmentChanged)
        record(_data.textureArray, RefPtr(texture), kTexture);
    record(_data.blendFuncArray, blendFunc, kBlend);
    _setTriangles(triangles, attachmentChanged);
}

void KivSlotBakeModel::_setTriangles(const Triangles& triangles, bool attachmentChanged) {
    PositionSet positions;
    UVSet uvs;
    for (const Vertex& vertex : triangles.vertices) {
        _data.bounds.include(truncatedToInt(vertex.x), truncatedToInt(vertex.y));
        positions.push_back(BAKE_POS_INT::of(vertex.x, vertex.y));
        uvs.emplace_back(vertex.u, vertex.v);
    }
    // One vertex speaks for the slot. `bakeFrameInfo` has already turned away an empty list.
    const Color4B color = triangles.vertices.front().color;
    record(_data.posArray, std::move(positions), kPositions);
    record(_data.colorArray, color.rgb(), kColor);
    record(_data.alphaArray, color.a, kAlpha);
    if (!attachmentChanged)
        return;
    record(_data.uvArray, std::move(uvs), kUV, _uvVectIsEqual);
    record(_data.indicesArray, IndexSet(triangles.indices.begin(), triangles.indices.end()), kIndices,
           _indicesVectIsEqual);
}

void KivSlotBakeModel::finishBake() {
    _bakeFinish = true;
    // A slot that was hidden in every frame has recorded no texture.
    _drawSlot = !_data.textureArray.empty();
    initBakeFrameInfos();
}
