/*
 * Drives the script host from the side of the game: it opens scenes, calls functions, taps, sends
 * messages, lets frames pass and gives the answers that scripts wait for. The first tests follow
 * the ordinary paths, from layers and nested files to observers and callbacks. The next ones run
 * endless or multiplying scripts and check that limits stop them while other trees go on. The last
 * group removes a node, a layer, the whole scene or the trees during a wait and from inside a
 * running step. Many tests depend on the frame in which something happens, so the ticks between
 * the calls are part of what is tested.
 */
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "nimbrel/host/KivAd.h"
#include "nimbrel/schema/nimbrel_info.pb.h"
#include "nimbrel/script/agent/ExtraTurn.h"
#include "nimbrel/script/agent/KivBehaviacTree.h"
#include "nimbrel/script/host/BTManger.h"
#include "nimbrel/script/wait/EffectWaiters.h"
#include "nimbrel/script/wait/TimedActions.h"
#include "nimbrel/timeline/KIVAnimationManager.h"
#include "runtimes/tree/TreeRun.h"
#include "runtimes/tree/Workspace.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/nimbrel/ScriptedScene.h"
#include "tools/scene/SceneCompiler.h"

using namespace engine;
using namespace std::string_literals;
using namespace nimbrel;
using namespace support;
using namespace testing;
using kiv::ExtraTurn;

