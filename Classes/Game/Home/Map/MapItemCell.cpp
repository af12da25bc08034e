/*
 * Draws a row of consecutive levels on one reusable stretch of map. Loading pairs each button with
 * its label and moves the labels to a layer of their own. Each refresh then writes a level number
 * into every button, and touches and outside lookups later read that number back. The cell itself
 * holds no progress; it asks for it anew at each refresh.
 */
#include "Classes/Game/Home/Map/MapItemCell.h"

#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/GameApplication.h"
#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kLevelKey = 0;

} // namespace

MapItemCell::MapItemCell() {
    bindMember("mapLevel", _buttons);
    bindMember("control", _labels);
}

void MapItemCell::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    // A second call would find the labels already moved and list each button twice, so a filled
    // list ends it.
    if (!_buttons || !_places.empty())
        return;
    // The order of the children fixes each button's number within the cell. Children of other
    // types are skipped and take no number.
    for (Node* child : _buttons->getChildren()) {
        if (auto* button = dynamic_cast<QCoreLayer*>(child)) {
            _places.push_back({button, button->getSbxVarByName<Label>("leveNum")});
            detachLabel(_places.back());
        }
    }
}

/// The label stays where it is on screen, but no longer moves with its button's timelines.
void MapItemCell::detachLabel(const Place& place) {
    if (!place.label || !_labels)
        return;
    // Has to be computed before the label changes parent, while its world position still comes
    // from the button.
    const Vec2 position = _labels->convertToNodeSpace(place.label->getWorldPosition());
    screen::moveTo(place.label, _labels);
    place.label->setTag(place.button->getTag());
    place.label->setPosition(position);
}

void MapItemCell::setAnimManager(const Players& players) {
    SceneFileNode::setAnimManager(players);
    for (const Place& place : _places)
        place.button->setAnimManager(players);
}

void MapItemCell::onEnter() {
    SceneFileNode::onEnter();
    resetSbxAutoAnim(this);
}

void MapItemCell::resetSbxAutoAnim(const Node* node) {
    // The children are held in a copy, so the loop doesn't depend on the node's own list while
    // animations restart.
    for (const auto children = node->getChildren(); Node * child : children) {
        // A node that restarts ends the descent, and its children are left alone; the search goes
        // deeper only below nodes that have nothing to restart.
        if (!screen::restartAutoPlay(child))
            resetSbxAutoAnim(child);
    }
}

void MapItemCell::refreshUi(int firstLevel) {
    // Levels run on from the first: with `firstLevel` 20 the third button gets level 22, and its
    // label reads 23 because players count from 1.
    for (int level = firstLevel; const auto& [button, label] : _places) {
        const bool exists = levelExists(level);
        const bool passed = level < lastLevel();
        // Written for levels past the table too, so that a hidden button doesn't keep the number
        // of an earlier placement.
        button->setCustomUserData(level, kLevelKey);
        button->setVisible(exists);
        if (exists) {
            const LevelLook look(level);
            screen::play(button, passed ? look.passed() : look.notPassed());
            refreshStarFrame(button, level);
        }
        screen::setNumber(label, level + 1);
        // The current level is not yet passed, so its label normally stays hidden here;
        // `MapItemLayer::updateMapcell` shows it after a win.
        screen::setVisible(label, exists && (passed || GameApplication::getIsLevelAllOpen()));
        ++level;
    }
    screen::play(this, "3");
}

void MapItemCell::refreshStarFrame(QCoreLayer* button, int level) {
    if (!button)
        return;
    int earned = savedStars(level);
    for (const char* name : {"star1", "star2", "star3"}) {
        // The count drops with each star: 2 earned gives up, up, down.
        const char* frame = earned-- > 0 ? "win_star_up.png" : "win_star_down.png";
        if (auto* star = button->getSbxVarByName<Sprite>(name))
            star->setSpriteFrame(SpriteFrameCache::getInstance()->getSpriteFrameByName(frame));
    }
}

void MapItemCell::refreshMapCell(QCoreLayer* button, int level) {
    screen::play(button, LevelLook(level).passed());
    refreshStarFrame(button, level);
}

int MapItemCell::levelOf(const QCoreLayer* button) {
    return button->getCustomData(kLevelKey);
}

Vec2 MapItemCell::getOffsetByLevel(int button) const {
    const Node* node = getMapItemLevel(button);
    return node ? node->getPosition() : Vec2();
}

int MapItemCell::handleTableViewCellTouch(Vec2 point) const {
    for (const Place& place : _places) {
        const Size size = place.button->getBoundingBox().size;
        // The box is centred on the button's position. A button of 80 by 60 at (100, 200) answers
        // from 60 to 140 across and from 170 to 230 up. Hidden buttons answer as well, so the
        // caller must check that the level exists.
        if (Rect(place.button->getPosition() - size.center(), size).contains(point))
            return levelOf(place.button);
    }
    return kNoLevel;
}
