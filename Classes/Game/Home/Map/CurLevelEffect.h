#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The marker that stands on the player's current level.
class CurLevelEffect : public QCoreLayer {
public:
    static CurLevelEffect* LoadFromSBXI(const std::string& name) { return SceneFile(name).read<CurLevelEffect>(); }

    // The marker shows no picture of the player.
    void updatePic() {}
    void removePic() {}
    void OnUserIconChangeCallBack() {}
};

using CurLevelEffectLoader = LoaderOf<CurLevelEffect>;
