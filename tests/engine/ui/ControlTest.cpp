/*
 * Plays touches and keys into the shared event dispatcher and checks what the controls under them
 * report. The fixture takes a fresh stage, sets a control of known size round (300, 300), and
 * empties the scene when the test is over. Events have to come in the order a finger or keyboard
 * would give them, and runFor lets time pass where an effect such as the zoom needs it.
 */
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Scene.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ControlButton.h"
#include "engine/ui/EditBox.h"
#include "engine/ui/Menu.h"
#include "engine/ui/MenuItemImage.h"
#include "engine/ui/Slider.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace support;

namespace {

struct Controls : testing::Test {
    Scene* scene = freshStage();
    EventDispatcher& input = *EventDispatcher::getInstance();

    ~Controls() override { scene->removeAllChildren(); }

    /// 100 x 40 round (300, 300).
    template <class T>
    T* placed(T* node, Node* parent = nullptr) {
        // Decided at compile time, so node types without setPreferredSize can go through placed as
        // well.
        if constexpr (std::is_same_v<T, ControlButton>)
            node->setPreferredSize({100, 40});
        node->setContentSize({100, 40});
        node->setPosition(300, 300);
        (parent ? parent : scene)->addChild(node);
        return node;
    }
};

TEST_F(Controls, AButtonReportsThePressAndZoomsWhileItIsHighlighted) {
    using enum ControlEvent;
    auto* button = placed(ControlButton::create());
    std::vector<ControlEvent> events;
    button->addTarget(
        nullptr, [&](Ref*, ControlEvent event) { events.push_back(event); }, ControlEvent(0x1ff));

    input.touchBegan({300, 300});
    runFor(0.1f);
    EXPECT_EQ(button->getScale(), 1.1f);
    // The button spans x 250 to 350, so these moves go inside, out, stay out and come back, which
    // gives DragInside, DragExit, DragOutside and DragEnter. The release at 500 has no move before
    // it, so its own position must decide on TouchUpOutside.
    for (const Vec2 point : {Vec2(310, 300), Vec2(500, 300), Vec2(510, 300), Vec2(300, 300)})
        input.touchMoved(point);
    input.touchEnded({500, 300});
    runFor(0.1f);
    EXPECT_EQ(button->getScale(), 1.0f);
    EXPECT_EQ(events, (std::vector{TouchDown, DragInside, DragExit, DragOutside, DragEnter, TouchUpOutside}));

    events.clear();
    scene->setVisible(false);
    tap(button);
    EXPECT_TRUE(events.empty());
}

TEST_F(Controls, AHandlerThatDisablesItsButtonEndsTheTouchButNotTheEvent) {
    auto* button = placed(ControlButton::create());
    int heard = 0;
    // This handler disables the button during TouchDown. The counting handler must still hear that
    // same event, but neither the TouchUpInside after it nor anything of the second tap, which
    // leaves heard at 1.
    button->addTarget(
        nullptr, [=](Ref*, ControlEvent) { button->setEnabled(false); }, ControlEvent::TouchDown);
    button->addTarget(
        nullptr, [&](Ref*, ControlEvent) { ++heard; }, ControlEvent::TouchDown | ControlEvent::TouchUpInside);
    tap(button);
    tap(button);
    EXPECT_EQ(heard, 1);
}

TEST_F(Controls, MenuCheckBoxAndSliderFollowTheFinger) {
    int heard = 0;
    Menu* menu = Menu::create();
    scene->addChild(menu);
    placed(MenuItemImage::create(), menu)->setCallback([&](Ref*) { ++heard; });
    tap(Vec2(300, 300));
    tap(Vec2(10, 10));
    EXPECT_EQ(heard, 1);

    auto* box = placed(CheckBox::create());
    tap(box);
    EXPECT_TRUE(box->isSelected());

    auto* slider = placed(Slider::create());
    slider->addEventListener([&](Ref*, int) { heard = slider->getPercent(); });
    // The slider reaches from x 250 to 350, so 325 is 75 percent. The finger ends far above it at
    // y 900 and must still be followed.
    drag({260, 300}, {325, 900});
    input.cancelTouches();
    EXPECT_EQ(heard, 75);
    // The check box lies at the same spot as the slider, and neither the drag nor its cancelling
    // may toggle it.
    EXPECT_TRUE(box->isSelected());
}

TEST_F(Controls, AnEditBoxTakesWholeCharactersUpToItsLimitUntilEnter) {
    auto* box = placed(EditBox::create({100, 40}));
    box->setMaxLength(3);
    input.textTyped("closed");
    tap(box);
    // The limit of 3 admits "aéü" and drops the "!", then Backspace takes the whole "ü". Both
    // accented letters are two bytes in UTF-8, so counting bytes would stop too early or split
    // one.
    input.textTyped("aéü!");
    input.keyPressed(KeyCode::Backspace);
    input.keyReleased(KeyCode::Enter);
    input.textTyped("x");
    EXPECT_EQ(box->getText(), "aé");
}

} // namespace
