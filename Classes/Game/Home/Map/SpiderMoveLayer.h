#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The spiders that walk over the map at a new player's first visit in story mode. All of the show is in its file.
class SpiderMoveLayer : public QCoreLayer {
public:
    static SpiderMoveLayer* create() { return engine::create<SpiderMoveLayer>(); }
    static SpiderMoveLayer* LoadFromSBXI();

    nimbrel::CallFuncHandler onResolveKIVCallFuncSelector(engine::Ref* target, const std::string& name) override;
};

using SpiderMoveLayerLoader = LoaderOf<SpiderMoveLayer>;
