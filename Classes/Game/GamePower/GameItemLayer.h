#pragma once

#include "Classes/Tool/QCoreLayer.h"

#include <array>
#include <map>

class MGameItemCell;

/// The item bar: the two lucky-box buttons, and the buttons of the items won before the level.
class GameItemLayer : public QCoreLayer {
public:
    GameItemLayer();

    static GameItemLayer* Layer();
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    /// Builds the buttons anew for the current level.
    void resetGameItemLayer();

    /// A lucky-box button stands under every type that its box can give.
    MGameItemCell* getItemCellForType(int type) const;
    /// Turns the button under `fromType` into one for `toType`.
    void setItemCellType(int fromType, int toType);
    /// Every button once.
    std::vector<MGameItemCell*> getItemArray() const;

    // For callers outside this repository.
    engine::Node* getCollectNode() const { return _collectNode; }

private:
    MGameItemCell* addCell(int slot, int range, std::initializer_list<int> types);

    std::array<engine::WeakPtr<engine::Node>, 5> _slots;
    engine::WeakPtr<engine::Node> _collectNode;
    std::map<int, engine::WeakPtr<MGameItemCell>> _cells;
};

using GameItemLayerLoader = LoaderOf<GameItemLayer>;
