#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/QCoreBtn.h"
#include "Classes/Tool/QCoreBtnScale.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Scene.h"
#include "nimbrel/timeline/KIVAnimationManager.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using namespace support;

namespace {

class Prompt : public QCoreLayer {
public:
    Prompt() {
        bindMember("picture", picture);
        bindMember("notASprite", wrongKind);
        bindMember("forgotten", missing);
        bindOptionalMember("extra", optional);
        bindControl("onOk", &Prompt::confirm);
    }

    WeakPtr<Sprite> picture, wrongKind, missing, optional;
    Ref* confirmedBy = nullptr;

private:
    void confirm(Ref* sender) { confirmedBy = sender; }
};

struct SceneFileScreens : Test {
    SceneFileScreens() {
        files.addScene("Effect", R"(<scene>
            <timeline name="in" length="0.5"/> <timeline name="out" length="0.25"/>
            <timeline name="loop" length="0.5" loop="true"/>
            <timeline name="beats" length="1">
                <callback at="0.1" name="onCallFunc"/> <callback at="0.2" name="onCallFunc"/>
                <callback at="0.3" name="onCallFunc"/>
            </timeline>
            <Layer class="QCoreLayer"/></scene>)");
    }

    template <class T>
    WeakPtr<T> show(T* node) {
        files.stage->addChild(node);
        return node;
    }

    auto note(std::string word) {
        return [this, word](auto&&...) { heard += word; };
    }

    SceneFiles files;
    std::string heard;
};

} // namespace

TEST_F(SceneFileScreens, AScreenGetsItsMembersAndClicksAndHearsOfWhatIsMissing) {
    files.addScene("Prompt", R"(<Layer class="Prompt">
        <Sprite name="picture"/> <Node name="notASprite"/> <Node name="twice" tag="1"/> <Node name="twice" tag="2"/>
        <ControlButton name="ok" onClick="onOk" at="100 100" size="50 50"/>
        <ControlButton name="other" onClick="onButtonClick" at="200 100" size="50 50"/>
        <KIVFile name="nested" file="Effect"/></Layer>)");
    const LogCapture log;
    const auto prompt = show(SceneFile("Prompt").read<Prompt>());
    EXPECT_THAT(log.lines(),
                ElementsAre(AllOf(HasSubstr("SceneFileTest.cpp"), HasSubstr("notASprite")), HasSubstr("forgotten")));
    EXPECT_TRUE(prompt->picture && !prompt->wrongKind);
    EXPECT_EQ(prompt->getCoreLayer("twice")->getTag(), 1);
    EXPECT_EQ(prompt->getSbxVarByName<Sprite>("twice"), nullptr);
    EXPECT_EQ(prompt->getSbxVarByName<QCoreLayer>("nested")->getAnimTime("in"), 0.5f);

    prompt->setClickCallback([&](Node* sender) { heard += sender->getName(); });
    tap({100, 100});
    tap({200, 100});
    EXPECT_EQ(prompt->confirmedBy, prompt->getCoreLayer("ok"));
    EXPECT_EQ(heard, "other");

    prompt->removeFromParent();
    tick();
    EXPECT_FALSE(prompt) << "the screen and its player must not hold each other";
}

TEST_F(SceneFileScreens, AFileThatIsMissingOrHasAnotherRootGivesNoScreen) {
    const LogCapture log;
    files.addScene("Plain", "<Node/>");
    EXPECT_EQ(QCoreLayer::Layer("Missing"), nullptr);
    EXPECT_EQ(QCoreLayer::Layer("Plain"), nullptr);
    EXPECT_EQ(SceneFile("Effect").read<Prompt>(), nullptr);
    EXPECT_THAT(log.lines(), SizeIs(3));
}

TEST_F(SceneFileScreens, ATimelineWaitsHiddenCallsBackAndRemovesItsLayer) {
    const auto layer = show(QCoreLayer::Layer("Effect"));
    layer->playAnim("out", note("dropped"));
    layer->playAnim(
        "in", [&] { heard += layer->getParent() ? "done" : "too late"; }, true, 1);
    runFor(0.9f);
    EXPECT_FALSE(layer->isVisible());
    runFor(0.5f);
    EXPECT_TRUE(layer->isVisible());
    EXPECT_EQ(heard, "");
    runFor(0.2f);
    EXPECT_EQ(heard, "done");
    EXPECT_FALSE(layer);
}

