/*
 * Lets bubbles fall through a Box2D world of walls and pegs and reports where they end. A bubble
 * handed in gets a wrapper node and a dynamic body, paired in _falling. Each update steps the
 * world, during which contacts mark the bubbles that touch pegs, and then moves the wrappers after
 * their bodies. A wrapper marked dead is finished by a later update: its drum plays, the listener
 * hears of it, and body and node go. initSpriteBatchNode has to run before bubbles are added, as
 * it creates the world.
 */
#include "Classes/Game/Box2dEffects/MGameDropLayer.h"

#include "Classes/Game/Box2dEffects/Box2dBubble.h"
#include "Classes/Game/Box2dEffects/Box2dEffectsController.h"
#include "Classes/Game/Box2dEffects/Box2dEffectsListener.h"
#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/QCoreLayer.h"
#include "Classes/Tool/Sound.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"

#include <box2d/box2d.h>

using namespace engine;

namespace {

constexpr float kPointsPerMetre = 32;
constexpr float kGravity = -25;
constexpr int kVelocityIterations = 8;
constexpr int kPositionIterations = 3;
/// Bodies of one negative group never collide with each other.
constexpr int kBubbleGroup = -1;
/// A bubble that touches a peg and moves less than this sideways rests on it.
constexpr float kRestingShift = 0.002f;
constexpr float kForcePerPush = 25;

b2Vec2 toMetres(const Vec2& point) {
    return {point.x / kPointsPerMetre, point.y / kPointsPerMetre};
}

Vec2 toPoints(const b2Vec2& point) {
    return {point.x * kPointsPerMetre, point.y * kPointsPerMetre};
}

b2FixtureDef fixtureOf(const b2Shape& shape, float friction, float restitution, float density) {
    b2FixtureDef fixture;
    // Only a pointer: CreateFixture clones the shape, so one on the caller's stack is enough.
    fixture.shape = &shape;
    fixture.friction = friction;
    fixture.restitution = restitution;
    fixture.density = density;
    return fixture;
}

b2Body* addBody(b2World& world, b2BodyType type, const Vec2& position, const b2FixtureDef& fixture) {
    b2BodyDef definition;
    definition.type = type;
    definition.position = toMetres(position);
    b2Body* body = world.CreateBody(&definition);
    body->CreateFixture(&fixture);
    return body;
}

Box2dEffectsListener* listener() {
    return Box2dEffectsController::getInstance()->getBox2dEffectsListener();
}

} // namespace

class MGameDropLayer::ContactListener : public b2ContactListener {
public:
    explicit ContactListener(MGameDropLayer& layer) : _layer(layer) {}

    // Box2D calls PreSolve on every step while two awake bodies touch, not just on the first. That
    // renews touchedPeg, so a bubble lying on a peg keeps being noticed.
    void PreSolve(b2Contact* contact, const b2Manifold*) override { _layer.handelContact(contact); }

private:
    MGameDropLayer& _layer;
};

MGameDropLayer::MGameDropLayer() : _contactListener(std::make_unique<ContactListener>(*this)) {
    bindMember("b2boxLayerEffect", _effectNode);
    bindMember("dropLine", _dropLine);
    bindMember("dropLayer", _dropLayer);
    // Names count from 1 and the array from 0: b2ball_1 lands in _pegs[0].
    for (int number = 1; WeakPtr<Node> & peg : _pegs)
        bindMember(format("b2ball_%d", number++), peg);
    for (int number = 1; WeakPtr<QCoreLayer> & drum : _drums)
        bindMember(format("sbxDrum%d", number++), drum);
}

// Defined here, where ContactListener is a complete type that its unique_ptr can delete.
MGameDropLayer::~MGameDropLayer() = default;

MGameDropLayer* MGameDropLayer::Layer() {
    return SceneFile("BarrelLayer").read<MGameDropLayer>();
}

void MGameDropLayer::initSpriteBatchNode(const char*) {
    initPhysics();
    scheduleUpdate();
}

void MGameDropLayer::onExit() {
    SceneFileNode::onExit();
    unscheduleUpdate();
}

void MGameDropLayer::initPhysics() {
    // A second call keeps the world, and with it the bodies that _falling points to.
    if (_world)
        return;
    _world = std::make_unique<b2World>(b2Vec2(0, kGravity));
    _world->SetContactListener(_contactListener.get());
    addWalls(stage::scene() ? stage::scene()->getAfterSmartScaleContentSize() : getContentSize());
    addPegs();
}

