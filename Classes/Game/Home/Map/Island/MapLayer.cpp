/*
 * Fills the level map with buttons, stars, cobwebs and numbers, and opens a level when its button
 * is tapped. The lowest levels have places of their own on this layer; above them one block of
 * places repeats, served by just two sets of nodes that hang in the scenery's two cells.
 * updateLevelUi renumbers one set to follow on from the other, so the same nodes can show ever
 * higher levels. Their looks are copied from hidden samples in the scene file. setContent must
 * come first, as it builds the slots that refreshes and touches work on.
 */
#include "Classes/Game/Home/Map/Island/MapLayer.h"

#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/Map/CurLevelEffect.h"
#include "Classes/Game/Home/Map/Island/MapLayer2.h"
#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/GameApplication.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

constexpr float kTapSlop = 50;
// The nodes of a slot carry its number, counted from 1, on top of these.
constexpr int kCobwebTag = 100;
constexpr int kButtonTag = 30000;
constexpr int kLabelTag = 40000;
constexpr int kStarTag = 50000;
// A button's sample is named by kind and look. Kinds without samples of their own look normal.
constexpr std::array kKindNames{"sp", "diamond", "rotate", "sp", "blue", "sp"};
constexpr std::array kLookNames{"ShadowSample", "LightSample", "LightSample3Star"};

std::string starSample(int star, bool earned) {
    return format(earned ? "spStar%dSample" : "spNoStar%dSample", star + 1);
}

// Places are found by tag, so the children of a block must be tagged from 1 up to their count:
// bottomCount and repeatCount take the number of children for the number of slots.
Vec2 placePosition(const Node* block, int slot) {
    const Node* place = block ? block->getChildByTag(slot + 1) : nullptr;
    return place ? place->getPosition() : Vec2();
}

} // namespace

MapLayer::MapLayer() {
    bindMember("nodeBack", _backdrop);
    bindMember("nodeControl", _sampleHolder);
    bindMember("nodeBtnSetBottom", _bottomPlaces);
    bindMember("nodeBtnSet", _repeatPlaces);
    bindMember("lbLevelSample", _labelSample);

    const auto bindSample = [this](const std::string& name) { bindMember(name, _samples[name]); };
    bindSample("spCobWebSample");
    for (int star = 0; star < kStars; ++star) {
        bindSample(starSample(star, true));
        bindSample(starSample(star, false));
    }
    // Each name that buttonFrame builds must be bound here, because sample looks it up with at(),
    // which throws for an unknown key. Kinds that share "sp" bind the same entry again.
    for (const std::string kind : kKindNames) {
        for (const char* look : kLookNames)
            bindSample(kind + look);
    }
}

MapLayer* MapLayer::Layer() {
    return SceneFile("MapLayer").read<MapLayer>();
}

void MapLayer::setContent(MapLayer2* scenery) {
    if (!scenery || !scenery->getSbxMapCell1() || !scenery->getSbxMapCell2() || repeatCount() == 0)
        return;
    _scenery = scenery;
    scenery->setMapLayer(this);
    updateMapLayerSize();
    screen::setVisible(_sampleHolder, false);

    const std::array<Node*, 3> parents{this, scenery->getSbxMapCell1(), scenery->getSbxMapCell2()};
    for (size_t i = 0; i < parents.size(); ++i) {
        // The group nodes must hang in their parents before initLevelUi runs, as it converts
        // positions into their space.
        _groups[i] = {Node::create(), Node::create(), {}};
        parents[i]->addChild(_groups[i].buttons);
        parents[i]->addChild(_groups[i].labels);
    }
    initLevelUi();

    _markerLevel = lastLevel();
    _markerHolder = Node::create();
    _markerHolder->setPosition(getTempBtnForLevel(_markerLevel));
    _groups[0].labels->addChild(_markerHolder, 1);
    _marker = CurLevelEffect::LoadFromSBXI("CurLevelEffect");
    screen::moveTo(_marker, _markerHolder, 1);

    // Touches are not swallowed, so that a drag beginning on the map can still reach whatever
    // scrolls it.
    setSwallowsTouches(false);
    setTouchEnabled(true);
}

void MapLayer::onEnter() {
    QCoreLayer::onEnter();
    screen::play(_marker, "begin");
}

int MapLayer::bottomCount() const {
    return _bottomPlaces ? _bottomPlaces->getChildrenCount() : 0;
}

int MapLayer::repeatCount() const {
    return _repeatPlaces ? _repeatPlaces->getChildrenCount() : 0;
}

// With 10 bottom places and 20 repeating ones, level 7 has slot 7 and level 35 has slot (35 - 10)
// % 20 = 5.
int MapLayer::slotNumber(int level) const {
    return level < bottomCount() || repeatCount() == 0 ? level : (level - bottomCount()) % repeatCount();
}

