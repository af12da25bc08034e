/*
 * Follows nodes through drawing, transforms, opacity, time and the stage. Witness nodes write
 * entries, exits and draws into a diary, so one string proves both what happened and in which
 * order. Time moves only through tick() and runFor(), which keeps the sums of seconds exact enough
 * to test. The running scene belongs to the Director and outlives a test's locals, so witnesses
 * are taken off it before their diary is destroyed.
 */
#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace support;

namespace {

/// Writes its name when drawn, "+name" and "-name" when it enters and leaves.
struct Witness : Node {
    // Used without a check, so it must be set before the node enters a stage, and the string must
    // live as long as the node may leave it.
    std::string* diary = nullptr;
    /// Runs once, at the next entry or exit, before the base function.
    std::function<void()> mischief;

    static Witness* named(const char* name, std::string& diary) {
        auto* node = engine::create<Witness>();
        node->setName(name);
        node->diary = &diary;
        return node;
    }
    void draw(Renderer&, const Mat4&, uint32_t) override { *diary += getName(); }
    void onEnter() override {
        note("+");
        Node::onEnter();
    }
    void onExit() override {
        note("-");
        Node::onExit();
    }
    void note(const char* sign) {
        *diary += sign + getName();
        // The member is emptied before the call, as the mischief may make the node enter or leave
        // again and get back here.
        if (mischief)
            std::exchange(mischief, nullptr)();
    }
};

TEST(Node, DrawsByLocalZWithTiesInOrderOfArrival) {
    std::string diary;
    Scene* scene = freshStage();
    Node* parent = Witness::named("P", diary);
    scene->addChild(parent);
    for (const auto& [name, z] : {std::pair{"a", 1}, {"b", -1}, {"c", 0}, {"d", 1}})
        parent->addChild(Witness::named(name, diary), z);
    // Drops the entries written on arrival.
    diary.clear();
    tick();
    // Setting the order counts as a new arrival: c goes behind a and d, which had z 1 before it. b
    // has a negative z and is drawn before its parent.
    parent->getChildByName("c")->setLocalZOrder(1);
    tick();
    EXPECT_EQ(diary, "bPcad"
                     "bPadc");
    // Only the drawing order changed; the list of children still has c in third place.
    EXPECT_EQ(parent->getChildren()[2]->getName(), "c");
    scene->removeAllChildren();
}

TEST(Node, SpacesFollowScaleTurnSkewAndAnchor) {
    Scene* scene = freshStage();
    Node* parent = Node::create();
    parent->setPosition(100, 200);
    parent->setRotation(90);
    parent->setScale(2);
    Node* child = Node::create();
    child->setContentSize({20, 10});
    child->setAnchorPoint({0.5, 0.5});
    child->setPosition(10, 0);
    parent->addChild(child);
    scene->addChild(parent);

    // From the anchor (10, 5) the point is (10, 0) away, which makes (20, 0) in the parent.
    // Doubled and turned clockwise by 90 degrees that is (0, -40), added to (100, 200).
    EXPECT_LT(child->convertToWorldSpace({20, 5}).distance({100, 160}), 1e-3);
    EXPECT_EQ(child->getBoundingBox(), Rect(0, -5, 20, 10));
    child->setSkewX(45);
    // The point is 5 above the anchor, so a skew of 45 degrees moves it 5 to the right, to (15, 5)
    // in the parent. Doubled and turned it is (10, -30).
    EXPECT_LT(child->convertToWorldSpace({10, 10}).distance({110, 170}), 1e-3);
    EXPECT_LT(child->convertToNodeSpace({110, 170}).distance({10, 10}), 1e-3);

    // What is drawn agrees, also for a node that was hidden while its parent moved.
    tick();
    // A hidden child is not visited while its parent moves, so showing it again has to refresh the
    // transform it was last drawn with.
    child->setVisible(false);
    parent->setPositionX(300);
    tick();
    child->setVisible(true);
    tick();
    EXPECT_LT(child->getModelViewTransform().transformPoint({10, 10}).distance({310, 170}), 1e-3);
}

TEST(Node, OpacityReachesChildrenOnlyThroughCascadingParents) {
    Node* parent = Node::create();
    Node* child = Node::create();
    parent->setOpacity(51);
    child->setOpacity(100);
    parent->addChild(child);
    EXPECT_EQ(child->getDisplayedOpacity(), 100);
    parent->setCascadeOpacityEnabled(true);
    // 51 of 255 is a fifth, and a fifth of 100 is 20. The child's own opacity stays 100, which is
    // why it returns under a parent that does not cascade.
    EXPECT_EQ(child->getDisplayedOpacity(), 20);
    child->removeFromParent();
    Node::create()->addChild(child);
    EXPECT_EQ(child->getDisplayedOpacity(), 100);
}

TEST(Node, OffStageEverythingWaitsAndGoesOnInAnotherScene) {
    Scene* scene = freshStage();
    const RefPtr<Node> node = Node::create();
    int calls = 0;
    node->runAction(act::after(1, [&] { ++calls; }));
    node->scheduleOnce([&](float) { ++calls; }, 1, "timer");
    runFor(2);
    scene->addChild(node);
    runFor(0.5);
    // Without cleanup the action and the timer survive, and `node` keeps its object alive
    // meanwhile.
    node->removeFromParentAndCleanup(false);
    runFor(2);
    freshStage()->addChild(node);
    runFor(0.4);
    // Only time on stage counts: 0.5 and 0.4 make 0.9 of the one second. The next 0.2 completes
    // both.
    EXPECT_EQ(calls, 0);
    runFor(0.2);
    EXPECT_EQ(calls, 2);
}

TEST(Node, EntersAndLeavesOnceAStayAlsoWhenItMovesBeforeTheBaseCall) {
    std::string diary;
    Scene* scene = freshStage();
    const RefPtr<Node> parent = Node::create();
    const RefPtr<Witness> node = Witness::named("a", diary);
    scene->addChild(parent);

    // Runs before Node::onEnter(), so the node is removed while its entry is only half done. It
    // must still leave exactly once.
    node->mischief = [&] { node->removeFromParent(); };
    parent->addChild(node);
    EXPECT_EQ(std::exchange(diary, ""), "+a-a");
    EXPECT_FALSE(node->isRunning());

    parent->addChild(node);
    // Set after addChild(), so it fires at the exit. Removing the node while its parent is already
    // taking it off must not give a second "-a".
    node->mischief = [&] { node->removeFromParent(); };
    parent->removeFromParent();
    EXPECT_EQ(std::exchange(diary, ""), "+a-a");

    scene->addChild(parent);
    parent->addChild(node);
    node->mischief = [&] {
        node->removeFromParent();
        scene->addChild(node);
    };
    // The node has moved to the scene by the time the base function of its old exit goes on, which
    // must not stop it there.
    parent->removeFromParent();
    EXPECT_EQ(diary, "+a-a+a");
    EXPECT_TRUE(node->isRunning());
    node->removeFromParent();
}

TEST(Director, ASceneIsReplacedAtTheStartOfTheNextFrame) {
    std::string diary;
    const WeakPtr<Scene> old = freshStage();
    old->addChild(Witness::named("o", diary));
    Scene* next = Scene::create();
    Director::getInstance()->replaceScene(next);
    // Writes nothing yet, since the next scene is not running.
    next->addChild(Witness::named("n", diary));
    EXPECT_EQ(Director::getInstance()->getRunningScene(), old.get());
    tick();
    // The old scene leaves before the new one enters, and the new one is drawn in that same frame:
    // "+n", then "n".
    EXPECT_EQ(diary, "+o-o+nn");
    EXPECT_EQ(old.get(), nullptr);
    next->removeAllChildren();
}

TEST(Director, NoTimePassesInTheBackground) {
    int calls = 0;
    freshStage()->scheduleOnce([&](float) { ++calls; }, 1, "timer");
    Director::getInstance()->stopAnimation();
    runFor(5);
    Director::getInstance()->startAnimation();
    // The first frame after the pause reports the five seconds spent away, and they must not reach
    // the timer.
    Director::getInstance()->tick(5);
    EXPECT_EQ(calls, 0);
    runFor(1);
    EXPECT_EQ(calls, 1);
}

} // namespace
