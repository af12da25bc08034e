/*
 * Holds one slot's baked values and turns a frame of them into triangles. Each kind of value is a
 * list plus a change flag per frame; `initBakeFrameInfos` sums the flags into list indices, so
 * that a frame can be reached directly. `isPlayable` proves that those indices fit, and
 * `getTriangles` then relies on it. What a node keeps between frames lives in its
 * `BKAE_FRAME_PLAY`, so the model itself stays unchanged while many nodes draw from it.
 */
#include "bake/model/KivSlotBakeModel.h"

#include <limits>
#include <utility>

using namespace engine;
using enum SlotChannels::Change;

namespace {

/// Whether a list has a value for each of its changes, and no more changes than its index can count.
template <class Index>
bool covers(const auto& list, const std::vector<uint8_t>& changeBytes, uint8_t change) {
    // The first value applies before any change, so three changes reach index 3 and need four
    // values. Beyond the index type's maximum the running count would wrap round to 0.
    const auto changes = std::ranges::count_if(changeBytes, [&](uint8_t byte) { return byte & change; });
    return changes < std::ssize(list) && changes <= std::numeric_limits<Index>::max();
}

size_t verticesNeededBy(const IndexSet& indices) {
    // The quad indices 0, 1, 2, 2, 3, 0 need 4 vertices. An empty set has no maximum to ask for.
    return indices.empty() ? 0 : std::ranges::max(indices) + 1;
}

} // namespace

std::vector<UVSet> calUV(const std::vector<UVSet>& uvSets, const KivSkinInfo& skin) {
    constexpr size_t kQuadCorners = 4;
    UVSet uvs = uvSets.at(0);
    // Four coordinates are taken for a quad and replaced by the picture's corners: bottom right,
    // bottom left, top left, top right. The sizes count only for other meshes: 0.4 with `sizeTo`
    // 50, `sizeFrom` 100 and `uvA` 0.25 becomes 0.45.
    if (uvs.size() == kQuadCorners)
        return {UVSet{skin.uvB, {skin.uvA.x, skin.uvB.y}, skin.uvA, {skin.uvB.x, skin.uvA.y}}};
    for (Vec2& uv : uvs) {
        uv = {std::fma(skin.sizeTo.x / skin.sizeFrom.x, uv.x, skin.uvA.x),
              std::fma(skin.sizeTo.y / skin.sizeFrom.y, uv.y, skin.uvA.y)};
    }
    return {std::move(uvs)};
}

KivSlotBakeModel::KivSlotBakeModel(SlotChannels channels) : _data(std::move(channels)) {
    initBakeFrameInfos();
}

// With the colour flag set in frames 3 and 5 of five, the colour indices are 0, 0, 1, 1, 2. The
// conversion to `bool` makes a flag count as one whatever its bit.
void KivSlotBakeModel::initBakeFrameInfos() {
    _drawSlot = _drawSlot && !_data.posArray.empty();
    _bakeFrameInfos.clear();
    BakeFrameInfo info;
    for (const uint8_t changes : _data.frameChangeArr) {
        info.texture += bool(changes & kTexture);
        info.blend += bool(changes & kBlend);
        info.color += bool(changes & kColor);
        info.alpha += bool(changes & kAlpha);
        info.uv += bool(changes & kUV);
        info.indices += bool(changes & kIndices);
        info.positions += bool(changes & kPositions);
        _bakeFrameInfos.push_back(info);
    }
}

bool KivSlotBakeModel::listsCoverTheChanges() const {
    const std::vector<uint8_t>& bytes = _data.frameChangeArr;
    // Taking the type from the field keeps the limit right if a counter in `BakeFrameInfo` is
    // widened or narrowed.
    return covers<decltype(BakeFrameInfo::blend)>(_data.blendFuncArray, bytes, kBlend) &&
           covers<decltype(BakeFrameInfo::color)>(_data.colorArray, bytes, kColor) &&
           covers<decltype(BakeFrameInfo::alpha)>(_data.alphaArray, bytes, kAlpha) &&
           covers<decltype(BakeFrameInfo::uv)>(_data.uvArray, bytes, kUV) &&
           covers<decltype(BakeFrameInfo::indices)>(_data.indicesArray, bytes, kIndices) &&
           covers<decltype(BakeFrameInfo::positions)>(_data.posArray, bytes, kPositions);
}

