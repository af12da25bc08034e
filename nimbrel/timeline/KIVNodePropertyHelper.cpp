/*
 * Sets a named property on a node or builds the action that leads from one keyframe to the next.
 * Both entry points look the name up in a table of rules; a name that is not there is tried as a
 * particle quantity, and one unknown to both is logged and skipped. A rule has a setter for posing
 * and either a glide, which spreads the change over the step and is eased, or a jump, which makes
 * it at the step's end. Change and Step carry the inputs to these functions and only refer to
 * them, so an action that runs later needs its own copies.
 */
#include "nimbrel/timeline/KIVNodePropertyHelper.h"

#include "engine/action/Actions.h"
#include "engine/base/Log.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrame.h"
#include "nimbrel/nodes/DrulmFrameActionSprite.h"
#include "nimbrel/reader/Placement.h"
#include "nimbrel/timeline/BezierEqualPointsAction.h"
#include "nimbrel/timeline/EaseActions.h"
#include "nimbrel/timeline/InstantActions.h"
#include "nimbrel/timeline/IntervalActions.h"
#include "nimbrel/timeline/KIVAnimationManager.h"
#include "nimbrel/timeline/ParticleTweens.h"
#include "runtimes/skeleton/Spine.h"

using namespace engine;

namespace nimbrel {
namespace {

/// A value on its way to a node.
struct Change {
    const KIVAnimationManager& player;
    Node* node;
    // Belongs to the caller and is good only during the call.
    const Value& value;
    Ref* object;

    /// A position is in the corner and units of the node's own.
    Vec2 place(Vec2 point) const {
        // A keyframe holds just the point; the corner and the two units come from entries 2 to 4
        // of the node's base "position". That base value must therefore be stored before a
        // position is set or animated.
        const Value& base = player.getBaseValue(node, "position");
        return getAbsolutePosition(1, point, PositionReferenceCorner{base[2].asInt()}, PositionUnit{base[3].asInt()},
                                   PositionUnit{base[4].asInt()}, player.getContainerSize(node->getParent()));
    }
    Vec2 point() const { return toPoint(value); }
    Color3B color() const { return {value["r"].asByte(), value["g"].asByte(), value["b"].asByte()}; }
    SpriteFrame* frame() const { return dynamic_cast<SpriteFrame*>(object); }
    KivBakeNodeFrame bakeFrame() const { return {value[0].asString(), 0, value[2].asBool()}; }