void MGameDropLayer::addWalls(const Size& size) {
    // Bubbles are done long before they reach the floor.
    constexpr float kFloor = -200;
    const auto [w, h] = toMetres({size.width, size.height});
    // Floor, ceiling, left and right wall, in metres: the floor lies 200 metres, or 6400 points,
    // below the lower edge.
    const std::array<std::pair<b2Vec2, b2Vec2>, 4> edges = {
        {{{0, kFloor}, {w, kFloor}}, {{0, h}, {w, h}}, {{0, 2 * h}, {0, 0}}, {{w, 2 * h}, {w, 0}}}};
    for (const auto& [from, to] : edges) {
        b2EdgeShape edge;
        edge.SetTwoSided(from, to);
        addBody(*_world, b2_staticBody, {}, fixtureOf(edge, 0.2f, 0.8f, 1));
    }
}

void MGameDropLayer::addPegs() {
    for (size_t i = 0; i < _pegs.size(); ++i) {
        const Node* peg = _pegs[i];
        if (!peg)
            continue;
        // SetAsBox takes half the width and height: a peg 64 points wide gives 1 metre.
        const b2Vec2 half = toMetres(peg->getContentSize().center());
        b2PolygonShape box;
        // Box2D turns counterclockwise in radians and the nodes clockwise in degrees, hence the
        // sign. The lower limit keeps a peg without a size from becoming a degenerate polygon.
        box.SetAsBox(std::max(half.x, b2_linearSlop), std::max(half.y, b2_linearSlop), {0, 0},
                     -toRadians(peg->getRotation()));
        // Body i belongs to peg i even if an earlier peg is missing, for handelContact derives the
        // peg's number from the index.
        _pegBodies[i] = addBody(*_world, b2_staticBody, peg->getPosition(), fixtureOf(box, 1.7f, 0.1f, 1));
    }
}

b2Body* MGameDropLayer::addBubble(MBubble* bubble) {
    Box2dBubble* wrapper = _world ? Box2dBubble::create(bubble) : nullptr;
    if (!wrapper)
        return nullptr;
    bubble->setRotation(0);
    screen::addTo(_effectNode, wrapper);

    b2CircleShape circle;
    // 60 / 2 / 32 is a radius of about 0.94 metres.
    circle.m_radius = Box2dBubble::kSize / 2 / kPointsPerMetre;
    b2FixtureDef fixture = fixtureOf(circle, 0.8f, 0.4f, 1.5f);
    fixture.filter.groupIndex = kBubbleGroup;
    b2Body* body = addBody(*_world, b2_dynamicBody, bubble->getPosition(), fixture);
    _falling.push_back({.body = body, .wrapper = wrapper});
    return body;
}

void MGameDropLayer::addDropBubble(MBubble* bubble) {
    // Box2D clears forces after a step, so this is a single random kick, never downwards.
    if (b2Body* body = addBubble(bubble))
        body->ApplyForceToCenter({Random::effects().range(-300, 300), Random::effects().range(0, 300)}, true);
}

void MGameDropLayer::addShootBubble(MBubble* bubble) {
    b2Body* body = addBubble(bubble);
    if (!body)
        return;
    const float sideways = Random::effects().range(-2000, 2000);
    // The extra 100 keeps a bubble from going straight up: 50 becomes 150, and 0 becomes -100.
    body->ApplyForceToCenter({sideways + (sideways > 0 ? 100 : -100), Random::effects().range(2500, 3500)}, true);
}

void MGameDropLayer::update(float dt) {
    // Contacts are reported during this call, so touchedPeg is up to date when follow reads it.
    _world->Step(dt, kVelocityIterations, kPositionIterations);
    for (auto next = _falling.begin(); next != _falling.end();) {
        if (next->wrapper->isDie()) {
            // Copied because erase destroys the element, and erased before finish so that the
            // listener's count leaves this bubble out: the first of three reports 2.
            const Falling done = *next;
            next = _falling.erase(next);
            finish(done);
        } else if (stage::scene()) {
            follow(*next++, stage::scene()->getAfterSmartScaleContentSize());
        } else {
            // Without a scene there is no screen to measure against; the remaining bubbles wait
            // for another update.
            return;
        }
    }
}