bool KivSlotBakeModel::isPlayable() const {
    // A slot that is not drawn may lack values, but only if every frame hides it, so that nothing
    // asks for them.
    if (!_drawSlot)
        return std::ranges::all_of(_data.frameChangeArr, [](uint8_t changes) { return changes & kHidden; });
    // Has to come before the frames are tested below, since they index the lists with these
    // counts.
    if (!listsCoverTheChanges())
        return false;
    std::vector<size_t> needed;
    std::ranges::transform(_data.indicesArray, std::back_inserter(needed), verticesNeededBy);
    return std::ranges::all_of(_bakeFrameInfos, [&](const BakeFrameInfo& info) {
        const size_t vertices = _data.posArray[info.positions].size();
        // Indices must stay within the vertices, and each vertex needs a texture coordinate,
        // because `getTriangles` copies one for each.
        return needed[info.indices] <= vertices && vertices <= _data.uvArray[info.uv].size();
    });
}

size_t KivSlotBakeModel::getVertCount() const {
    size_t most = 0;
    for (const PositionSet& positions : _data.posArray)
        most = std::max(most, positions.size());
    return most;
}

void KivSlotBakeModel::initBKAE_FRAME_PLAY(BKAE_FRAME_PLAY& play) const {
    // Clears `initialised` as well, so the next `getTriangles` writes everything anew. The room
    // reserved for the largest mesh spares later frames an allocation.
    play = {.slotName = _data.slotName};
    play.vertices.reserve(getVertCount());
    if (!_data.colorArray.empty())
        play.color = withAlpha(_data.colorArray.front(), _data.alphaArray.empty() ? 255 : _data.alphaArray.front());
    if (!_data.indicesArray.empty())
        play.indices = _data.indicesArray.front();
}

void KivSlotBakeModel::setFrameSkip(int frame, BKAE_FRAME_PLAY& play) const {
    // Frames count from 1, the bytes from 0. The count stops one below the number of frames: at 9
    // for ten frames.
    if ((_data.frameChangeArr.at(frame - 1) & kHidden) && play.frameSkipCount < getFrameCount() - 1)
        ++play.frameSkipCount;
}

Texture* KivSlotBakeModel::getTexture(int frame) const {
    return _data.textureArray.empty() ? nullptr : _data.textureArray[infoOf(frame).texture].get();
}

void KivSlotBakeModel::writePositions(int frame, std::span<Vertex> vertices, Vec2 offset, float t) const {
    const PositionSet& to = _data.posArray[infoOf(frame).positions];
    // A `t` of 0 means the frame itself, not the one before. Otherwise `t` is the way from the
    // previous frame to this one: from 10 to 20 with `t` 0.25 and offset 100 gives 112.5.
    const PositionSet& before = frame > 1 && t != 0 ? _data.posArray[infoOf(frame - 1).positions] : to;
    // The vertices of another mesh are no place to come from.
    const PositionSet& from = before.size() == to.size() ? before : to;
    for (size_t i = 0; i < vertices.size(); ++i) {
        vertices[i].x = offset.x + from[i].x + float(to[i].x - from[i].x) * t;
        vertices[i].y = offset.y + from[i].y + float(to[i].y - from[i].y) * t;
    }
}

void KivSlotBakeModel::getTriangles(int frame, BKAE_FRAME_PLAY& play, Vec2 offset, float t,
                                    const KivSkinInfo* skin) const {
    const BakeFrameInfo& info = infoOf(frame);
    const size_t count = _data.posArray[info.positions].size();
    // The exchange stands first so that it runs each time. A different vertex count also means a
    // fresh start, because the vertices then belong to another mesh.
    const bool fresh = !std::exchange(play.initialised, true) || play.vertices.size() != count;
    play.vertices.resize(count);
    play.indices = _data.indicesArray[info.indices];
    writePositions(frame, play.vertices, offset, t);

    // The skin is read only on a fresh start, so a new one shows once `initialised` is cleared or
    // the vertex count changes.
    if (fresh)
        play.skinUV = skin && !skin->spriteFrameName.empty() ? calUV(_data.uvArray, *skin).front() : UVSet();
    if (fresh || _data.uvArray.size() > 1) {
        // A skin is made for the slot's first mesh, and may be too short for a later one.
        const UVSet& uvs = play.skinUV.size() >= count ? play.skinUV : _data.uvArray[info.uv];
        for (size_t i = 0; i < count; ++i) {
            play.vertices[i].u = uvs[i].x;
            play.vertices[i].v = uvs[i].y;
        }
    }
    // A single colour and alpha hold for the whole animation, so they are written once and stay in
    // the vertices while the positions move.
    if (fresh || _data.colorArray.size() > 1 || _data.alphaArray.size() > 1) {
        play.color = withAlpha(_data.colorArray[info.color], _data.alphaArray[info.alpha]);
        for (Vertex& vertex : play.vertices)
            vertex.color = play.color;
    }
}