namespace {

class ScriptHost : public ScriptedScene {
protected:
    // Lets a script call back into the test: the word goes through a local variable because
    // notifyDevelopment takes the name of one, and the function in hook then runs in the middle of
    // that step. The closing semicolon allows further steps to be appended.
    const std::string callHook = "storageTemporaryVariablesString(h, hook); notifyDevelopment(#, h);";
};

// An unknown function starts nothing and gives an empty name. A known one gives the name of the
// tree and the number of the run, "main::1", and has already run its steps when the call returns,
// which is why the label can be read at once.
TEST_F(ScriptHost, TheGameSetsVariablesCallsAFunctionAndHearsAButton) {
    addTree("main", "setLabelTitle(#, label, getCoderString(等级)); is(getFunBoolVar(p)); see(getGlobalString(g))");
    addTree("click", "notifyDevelopmentWithParam(#, a, b)");
    open();
    layer->setCoderDataVar("等级", "12");
    JhTrovikLayer::setGlobalDataVar("g", "G");
    EXPECT_TRUE(layer->hasBehaviacWithFuncName("main"));
    EXPECT_FALSE(layer->hasBehaviacWithFuncName("inner"));
    EXPECT_EQ(layer->runBehaviacWhitFunName("inner"), "");
    EXPECT_EQ(layer->runBehaviacWhitFunName("main", {{"p", true}}, {}), "main::1");
    EXPECT_EQ(dynamic_cast<Label&>(*node("label")).getString(), "12");
    tap(node("button"));
    EXPECT_EQ(events, "yes; G; told AB");

    // A tree that has ended stays in the count until the next tick clears it away.
    EXPECT_EQ(host->getTreeCount(), 2);
    tick();
    EXPECT_EQ(host->getTreeCount(), 0);
}

// Covers a file without scripts and a name for which there is no file. Both give a layer that can
// be added, called and removed; the second has no child.
TEST_F(ScriptHost, ALayerWithoutScriptsOrWithoutAFileStillComesAndGoes) {
    addScene("Plain", "<Node/>");
    const LogCapture log;
    std::string calls;
    for (JhTrovikLayer* plain :
         {JhTrovikLayer::creatBatchTrovikLayer("Plain", {}), JhTrovikLayer::createTrovikLayer("Gone")}) {
        plain->setCoderDataVar("a", "b");
        EXPECT_EQ(plain->runBehaviacWhitFunName("main"), "");
        plain->registerOnEnter([&] { calls += format("in %d %d, ", plain->isRunning(), plain->getChildrenCount()); });
        plain->registerOnExit([&] { calls += format("out %d; ", plain->isRunning()); });
        stage->addChild(plain);
        plain->removeFromParent();
    }
    // The layer already counts as running when its enter callback is called and no longer does
    // when its exit callback is.
    EXPECT_EQ(calls, "in 1 1, out 0; in 1 0, out 0; ");
    EXPECT_THAT(log.lines(), Contains(HasSubstr("Gone")));
}

// The files lie in one another as Frame, Town, Street and Shop, and the button is in the
// innermost. Its own script by the plain key comes first; the scripts that name it by a path
// follow from the outermost file inwards, ending with "::buy" in the Shop itself.
TEST_F(ScriptHost, AClickIsHeardByItsOwnFileAndThenByEveryFileRoundIt) {
    addScene("Shop", R"(<scene> <script tree="own" on="btn" key="buy"/> <script tree="bare" on="btn" key="::buy"/>
        <Node> <ControlButton name="buy" scriptKey="buy" frame="a" size="40 40" at="50 50"/> </Node> </scene>)");
    addScene("Street", R"(<Node> <KIVFile scriptKey="shop" file="Shop"/> </Node>)");
    addScene("Town", R"(<scene> <script tree="far" on="btn" key="street::shop::buy"/>
        <Node> <KIVFile scriptKey="street" file="Street"/> </Node> </scene>)");
    addScene("Frame", R"(<scene> <script tree="root" on="btn" key="town::street::shop::buy"/>
        <KIVFile scriptKey="town" file="Town"/> </scene>)");
    // Each tree tells its own name and then waits, so that all four are still alive when the hosts
    // are looked at further down.
    for (const char* tree : {"own", "bare", "far", "root"})
        addTree(tree,
                format("storageTemporaryVariablesString(n, %s); notifyDevelopmentWait(#, n); getTreeState()", tree));
    open("Frame");
    tap(layer->findDescendant("buy"));
    EXPECT_EQ(events, "told own by sub waiting; told root waiting; told far by sub waiting; told bare by sub waiting");

    // The path of a sub-file leads to the node that directly holds its contents.
    EXPECT_EQ(node("town::street::shop"), layer->findDescendant("buy")->getParent());
    TrovikErrorInfo error;
    const TrovikKivManager* town = host->getTrovikKivManagerByPath("town", error);
    answer();
    tick();
    EXPECT_EQ(host->getTreeCount() + town->getTreeCount(), 0) << "both hosts of the one root are ticked";
}

// The same bytes are opened twice with nothing but the flag changed, so the difference in events
// and trees can come from the flag alone.
TEST_F(ScriptHost, AFileWhoseScriptsAreSwitchedOffStartsNoneOfThem) {
    addTree("ran", "see(ran)");
    NimbrelInfo::KivFile file;
    file.ParseFromString(tools::compileScene(R"(<scene> <script tree="ran" on="func" key="f"/>
        <script tree="Ran" on="msg" key="off"/> <Node/> </scene>)"));
    for (const bool on : {true, false}) {
        file.mutable_trovik()->set_istroviknode(on);
        addFile("Sub.nimbrel", file.SerializeAsString());
        open();
        subHost()->runBehaviacWhitFunName("f", {}, {});
        TrovikKivManager::messageSend("off", "");
        EXPECT_EQ(events, on ? "ran" : "");
        EXPECT_EQ(subHost()->getTreeCount(), on ? 1u : 0u);
    }
}

// The loop has so many passes that one step does not finish it. Setting the rotation back to 0 by
// hand then shows whether the tree still works: it does not while the screen is off the stage, and
// it does again after the return.
TEST_F(ScriptHost, AnOrdinaryScreenKeepsItsScriptsWhichRunOnlyOnStage) {
    folder.write("mail.xml", R"(<tree agent="kiv::KivBehaviacTree"> <loop times="750">
        <do call="setNodeRotation"> <v/> <v>star</v> <c call="stringToFloat"> <c call="getFunStringVar">
        <v>消息参数</v> </c> </c> </do> </loop> </tree>)");
    const RefPtr<Node> screen = KIVReader(library).readNodeGraphFromFile("Main");
    Node* star = screen->findDescendant("star");
    tick();
    // The screen has been read but stands on no stage, so this message is lost and not kept for
    // later; the star would otherwise turn to 10.
    TrovikKivManager::messageSend("k", "10");
    EXPECT_EQ(star->getRotation(), 0);

    stage->addChild(screen);
    TrovikKivManager::messageSend("k", "20");
    EXPECT_EQ(star->getRotation(), 20);
    star->setRotation(0);
    // The screen is taken off without cleanup, and its tree is expected to stand still and then go
    // on from where it was.
    stage->removeChild(screen, false);
    tick(3);
    EXPECT_EQ(star->getRotation(), 0);
    stage->addChild(screen);
    tick(2);
    EXPECT_EQ(star->getRotation(), 20);
}

TEST_F(ScriptHost, TheObserverAndTheDelegateHearEverythingInOrder) {
    // One object plays both parts, so that calls to the observer and to the delegate land in one
    // list and their order can be compared.
    struct Listener : nimbrel::ScriptObserver, NotifyDevelopmentDelegate {
        using Text = const std::string&;
        void onTreeStart(Text name) override { heard.push_back("start " + name); }
        void onTreeEnd(Text name, behaviac::EBTStatus status, const StringParameters&) override {
            heard.push_back(format("end %s %d", name.c_str(), status));
        }
        void onStepStart(Text name, Text block) override { heard.push_back("step " + name + " " + block); }
        void onError(Text report) override { heard.push_back(report); }
        void onNotifyDevelopment(TrovikKivManager*, NotifyDevelopmentWaiter*, Text, Text, bool, Node*) override {}
        void onNotifyUpdateSubTrovikVariables(const UpdateSubTrovikVarsNotifyData& data) override {
            heard.push_back(data.manager->getTrovikId() + data.subManager->getTrovikId() + data.displayName);
        }
        std::vector<std::string> heard;
    } listener;
    addTree("main", "updateSubTrovikVariables(b1, sub, C); getTreeState()");
    open();
    host->setTrovikId("A");
    subHost()->setTrovikId("B");
    host->setScriptObserver(&listener);
    // The first round has a delegate, the second has none. The cast gives both entries the same
    // type, which the list in braces needs.
    for (Listener* delegate : {&listener, static_cast<Listener*>(nullptr)}) {
        host->setNotifyDevelopmentDelegate4AllChildren(delegate);
        layer->runBehaviacWhitFunName("main");
    }
    // With a delegate the step ends in the line "ABC", made of the two ids and the display name.
    // Without one the same step gives an error report that names the block and the run, and the
    // tree goes on to its next step. A call without a block id, such as getTreeState, starts a
    // step with an empty one.
    EXPECT_THAT(listener.heard,
                ElementsAre("start main::1", "step main::1 b1", "ABC", "step main::1 ", "end main::1 2",
                            "start main::2", "step main::2 b1",
                            R"({"blockId":"b1","errorDes":"没有找到更新子trovik的所有程序变量的代理:displayNameC",)"
                            R"("errorType":1,"treeName":"main::2"})",
                            "step main::2 ", "end main::2 2"));
}

TEST_F(ScriptHost, ANodeWithoutAParentHasNoWorldAndCannotFly) {
    addTree("main", "num(nodeGetGlobalPosX(star)); nodeSetAnimAction(#, star, Fly, one, one, two, two)");
    open();
    // This reference keeps the star alive without its parent, so the host still finds it by its
    // key and the parent is what the reports miss.
    const RefPtr<Node> star = node("star");
    star->removeFromParent();
    layer->runBehaviacWhitFunName("main");
    EXPECT_EQ(events, "!2 没有找到父节点无法转化为世界坐标; 0.0; #!2 播放动画文件的节点，没有父节点，所以他不能播放");
}

// The title is written with its placeholders in reverse, and "#!1" takes the first of the four
// texts, so the label must read "d c b a".
TEST_F(ScriptHost, TheGameReachesIntoASubFileByItsPath) {
    open();
    TrovikErrorInfo error;
    auto& label = dynamic_cast<Label&>(*host->getSubkivNodeByKey("sub", "label", error));
    host->setSubkivLabelTitle("sub", "label", "#!4 #!3 #!2 #!1", error);
    host->updateSubkivPlaceHolder("sub", "label", "a", "b", "c", "d", error);
    host->subkivProgressBar("sub", "bar", 40, error);
    host->playSubkivTimeLine("sub", "1", error);
    EXPECT_EQ(label.getString(), "d c b a");
    EXPECT_EQ(subHost()->getProgressByKey("bar", error)->getPercentage(), 40);
    EXPECT_STREQ(subHost()->getKIVAnimationManager()->getRunningSequenceName(), "long");
    EXPECT_EQ(Vec2(host->getSubkivNodeGlobalPostionX("sub", "star", error),
                   host->getSubkivNodeGlobalPostionY("sub", "star", error)),
              subHost()->getNodeByKey("star", error)->getWorldPosition());
    // One error object has served all the calls so far, so a failure in any of the setters above
    // would show here.
    EXPECT_EQ(error.errorDes, "");

    host->setSubkivSpriteImage("sub", "star", "gone.png", error);
    EXPECT_EQ(error.errorDes, "[gone.png] 没有找到这个纹理");
    host->setSubkivSpritePlist("sub", "star", "gone.plist", "f", error);
    EXPECT_EQ(error.errorDes, "[gone.plist] [f] 没有找到这个纹理");
    host->stopSubkivTimeLine("p", error);
    EXPECT_EQ(error.errorDes, "找不到这个路径[p]对应的kiv文件");
}

// The two forms of each effect side by side: the first binds the effect to a tree that waits for
// it, the second starts a tree by name when the effect ends.
TEST_F(ScriptHost, TheGameMakesATreeWaitForACountOrABarOrStartsOneAtTheirEnd) {
    using Count = LBNumberIncreaseTrovikManager;
    using Fill = ProgressFromToTrovikManager;
    addTree("waiting", "getTreeState(); see(woken)");
    addTree("back", "see(back)");
    open();
    auto* bar = dynamic_cast<ProgressTimer*>(node("bar"));
    const auto counter = host->createBehaviacTree("waiting", {}), filler = host->createBehaviacTree("waiting", {});
    // The effect is bound before the tree runs, since the first step of the tree asks for the
    // state of the wait. The label counts to 10.99 and shows 10, as the fraction is cut.
    Count::LBNumberIncreaseSync(*counter, node("label"), 0.1f, 0.9f, 10.99f);
    Fill::ProgressFromToSync(*filler, bar, 0.2f, 0, 30);
    counter->runBehaviacTree();
    filler->runBehaviacTree();
    runFor(0.5f);
    EXPECT_EQ(std::pair(dynamic_cast<Label&>(*node("label")).getString(), bar->getPercentage()),
              std::pair(std::string("10"), 30.0f));

    Count::LBNumberIncreaseAsynWithCallback(*host, node("label"), 0.1f, 0, 5, "back");
    Fill::ProgressFromToAsynWithCallback(*host, bar, 0.2f, 0, 60, "back");
    runFor(0.5f);
    EXPECT_EQ(std::pair(dynamic_cast<Label&>(*node("label")).getString(), bar->getPercentage()),
              std::pair(std::string("5"), 60.0f));
    // The second pair starts at 0.5 s, so effects of 0.1 and 0.2 s call back at 0.6 and 0.7.
    EXPECT_EQ(events, "woken@0.1; woken@0.2; back@0.6; back@0.7");
}

// The answer wakes the tree, which then has itself removed by the hook in the middle of its
// sequence. The step after the hook must not run, although the sequence was being worked through
// at that moment.
TEST_F(ScriptHost, ATreeThatIsRemovedInsideItsOwnStepGoesNoFurther) {
    hook = [&] { host->removeBehaviacTree("main::1"); };
    run("showRewardVideoAds(#, p); getTreeState(); see(on);" + callHook + "see(removed)");
    tick();
    events.clear();
    answer();
    EXPECT_THAT(events, AllOf(StartsWith("on"), Not(HasSubstr("removed"))));
    EXPECT_EQ(host->getTreeCount(), 0);
}

TEST_F(ScriptHost, StoppingAllTreesStopsTheTimelinesOfEveryFile) {
    run("playTimeLine(#, 1); playSubkivTimeLine(#, sub, 1)");
    EXPECT_EQ(host->getAnimIndex(), 2) << "each run takes a tag of its own file";
    host->stopAllBehaviacTree();
    for (const TrovikKivManager* file : {host.get(), subHost()})
        EXPECT_EQ(file->getKIVAnimationManager()->getRunningSequenceName(), nullptr);
    // The numbers of the runs go on after a stop and are not used twice.
    EXPECT_EQ(layer->runBehaviacWhitFunName("main"), "main::2") << "though the first had ended in this frame";
}

// The hook notes how many waiters the host has when the callback tree takes its first step. It
// must be 0 by then, so that the new tree finds the host in order and may start an effect of its
// own.
TEST_F(ScriptHost, ACallbackTreeStartsAfterItsWaiterHasLeftTheHost) {
    hook = [&] { note(std::to_string(host->getAsyncWaiterCount())); };
    addTree("back", callHook + "see(back)");
    run("playScaleAnimWithCallBack(#, star, soon, two, back)");
    runFor(0.5f);
    EXPECT_THAT(events, EndsWith("0@0.2; back@0.2"));
}

// The tree counts its passes in a variable, and one update lets it make about kMostPasses of them.
// Of the two updates by name the first matches no tree, so the count may grow by one portion and
// not by two.
TEST_F(ScriptHost, AParkedTreeCanBeTickedByName) {
    folder.write("Trovik_BT/poll.xml", R"(<tree agent="kiv::KivBehaviacTree"> <all> <do call="getTreeState"/>
        <loop times="-1"> <loop times="100"> <do call="addCustomDataVar"> <v/> <v>passes</v> <v>1</v> </do> </loop>
        </loop> </all> </tree>)");
    open();
    const std::string name = host->runBehaviacTree("poll");
    tick();
    TrovikErrorInfo error;
    const float before = host->getCustomFloat("passes", error);
    host->updateTreeWithName("", "", "other::1");
    host->updateTreeWithName("", "", name);
    EXPECT_NEAR(host->getCustomFloat("passes", error) - before, behaviac::TreeRun::kMostPasses, 5);
}

TEST_F(ScriptHost, ThePlainAgentHasListsToo) {
    open();
    // Each run adds one more x and asks for a length of 1. The first run succeeds; the list keeps
    // its entry, so the second finds a length of 2 and fails.
    folder.write("plain.xml", R"(<tree agent="behaviac::Agent"> <sequence>
        <do call="VectorAdd"> <v>l</v> <v>x</v> </do> <do call="VectorContains"> <v>l</v> <v>x</v> </do>
        <check op="eq"> <c call="VectorLength"> <v>l</v> </c> <v>1</v> </check> </sequence> </tree>)");
    const auto agent = behaviac::Agent::Create(behaviac::Agent::kTypeName);
    agent->btsetcurrent("plain");
    EXPECT_EQ(agent->btexec(), behaviac::BT_SUCCESS);
    EXPECT_EQ(agent->btexec(), behaviac::BT_FAILURE);
}

TEST_F(ScriptHost, AFaultyTreeIsLoggedOnceAndTheOthersRun) {
    // The text breaks off in its third line, which is the line that the log has to name.
    folder.write("Trovik_BT/click.xml", "<tree agent='kiv::KivBehaviacTree'>\n<sequence>\n<do ca");
    const LogCapture log;
    run("see(ran)");
    tap(node("button"));
    tap(node("button"));
    TrovikKivManager::messageSend("k", "");
    EXPECT_EQ(events, "ran");
    // Two taps ask for the faulty tree twice, but it is logged once.
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("Trovik_BT/click.xml:3: "), HasSubstr("Trovik_BT/mail.xml:1: ")));
}