void MGameDropLayer::follow(Falling& falling, const Size& screenSize) {
    Box2dBubble* wrapper = falling.wrapper;
    const Vec2 position = toPoints(falling.body->GetPosition());
    // The screen test looks at the wrapper's place from the step before, the line test at the
    // body's new one. The wrapper is only marked here and still moves below, so finish sees its
    // last position.
    if (!Rect({}, screenSize).contains(wrapper->getPosition()) || (_dropLine && position.y < _dropLine->getPositionY()))
        wrapper->setDie();

    // The exchange uses the mark up: a bubble rests only if it has touched a peg since the last
    // look.
    if (std::exchange(falling.touchedPeg, false) && std::abs(position.x - wrapper->getPositionX()) <= kRestingShift) {
        // The push grows each time until the bubble rolls off: from 1 it gives 25, then 50, then
        // 75, and from -1 the same to the left.
        falling.body->ApplyForceToCenter({kForcePerPush * falling.push, 0}, true);
        falling.push += falling.push > 0 ? 1 : -1;
    }
    wrapper->setPosition(position);
    if (MBubble::isSpecialBubble(wrapper->getID()))
        wrapper->setRotation(-toDegrees(falling.body->GetAngle()));
}

void MGameDropLayer::finish(const Falling& falling) {
    // Each drum takes two of the gaps between the pegs, the last one only one.
    const Vec2 position = falling.wrapper->getPosition();
    for (int gap = 0; gap + 1 < std::ssize(_pegs); ++gap) {
        const Node* left = _pegs[gap];
        const Node* right = _pegs[gap + 1];
        // Gaps 0 and 1 belong to drum 1, gaps 2 and 3 to drum 2. A bubble exactly above a peg is
        // in no gap, and no drum plays for it.
        if (left && right && position.x > left->getPositionX() && position.x < right->getPositionX())
            handelDrumAnim(gap / 2 + 1);
    }
    // Told before the removal below, while the wrapper still stands for its bubble.
    if (listener())
        listener()->box2dBubbleDieCallback(position, 0, static_cast<int>(_falling.size()), falling.wrapper);
    // Box2D does not allow this during a step, and by now the step is over.
    _world->DestroyBody(falling.body);
    falling.wrapper->removeFromParent();
}

void MGameDropLayer::handelContact(b2Contact* contact) {
    b2Body* pegBody = contact->GetFixtureA()->GetBody();
    b2Body* bubbleBody = contact->GetFixtureB()->GetBody();
    // Either fixture may be the bubble's. Bubbles do not collide with each other, so after the
    // swap the first body is a peg or a wall.
    if (pegBody->GetType() == b2_dynamicBody)
        std::swap(pegBody, bubbleBody);
    const auto peg = std::ranges::find(_pegBodies, pegBody);
    const auto falling = std::ranges::find(_falling, bubbleBody, &Falling::body);
    // Contacts with walls end here, since only pegs are in _pegBodies.
    if (peg == _pegBodies.end() || falling == _falling.end())
        return;

    falling->touchedPeg = true;
    const auto pegNumber = peg - _pegBodies.begin() + 1;
    // The first peg decides the side for the whole fall: odd numbers push left, even ones right. 0
    // means no peg yet, and follow only moves the value further from 0.
    if (falling->push == 0)
        falling->push = pegNumber % 2 == 1 ? -1 : 1;
    if (listener())
        AnimationController::getInstance()->playScreenAnimation(
            "BarrelWater", "open", {toPoints(bubbleBody->GetPosition()).x, toPoints(pegBody->GetPosition()).y});
}

void MGameDropLayer::handelDrumAnim(int drum) {
    if (drum < 1 || drum > std::ssize(_drums))
        return;
    if (_drums[drum - 1])
        _drums[drum - 1]->playAnim("2");
    // Sounds even when the drum has no node to animate.
    Sound::Shared()->playSoundEffect(format("_Combo%d.mp3", drum), 100);
}

int MGameDropLayer::getScoreFromType(int drum) const {
    constexpr std::array kFactors = {2, 3, 6, 3, 2};
    // The middle drum, 3, gives 6; numbers outside 1 to 5 give 0.
    return drum >= 1 && drum <= std::ssize(kFactors) ? kFactors[drum - 1] : 0;
}

void MGameDropLayer::removeBodyDelay(Node* node) {
    // Only marks the wrapper, so the body goes in an update, after the physics step. Other nodes
    // are ignored.
    if (auto* wrapper = dynamic_cast<Box2dBubble*>(node))
        wrapper->setDie();
}
