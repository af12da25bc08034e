/*
 * Keeps two tall cells stacked along a scrolling map and moves the one that has fallen behind to
 * the far side of its neighbour, telling the map to relabel it after the move. A scroll asks for
 * one check in its direction, while a long jump repeats the check until nothing moves. Overlays,
 * background and cloud are placed separately, by scroll offset or by a given height.
 */
#include "Classes/Game/Home/Map/Island/MapLayer2.h"

#include "Classes/Game/Home/Map/Island/MapLayer.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"

using namespace engine;

MapLayer2::MapLayer2() {
    bindMember("sbxMapCell1", _cells[0]);
    bindMember("sbxMapCell2", _cells[1]);
    bindMember("node2", _storyOverlay);
    bindMember("node4", _cloudOverlay);
    bindMember("scrollLayer", _scrolled);
    bindMember("node5", _background);
    bindMember("spCloud", _cloud);
}

MapLayer2* MapLayer2::Layer() {
    auto* scenery = SceneFile("MapLayer2")
                        .with<QCoreLayer>("Shark")
                        .with<QCoreLayer>("Mew")
                        .with<MapLayerCell>("MapLayerCell")
                        .read<MapLayer2>();
    if (scenery)
        scenery->setContent();
    return scenery;
}

void MapLayer2::setContent() {
    if (_cloud)
        CoreFunc::setCascadeOpacityEnabledAll(_cloud);
    if (_cells[0])
        _lowestCellY = _cells[0]->getPositionY();
}

void MapLayer2::onEnter() {
    QCoreLayer::onEnter();
    screen::restartAllAutoPlay(this, _map);
}

void MapLayer2::addChildForNode3(Node* node) {
    screen::moveTo(node, _scrolled);
}

void MapLayer2::setMapLayer(MapLayer* map) {
    _map = map;
}

int MapLayer2::getTotalContentSize() const {
    return _map ? _map->getMapLayerContentSize() : 0;
}

void MapLayer2::updateMap(int direction) {
    if (direction == kUp || direction == kDown)
        moveCells(direction == kUp);
}

void MapLayer2::adjustStartMapOffset() {
    // One pass moves a cell at most once, so a long jump takes several. With both cells 2000 high
    // and the map unscaled, world positions -9000 and -7000 become -5000 and -3000, then -1000 and
    // 1000, and the third pass moves nothing.
    while (moveCells(true)) {
    }
}

/// Answers whether a cell has moved. Only the cell that is behind the other may pass it, so that the numbering goes on.
bool MapLayer2::moveCells(bool upward) {
    bool moved = false;
    for (int i = 0; i < 2 && _cells[0] && _cells[1]; ++i) {
        Node* cell = _cells[i];
        const Node* other = _cells[1 - i];
        const float height = std::trunc(cell->getContentSize().height);
        const float otherHeight = std::trunc(other->getContentSize().height);
        const float bottom = cell->getWorldPosition().y;
        const bool isBehind = upward == (cell->getPositionY() < other->getPositionY());
        // Going up, a cell 2000 high is gone at a world position of -3000 or lower. Going down, it
        // must also not sink below the first cell's loaded position: with that at 1000 and both
        // heights 2000, a cell at 5000 may drop to 1000, while one at 3000 stays.
        const bool isGone = upward ? bottom + 1.5f * height <= 0
                                   : bottom > screen::windowSize().height + 0.5f * height &&
                                         cell->getPositionY() - 1.5f * otherHeight >= _lowestCellY;
        if (!isBehind || !isGone || otherHeight <= 0)
            continue;
        cell->setPositionY(other->getPositionY() + (upward ? otherHeight : -otherHeight));
        // The map's group 0 is the bottom block, so the cells count from 1.
        if (_map)
            _map->updateLevelUi(i + 1, upward);
        changeZorder();
        moved = true;
    }
    return moved;
}

void MapLayer2::changeZorder() {
    if (!_cells[0] || !_cells[1])
        return;
    const int first = _cells[0]->getLocalZOrder();
    _cells[0]->setLocalZOrder(_cells[1]->getLocalZOrder());
    _cells[1]->setLocalZOrder(first);
}

void MapLayer2::setNodeOffsetPosition(float offset) {
    const float window = screen::windowSize().height;
    const float travel = static_cast<float>(getTotalContentSize()) - window;
    // With a map 10000 high, a window of 1000 and an offset of 4500, the share is 0.5: the
    // overlays move to 4500 and a background 2000 high moves to 500.
    const float share = travel != 0 ? offset / travel : 0;
    for (Node* overlay : {_storyOverlay, _cloudOverlay}) {
        if (overlay)
            overlay->setPositionY(share * travel);
    }
    if (_background)
        _background->setPositionY(share * (_background->getContentSize().height - window));
}

void MapLayer2::playAnimCloud(float y, bool withEffect) {
    // The puff takes the cloud's present position, so it has to be added before the cloud moves.
    if (withEffect)
        addCloudEffect();
    if (_cloud)
        _cloud->setPositionY(y);
}

void MapLayer2::addCloudEffect() {
    Node* puff = _cloud && _cloudOverlay ? CreateBubbleItem::LoadFromSBXI("CloudEffect") : nullptr;
    if (!puff)
        return;
    puff->setPosition(_cloud->getPosition());
    _cloudOverlay->addChild(puff);
    screen::playAndRemove(puff, "1");
}

void MapLayer2::setCloudOpacity(uint8_t opacity) {
    if (_cloud)
        _cloud->setOpacity(opacity);
}