    template <class Kind, class... Params, class... Args>
    void call(void (Kind::*method)(Params...), Args&&... args) const {
        // The class of the method pointer decides which nodes are meant; a node of another class
        // is left alone.
        if (auto* target = dynamic_cast<Kind*>(node))
            (target->*method)(std::forward<Args>(args)...);
    }
};

/// The way from one keyframe to the value of the next.
struct Step : Change {
    // Gives the easing and the curved path of the step, and the start value for glides that need
    // one.
    const KIVKeyframe& from;
    float seconds;
};

struct Rule {
    void (*set)(const Change&);
    // Exactly one of glide and jump is filled in for each rule. getAction tests only glide and
    // calls jump without a check, so a new rule with neither would crash there.
    Action* (*glide)(const Step&);
    /// For properties that cannot glide: the instant action at the end of the step.
    Action* (*jump)(const Change&);
};

std::vector<Vec2> toPoints(const Value& list) {
    std::vector<Vec2> points;
    for (const Value& point : list.asValueVector())
        points.push_back(toPoint(point));
    return points;
}

Action* glideToPosition(const Step& step) {
    if (step.from.getEqualPoints().empty())
        return act::moveTo(step.seconds, step.place(step.point()));
    // The keyframe keeps its points unconverted for later runs, so the conversion works on a copy.
    // It uses the parent's size at the moment the action is built.
    std::vector<Vec2> path = step.from.getEqualPoints();
    for (Vec2& point : path)
        point = step.place(point);
    return BezierEqualPointsAction::create(step.seconds, std::move(path), false);
}

void setScale(const Change& change) {
    change.node->setScaleX(change.point().x);
    change.node->setScaleY(change.point().y);
}

void setSkew(const Change& change) {
    change.node->setSkewX(change.point().x);
    change.node->setSkewY(change.point().y);
}

void setText(const Change& change) {
    // The base text is shown and the value passed in is ignored; the texts of keyframes arrive
    // through the jump of "string".
    setLocalizedText(change.node, change.player.getBaseValue(change.node, "string").asString());
}

void showFirstFrameOfSubFile(const Change& change) {
    // The value picks a sequence of the embedded file, so its id is resolved against that file's
    // player and not the outer one. A node without a player stays as it is.
    if (KIVAnimationManager* player = KIVAnimationManager::fromNode(change.node))
        player->refreshStatusOnFirstFream(KIVAnimation::resolveId(change.value.asInt(), *player), 0);
}

void showSkeletonPose(const Change& change) {
    // Posing needs only the animation's name; "loop" matters once playSkeleton starts it.
    if (auto* skeleton = dynamic_cast<skeleton::SkeletonNode*>(change.node))
        handleSkeletonAnimation(skeleton, change.value["animation"].asString());
}

Action* playSkeleton(const Change& change) {
    const skeleton::SkeletonFrame frame{change.value["animation"].asString(), 0, change.value["loop"].asBool()};
    // The two runtimes have separate node classes, each with its own action. For a node of neither
    // class the result is null, and getAction then adds no step.
    if (dynamic_cast<spine::SkeletonAnimation*>(change.node))
        return spine::SpineActionInstant::create(frame);
    if (dynamic_cast<spine4::SkeletonAnimation*>(change.node))
        return spine4::SpineActionInstant::create(frame);
    return nullptr;
}

// The unused last parameter gives this function the signature that jumpingRule expects, as in the
// two functions below.
void setSkin(Node* node, const Value& name, Ref*) {
    if (auto* skeleton = dynamic_cast<skeleton::SkeletonNode*>(node))
        skeleton->setSkin(name.asString());
}

void triggerEvent(Node* node, const Value& event, Ref*) {
    node->triggerNimbrelTimelineEvent(event.asInt());
}

void setProgressFrame(Node* node, const Value&, Ref* frame) {
    if (auto* timer = dynamic_cast<ProgressTimer*>(node))
        timer->setSpriteFrame(dynamic_cast<SpriteFrame*>(frame));
}

void setPolygon(const Change& change) {
    if (auto* polygon = dynamic_cast<PolygonTarget*>(change.node))
        polygon->setPolygonVerts(toPoints(change.value));
}

template <class On, class Off>
Action* switchTo(const Change& change) {
    // The choice is made when the action is built, because the two actions take no value of their
    // own.
    if (change.value.asBool())
        return On::create();
    return Off::create();
}

/// For a property whose keyframes do just what its first frame does.
template <void (*Set)(Node*, const Value&, Ref*)>
Rule jumpingRule() {
    // Set is a template argument, so these lambdas capture nothing and can turn into the plain
    // function pointers that Rule stores.
    return {.set = [](const Change& change) { Set(change.node, change.value, change.object); },
            .jump =
                [](const Change& change) {
                    // The action runs after the Change is gone, hence the copied value and the
                    // held object. It acts on the node that runs it.
                    return act::callWithNode([value = change.value, object = RefPtr(change.object)](Node* node) {
                        Set(node, value, object);
                    });
                }};
}

const std::unordered_map<std::string_view, Rule>& rules() {
    using C = const Change&;
    using S = const Step&;
    // Built on the first call and never destroyed, so lookups still work while the program shuts
    // down. The keys are views of string literals, which live just as long.
    static const auto* table = new std::unordered_map<std::string_view, Rule>{
        {"position", {[](C c) { c.node->setPosition(c.place(c.point())); }, glideToPosition}},
        {"scale", {setScale, [](S s) { return act::scaleTo(s.seconds, s.point().x, s.point().y); }}},
        {"skew", {setSkew, [](S s) { return act::skewTo(s.seconds, s.point().x, s.point().y); }}},
        {"rotation",
         {[](C c) { c.node->setRotation(c.value.asFloat()); },
          [](S s) -> Action* { return KIVRotateTo::create(s.seconds, s.value.asFloat()); }}},
        {"rotationX",
         {[](C c) { c.node->setRotationSkewX(c.value.asFloat()); },
          [](S s) -> Action* { return KIVRotateXTo::create(s.seconds, s.value.asFloat()); }}},
        {"rotationY",
         {[](C c) { c.node->setRotationSkewY(c.value.asFloat()); },
          [](S s) -> Action* { return KIVRotateYTo::create(s.seconds, s.value.asFloat()); }}},
        {"opacity",
         {[](C c) { c.node->setOpacity(c.value.asByte()); },
          [](S s) { return act::fadeTo(s.seconds, s.value.asByte()); }}},
        {"color", {[](C c) { c.node->setColor(c.color()); }, [](S s) { return act::tintTo(s.seconds, s.color()); }}},
        {"frameIndex",
         {[](C c) { c.call(&DrulmFrameActionSprite::setFrameIndex, c.value.asByte()); },
          [](S s) -> Action* {
              // The start index is taken from the keyframe the step leaves, not from what the
              // sprite shows at that time. Both indexes are read as bytes, so they range from 0 to
              // 255.
              return KIVFrameIndexTo::create(s.seconds, s.from.getValue().asByte(), s.value.asByte());
          }}},
        {"polygonVerts",
         {setPolygon,
          [](S s) -> Action* {
              // Here too the start shape comes from the keyframe before, and both lists are copied
              // out of their values.
              return KIVPolygonVertsAction::create(s.seconds, toPoints(s.from.getValue()), toPoints(s.value));
          }}},

        {"visible",
         {.set = [](C c) { c.node->setVisible(c.value.asBool()); },
          .jump = [](C c) { return c.value.asBool() ? act::show() : act::hide(); }}},
        {"displayFrame",
         {.set = [](C c) { showSpriteFrame(c.node, c.frame()); },
          .jump = [](C c) -> Action* { return KIVSetSpriteFrame::create(c.frame()); }}},
        {"string",
         {.set = setText, .jump = [](C c) -> Action* { return KIVLabelString::actionWithText(c.value.asString()); }}},
        {"enabled",
         {.set = [](C c) { setControlEnabled(c.node, c.value.asBool()); }, .jump = switchTo<Enable, Disable>}},
        {"useMaterial",
         {.set = [](C c) { setMaterialEnabled(c.node, c.value.asBool()); },
          .jump = switchTo<EnableMaterial, DisableMaterial>}},
        {"animation",
         {.set = showFirstFrameOfSubFile,
          .jump = [](C c) -> Action* { return KIVAnimation::create(c.value.asInt()); }}},
        {"frame", {.set = showSkeletonPose, .jump = playSkeleton}},
        {"bakeAnimation",
         {.set = [](C c) { c.call(&BakedAnimationTarget::setBakeFrame, c.bakeFrame()); },
          .jump = [](C c) -> Action* { return KivBakeAnimationInstantAction::create(c.bakeFrame()); }}},
        {"skin", jumpingRule<setSkin>()},
        {"nimbrelTimelineEvent", jumpingRule<triggerEvent>()},
        {"progressFrame", jumpingRule<setProgressFrame>()},
    };
    return *table;
}

const Rule* findRule(const std::string& name) {
    // The lookup is by exact, case-sensitive name; null sends the caller on to the particle
    // quantities.
    const auto found = rules().find(name);
    return found == rules().end() ? nullptr : &found->second;
}

} // namespace

void KIVNodePropertyHelper::setAnimatedProperty(const KIVAnimationManager& player, const std::string& name, Node* node,
                                                const Value& value, Ref* object) {
    if (const Rule* rule = findRule(name))
        rule->set({player, node, value, object});
    else if (const ParticleQuantity* quantity = ParticleQuantity::find(name))
        quantity->set(node, toPoint(value));
    else
        log::warn("unsupported property name is %s", name.c_str());
}

Action* KIVNodePropertyHelper::getAction(const KIVAnimationManager& player, const KIVKeyframe& from,
                                         const KIVKeyframe& to, const std::string& name, Node* node) {
    // Keyframes at 1.0 and 1.75 give a step of 0.75 seconds towards the value of the second.
    const Step step{{player, node, to.getValue(), to.getObject()}, from, to.getTime() - from.getTime()};
    if (const Rule* rule = findRule(name)) {
        // The easing belongs to the keyframe that the step leaves; the one on the last keyframe is
        // not used.
        if (rule->glide)
            return getEaseAction(rule->glide(step), from);
        Action* jump = rule->jump(step);
        // A jump waits out the whole step and ignores the easing: "visible" keyframes at 0.5 and 2
        // switch the node 1.5 seconds into the step, at time 2. Without a jump action the wait is
        // dropped as well.
        return jump ? act::sequence({act::delay(step.seconds), jump}) : nullptr;
    }
    if (const ParticleQuantity* quantity = ParticleQuantity::find(name))
        return getEaseAction(quantity->tween(step.seconds, step.point()), from);
    log::warn("KIVReader: Failed to create animation for property: %s", name.c_str());
    return nullptr;
}

Action* KIVNodePropertyHelper::getEaseAction(Action* action, const KIVKeyframe& keyframe) {
    const EasingType type = keyframe.getEasingType();
    const auto& options = keyframe.getEasingOpt();
    // Null passes through, so callers can hand over the result of a glide unchecked.
    if (!action || type == EasingType::Linear)
        return action;
    // A keyframe has this type until setEasingType gives it another.
    if (type == EasingType::Instant)
        return KIVEaseInstant::create(action);
    // The cast needs both enums to have the same numbers from RateIn to QuinticInOut; a type added
    // or moved within that range must change in both. Only the first option is used here.
    if (type >= EasingType::RateIn && type <= EasingType::QuinticInOut)
        return act::ease(static_cast<Easing>(type), action, options[0]);
    // The curve takes all four options, in the order in which the keyframe stores them.
    if (type == EasingType::BezierByTime) {
        EaseBezierByTimeAction* eased = EaseBezierByTimeAction::create(action);
        eased->setBezierParamer(options[0], options[1], options[2], options[3]);
        return eased;
    }
    // An unknown type costs only the easing: the action still runs, and for the same time.
    log::warn("KIVReader: Unknown easing type %d", static_cast<int>(type));
    return action;
}

} // namespace nimbrel
