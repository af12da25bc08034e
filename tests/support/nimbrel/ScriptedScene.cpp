/*
 * Turns a test's short script into tree XML, runs it in a hosted scene and gathers what happens
 * into one string of events. Shorthand parses the script, and addTree() writes the result into the
 * asset folder; run() then opens a scene and calls the tree in it. What the script asks of ads,
 * audio or game arrives at Media or hear(), which note it and queue the callbacks for answer().
 * Values come back inside block ids, which onStepStart() picks out.
 */
#include "tests/support/nimbrel/ScriptedScene.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Strings.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "nimbrel/host/KivAd.h"
#include "nimbrel/host/KivAudio.h"
#include "nimbrel/script/agent/trovikBtLoader.h"
#include "runtimes/tree/Workspace.h"
#include "tests/support/runtimes/SkeletonFiles.h"

using namespace engine;
using kivprotocol::AdCallback;

namespace support {
namespace {

// onStepStart() notes only block ids that begin with this and cuts it off, so "seen:5" is noted as
// "5".
constexpr std::string_view kSeen = "seen:";

// The outer Node stays open here: both scenes close it themselves, so that "Main" can add its
// KIVFile inside. The keys are thus the same in "Main" and in the embedded "Sub".
constexpr const char* kNodes = R"(
    <timeline name="short" length="0.2"/> <timeline name="long" length="5"/>
    <Node at="100 0">
        <Sprite name="star" scriptKey="star" frame="a" at="10 20"/>
        <Node scriptKey="ghost" visible="false"/>
        <LabelTTF scriptKey="label" text="#!1 #!2 #!3 #!4"/>
        <KivLabel scriptKey="layers"/>
        <ControlButton scriptKey="button" frame="a" size="40 40" at="50 300"/>
        <ProgressTimer scriptKey="bar" frame="a"/>
        <SkeletonAnimation scriptKey="old" dataFile="robot.skel" atlasFile="robot.atlas"/>
        <SkeletonAnimation4 scriptKey="new" dataFile="robot.skel" atlasFile="robot.atlas"/>)";

constexpr const char* kStoredValues = R"(
    storageTemporaryVariables(zero, 0); storageTemporaryVariables(one, 1); storageTemporaryVariables(two, 2);
    storageTemporaryVariables(ten, 10); storageTemporaryVariables(soon, 0.2); storageTemporaryVariables(minus, -2.7);
    storageTemporaryVariablesString(a, A); storageTemporaryVariablesString(b, B);)";

/// Turns the short form of a tree into XML.
class Shorthand {
public:
    explicit Shorthand(std::string_view script) : _rest(script) {}

    std::string statements() {
        std::string xml;
        while (!_rest.empty()) {
            const Term term = read();
            if (!term.word.empty())
                xml += statement(term);
            _rest.remove_prefix(_rest.empty() ? 0 : 1);
        }
        return xml;
    }

private:
    struct Term {
        std::string word;
        bool isCall = false;
        std::vector<Term> values;
    };

    // Reads one word and, when "(" follows, its values by calling itself. In "a(x, b(y))" the
    // outer call takes "a", reads "x", then "b", which uses up its own ")"; the last ")" ends "a".
    // Each "(" needs its ")", as the loop ends there.
    Term read() {
        _rest.remove_prefix(std::min(_rest.find_first_not_of(" \n"), _rest.size()));
        Term term{std::string(_rest.substr(0, _rest.find_first_of("(),;")))};
        _rest.remove_prefix(term.word.size());
        term.isCall = _rest.starts_with('(');
        while (term.isCall && !_rest.starts_with(')')) {
            _rest.remove_prefix(1);
            if (!_rest.starts_with(')'))
                term.values.push_back(read());
        }
        _rest.remove_prefix(term.isCall ? 1 : 0);
        return term;
    }

