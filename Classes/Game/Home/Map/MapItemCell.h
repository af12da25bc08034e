#pragma once

#include "Classes/Game/Home/Map/CustomTableViewCell.h"
#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class Label;
}

/// One design cell of the level map: a stretch of scenery with a row of level buttons, which it relabels and redraws
/// wherever the table places it.
class MapItemCell : public SceneFileNode<CustomTableViewCell> {
public:
    static constexpr int kNoLevel = -1;

    MapItemCell();

    void refreshUi(int firstLevel) override;
    static void refreshStarFrame(QCoreLayer* button, int level);
    /// The stars and the passed look.
    static void refreshMapCell(QCoreLayer* button, int level);
    /// The level that a button showed at the last refresh.
    static int levelOf(const QCoreLayer* button);

    int getLevelNum() const { return static_cast<int>(_places.size()); }
    // By the button's number within the cell; null and the origin for one that is not there.
    QCoreLayer* getMapItemLevel(int button) const { return place(button).button; }
    engine::Label* getMapItemLabel(int button) const { return place(button).label; }
    engine::Vec2 getOffsetByLevel(int button) const;
    /// The level under a point of the cell, or `kNoLevel`.
    int handleTableViewCellTouch(engine::Vec2 point) const;

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void setAnimManager(const Players& players) override;
    void onEnter() override;

private:
    struct Place {
        engine::WeakPtr<QCoreLayer> button;
        engine::WeakPtr<engine::Label> label;
    };

    Place place(int button) const { return button >= 0 && button < getLevelNum() ? _places[button] : Place(); }
    void detachLabel(const Place& place);
    static void resetSbxAutoAnim(const engine::Node* node);

    engine::WeakPtr<engine::Node> _buttons;
    engine::WeakPtr<engine::Node> _labels;
    std::vector<Place> _places;
};

using MapItemCellLoader = LoaderOf<MapItemCell>;
