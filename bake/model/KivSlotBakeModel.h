#pragma once

#include "bake/model/BakeRecords.h"
#include "engine/render/BlendFunc.h"
#include "engine/render/Texture.h"

/// What a bake file holds of one slot: each kind of value once a change, and a byte a frame that says which change.
struct SlotChannels {
    /// The bits of a change byte. The first value of a list sets none.
    enum Change : uint8_t {
        kHidden = 0x01,
        kTexture = 0x02,
        kBlend = 0x04,
        kColor = 0x08,
        kAlpha = 0x10,
        kUV = 0x20,
        kIndices = 0x40,
        kPositions = 0x80
    };

    std::string slotName;
    int32_t slotIndex = -1;
    std::string slotTexName;
    std::vector<PositionSet> posArray;
    std::vector<engine::BlendFunc> blendFuncArray;
    std::vector<engine::Color3B> colorArray;
    std::vector<uint8_t> alphaArray;
    std::vector<UVSet> uvArray;
    std::vector<IndexSet> indicesArray;
    /// Only a captured slot has textures.
    std::vector<engine::RefPtr<engine::Texture>> textureArray;
    std::vector<uint8_t> frameChangeArr;
    BakeBounds bounds;
};

/// Which entry of each list a frame shows. The widths bound the lists.
struct BakeFrameInfo {
    uint8_t texture = 0;
    uint8_t blend = 0;
    int16_t color = 0;
    int16_t alpha = 0;
    uint8_t uv = 0;
    uint8_t indices = 0;
    int16_t positions = 0;
};

/// The first of the sets as it lies in the skin's picture. Four coordinates count as the corners of a quad.
std::vector<UVSet> calUV(const std::vector<UVSet>& uvSets, const KivSkinInfo& skin);

/// The triangles of one slot in every frame of one animation. Once filled it only is read, by any number of nodes.
/// Frames count from 1.
class KivSlotBakeModel {
public:
    /// An empty slot, to be captured or filled.
    KivSlotBakeModel(std::string slotName, int slotIndex) : _data{std::move(slotName), slotIndex} {}
    explicit KivSlotBakeModel(SlotChannels channels);

    const SlotChannels& getChannels() const { return _data; }
    int getFrameCount() const { return int(_data.frameChangeArr.size()); }
    /// Whether every frame finds its values in the lists. Playback relies on it.
    bool isPlayable() const;
    /// False for a slot that never shows anything.
    bool slotShoudBeDrawSlot() const { return _drawSlot; }
    /// The most that any frame has.
    size_t getVertCount() const;

    const BakeBounds& getBounds() const { return _data.bounds; }
    const std::vector<PositionSet>& getPosArray() const { return _data.posArray; }
    const std::vector<engine::BlendFunc>& getBlendFuncArray() const { return _data.blendFuncArray; }
    const std::vector<engine::Color3B>& getColorArray() const { return _data.colorArray; }
    const std::vector<uint8_t>& getAlphaArray() const { return _data.alphaArray; }
    const std::vector<UVSet>& getUvArray() const { return _data.uvArray; }
    const std::vector<IndexSet>& getIndicesArray() const { return _data.indicesArray; }
    const std::vector<engine::RefPtr<engine::Texture>>& getTextureArray() const { return _data.textureArray; }
    const std::vector<uint8_t>& getFrameChangeArr() const { return _data.frameChangeArr; }

    // Filling it from a file: the lists in their order, and at last `initBakeFrameInfos`.
    void setBounds(const BakeBounds& bounds) { _data.bounds = bounds; }
    void addPosArray(PositionSet positions) { _data.posArray.push_back(std::move(positions)); }
    void addBlendFuncToArray(engine::BlendFunc blendFunc) { _data.blendFuncArray.push_back(blendFunc); }
    void addColorToArray(engine::Color3B color) { _data.colorArray.push_back(color); }
    void addAlphaToArray(uint8_t alpha) { _data.alphaArray.push_back(alpha); }
    void addUvArray(UVSet uvs) { _data.uvArray.push_back(std::move(uvs)); }
    void addIndicesArray(IndexSet indices) { _data.indicesArray.push_back(std::move(indices)); }
    void addFrameChangeToArr(uint8_t changes) { _data.frameChangeArr.push_back(changes); }
    void initBakeFrameInfos();

    void initBKAE_FRAME_PLAY(BKAE_FRAME_PLAY& play) const;
    bool getFrameSkip(int frame) const { return _data.frameChangeArr[frame - 1] & SlotChannels::kHidden; }
    /// Counts the frame in the record if it is hidden. Throws `std::out_of_range` for one beyond the count.
    void setFrameSkip(int frame, BKAE_FRAME_PLAY& play) const;
    engine::Texture* getTexture(int frame) const;
    const engine::BlendFunc& getBlendFunc(int frame) const { return _data.blendFuncArray[infoOf(frame).blend]; }
    /// Writes into the record what may have changed. A `t` other than 0 places the vertices that far along their way
    /// from the frame before.
    void getTriangles(int frame, BKAE_FRAME_PLAY& play, engine::Vec2 offset = {}, float t = 0,
                      const KivSkinInfo* skin = nullptr) const;

    // Capture: for each frame `startBakeOneFrame`, then `bakeFrameInfo` or `bakeFrameSkip`; at last `finishBake`.
    void startBakeOneFrame() { _data.frameChangeArr.push_back(0); }
    void bakeFrameSkip() { markChange(SlotChannels::kHidden); }
    /// Texture, UVs and indices are taken only when the attachment's name changes.
    void bakeFrameInfo(const std::string& attachmentName, const std::string& textureName, engine::Texture* texture,
                       const engine::BlendFunc& blendFunc, const engine::Triangles& triangles);
    void finishBake();
    bool isBakeFinish() const { return _bakeFinish; }

    // For callers outside this repository.
    void addTextureToArray(engine::Texture* texture) { _data.textureArray.emplace_back(texture); }
    bool isUVChange(int frame) const { return frame > 1 && infoOf(frame).uv != infoOf(frame - 1).uv; }

#define SLOT ACCESSORS
#define ANIMATION(...)
#define BOTH ACCESSORS
#include "bake/model/BakeAccessors.def"

private:
    const BakeFrameInfo& infoOf(int frame) const {
        return _bakeFrameInfos[frame - 1];
    }
    bool listsCoverTheChanges() const;
    void writePositions(int frame, std::span<engine::Vertex> vertices, engine::Vec2 offset, float t) const;

    void markChange(SlotChannels::Change change);
    template <class T, class Equal = std::equal_to<>>
    void record(std::vector<T>& list, T value, SlotChannels::Change change, Equal equal = {});
    void _setTriangles(const engine::Triangles& triangles, bool attachmentChanged);

    SlotChannels _data;
    std::vector<BakeFrameInfo> _bakeFrameInfos;
    bool _drawSlot = true;
    bool _bakeFinish = false;
    std::string _lastAttachmentName;
};
