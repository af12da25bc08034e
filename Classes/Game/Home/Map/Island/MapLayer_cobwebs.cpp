/*
 * Runs two chains of callbacks around the webs of story mode. The first plays a story, walks a
 * spider over a run of levels to cover them, then plays a second story that costs a life. The
 * second flies a flame to the last level, burns its web and, if that level is still waiting to
 * open, goes on to its opening. Each chain locks the screen under its own tag at the start and
 * unlocks it in its last step.
 */
#include "Classes/Game/Home/Map/Island/MapLayer.h"
#include "Classes/Game/Home/Map/Island/MapLayer2.h"
#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Home/Map/MTopBar.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

constexpr int kStoryLock = 6665;
constexpr int kFireLock = 8888;
constexpr int kWebZ = 400;
constexpr int kSpiderZ = 1000;
constexpr int kFireZ = 10000;
constexpr float kSpiderStepSeconds = 0.5f;
constexpr float kHeartBoxDelay = 151.0f / 30;
constexpr float kFireSwing = 150;

void playStory(const char* file, std::function<void()> told) {
    Node* story = screen::effect(file);
    screen::moveTo(story, screen::uiScene());
    screen::playAndRemove(story, "1", std::move(told));
}

// Touches nothing of the map, so unlike the other callbacks it needs no check that the layer is
// alive.
void playStory2Finish() {
    MPlayerData::getInstance()->subLife(1);
    CoreFunc::unLockScreenByTag(kStoryLock);
}

} // namespace

void MapLayer::tellSpiderStory() {
    CoreFunc::LockScreenByTag(kStoryLock);
    playStory("Story_1", whileAlive(this, [this] { playSpiderShow(); }));
}

// The slots and the overlay have different parents, so positions have to pass through world
// coordinates.
Vec2 MapLayer::inStoryOverlay(const Node* node) const {
    return _scenery->getNode2()->convertToNodeSpace(node->getWorldPosition());
}

void MapLayer::playSpiderShow() {
    // Without an overlay the walk is skipped, but the chain still goes on, because the story lock
    // is released only after the second story.
    if (!_scenery || !_scenery->getNode2()) {
        spiderShowAnimFinish();
        return;
    }
    Node* holder = Node::create();
    holder->setPosition(inStoryOverlay(slotOf(kDecade).button));
    _scenery->getNode2()->addChild(holder, kSpiderZ);
    Node* spider = screen::effect("spider");
    holder->addChild(spider);
    screen::play(spider, "1", whileAlive(this, [this, holder] { spiderShowAnim(holder); }));
}

void MapLayer::spiderShowAnim(Node* holder) {
    std::vector<Action*> walk;
    // The spider starts on level 10, so that level gets a web without a step. Six steps of half a
    // second lead on to level 16, about 3 seconds in all.
    for (int level = kDecade; level <= kLastSpunLevel; ++level) {
        if (level > kDecade)
            walk.push_back(act::moveTo(kSpiderStepSeconds, inStoryOverlay(slotOf(level).button)));
        walk.push_back(act::call(whileAlive(this, [this, level] { addSpiderWeb(level); })));
    }
    walk.push_back(act::call(whileAlive(this, [this] { spiderShowAnimFinish(); })));
    walk.push_back(act::removeSelf());
    holder->runAction(act::sequence(walk));
}

void MapLayer::addSpiderWeb(int level) {
    const RefPtr<Sprite> cobweb = slotOf(level).cobweb;
    if (!cobweb)
        return;
    Node* spinning = screen::effect("zhizhuwang");
    spinning->setPosition(inStoryOverlay(cobweb));
    _scenery->getNode2()->addChild(spinning, kWebZ);
    // The callback holds its own reference to the web sprite and shows it once the spinning effect
    // has ended. The spider walks on meanwhile.
    screen::playAndRemove(spinning, "1", [cobweb] { cobweb->setVisible(true); });
}

void MapLayer::spiderShowAnimFinish() {
    playStory("Story_2", playStory2Finish);
    // The delay of about 5 seconds runs from the start of the second story, not from its end.
    CoreFunc::DelaySchedule([](float) { PromptBoxController::getController()->openHeartAdsTest2(); }, this,
                            kHeartBoxDelay);
}

void MapLayer::heartType6handle() {
    const Sprite* cobweb = hasContent() ? slotOf(lastLevel()).cobweb.get() : nullptr;
    if (cobweb && cobweb->isVisible() && MPlayerData::getInstance()->getLife() > 0) {
        MPlayerData::getInstance()->subLife(1);
        flyFireAnim();
    }
}

void MapLayer::flyFireAnim() {
    if (!hasContent() || !screen::uiScene())
        return;
    CoreFunc::LockScreenByTag(kFireLock);
    const Vec2 target = slotOf(lastLevel()).button->getWorldPosition();
    const Vec2 start = screen::topBar() ? screen::topBar()->getCounterCenter() : target;
    // Both control points lie 150 to the left of the midpoint: from (100, 1000) to (300, 400) they
    // are (50, 700). Without a top bar the flame starts on the target, swings out and returns.
    const Vec2 control = lerp(start, target, 0.5f) - Vec2(kFireSwing, 0);

    Node* flame = screen::trailEffect("Fire_fly");
    flame->setPosition(start);
    screen::uiScene()->addChild(flame, kFireZ);
    flame->runAction(
        act::sequence({act::bezierTo(1, control, control, target),
                       act::after(0.1f, whileAlive(this, [this] { updateCobWeb(); })), act::removeSelf()}));
}

void MapLayer::updateCobWeb() {
    if (!hasContent())
        return;
    QCoreLayer* burn = keptEffect(_webBurn, "CobWeb", lastLevel());
    if (Sprite* cobweb = slotOf(lastLevel()).cobweb) {
        burn->setPosition(cobweb->getPosition());
        cobweb->setVisible(false);
    }
    screen::play(burn, "2", whileAlive(this, [this] { updateCobWebFinish(); }));
}

void MapLayer::updateCobWebFinish() {
    _webBurn->setVisible(false);
    // The opening takes its own lock before the fire lock goes, so the screen stays locked in
    // between.
    if (isJustUnlocked())
        PlayFlowerShowAnim();
    CoreFunc::unLockScreenByTag(kFireLock);
}