// The faulty file lies in a second folder under the same name. It is tried first, as the logged
// line shows, and the tree from the first folder then runs in its place.
TEST_F(ScriptHost, ATreeThatAPatchSpoilsIsThePackagedOne) {
    addTree("main", "see(packaged)");
    const AssetFolder patch;
    patch.write("Trovik_BT/main.xml", "<tree agent='kiv::KivBehaviacTree'>\n<sequence>\n<do ca");
    const LogCapture log;
    open();
    layer->runBehaviacWhitFunName("main");
    EXPECT_EQ(events, "packaged");
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("Trovik_BT/main.xml:3: ")));
}

// The slash is dropped when a file is opened, while the question whether it exists takes the path
// as it is. Closing takes the file over, hence the move.
TEST_F(ScriptHost, OnlyOpeningATreeFileDropsTheLeadingSlash) {
    folder.write("t.xml", "12345");
    behaviac::BehaviacFileManager files;
    auto file = files.FileOpen("/t.xml");
    EXPECT_EQ(file->GetSize(), 5u);
    files.FileClose(std::move(file));
    EXPECT_EQ(files.FileGetSize("t.xml"), 5);
    EXPECT_TRUE(files.FileExists("t.xml"));
    EXPECT_FALSE(files.FileExists("/t.xml"));
}

