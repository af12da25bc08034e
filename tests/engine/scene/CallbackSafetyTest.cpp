/*
 * Pairs each way the engine calls a node back with each harm the node may do to itself meanwhile.
 * A Dispatcher sets a callback up and sets it off, the callback commits a Mischief once and then
 * goes on using the node and its own captures. Whoever calls back must therefore keep node and
 * callback alive until the call returns. Afterwards a fresh stage must leave the actor destroyed,
 * so nobody may hold on to it either.
 */
#include "engine/action/Actions.h"
#include "engine/base/NotificationCenter.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ControlButton.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace support;

namespace {

using Callback = std::function<void()>;

struct Actor : Node {
    // Called without a check, so it has to be set before scheduleUpdate(). `onLeave` may stay
    // empty, as actors leave the stage in every case but only "exit" sets it.
    Callback onUpdate;
    Callback onLeave;

    void update(float) override { onUpdate(); }
    void onExit() override {
        Node::onExit();
        if (onLeave)
            onLeave();
    }
};

/// A way for a node to be called back: sets the callback up and brings it about.
struct Dispatcher {
    const char* name;
    // A plain function pointer, so the lambdas in the table cannot capture anything.
    void (*provoke)(Actor* node, Callback callback);
};

const Dispatcher dispatchers[] = {
    {"action",
     [](Actor* node, Callback call) {
         // When the callback runs, the fade beside it and the hide() after it are still to come,
         // so the sequence has unfinished work on a node that may be gone.
         node->runAction(act::sequence({act::spawn({act::call(call), act::fadeOut(1)}), act::hide()}));
     }},
    {"endless action",
     [](Actor* node, Callback call) { node->runAction(act::speed(act::repeatForever(act::after(0.02f, call)), 2)); }},
    {"timer", [](Actor* node, Callback call) { node->schedule([call](float) { call(); }, {}, "timer"); }},
    {"update",
     [](Actor* node, Callback call) {
         node->onUpdate = call;
         node->scheduleUpdate();
     }},
    {"exit",
     [](Actor* node, Callback call) {
         node->onLeave = call;
         // The callback runs inside this removal, right after Node::onExit(), so the mischief
         // meets a node that is already leaving.
         node->removeFromParent();
     }},
    {"touch",
     [](Actor* node, Callback call) {
         auto listener = makeRef<TouchListener>();
         // The comma runs the callback first and then returns true to claim the touch, without
         // which no end would be reported. A tap can thus call back twice.
         listener->onBegan = [call](Touch*) { return call(), true; };
         listener->onEnded = [call](Touch*) { call(); };
         node->addListener(listener);
         tap(Vec2(5, 5));
     }},
    {"key",
     [](Actor* node, Callback call) {
         auto listener = makeRef<KeyListener>();
         listener->onPressed = [call](KeyEvent&) { call(); };
         node->addListener(listener);
         pressBack();
     }},
    {"button",
     [](Actor* node, Callback call) {
         auto* button = ControlButton::create();
         button->setPreferredSize({50, 50});
         button->addTarget(node, [call](Ref*, ControlEvent) { call(); });
         // The button is a child of the actor, so removing the actor also takes away the button
         // whose handler is running.
         node->addChild(button);
         tick();
         tap(button);
     }},
    {"custom event",
     [](Actor* node, Callback call) {
         node->addListener(CustomListener::create("event", [call](const CustomEvent&) { call(); }));
         EventDispatcher::getInstance()->dispatchCustomEvent("event");
     }},
    {"notification",
     [](Actor* node, Callback call) {
         // The observer is never removed here. That the actor still dies shows that the center
         // does not own it.
         NotificationCenter::getInstance()->addObserver(node, "news", [call](const Notification&) { call(); });
         NotificationCenter::getInstance()->post("news");
     }},
};

/// What a callback does to its own node.
struct Mischief {
    const char* name;
    void (*commit)(Node* node);
};

const Mischief mischiefs[] = {
    {"removes itself", [](Node* node) { node->removeFromParent(); }},
    {"removes its parent", [](Node* node) { node->getParent()->removeFromParent(); }},
    {"empties the scene", [](Node*) { Director::getInstance()->getRunningScene()->removeAllChildren(); }},
    {"replaces the scene", [](Node*) { Director::getInstance()->replaceScene(Scene::create()); }},
    {"cleans itself up", [](Node* node) { node->cleanup(); }},
    {"moves to the scene",
     [](Node* node) {
         // Without cleanup the actions and timers go along. Between the two calls the node has no
         // parent, and this function takes no reference of its own.
         node->removeFromParentAndCleanup(false);
         Director::getInstance()->getRunningScene()->addChild(node);
     }},
};

// The sanitizers do most of the checking: the callback goes on using its node and its captures after the mischief.
TEST(CallbackSafety, ANodeMayDoAnythingToItselfFromAnyOfItsCallbacks) {
    for (const Dispatcher& dispatcher : dispatchers) {
        for (const Mischief& mischief : mischiefs) {
            SCOPED_TRACE(std::string(dispatcher.name) + " " + mischief.name);
            Scene* scene = freshStage();
            Node* parent = Node::create();
            // A weak pointer, so that the test itself does not keep the actor alive and can see it
            // go.
            const WeakPtr<Actor> actor = create<Actor>();
            parent->addChild(actor);
            scene->addChild(parent);
            tick();

            bool done = false;
            std::string trace;
            // Forty characters are too many for the usual small string buffer, so they live on the
            // heap, where a sanitizer notices their use after the callback was destroyed.
            dispatcher.provoke(actor, [&, node = actor.get(), capture = std::string(40, 'x')] {
                // Timers, updates and touches may call again, and the mischief must happen only
                // once.
                if (std::exchange(done, true))
                    return;
                mischief.commit(node);
                node->setName(capture);
                trace = node->getName();
            });
            // Actions, timers and updates were only set up by provoke() and need frames to fire.
            tick(5);
            freshStage();
            // Shows that the callback ran, and ran to its end.
            EXPECT_EQ(trace.size(), 40u);
            EXPECT_EQ(actor.get(), nullptr);
        }
    }
}

} // namespace
