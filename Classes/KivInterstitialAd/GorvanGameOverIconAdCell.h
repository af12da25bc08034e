/*
 * Declares a table cell that is read from a scene file by Layer and then filled by setContent.
 */
#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/ui/TableView.h"

/// One house-ad icon of the strip at a level's end.
class GorvanGameOverIconAdCell : public SceneFileNode<engine::TableViewCell> {
public:
    static GorvanGameOverIconAdCell* Layer();

    GorvanGameOverIconAdCell();

    void setContent(const std::string& iconPath);
    void completedAnimationSequenceNamed(const std::string& name, int, int) override;

private:
    // Weak, for the scene tree owns the holder; it is empty when the file lacks the node.
    engine::WeakPtr<engine::Node> _iconHolder;
};

using GorvanGameOverIconAdCellLoader = LoaderOf<GorvanGameOverIconAdCell>;