TEST_F(ScriptHost, TheTreesClockFollowsTheFramesFromTheStartOfTheGame) {
    // Starts the count of frames and seconds from zero. Half a second then makes 30 frames, at 60
    // a second.
    BTManger::getInstance()->startGame();
    runFor(0.5f);
    EXPECT_EQ(behaviac::Workspace::GetInstance()->GetFrameSinceStartup(), 30);
    EXPECT_NEAR(behaviac::Workspace::GetInstance()->GetTimeSinceStartup(), 0.5, 0.02);
}

// The script asks twice before it waits, so the second question replaces the first. The answer to
// the first must do nothing, and the answer to the second must not serve the third question when
// it is given again.
TEST_F(ScriptHost, AnAnswerCountsOnceAndOnlyForTheWaitThatAskedForIt) {
    for (const std::string ask : {"notifyDevelopmentWait(#, a);", "showInterstitialAds(#, p);"}) {
        run(ask + ask + "getTreeState(); see(second);" + ask + "getTreeState(); see(third)");
        // An ad that is replaced is cancelled before the next one is shown. A plain question to
        // the game has nothing to cancel.
        EXPECT_EQ(events.find("ad cancelled; ad p") != std::string::npos, ask.starts_with("show"));
        events.clear();
        answers[0]();
        runFor(1);
        EXPECT_EQ(events, "");
        answers[1]();
        // No tick lies between the answer and this check, so the tree has gone on within the call
        // that answered.
        EXPECT_THAT(events, StartsWith("second")) << "inside the answer";
        answers[1]();
        runFor(1);
        EXPECT_THAT(events, Not(HasSubstr("third")));
    }
}

