/*
 * Tests the script language that drives the game: finding and touching nodes, waiting, typing,
 * replacing Java answers, showing scene files and taking pictures. Each test builds a small scene,
 * runs a script through the app and looks at the returned complaint, which is empty on success,
 * and at the side effects. Pads record the touches that reach them, so the list of heard touches
 * shows which node really got a tap. The game itself is not started; the scripts act on a bare
 * scene.
 */
#include "desktop/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/TaskPool.h"
#include "engine/draw/LayerColor.h"
#include "engine/files/FileUtils.h"
#include "engine/input/EventListener.h"
#include "engine/render/Image.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/ui/EditBox.h"
#include "java/Call.h"
#include "tests/support/desktop/ScriptedApp.h"
#include "tests/support/engine/AssetFolder.h"
#include "tools/scene/SceneCompiler.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Notes the touches that it takes.
class Pad : public Layer {
public:
    // The list belongs to the fixture; the pad only keeps the pointer. A pad swallows the touches
    // it takes, so one lying beneath it hears nothing.
    bool init(const std::string& name, Rect area, std::vector<std::string>* heard) {
        setName(name);
        setPosition(area.origin);
        setContentSize(area.size);
        auto* listener = TouchListener::create();
        listener->swallowsTouches = true;
        listener->onBegan = [this](Touch* touch) { return isShown() && containsWorldPoint(touch->getLocation()); };
        listener->onEnded = [=](Touch* touch) {
            // Only the x of the end point is noted, rounded to a whole number, which is enough to
            // tell where a touch was let go.
            heard->push_back(name + " at " + std::to_string(std::lround(touch->getLocation().x)));
        };
        addListener(listener);
        return true;
    }
};

struct Scripts : testing::Test {
    support::ScriptedApp app{{.startsGame = false}};
    RefPtr<Scene> scene = Scene::create();
    std::vector<std::string> heard;

    Scripts() {
        Director::getInstance()->replaceScene(scene);
        // Lets a frame or so pass, so that the new scene is on stage before a test uses it.
        app.play("wait 0.02");
    }

    // Without a parent the pad goes straight into the scene; with one, its area is relative to
    // that parent.
    Node* addPad(const std::string& name, Rect area, Node* parent = nullptr) {
        auto* pad = create<Pad>(name, area, &heard);
        (parent ? parent : scene.get())->addChild(pad);
        return pad;
    }
};

} // namespace

// The visible pads called ok have their centres at x 50 and 200 + 50 = 250. The later one is on
// top and so comes first, and ok[1] is the one below it. The hidden pad and the one at 700, beyond
// the 640 wide world, are not counted. In dialog/Pad the second part is a class name. The drag
// begins on the first pad, which keeps the touch until it ends at 600.
TEST_F(Scripts, TapsFindTheTopmostShownNodeAndGoThroughWhateverCoversIt) {
    addPad("ok", {0, 0, 100, 100});
    addPad("ok", {0, 0, 100, 100}, addPad("dialog", {200, 0, 200, 400}));
    addPad("ok", {500, 0, 100, 100})->setVisible(false);
    addPad("ok", {700, 0, 100, 100});
    EXPECT_EQ(app.play("tap ok\n tap ok[1]\n tap dialog/Pad\n tap 390 300\n drag 10 10 600 900\n release"), "");
    // The tap is still aimed at ok, but whatever lies on top at that point receives it, as with a
    // real finger.
    addPad("cover", {0, 0, 640, 1136});
    EXPECT_EQ(app.play("tap ok  # a comment"), "");
    EXPECT_THAT(heard, ElementsAre("ok at 250", "ok at 50", "ok at 250", "dialog at 390", "ok at 600", "cover at 250"));
}

TEST_F(Scripts, WaitOnGameTimeAndOnLoaderThreads) {
    const double start = Clock::wallSeconds();
    scene->scheduleOnce([&](float) { addPad("late", {}); }, 20, "late");
    EXPECT_EQ(app.play("expect late gone\n until late\n wait 1.5\n clock +1800"), "");
    // 20 seconds until the pad appears, 1.5 of waiting and 1800 from the clock command make
    // 1821.5. The wall clock follows game time, so the test does not really take that long.
    EXPECT_NEAR(Clock::wallSeconds() - start, 1821.5, 0.05);

    const auto slowWork = [] {
        FileUtils::getInstance()->writeFile(FileUtils::getInstance()->getWritablePath() + "a", "a");
    };
    TaskPool::getInstance()->enqueue(TaskPool::Kind::Pictures, slowWork, [&] { addPad("loaded", {}); });
    // The wait is far shorter than the work may take; it suffices because the script holds game
    // time for the loader threads.
    EXPECT_EQ(app.play("wait 0.02\n expect loaded"), "");
}

TEST_F(Scripts, TypeIntoEditBoxesAndPrintTheTree) {
    auto* box = EditBox::create({200, 40});
    box->setName("input");
    box->setPosition(300, 500);
    scene->addChild(box);
    // The # inside quotes does not start a comment. Backspace removes the b and leaves the space
    // before it, and enter ends the input, so the later text goes nowhere.
    EXPECT_EQ(app.play(R"(tap input
                          type "a #1 b"
                          key backspace
                          key enter
                          type ignored
                          expect input text "a #1 "
                          tree)"),
              "");
    EXPECT_THAT(app.output(), HasSubstr("\n  input: EditBox \"a #1 \" at 300 500, 200x40\n"));
}