TEST_F(SceneFileScreens, ACallbackMayPlayOnOrRemoveItsLayer) {
    const auto layer = show(QCoreLayer::Layer("Effect"));
    const auto leave = [&](Node* node) {
        node->removeFromParent();
        heard += "gone";
    };
    const std::string captured(100, 'x');
    layer->playAnim(
        "in",
        [&, captured] {
            layer->playAnimN("in", leave);
            heard += captured.front();
        },
        true);
    runFor(0.8f);
    EXPECT_EQ(heard, "x");
    ASSERT_TRUE(layer) << "the old timeline's removal is off";
    runFor(0.4f);
    EXPECT_EQ(heard, "xgone");
    EXPECT_FALSE(layer);
}

TEST_F(SceneFileScreens, LoopsCallBackEachRoundAndKeyframesCountDown) {
    const auto layer = show(QCoreLayer::Layer("Effect"));
    layer->playAnim("loop", note("o"));
    runFor(1.7f);
    layer->setCallFuncCallback([&](Node*, int count) { heard += std::to_string(count); });
    layer->iPlayAnimOnce("beats");
    runFor(0.9f);
    EXPECT_TRUE(layer);
    runFor(0.2f);
    EXPECT_EQ(heard, "ooo321");
    EXPECT_FALSE(layer);
}

TEST_F(SceneFileScreens, ALayerButtonTakesOneClickUntilItIsReset) {
    files.addScene(
        "Button",
        R"(<Layer class="QCoreBtn"><ControlButton onClick="OnClickSBXButton" at="100 100" size="50 50"/></Layer>)");
    const auto button = show(QCoreBtn::Layer("Button"));
    button->setButtonCallback(note("x"));
    tap({100, 100});
    tap({100, 100});
    EXPECT_EQ(heard, "x");

    button->ResetButton();
    button->setClickDelay(0.3f);
    tap({100, 100});
    runFor(0.25f);
    EXPECT_EQ(heard, "x");
    runFor(0.1f);
    EXPECT_EQ(heard, "xx");
}

TEST_F(SceneFileScreens, AScaleButtonShrinksAndTakesOneClickWhileItStaysOnStage) {
    files.addScene("Button", R"(<ControlButton class="QCoreBtnScale" at="100 100" size="50 50"/>)");
    const RefPtr<QCoreBtnScale> button = show(QCoreBtnScale::Layer("Button"));
    button->setButtonCallback(note("x"));
    drag({100, 100}, {101, 100});
    EXPECT_FLOAT_EQ(button->getScale(), 0.9f);
    EventDispatcher::getInstance()->touchEnded({400, 400});
    EXPECT_EQ(heard, "");

    tap(button);
    tap(button);
    button->ResetButton();
    tap(button);
    EXPECT_EQ(heard, "xx");

    button->ResetButton();
    button->removeFromParentAndCleanup(false);
    tap(show(button.get()));
    EXPECT_EQ(heard, "xx");
}

TEST_F(SceneFileScreens, AnItemIdlesAtRandomUntilItIsToldOtherwise) {
    files.addScene("Item", R"(<scene><timeline for="i in 1..3" name="normal{i}" length="0.1"/>
        <timeline name="out" length="0.1"/><Layer class="Item"/></scene>)");
    const auto item = show(CreateBubbleItem::LoadFromSBXI("Item"));
    std::multiset<std::string> played;
    item->playRandAnimInRange([&] {
        played.insert(item->getKIVAnimationManager()->getLastCompletedSequenceName());
        if (played.size() == 30)
            item->playAnim("out", note("out"), true);
    });
    ASSERT_TRUE(runUntil([&] { return !item; }));
    EXPECT_THAT(played, SizeIs(30));
    EXPECT_THAT(std::set(played.begin(), played.end()), ElementsAre("normal1", "normal2", "normal3"));
    EXPECT_EQ(heard, "out");
}
