#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/IconStrip.h"

/// The strip of house-ad icons in the popups at a level's end; hidden without any. A touch opens that ad.
class GorvanGameOverIconAdLayer : public SceneFileNode<IconStrip> {
public:
    static GorvanGameOverIconAdLayer* Layer();

    GorvanGameOverIconAdLayer();

    void setContent();
    void tableCellTouched(engine::TableView*, engine::TableViewCell* cell) override;
    void completedAnimationSequenceNamed(const std::string& name, int, int) override;
};

using GorvanGameOverIconAdLayerLoader = LoaderOf<GorvanGameOverIconAdLayer>;