TEST_F(Scripts, ReplaceAnswersOfTheJavaSide) {
    // Nothing after quit is run, so IsNetwork stays false even though the call below offers true
    // as its fallback.
    EXPECT_EQ(app.play("java IsNetwork false\n java getCountryCode DE\n quit\n java IsNetwork true"), "");
    EXPECT_FALSE(java::callStatic("org/utils/lib/NativeUtils", "IsNetwork", "()Z", true));
    EXPECT_EQ(java::callStatic<std::string>("common/platform", "getCountryCode", "()Ljava/lang/String;", ""), "DE");
}

TEST_F(Scripts, ShowASceneFileWithoutItsCodeInTheMiddleOfTheScreen) {
    support::AssetFolder folder;
    folder.write("Effect.nimbrel", tools::compileScene(R"(
        <scene><timeline name="rise"/>
          <Layer class="NotWrittenYet" fallback="">
            <Node name="spark" at.rise="0: 0 0; 1: 0 100"/> <LabelTTF name="caption" textKey="level"/>
          </Layer>
        </scene>)"));
    // 1.1 seconds outlast the one-second timeline, so spark has risen by 100 from the middle of
    // the screen: 1136 / 2 + 100 = 668. Given a point instead, the scene stands there and spark is
    // at its origin. The output of both scripts is gathered before it is compared.
    EXPECT_EQ(app.play("show Effect rise\n wait 1.1\n tree spark\n expect caption text Level"), "");
    EXPECT_EQ(app.play("show Effect 10 20\n tree spark"), "");
    EXPECT_EQ(app.output(), "spark: Node at 320 668\nspark: Node at 10 20\n");
    EXPECT_THAT(app.play("show Effect fall"), HasSubstr("no such timeline; it has: rise"));
}

TEST_F(Scripts, WhatDoesNotHoldIsReportedWithItsLine) {
    addPad("pad", {0, 0, 10, 10});
    const std::pair<const char*, const char*> cases[] = {
        {"tap pad\n\njump", "script:3: jump: unknown command; the commands are:\n  wait SECONDS"},
        {"tap pad\ndrag 1 2", "script:2: drag 1 2: the form is: drag X Y X Y"},
        {"type \"open", "a quote is not closed"},
        {"wait soon", "\"soon\" is not a number"},
        {"tap nothing", "no node nothing is shown"},
        {"until pad gone", "after 30 seconds, pad is shown"},
        {"expect pad text 12", "pad has no text"},
        {"expect pad text", "after the name comes"},
        {"release", "no finger is down"},
        {"shot a.png", "no surface"},
        {"show NoSuchFile", "cannot read the scene file"},
        {"level no-such-grid.txt", "no-such-grid.txt is missing or empty"},
        {"level 1", "the game has not been started"},
        {"save levels 1000", "the levels are numbered from 1 to"},
        {"play end", "no level is running"},
        {"java IsNetwork maybe", "neither true nor false"},
        {"java isOnline true", "no such method"},
        {"native nativeAdPromptCount", "it takes 1 arguments"},
        {"background\ntap pad", "the app is in the background"},
    };
    for (const auto& [script, reason] : cases)
        EXPECT_THAT(app.play(script), HasSubstr(reason));
    // Also holds for the malformed drag: a script is checked as a whole before its first command,
    // so the taps ahead of the error never happen.
    EXPECT_TRUE(heard.empty()) << "a script with an unknown command must not begin";
    Director::getInstance()->end();
    EXPECT_THAT(app.play("wait 1"), HasSubstr("the game has ended itself"));
}

TEST_F(Scripts, PhotographWhatIsOnStageTheRightWayUp) {
    // Provides the surface that shot reads from. At 320x568 one pixel stands for two world units.
    const desktop::Window surface(desktop::Window::Kind::OffScreen, {320, 568}, {});
    auto* corner = create<LayerColor>(Color4B{255, 0, 0, 255});
    corner->setContentSize({100, 100});
    scene->addChild(corner);
    // The folder "new" does not exist yet; taking the picture has to create it.
    const auto path = FileUtils::getInstance()->makeTemporaryFolder() + "/new/picture.png";
    ASSERT_EQ(app.play("wait 0.1\n shot " + path), "");

    Image picture;
    ASSERT_TRUE(picture.initWithFile(path));
    EXPECT_EQ(Size(picture.getWidth(), picture.getHeight()), Size(320, 568));
    // The red square covers 50x50 pixels at the bottom left, which in an image counted from the
    // top is rows 518 to 567. Column 55 lies just right of it. Row 45 is the mirror of 523 and
    // would be red if the picture were upside down.
    EXPECT_EQ(picture.at(45, 523), (Color4B{255, 0, 0, 255}));
    EXPECT_EQ(picture.at(55, 523), (Color4B{0, 0, 0, 255}));
    EXPECT_EQ(picture.at(45, 45), (Color4B{0, 0, 0, 255}));
}