TEST_F(ScriptHost, AVideosFirstAnswerStandsAndIsSeenAtTheNextTick) {
    struct Fickle : kivprotocol::KivAdImpl {
        using Callback = const kivprotocol::AdCallback&;
        void showVideo(const std::string&, Callback onRewarded, Callback onNotRewarded) override {
            // Gives both answers in one go, the refusal first. The capture copies the two
            // callbacks, because the references may be dead by the time the answer is given.
            answer = [=] { onNotRewarded(), onRewarded(); };
        }
        std::function<void()> answer;
    };
    const auto ads = std::make_shared<Fickle>();
    kivprotocol::KivAd::getInstance()->setKivAdImpl(ads);
    run("showRewardVideoAds(#, p); getRewardVideoAdsState(x); is($videoIsSuccess)");
    tick();
    ads->answer();
    // Unlike the answers to other waits, the result of a video is not acted on inside the answer
    // but at the next tick.
    EXPECT_EQ(events, "");
    tick();
    EXPECT_EQ(events, "no@0.0");
}

// Each pass ends at once and the loop starts the next. If each were started from inside the one
// before, a hundred thousand of them would lie on the stack, so they have to be spread over
// frames; the empty events after the first run show that they are.
TEST_F(ScriptHost, AHundredThousandInstantPassesTakeFramesButNoStack) {
    folder.write("pass.xml", R"(<tree agent="kiv::KivBehaviacTree"> <sequence>
        <check op="eq"> <c call="getLoopTimes"/> <v>100000</v> </check> <do call="onLoopEnd"/> </sequence> </tree>)");
    run("startLoop(pass); is(getLoopState(x))");
    EXPECT_EQ(events, "");
    EXPECT_TRUE(runUntil([&] { return events.starts_with("yes"); }));
}

// The tree sends the very message that starts it. Each copy ends after its two steps, so there is
// no growing number to refuse and nothing is logged; the chain advances by about kDeepest starts
// in an update and the rest is put off.
TEST_F(ScriptHost, ATreeThatStartsItselfGoesOnAtEachUpdate) {
    addTree("mail", "addCustomDataVar(#, starts, 1); messageSend(#, k, a)");
    const LogCapture log;
    run("setCustomDataVar(#, starts, 0); messageSend(#, k, a); see(on)");
    EXPECT_EQ(events, "on");
    TrovikErrorInfo error;
    tick(); // The first update may only take in what was put off outside of one.
    for (int update = 0; update < 20; ++update) {
        const float before = host->getCustomFloat("starts", error);
        tick();
        EXPECT_NEAR(host->getCustomFloat("starts", error) - before, ExtraTurn::kDeepest, 2);
    }
    EXPECT_THAT(log.lines(), IsEmpty());
}

// The endless tree is started first and uses up its passes in each update. The other needs 100
// passes more than one update allows, so it must get its own share in two updates to be done.
TEST_F(ScriptHost, AnEndlessLoopHoldsUpNoOtherTree) {
    const std::string loops = R"(<tree agent="kiv::KivBehaviacTree"> <sequence>
        <loop times="%d"> <do call="storageTemporaryVariableBool"> <v>true</v> </do> </loop>
        <do call="setCustomDataVar"> <v/> <v>done</v> <v>yes</v> </do> </sequence> </tree>)";
    folder.write("endless.xml", format(loops.c_str(), -1));
    folder.write("long.xml", format(loops.c_str(), behaviac::TreeRun::kMostPasses + 100));
    open();
    host->runBehaviacTree("endless");
    host->runBehaviacTree("long");
    tick(2);
    TrovikErrorInfo error;
    EXPECT_EQ(host->getCustomString("done", error), "yes");
}

// The text starts with 2 bytes and doubles in each pass, so the 14th pass would make 32768. The
// report comes once, although the loop has 26 passes left.
TEST_F(ScriptHost, ATextThatIsLinkedWithItselfGrowsOnlySoFar) {
    folder.write("Trovik_BT/main.xml", R"(<tree agent="kiv::KivBehaviacTree"> <sequence>
        <do call="storageTemporaryVariablesString"> <v>s</v> <v>ab</v> </do>
        <loop times="40"> <do call="storageTemporaryVariablesString"> <v>s</v>
        <c call="stringLink"> <v>s</v> <v>s</v> </c> </do> </loop> </sequence> </tree>)");
    open();
    layer->runBehaviacWhitFunName("main");
    EXPECT_EQ(events, "!1 a text of 32768 bytes is too long");
}