    static std::string call(const std::string& tag, const Term& term) {
        std::string xml = "<" + tag + " call='" + term.word + "'>";
        for (const Term& each : term.values)
            xml += value(each);
        return xml + "</" + tag + ">";
    }

    static std::string value(const Term& term) {
        if (term.isCall)
            return call("c", term);
        return term.word.starts_with('$') ? "<p>" + term.word.substr(1) + "</p>" : "<v>" + term.word + "</v>";
    }

    /// The text becomes part of a block id, which the observer hears.
    static std::string see(const std::string& text) {
        // The value is known only when the tree runs, so it is first stored as `value` and then
        // linked behind the mark. Each use overwrites `value` and `mark`, so scripts need other
        // names for their own texts.
        return "<do call='storageTemporaryVariablesString'><v>value</v>" + text + "</do>" +
               Shorthand("storageTemporaryVariablesString(mark, " + std::string(kSeen) +
                         "); globalListVarDeleteAll(stringLink(mark, value), unused)")
                   .statements();
    }

    static std::string statement(const Term& term) {
        if (term.word == "see")
            return see(value(term.values[0]));
        if (term.word == "num")
            return see("<c call='floatFormat'>" + value(term.values[0]) + "<v>1</v></c>");
        if (term.word == "set")
            return "<set property='" + term.values[0].word + "'>" + value(term.values[1]) + "</set>";
        if (term.word != "is")
            return call("do", term);
        // A call is judged by its own success, another value by being equal to "true". If that
        // fails, the first sequence ends before its "yes" and the select goes on to the one that
        // notes "no".
        const Term& condition = term.values[0];
        return "<select><sequence>" +
               (condition.isCall ? call("do", condition)
                                 : "<check op='eq'>" + value(condition) + "<v>true</v></check>") +
               see("<v>yes</v>") + "</sequence><sequence>" + see("<v>no</v>") + "</sequence></select>";
    }

    std::string_view _rest;
};

// One object serves both ads and audio. It calls no callback itself but queues it in the scene's
// answers, so a test decides when an ad ends.
struct Media : kivprotocol::KivAdImpl, kivprotocol::KivAudioImpl {
    using KivAudioImpl::playAudio;

    explicit Media(ScriptedScene& test) : test(test) {}

    void show(const std::string& placement, const AdCallback& onClosed) override {
        test.note("ad " + placement);
        test.answers.push_back(onClosed);
    }
    bool hasVideo(const std::string& placement) override { return placement == "good"; }
    void showVideo(const std::string& placement, const AdCallback& onRewarded, const AdCallback& onNot) override {
        test.note("video " + placement);
        // The outcome is fixed at the request: "good" queues the reward, another placement the
        // refusal, and answer() merely calls what is queued.
        test.answers.push_back(placement == "good" ? onRewarded : onNot);
    }
    void cancelShowCallback() override { test.note("ad cancelled"); }
    void playAudio(const std::string& bank, const std::string& event) override { test.note("sound " + bank + event); }

    ScriptedScene& test;
};

} // namespace

ScriptedScene::ScriptedScene() {
    behaviac::trovikBtLoader::addMetaToKivLader();
    const auto media = std::make_shared<Media>(*this);
    kivprotocol::KivAd::getInstance()->setKivAdImpl(media);
    kivprotocol::KivAudio::getInstance()->setAudioImpl(media);

    addFrame("a.png");
    writeRobot(folder);
    addScene("Fly.kivanim", R"x(<scene> <timeline name="t"/>
        <Node> <Node at.t="0: 0 0 via(50 0, 100 0); 0.2: 100 0"/> </Node> </scene>)x");
    addScene("Sub", format("<scene> <script tree='inner' on='func' key='inner'/> %s </Node> </scene>", kNodes));
    addScene("Main", format(R"(<scene> <script tree="main" on="func" key="main"/> <script tree="mail" on="msg" key="k"/>
        <script tree="click" on="btn" key="button"/> %s <KIVFile scriptKey="sub" file="Sub" at="100 0"/> </Node> </scene>)",
                            kNodes));
}

