/*
 * Pins down which listeners hear a touch or a key, and in what order. Each one writes its letter
 * into a shared diary, so a single string shows who was asked and when. The listeners point back
 * to the fixture, which is why its destructor clears the scene.
 */
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace support;

namespace {

struct DispatchOrder : testing::Test {
    Scene* scene = freshStage();
    std::string diary;

    ~DispatchOrder() override { scene->removeAllChildren(); }

    /// Writes its letter when asked, and the capital when the touch ends.
    TouchListener* listener(char letter, bool claims) {
        auto* made = TouchListener::create();
        made->onBegan = [=, this](Touch*) { return diary += letter, claims; };
        made->onEnded = [=, this](Touch*) { diary += static_cast<char>(std::toupper(letter)); };
        return made;
    }
    Node* nodeWith(EventListener* listener, Node* parent, int z) {
        Node* node = Node::create();
        node->addListener(listener);
        parent->addChild(node, z);
        return node;
    }
    std::string afterTap() {
        tap(Vec2(1, 1));
        return std::exchange(diary, "");
    }
};

TEST_F(DispatchOrder, TheTopmostIsAskedFirstAndOnlyClaimersHearTheRest) {
    const RefPtr<TouchListener> first = listener('f', false);
    const RefPtr<TouchListener> last = listener('l', true);
    EventDispatcher::getInstance()->addListener(last, 1);
    EventDispatcher::getInstance()->addListener(first, -999999);
    TouchListener* modal = listener('d', true);
    Node* dialog = nodeWith(modal, scene, 5);
    nodeWith(listener('g', true), scene, 0);
    nodeWith(listener('u', false), dialog, -1);
    nodeWith(listener('b', false), dialog, 0);
    // 'f' has a negative priority and comes before the scene, 'l' a positive one and comes after
    // it. In between, the dialog's child 'b' lies above 'd', its child 'u' with z -1 below, and
    // 'g' beneath them all. The end reaches the claimers 'd', 'g' and 'l' in the same order.
    EXPECT_EQ(afterTap(), "fbduglDGL");

    modal->swallowsTouches = true;
    // 'd' now keeps the touch, so 'u', 'g' and 'l' are not even asked.
    EXPECT_EQ(afterTap(), "fbdD");
    dialog->setListenersPaused(true);
    first->remove();
    last->remove();
    // Pausing silences the dialog's own listener but not those of its children.
    EXPECT_EQ(afterTap(), "bugG");
}

TEST_F(DispatchOrder, AListenerAddedDuringAKeyDoesNotHearItAndARemovedOneIsSkipped) {
    const auto writing = [this](char letter) {
        auto* made = KeyListener::create();
        made->onReleased = [=, this](KeyEvent&) { diary += letter; };
        return made;
    };
    Node* below = nodeWith(writing('b'), scene, 0);
    auto* opener = KeyListener::create();
    // Both changes concern nodes below the opener, whose turn would come later in the same key
    // press. The opener also removes itself, so the second press reaches 'n' alone.
    opener->onReleased = [&](KeyEvent&) {
        nodeWith(writing('n'), scene, -1);
        below->removeFromParent();
        opener->remove();
    };
    nodeWith(opener, scene, 1);
    pressBack();
    EXPECT_EQ(diary, "");
    pressBack();
    EXPECT_EQ(diary, "n");
}

} // namespace