// Each call stores a text of 16,000 bytes, which is allowed by itself; it is their sum that has to
// be stopped.
TEST_F(ScriptHost, EndlessLoopsKeepOnlySoMuch) {
    const std::string text = "<v>" + std::string(16'000, 'a') + "</v>";
    // Reads the counter n, which grows in each pass, so each text goes under a name of its own.
    // Under a fixed name it would overwrite the last one and the sum would not grow.
    const std::string newName = "<c call='getCustomString'> <v>n</v> </c>";
    for (const auto& [call, values] : {std::pair("VectorAdd", "<v>list</v>" + text),
                                       {"globalListVarAdd", "<v/> <v>list</v>" + text},
                                       {"setCustomDataVar", "<v/>" + newName + text},
                                       {"storageTemporaryVariablesString", newName + text},
                                       {"addFunLocalStringToMap", newName + text}}) {
        folder.write("Trovik_BT/main.xml", format(R"(<tree agent="kiv::KivBehaviacTree"> <loop times="-1"> <sequence>
            <do call="addCustomDataVar"> <v/> <v>n</v> <v>1</v> </do> <do call="%s"> %s </do> </sequence> </loop>
            </tree>)",
                                                  call, values.c_str()));
        // The file main.xml has just been written anew under the same name, so what the workspace
        // has loaded before is dropped.
        behaviac::Workspace::GetInstance()->Cleanup();
        open();
        layer->runBehaviacWhitFunName("main");
        EXPECT_TRUE(runUntil([&] { return events.find("keep too much") != events.npos; }, 1)) << call;
        EXPECT_TRUE(behaviac::KeptText::areTooMany());
        EXPECT_EQ(layer->runBehaviacWhitFunName("main"), "main::2") << "others start all the same";
        // Opening a new scene ends the old one with its variables, and what they held must no
        // longer count.
        open();
        EXPECT_FALSE(behaviac::KeptText::areTooMany()) << "what ends lets go of its own";
    }
}

// The caller gathers 900 arguments of 16,000 bytes, about 14 MB, and each tree that it calls is
// given them. The called trees wait at first, so their copies would be held at the same time; most
// of the 30 calls have to be refused.
TEST_F(ScriptHost, TreesThatCallOthersCopyTheirArgumentsOnlySoOften) {
    folder.write("Trovik_BT/main.xml", R"(<tree agent="kiv::KivBehaviacTree"> <sequence> <loop times="900"> <sequence>
        <do call="addCustomDataVar"> <v/> <v>n</v> <v>1</v> </do> <do call="addFunLocalStringToMap">
        <c call="getCustomString"> <v>n</v> </c> <v>)" +
                                           std::string(16'000, 'a') + R"(</v> </do> </sequence> </loop>
        <loop times="30"> <do call="customFunc"> <v/> <v>stay</v> </do> </loop> </sequence> </tree>)");
    addTree("stay", "playScaleAnimWait(#, star, zero, two); getScaleAnimState(star)");
    open();
    const LogCapture log;
    layer->runBehaviacWhitFunName("main");
    runFor(1);
    EXPECT_LT(host->getTreeCount(), 10);
    EXPECT_THAT(log.lines(), Contains(HasSubstr("stay is not started")));
}

// The turns last 100 s, so none ends while the loop goes on starting more.
TEST_F(ScriptHost, AnEndlessLoopStartsOnlySoManyEffectsOnANode) {
    folder.write("Trovik_BT/main.xml", R"(<tree agent="kiv::KivBehaviacTree"> <sequence>
        <do call="storageTemporaryVariables"> <v>t</v> <v>100</v> </do>
        <loop times="-1"> <do call="playRotationAnimWithCallBack"> <v/> <v>star</v> <v>t</v> <v>t</v> <v>none</v> </do>
        </loop> </sequence> </tree>)");
    open();
    layer->runBehaviacWhitFunName("main");
    EXPECT_TRUE(runUntil([&] { return events.find("too many effects") != events.npos; }, 1));
}

// Each round stops the action of the one before, whose waiter can then no longer be called. Of
// 1500 waiters the host keeps 1000, and the one that calls back at the end is the last.
TEST_F(ScriptHost, WhatWaitsForStoppedEffectsGivesWayToLaterCallbacks) {
    addTree("back", "see(back)");
    open();
    for (int i = 0; i < 1500; ++i) {
        node("star")->stopAllActions();
        NodeScaleToTrovikManager::NodeScaleToWithCallback(*host, node("star"), 0.2f, 1, "back");
    }
    EXPECT_EQ(host->getAsyncWaiterCount(), 1000);
    runFor(0.5f);
    EXPECT_EQ(events, "back@0.2");
}

// The waiter of the flight has lost its action and is pushed out by a thousand later ones. Letting
// go of it must not stop whatever runs on the star by then, which here is a delay that has nothing
// to do with the flight.
TEST_F(ScriptHost, AFlightThatGivesWayToLaterCallbacksLeavesItsNodeAlone) {
    addTree("back", "see(back)");
    open();
    TrovikErrorInfo error;
    makeRef<NodeAnimAsyncWaiter>(node("star"), TrovikKivManager::Flight{"Fly", {}, {9, 9}})
        ->runFor({*host, "back"}, error);
    node("star")->stopAllActions();
    node("star")->runAction(act::delay(1));
    for (int i = 0; i < 1000; ++i)
        NodeScaleToTrovikManager::NodeScaleToWithCallback(*host, node("label"), 0.2f, 1, "back");
    EXPECT_EQ(node("star")->getNumberOfRunningActions(), 1);
}