// Media refers to this object and the shown scene has it as observer, so both are let go before it
// dies; the ticks give the director time for the change of scene.
ScriptedScene::~ScriptedScene() {
    kivprotocol::KivAd::getInstance()->setKivAdImpl(nullptr);
    kivprotocol::KivAudio::getInstance()->setAudioImpl(nullptr);
    Director::getInstance()->replaceScene(Scene::create());
    tick(2);
}

void ScriptedScene::addTree(const std::string& name, std::string_view script) {
    const std::string nodes = Shorthand(kStoredValues).statements() + Shorthand(script).statements();
    folder.write("Trovik_BT/" + name + ".xml",
                 "<tree agent='kiv::KivBehaviacTree'><sequence>" + nodes + "</sequence></tree>");
    // Makes the runtime forget trees it has already loaded, so that a name written again is read
    // anew.
    behaviac::Workspace::GetInstance()->Cleanup();
}

void ScriptedScene::open(const std::string& file) {
    Scene* scene = Scene::create();
    Director::getInstance()->replaceScene(scene);
    tick(2);
    layer = JhTrovikLayer::createTrovikLayer(file, library);
    scene->addChild(layer);
    layer->registerOnNotify([this](const TrovikNotifyData& data) { hear(data); });
    host = layer->getTrovikKivManger();
    // `host` must be set by now, as subHost() searches from it. A file that embeds no "sub" may
    // give null.
    for (nimbrel::TrovikKivManager* each : {host.get(), subHost()}) {
        if (each)
            each->setScriptObserver(this);
    }
    tick();
    events.clear();
    answers.clear();
    // The clock starts after the opening tick, and note() adds a time only to what comes later.
    _openedAt = Clock::monotonicSeconds();
}

void ScriptedScene::run(std::string_view script) {
    addTree("main", script);
    open();
    EXPECT_EQ(layer->runBehaviacWhitFunName("main"), "main::1");
}

nimbrel::TrovikKivManager* ScriptedScene::subHost() const {
    TrovikErrorInfo error;
    return host ? host->getTrovikKivManagerByPath("sub", error) : nullptr;
}

Node* ScriptedScene::node(const std::string& key) const {
    TrovikErrorInfo error;
    return host->getNodeByKey(key, error);
}

void ScriptedScene::answer() {
    // Goes through a copy, since an answer may let a script ask for more and so add to `answers`;
    // those wait for the next call.
    for (const auto& each : std::deque(answers))
        each();
}

void ScriptedScene::note(const std::string& event) {
    const double time = Clock::monotonicSeconds() - _openedAt;
    events += (events.empty() ? "" : "; ") + event + (time > 0 ? format("@%.1f", time) : "");
}

void ScriptedScene::hear(const TrovikNotifyData& data) {
    if (data.name == "hook")
        return hook();
    // The star of the embedded file is not the host's star, so it is noted with " by sub other
    // star".
    note("told " + data.name + data.parameter + (data.manager == host ? "" : " by sub") +
         (!data.node                  ? ""
          : data.node == node("star") ? " star"
                                      : " other " + data.node->getName()) +
         (data.waits ? " waiting" : ""));
    // Keeps a copy of the data, because the reference need not last until answer() runs.
    answers.push_back([data] { data.waiter->notifyDevelopmentEnd(); });
}

void ScriptedScene::onStepStart(const std::string&, const std::string& blockId) {
    if (blockId.starts_with(kSeen))
        note(blockId.substr(kSeen.size()));
}

void ScriptedScene::onError(const std::string& report) {
    const Json error = Json::parse(report);
    note(format("%s!%d %s", error["blockId"].asString().c_str(), error["errorType"].asInt(),
                error["errorDes"].asString().c_str()));
}

} // namespace support
