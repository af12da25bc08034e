/*
 * Steps through one tutorial whose data stays with GuideLevelController; the layer itself holds
 * just the key and the step number. nextStep plays the step's timeline, and then either the end of
 * that timeline or a touch reaches advance, which compares the step's action type with the pair
 * that the event can satisfy. The result is another step, a close that marks the tutorial
 * finished, or nothing.
 */
#include "Classes/Game/Guide/GuideLevelLayer.h"

#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Strings.h"

using namespace engine;

// The map's keys are the names that a step's "lockNode" may use. Binding to its values works
// because std::map never moves its elements.
GuideLevelLayer::GuideLevelLayer() {
    for (const char* name : {"touch_1", "touch_2"})
        bindMember(name, _touchAreas[name]);
    bindMember("controlNode", _wrapper);
}

GuideLevelLayer* GuideLevelLayer::Layer() {
    return SceneFile("GuideLevelLayer02").read<GuideLevelLayer>();
}

void GuideLevelLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
    setTouchEnabled(true);
}

void GuideLevelLayer::startGuideLayer(int key) {
    _key = key;
    // nextStep counts up before it reads, so the first step played is "step1".
    _step = 0;
    nextStep();
}

const Value& GuideLevelLayer::step() const {
    return GuideLevelController::getInstence()->getTutorial(_key)[format("step%d", _step)];
}

// Running past the last step also ends here: its data has no action type, so the layer closes
// without being marked by this method.
void GuideLevelLayer::nextStep() {
    ++_step;
    const std::string timeline = step()["anim"].asString();
    if (screen::hasTimeline(this, timeline) && step().contains("actionType"))
        screen::play(this, timeline);
    else
        GuideLevelController::getInstence()->closeGuideLevelLayer();
}

GuideLevelLayer::ActionType GuideLevelLayer::getActionType() const {
    constexpr std::pair<std::string_view, ActionType> kTypes[] = {
        {"animNext", ActionType::animNext},
        {"clickNext", ActionType::clickNext},
        {"animClose", ActionType::animClose},
        {"clickClose", ActionType::clickClose},
        {"clickValidNext", ActionType::clickValidNext},
        {"clickValidClose", ActionType::clickValidClose},
    };
    const std::string wanted = step()["actionType"].asString();
    for (const auto& [name, type] : kTypes) {
        if (name == wanted)
            return type;
    }
    // With an unknown or absent type neither animations nor clicks end the step; someone has to
    // call nextStep.
    return ActionType::none;
}

bool GuideLevelLayer::isEveryTime() const {
    return GuideLevelController::getInstence()->getTutorial(_key).contains("isEveryTime");
}

// Null when the step names no area or one that is not bound.
Node* GuideLevelLayer::touchArea() const {
    const auto found = _touchAreas.find(step()["lockNode"].asString());
    return found != _touchAreas.end() ? found->second.get() : nullptr;
}

// A tutorial with the "isEveryTime" marker is stored as unfinished, so it can be shown again.
void GuideLevelLayer::markFinished() const {
    GuideLevelController::getInstence()->setIsGuideLevelFinished(_key, !isEveryTime());
}

void GuideLevelLayer::advance(ActionType next, ActionType close) {
    const ActionType type = getActionType();
    if (type == next) {
        nextStep();
    } else if (type == close) {
        // Marking comes first because it needs `_key`, and closing removes this layer.
        markFinished();
        GuideLevelController::getInstence()->closeGuideLevelLayer();
    }
}

// Reports for click steps arrive here too; advance ignores them, so such a step waits for its
// touch.
void GuideLevelLayer::completedAnimationSequenceNamed(const std::string&, int, int) {
    advance(ActionType::animNext, ActionType::animClose);
}

bool GuideLevelLayer::onTouchBegan(Touch* touch) {
    const Node* area = touchArea();
    const bool inside = area && area->containsWorldPoint(touch->getLocation());
    GuideLevelListener* listener = GuideLevelController::getInstence()->getGuideLevelListener();
    const ActionType type = getActionType();

    // A listener takes precedence over the step's own action type, because it drives the next step
    // itself.
    if (inside && listener) {
        listener->onTouchClickCallback(touch, _key, _step);
        markFinished();
    } else if (type == ActionType::clickNext || type == ActionType::clickClose) {
        advance(ActionType::clickNext, ActionType::clickClose);
    } else if (inside || !area) {
        // Without an area the whole screen is valid; a touch outside an existing area does
        // nothing.
        advance(ActionType::clickValidNext, ActionType::clickValidClose);
    }
    return true;
}
