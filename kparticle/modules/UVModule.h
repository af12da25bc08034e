#pragma once

#include "kparticle/data/ParticleQuadVertexInfo.h"
#include "kparticle/modules/ParticleSystemModule.h"

#include <string>

namespace KKP {

/// The pictures are the tiles of a square texture, row by row from the top left, or numbered frames of the system's
/// sheet.
enum class UVMode : int32_t { Grid, SpriteFrames };
enum class UVAnimationType : int32_t { WholeSheet, SingleRow };

/// Takes each particle through a series of pictures.
struct UVModule : ParticleSystemModule {
    struct Tiles {
        int across = 1;
        int down = 1;

        float count() const { return static_cast<float>(across) * static_cast<float>(down); }
    };

    UVMode mode = UVMode::Grid;
    /// From 0 to 1 over the pictures; 1 is the first one again.
    MinMaxCurve frameOverTime;
    int tilesX = 1;
    int tilesY = 1;
    UVAnimationType animationType = UVAnimationType::WholeSheet;
    int rowIndex = 0;
    float cycles = 1;
    bool randomRow = true;
    /// Frames are named prefix, number, ".png"; the last number is included. Change them through `rename`.
    std::string frameNamePrefix;
    int frameStartIndex = 0;
    int frameEndIndex = 0;
    bool framesDirty = true;

    template <class T>
    void rename(T UVModule::*part, const T& value) {
        framesDirty |= this->*part != value;
        this->*part = value;
    }
    Tiles GetNumTiles() const { return {std::max(tilesX, 1), std::max(tilesY, 1)}; }

    void Update(const ParticleSystemParticles& set, float* sheetFrames, size_t first, size_t end) const;
    /// Looks the frames up once after each change. Missing ones are left out.
    void RefreshFrames(std::vector<KKP_PARTICLEQUAD_VERTEX_INFO>& frames);

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(frameOverTime, "frameOverTime");
        transfer.Transfer(tilesX, "tilesX");
        transfer.Transfer(tilesY, "tilesY");
        transfer.Transfer(animationType, "animationType");
        transfer.Transfer(rowIndex, "rowIndex");
        transfer.Transfer(cycles, "cycles");
        transfer.Transfer(randomRow, "randomRow");
    }
};

} // namespace KKP
