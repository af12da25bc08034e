#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/scene/Layer.h"

#include <array>
#include <list>
#include <memory>

class b2Body;
class b2Contact;
class b2World;
class Box2dBubble;
class MBubble;
class QCoreLayer;

/// Lets bubbles fall under gravity through ten pegs into five drums, and reports each one that is done.
class MGameDropLayer : public SceneFileNode<engine::Layer> {
public:
    MGameDropLayer();
    ~MGameDropLayer() override;

    static MGameDropLayer* Layer();
    /// Builds the world and starts it.
    void initSpriteBatchNode(const char* name);
    void initPhysics();
    void update(float dt) override;
    void onExit() override;

    /// The node into which the board moves the bubbles before it hands them over.
    engine::Node* getDropLayer() const { return _dropLayer; }
    /// With a small push.
    void addDropBubble(MBubble* bubble);
    /// With a strong push upward.
    void addShootBubble(MBubble* bubble);
    b2Body* addBubble(MBubble* bubble);

    void handelContact(b2Contact* contact);
    /// Drums count from 1.
    void handelDrumAnim(int drum);

    // For callers outside this repository.
    int getScoreFromType(int drum) const;
    void removeBodyDelay(engine::Node* node);

private:
    class ContactListener;

    struct Falling {
        b2Body* body = nullptr;
        engine::RefPtr<Box2dBubble> wrapper;
        bool touchedPeg = false;
        /// How hard, and to which side, the bubble is pushed when it next rests on a peg.
        int push = 0;
    };

    void addWalls(const engine::Size& size);
    void addPegs();
    void follow(Falling& falling, const engine::Size& screenSize);
    void finish(const Falling& falling);

    std::unique_ptr<ContactListener> _contactListener;
    std::unique_ptr<b2World> _world;
    std::array<b2Body*, 10> _pegBodies = {};
    std::list<Falling> _falling;

    engine::WeakPtr<engine::Node> _effectNode;
    engine::WeakPtr<engine::Node> _dropLine;
    engine::WeakPtr<engine::Node> _dropLayer;
    std::array<engine::WeakPtr<engine::Node>, 10> _pegs;
    std::array<engine::WeakPtr<QCoreLayer>, 5> _drums;
};

using MGameDropLayerLoader = LoaderOf<MGameDropLayer>;