TEST_F(ScriptHost, TreesThatWerePutOffStartInTheirOrder) {
    addTree("late", "see(getFunStringVar(n))");
    open();
    // Uses up the turns that this frame has to give, so that the trees below are put off and not
    // started at once.
    while (ExtraTurn().isGranted()) {
    }
    std::string expected;
    // Eleven, because the run numbered 10 would come before the one numbered 2 if the trees were
    // sorted by their names.
    for (int i = 1; i <= 11; ++i) {
        host->runBehaviacTree("late", {.strings = {{"n", std::to_string(i)}}});
        expected += format("%d@0.0; ", i);
    }
    EXPECT_EQ(events, "");
    tick(2);
    EXPECT_EQ(events + "; ", expected);
}

// The hook runs inside the mail tree of the first screen, while the message is still on its way to
// the second. Removing the second at that point must not disturb the delivery; the reference keeps
// the node itself alive.
TEST_F(ScriptHost, TwoScreensHearOneMessageAndTheFirstMayCloseTheSecond) {
    addTree("mail", "setNodeRotation(#, star, stringToFloat(getFunStringVar(消息参数)));" + callHook);
    open();
    const RefPtr<Node> second = KIVReader(library).readNodeGraphFromFile("Main");
    layer->getParent()->addChild(second);
    const auto rotations = [&] {
        return std::pair(node("star")->getRotation(), second->findDescendant("star")->getRotation());
    };
    hook = [] {};
    TrovikKivManager::messageSend("k", "10");
    EXPECT_EQ(rotations(), std::pair(10.0f, 10.0f));
    hook = [&] { second->removeFromParent(); };
    TrovikKivManager::messageSend("k", "20");
    EXPECT_EQ(node("star")->getRotation(), 20);
}

// Each tree starts two more, so the number doubles with each generation and would pass 2000 within
// a few frames. The refusal has to be logged once and not for each tree.
TEST_F(ScriptHost, TreesThatMultiplyFillTheSceneOnlySoFar) {
    addTree("mail", "messageSend(#, k, a); messageSend(#, k, a)");
    addTree("self", "customFunc(#, self); customFunc(#, self); getTreeState()");
    for (const std::string& script : {"messageSend(#, k, a)"s, "customFunc(#, self); getTreeState()"s}) {
        const LogCapture log;
        run(script);
        tick(14);
        EXPECT_LT(host->getTreeCount(), 2000);
        EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("is not started")));
    }

    // Those that effects call back multiply no further than the effects on their node.
    const std::string callBack = "playScaleAnimWithCallBack(#, star, zero, two, back)";
    addTree("back", callBack + ";" + callBack);
    run(callBack + ";" + callBack);
    tick(14);
    EXPECT_LT(host->getTreeCount(), 2000);
    EXPECT_THAT(events, HasSubstr("too many effects"));
}

// Each link waits for an answer, goes on while the ghost is hidden, starts the next link and waits
// for that. Answering three times kDeepest makes a chain that is too long to be unwound in one go.
TEST_F(ScriptHost, ALongChainOfWaitingCallersEndsOverSeveralFrames) {
    addTree("link",
            "notifyDevelopmentWait(#, a); getTreeState(); isHiddenNode(ghost); customFunc(#, link); getTreeState()");
    run("customFunc(#, link); getTreeState(); see(unwound)");
    for (int link = 0; link < 3 * ExtraTurn::kDeepest; ++link)
        answers.back()();
    // With the ghost shown the newest link stops at its question and ends without starting
    // another, and its end wakes the callers one after the other.
    node("ghost")->setVisible(true);
    events.clear();
    answers.back()();
    EXPECT_EQ(events, "");
    EXPECT_TRUE(runUntil([&] { return events.starts_with("unwound"); }, 1));
}

/// Every kind of waiter meets every way of taking its ground away.
class Deaths : public ScriptHost {
protected:
    struct Wait {
        std::string script;
        // True where the effect runs on the star itself: when the star goes, the effect goes with
        // it, and what follows the wait must not come.
        bool needsNode = false;
    };
    // TheLayer and TheScene also end the host. TheNode and AllTrees leave it in place.
    enum Removal { TheNode, TheLayer, TheScene, AllTrees };

    /// What follows a wait is the tree "after", or the same steps after a state query.
    const std::string after =
        "see(after);" + callHook +
        "showNode(#, star); showSelf(#); playTimeLineWait(#, 0); playScaleAnim(#, star, soon, two);"
        "customFunc(#, slow); getTreeState(); see(survived)";
    // Begins with the semicolon, so the first one in a script marks the end of the call that
    // waits. A later test cuts there, and also tells the waits with a state query from those with
    // a callback by this ending.
    const std::string thenGoOn = "; getTreeState();" + after;
    const std::vector<Wait> waits = {
        {"playRotationAnimWait(#, star, soon, ten)" + thenGoOn, true},
        {"playScaleAnimWithCallBack(#, star, soon, ten, after)", true},
        {"nodeSetAnimWaitAction(#, star, Fly, one, one, two, two)" + thenGoOn, true},
        {"nodeSetAnimActionWithCallBack(#, star, Fly, after, one, one, two, two)", true},
        {"playSubkivTimeLineWait(#, sub, 0)" + thenGoOn},
        {"playTimeLineWithCallBack(#, 0, after)"},
        {"kivCustomFunc(#, sub, slow)" + thenGoOn},
        {"startLoop(once)" + thenGoOn},
        {"notifyDevelopmentWithParamAndNodeWait(#, a, b, star)" + thenGoOn},
        {"showInterstitialAds(#, p)" + thenGoOn},
        {"showRewardVideoAds(#, p); getRewardVideoAdsState(x);" + after},
    };

