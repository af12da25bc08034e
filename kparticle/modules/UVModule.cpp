/*
 * Chooses the pictures that particles show and fills the list of named frames. `Update` turns a
 * particle's age into one number from 0 to 1 over the whole sheet, with the row already folded in.
 * `RefreshFrames` relies on `framesDirty` to skip the lookups while the settings stay the same.
 * `CheckConsistency` brings the settings into the ranges that the tile arithmetic needs.
 */
#include "kparticle/modules/UVModule.h"

#include "engine/render/SpriteFrameCache.h"
#include "kparticle/math/Rand.h"

using namespace engine;

namespace KKP {
namespace {

constexpr uint32_t kFrameSeed = 326370691;
constexpr uint32_t kRowSeed = -1353703356;
/// No sheet has more, and a wild last number must not be counted up to.
constexpr int kMostFrames = 4096;

} // namespace

void UVModule::Update(const ParticleSystemParticles& set, float* sheetFrames, size_t first, size_t end) const {
    const auto rows = static_cast<float>(GetNumTiles().down);
    for (size_t i = first; i < end; ++i) {
        const float turns = cycles * Evaluate(frameOverTime, set.age(i), Random01(set.randomSeed[i] + kFrameSeed));
        // Only the fraction counts: 2.25 turns give 0.25, and exactly 1 gives 0.
        const float progress = turns - std::floor(turns);
        if (animationType == UVAnimationType::SingleRow) {
            // With 4 rows, a random number of 1 would give row 4, so the result is capped at 3,
            // the last one.
            const float row = randomRow ? std::min(std::floor(Random01(set.randomSeed[i] + kRowSeed) * rows), rows - 1)
                                        : static_cast<float>(rowIndex);
            // Row 2 of 4 at progress 0.5 gives 0.625 of the sheet.
            sheetFrames[i] = (row + progress) / rows;
        } else if (animationType == UVAnimationType::WholeSheet) {
            sheetFrames[i] = progress;
        }
    }
}

void UVModule::RefreshFrames(std::vector<KKP_PARTICLEQUAD_VERTEX_INFO>& frames) {
    // The flag stays set on this way out, so the lookup is tried again once the settings allow it.
    if (mode != UVMode::SpriteFrames || !framesDirty || frameNamePrefix.empty() || frameStartIndex < 0 ||
        frameStartIndex >= frameEndIndex)
        return;
    frames.clear();
    for (int step = 0; step <= std::min(frameEndIndex - frameStartIndex, kMostFrames - 1); ++step) {
        const std::string name = frameNamePrefix + std::to_string(frameStartIndex + step) + ".png";
        if (const SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name))
            frames.push_back(KKP_PARTICLEQUAD_VERTEX_INFO::Create(*frame->getTexture(), frame->getRect(),
                                                                  frame->isRotated(), frame->getOffset(),
                                                                  frame->getOriginalSize()));
    }
    framesDirty = false;
}

void UVModule::CheckConsistency() {
    mode = std::clamp(mode, UVMode::Grid, UVMode::SpriteFrames);
    animationType = std::clamp(animationType, UVAnimationType::WholeSheet, UVAnimationType::SingleRow);
    tilesX = GetNumTiles().across;
    tilesY = GetNumTiles().down;
    // Needs the repaired `tilesY`: with 0 rows the upper limit would lie below the lower one,
    // which std::clamp does not allow.
    rowIndex = std::clamp(rowIndex, 0, tilesY - 1);
    cycles = static_cast<float>(std::max(truncated(cycles), 1));
    frameOverTime.limitScalar(0, 1);
}

} // namespace KKP