// The repeating groups take turns: with 10 bottom places and 20 repeating ones, levels 10 to 29
// belong to group 1, 30 to 49 to group 2, and 50 to 69 to group 1 again.
const MapLayer::Group& MapLayer::groupOf(int level) const {
    return _groups[level < bottomCount() || repeatCount() == 0 ? 0 : 1 + (level - bottomCount()) / repeatCount() % 2];
}

// Tells the blocks apart by the group's address, so it needs a reference into _groups and not a
// copy.
const Node* MapLayer::firstPlace(const Group& group) const {
    return (&group == &_groups[0] ? _bottomPlaces : _repeatPlaces)->getChildByTag(1);
}

Vec2 MapLayer::getTempBtnForLevel(int level) const {
    if (level < bottomCount() || repeatCount() == 0)
        return placePosition(_bottomPlaces, level);
    const int repeat = (level - bottomCount()) / repeatCount();
    return placePosition(_repeatPlaces, slotNumber(level)) + Vec2(0, repeat * _repeatPlaces->getContentSize().height);
}

int MapLayer::getMapLayerContentSize() const {
    return static_cast<int>(getTempBtnForLevel(MMapData::getInstance()->getMaxLevel()).y);
}

float MapLayer::getMaxHeight() const {
    return _backdrop ? _backdrop->getContentSize().height : 0;
}

void MapLayer::updateMapLayerSize() {
    // With kDecade at 10 and the last level at 23, this gives 20 + 10 + 1 = 31. If there is no
    // such level, the height follows the highest level of the map.
    const int highest = lastLevel() / kDecade * kDecade + kDecade + 1;
    const float y = levelExists(highest) ? getTempBtnForLevel(highest).y : getMapLayerContentSize();
    setContentSize({getContentSize().width, y + kHeadroom});
}

void MapLayer::initLevelUi() {
    int level = 0;
    for (Group& group : _groups) {
        const bool isBottom = &group == &_groups[0];
        for (int i = isBottom ? bottomCount() : repeatCount(); i > 0; --i, ++level) {
            Vec2 position = getTempBtnForLevel(level);
            // These groups hang in the scenery's cells, so the place is turned into their own
            // space. The labels node has the same parent and can share the result.
            if (!isBottom)
                position = group.buttons->convertToNodeSpace(position);
            group.slots.push_back(createMapBtn(position, group.buttons, level));
            group.slots.back().label = createMapLabel(group.labels, level, position);
        }
    }
}

MapLayer::Slot MapLayer::createMapBtn(Vec2 position, Node* parent, int level) const {
    const auto add = [&](const std::string& name, int tag) {
        auto* sprite = engine::create<Sprite>(sampleFrame(name));
        placeLike(sprite, sample(name), position);
        parent->addChild(sprite, 0, tag + getMapBtnTag(level));
        return sprite;
    };
    const int last = lastLevel();
    const int stars = savedStars(level);
    Slot slot;
    slot.level = level;

    slot.button = add("spShadowSample", kButtonTag);
    // The shadow sample has given the place; scale and anchor come from the light one, and the
    // frame follows from kind and look.
    if (const Sprite* light = sample("spLightSample")) {
        slot.button->setScale(light->getScaleX(), light->getScaleY());
        slot.button->setAnchorPoint(light->getAnchorPoint());
    }
    const Look open = stars == kStars ? Look::ThreeStars : Look::Light;
    slot.button->setSpriteFrame(buttonFrame(level, level <= last ? open : Look::Shadow));

    if (screen::isStoryMode()) {
        slot.cobweb = add("spCobWebSample", kCobwebTag);
        // Webs cover the levels after the last one reached. While that is below kDecade they begin
        // only after kLastSpunLevel, and with no further level to reach there are none.
        slot.cobweb->setVisible(levelExists(last + 1) && level > (last < kDecade ? kLastSpunLevel : last));
    }
    for (int star = 0; star < kStars; ++star)
        slot.stars[star] = add(starSample(star, true), kStarTag * (star + 1));
    showStars(slot, stars);
    return slot;
}

Label* MapLayer::createMapLabel(Node* parent, int level, Vec2 position) const {
    auto* label = engine::create<Label>();
    if (_labelSample)
        label->setBMFontFilePath(_labelSample->getBMFontFilePath());
    screen::setNumber(label, level + 1);
    placeLike(label, _labelSample, position);
    label->setVisible(level < lastLevel() || GameApplication::getIsLevelAllOpen());
    parent->addChild(label, 0, kLabelTag + getMapBtnTag(level));
    return label;
}

/// The samples stand round the first place of the repeating block.
void MapLayer::placeLike(Node* node, const Node* sample, Vec2 position) const {
    node->setPosition(position);
    if (!sample)
        return;
    // Keeps the sample's distance from that place: a sample at (120, 80) with the place at (100,
    // 100) puts a node meant for (300, 400) at (320, 380).
    node->setPosition(position + sample->getPosition() - placePosition(_repeatPlaces, 0));
    node->setScale(sample->getScaleX(), sample->getScaleY());
    node->setRotationSkewX(sample->getRotationSkewX());
    node->setRotationSkewY(sample->getRotationSkewY());
    node->setAnchorPoint(sample->getAnchorPoint());
}