    // The helper trees work on the ghost and not on the star, so removing the star does not end
    // their waits.
    Deaths() {
        addTree("after", after);
        addTree("slow", "playScaleAnimWait(#, ghost, soon, two); getTreeState()");
        addTree("once", "playScaleAnimWait(#, ghost, soon, two); getTreeState(); onLoopEnd(); onLoopEnd()");
    }

    void remove(Removal removal) {
        switch (removal) {
        case TheNode: return node("star")->removeFromParent();
        case TheLayer: return layer->removeFromParent();
        case TheScene: return Director::getInstance()->replaceScene(Scene::create());
        case AllTrees: return host->stopAllBehaviacTree();
        }
    }

    // Leaves time for the effects and gives the answers more than once, because a late or repeated
    // answer to something that is gone must do no harm either.
    void playOut(Removal removal) {
        runFor(0.1f);
        answer();
        answer();
        runFor(0.6f);
        answer();
        // The host must be gone exactly when its layer or its scene is. One that lived on would
        // mean that some waiter or tree still holds it.
        EXPECT_EQ(!host, removal == TheLayer || removal == TheScene);
    }

    bool saw(const char* event) const { return events.find(event) != std::string::npos; }
};

// The hook does nothing here, as the removal comes from outside, two ticks into the wait. What
// follows the wait may come in one case alone: the star is gone and the wait did not need it.
TEST_F(Deaths, WhileAWaiterWaits) {
    hook = [] {};
    for (const Wait& wait : waits) {
        for (const Removal removal : {TheNode, TheLayer, TheScene}) {
            SCOPED_TRACE(format("%d: %s", removal, wait.script.c_str()));
            run(wait.script);
            tick(2);
            remove(removal);
            playOut(removal);
            EXPECT_EQ(saw("after"), removal == TheNode && !wait.needsNode);
            // An ad that is still open is cancelled when its layer goes.
            EXPECT_EQ(saw("ad cancelled"), removal != TheNode && wait.script.starts_with("show"));
        }
    }
}

// The removal happens inside the step that follows the wait, while the waiter, the host and the
// tree are still on the call stack. Losing the star lets the tree run to its end; the other
// removals end it at that step.
TEST_F(Deaths, FromInsideTheEndOfAWait) {
    for (const Wait& wait : waits) {
        for (const Removal removal : {TheNode, TheLayer, TheScene, AllTrees}) {
            SCOPED_TRACE(format("%d: %s", removal, wait.script.c_str()));
            hook = [&] { remove(removal); };
            run(wait.script);
            playOut(removal);
            EXPECT_TRUE(saw("after"));
            EXPECT_EQ(saw("survived"), removal == TheNode);
        }
    }
}

// The same removals from inside a tap, a message and a call by the game, where the code that
// started the tree must also survive the return.
TEST_F(Deaths, FromInsideATrigger) {
    const std::function<void()> triggers[] = {[&] { tap(node("button")); },
                                              [&] { TrovikKivManager::messageSend("k", ""); },
                                              [&] { layer->runBehaviacWhitFunName("main"); }};
    for (const char* tree : {"click", "mail", "main"})
        addTree(tree, after);
    for (const auto& trigger : triggers) {
        for (const Removal removal : {TheNode, TheLayer, TheScene, AllTrees}) {
            hook = [&] { remove(removal); };
            open();
            trigger();
            playOut(removal);
            EXPECT_TRUE(saw("after"));
            EXPECT_EQ(saw("survived"), removal == TheNode);
        }
    }
}

// The first call of each script is followed by another wait, of 1 s on the bar. The new wait takes
// the place of the old one, whose end or answer within that second must not wake the tree.
TEST_F(Deaths, AReplacedWaitDoesNotEndTheNextAndOnlyAFlightIsStopped) {
    for (const Wait& wait : waits) {
        if (!wait.script.ends_with(thenGoOn))
            continue;
        SCOPED_TRACE(wait.script);
        run(wait.script.substr(0, wait.script.find(';')) + "; playScaleAnimWait(#, bar, one, two); is(getTreeState())");
        // The turn goes on although nothing waits for it any more, which makes one action on the
        // star. The flight is stopped and the other calls run nothing on it, which makes none.
        EXPECT_EQ(node("star")->getNumberOfRunningActions(), wait.script.starts_with("playRotation"));
        answer();
        runFor(1.1f);
        EXPECT_THAT(events, EndsWith("yes@1.0"));
    }
}

// The sub-file is removed before the script runs, so the call into it starts nothing, and the
// query after it answers no at once and does not wait.
TEST_F(Deaths, ACallIntoASubFileThatHasGoneFails) {
    addTree("main", "kivCustomFunc(#, sub, slow); is(getSubKivTreeState(x)); showKivNode(#, sub, star)");
    open();
    node("sub")->removeFromParent();
    layer->runBehaviacWhitFunName("main");
    EXPECT_EQ(events, "no; #!2 没找到【】中的【star】节点");
}

// The tree that starts the loop has no wait and ends straight away, while the body is still in its
// first pass. That pass is played to its end, but it reads a count of 0 where a live loop would
// give 1, and no second pass follows.
TEST_F(Deaths, ALoopEndsWithTheTreeThatStartedIt) {
    addTree("body", "playScaleAnimWait(#, star, soon, two); getTreeState(); num(getLoopTimes()); onLoopEnd()");
    run("startLoop(body)");
    runFor(1);
    EXPECT_EQ(events, "0.0@0.2");
    EXPECT_EQ(host->getTreeCount(), 0);
}

} // namespace