Sprite* MapLayer::sample(const std::string& name) const {
    return _samples.at(name);
}

SpriteFrame* MapLayer::sampleFrame(const std::string& name) const {
    return sample(name) ? sample(name)->getSpriteFrame() : nullptr;
}

SpriteFrame* MapLayer::buttonFrame(int level, Look look) const {
    return sampleFrame(std::string(kKindNames[LevelLook(level).kind()]) + kLookNames[static_cast<int>(look)]);
}

// Two stars on a level below the last one show two earned and one empty; from the last level on,
// the empty ones are hidden.
void MapLayer::showStars(const Slot& slot, int stars) const {
    for (int star = 0; star < kStars; ++star) {
        slot.stars[star]->setSpriteFrame(sampleFrame(starSample(star, star < stars)));
        slot.stars[star]->setVisible(star < stars || slot.level < lastLevel());
    }
}

void MapLayer::handelBtnSpriteFrame(int level, int stars) {
    const Look open = stars == kStars ? Look::ThreeStars : Look::Light;
    slotOf(level).button->setSpriteFrame(buttonFrame(level, level < lastLevel() ? open : Look::Shadow));
}

void MapLayer::setIslandData(int level) {
    if (!hasContent() || level < 0)
        return;
    const Slot& slot = slotOf(level);
    slot.label->setVisible(levelExists(level));
    showStars(slot, levelExists(level) ? savedStars(level) : 0);
    if (!levelExists(level))
        return screen::setVisible({slot.stars[0], slot.stars[1], slot.stars[2]}, true);
    handelBtnSpriteFrame(level, savedStars(level));
    screen::setVisible(slot.cobweb, lastLevel() >= kDecade && level > lastLevel());
}

void MapLayer::updateLevelUi(int cell, bool upward) {
    if (!hasContent() || (cell != 1 && cell != 2))
        return;
    // The other repeating group, 3 - cell, is the reference: if it begins at 30 and a block has 20
    // places, the renumbered group gets 50 to 69 going up, or 10 to 29 going down.
    int level = _groups[3 - cell].slots.front().level + (upward ? repeatCount() : -repeatCount());
    for (Slot& slot : _groups[cell].slots) {
        // Set before setIslandData, because showStars reads the level from the slot.
        slot.level = level++;
        screen::setNumber(slot.label, slot.level + 1);
        setIslandData(slot.level);
    }
}

void MapLayer::toLevelLocation(int level, bool animated, float duration) {
    const float window = screen::windowSize().height;
    // Centres the level, then keeps the map within its ends: in a window of 1000 with a content of
    // 5000, a level at 2300 gives -1800, one at 300 stops at 0 and one at 4800 at -4000.
    const float wanted = level == 0 ? 0 : window / 2 - getTempBtnForLevel(level).y;
    const Vec2 offset(getPositionX(), wanted > 0 ? 0 : std::max(wanted, window - getContentSize().height));
    if (auto* view = dynamic_cast<ScrollView*>(getParent()); view && animated)
        view->setContentOffsetInDuration(offset, duration);
    else
        setPosition(offset);
}

bool MapLayer::onTouchBegan(Touch*) {
    _dragged = false;
    return true;
}

void MapLayer::onTouchMoved(Touch* touch) {
    const Vec2 travel = touch->getLocation() - touch->getStartLocation();
    // Stays set for the rest of the touch, so a finger that wanders off and returns does not count
    // as a tap.
    _dragged |= std::abs(travel.x) > kTapSlop || std::abs(travel.y) > kTapSlop;
}

void MapLayer::onTouchEnded(Touch* touch) {
    if (_dragged || !screen::home() || !screen::home()->isVisible())
        return;
    for (const Group& group : _groups) {
        // An empty group is passed over first, because firstPlace follows the block's pointer,
        // which is null if the bottom block is not bound.
        const Node* place = group.slots.empty() ? nullptr : firstPlace(group);
        for (const Slot& slot : group.slots) {
            const Vec2 corner = slot.button->getWorldPosition() - slot.button->getContentSize().center();
            // The target begins at the button's lower left corner but has the size of the group's
            // first place, so that place in the scene file decides how large it is.
            if (place && Rect(corner, place->getContentSize()).contains(touch->getLocation())) {
                nodeLevelClick(slot.level);
                return;
            }
        }
    }
}

void MapLayer::nodeLevelClick(int level) {
    // Released before the check, so that a tap on a closed level does not leave the lock in force.
    CoreFunc::unLockScreenByTag(kOpeningLock);
    if (isLevelOpen(level))
        MapLevelController::getInstance()->openLevelLayer(level);
}
