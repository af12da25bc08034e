/*
 * Runs behaviour trees written as short XML texts on a Probe agent and compares what they say and
 * return in each tick with an expected string. The fixture registers the agent's methods and
 * properties, load wraps a node in a tree and gives it to a new Probe, and trace ticks it. Methods
 * and trace write into the same text, so the string shows the order of calls as well as the
 * results. Other tests change the agent from inside a tick or load faulty files.
 */
#include "runtimes/tree/format/Tree.h"

#include "runtimes/tree/Agent.h"
#include "runtimes/tree/Workspace.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/runtimes/TreeFiles.h"

#include <gmock/gmock.h>

using namespace behaviac;
using namespace engine;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Probe : Agent {
    std::string said;
    std::string text;
    int count = 0;
    float number = 0;
    int waited = 0;
    std::function<void()> hook;
};

/// Any text may follow "say", and "wait" is running for every second call.
class TreeRuntime : public testing::Test {
protected:
    TreeRuntime() {
        using enum Type;
        const auto meta = std::make_shared<AgentMeta>("Probe");
        const auto add = [&](const char* name, Signature signature, Value (*body)(Probe&, Arguments)) {
            // The registered wrapper casts the agent to Probe unchecked, so these methods are for
            // agents created under that name only.
            meta->RegisterMethod(
                name, {signature, [=](Agent& a, Arguments values) { return body(static_cast<Probe&>(a), values); }});
        };
        add("say", {None, {Text}}, [](Probe& p, Arguments a) { return p.said += get<std::string>(a[0]), Value(); });
        add("wait", {Status}, [](Probe& p, Arguments) { return Value(++p.waited % 2 ? BT_RUNNING : BT_SUCCESS); });
        add("is", {Bool, {Bool}}, [](Probe&, Arguments a) { return a[0]; });
        // Counts its calls, so a result shows how often and in which order arguments were
        // evaluated.
        add("next", {Int}, [](Probe& p, Arguments) { return Value(++p.count); });
        add("digits", {Text, {Int, Int}},
            [](Probe&, Arguments a) { return Value(std::to_string(get<int>(a[0])) + std::to_string(get<int>(a[1]))); });
        add("hook", {None}, [](Probe& p, Arguments) { return p.hook(), Value(); });
        meta->RegisterMemberProperty("text", Property::of(&Probe::text));
        meta->RegisterMemberProperty("number", Property::of(&Probe::number));
        AgentMeta::GetAgentMetas()["Probe"] = meta;
        AgentMeta::Register<Probe>("Probe");
    }

    bool loadFile(const std::string& text) {
        // Every load uses the name t, so trees kept from an earlier load must go before the new
        // text can be read.
        Workspace::GetInstance()->Cleanup();
        files.texts["/t.xml"] = text;
        // A new agent starts with its counters at zero and nothing said, which lets cases follow
        // one another in a loop.
        probe = static_cast<Probe*>(Agent::Create("Probe").get());
        // Calling an empty std::function throws, so the hook needs a body even where a test sets
        // none.
        probe->hook = [] {};
        probe->btsetcurrent("t");
        return probe->btload("t");
    }
    bool load(const std::string& node) { return loadFile("<tree agent='Probe'>" + node + "</tree>"); }

    /// What is said in each tick, followed by + for success, - for failure and a dot for running.
    std::string trace(int ticks) {
        for (int tick = 0; tick < ticks; ++tick) {
            const EBTStatus status = probe->btexec();
            // The status is the index into the string, so its order must match the enum: invalid,
            // success, failure, running. The text grows over calls of trace and is cleared only by
            // a new load.
            probe->said += "?+-."[status];
        }
        return probe->said;
    }

    static std::string say(const std::string& text) { return "<do call='say'><v>" + text + "</v></do>"; }
    static std::string in(const std::string& tag, const std::string& content) {
        // The closing tag ends at the first space, so "loop times='2'" is closed by "</loop>".
        return "<" + tag + ">" + content + "</" + tag.substr(0, tag.find(' ')) + ">";
    }
    const std::string wait = "<do call='wait'/>";
    // Says "!" and then fails, so a trace shows that the node ran at all.
    const std::string no = "<do call='say' result='failure'><v>!</v></do>";

    support::TreeFiles files;
    RefPtr<Probe> probe;
};

TEST_F(TreeRuntime, NodesResumeWhereTheyRanAndStartAnewWhenEnded) {
    const std::string next = "<c call='next'/>";
    // In the first case tick 1 says a and waits, tick 2 resumes at the wait and says b, and tick 3
    // starts anew: "a.b+a.". The endless loop has to pause within a tick: with equal rounds per
    // tick, 1250 is reached in the third only if a tick does 417 to 624 of them. 9 is below 10 as
    // a number, though not as text. The float -1e30 is held at the smallest int, -2147483648,
    // before the digit 0 is added.
    const std::pair<std::string, std::string> cases[] = {
        {in("sequence", say("a") + wait + say("b")), "a.b+a."},
        {in("sequence", say("a") + no + say("b")), "a!-a!-a!-"},
        {in("select", no + wait + say("b")), "!.+!."},
        {in("select", no + no), "!!-!!-!!-"},
        {in("all", say("a") + in("sequence", wait + say("b")) + say("c")), "ac.b+ac."},
        {in("all", no + wait), "!.-!."},
        {in("not", wait), ".-."},
        {in("not", no), "!+!+!+"},
        {in("loop times='2'", in("sequence", say("a") + wait)), "a.a.+"},
        {in("loop times='0'", say("a")), "+++"},
        {in("loop times='-1'", in("check op='lt'", next + "<v>1250</v>")), "..-"},
        {in("do call='is'", "<v>false</v>"), "---"},
        {in("check op='eq'", next + "<v>2</v>"), "-+-"},
        {in("check op='ne'", next + "<v>2</v>"), "+-+"},
        {in("check op='le'", next + "<v>2</v>"), "++-"},
        {in("check op='gt'", next + "<v>2</v>"), "--+"},
        {in("check op='ge'", "<v>2</v>" + next), "++-"},
        {in("check op='lt'", "<v>9</v><v>10</v>"), "+++"},
        {in("check op='eq'", "<c call='wait'/><v>running</v>"), "+-+"},
        {in("do call='say'", in("c call='digits'", next + next)), "12+34+56+"},
        {in("sequence", in("do call='say'", "<p>text</p>") + in("set property='text'", "<v> </v>")), "+ + +"},
        {in("sequence", in("do call='say'", in("c call='digits'", "<p>number</p><v>0</v>")) +
                            in("set property='number'", "<v>-1e30</v>")),
         "00+-21474836480+-21474836480+"},
    };
    for (const auto& [node, expected] : cases) {
        ASSERT_TRUE(load(node)) << node;
        EXPECT_EQ(trace(3), expected) << node;
    }
}

TEST_F(TreeRuntime, AMethodMayTickResetOrDropItsOwnAgent) {
    const std::string node = in("sequence", say("a") + "<do call='hook'/>" + say("b"));
    load(node);
    // The inner tick finds the tree already running and only adds a dot. If it ran the nodes
    // again, it would reach this hook without end.
    probe->hook = [&] { trace(1); };
    EXPECT_EQ(trace(1), "a.b+");

    load(node);
    // A reset in mid-tick ends the tick as invalid before b is said, and the next tick starts from
    // a.
    probe->hook = [&] { probe->btresetcurrent(); };
    EXPECT_EQ(trace(2), "a?a?");

    load(node);
    const WeakPtr<Probe> dropped = probe;
    // Drops the last strong reference while the agent is ticking. The tick must keep the agent
    // alive until it returns, and no longer.
    probe->hook = [&] { probe.reset(); };
    EXPECT_EQ(dropped->btexec(), BT_SUCCESS);
    EXPECT_FALSE(dropped);
}

TEST_F(TreeRuntime, AFaultyFileIsOneLineInTheLogWithItsPlace) {
    std::string deep = wait;
    std::string deepCall = "<v>true</v>";
    // The loop puts kDeepestNesting levels around an innermost node or value, which makes one
    // level too many.
    for (int i = 0; i < Tree::kDeepestNesting; ++i) {
        deep = in("not", deep);
        deepCall = in("c call='is'", deepCall);
    }
    const std::pair<std::string, std::string> cases[] = {
        {"<do call='Say'/>", "no method \"Say\""},
        {"<do call='say'/>", "\"say\" takes 1 value, not 0"},
        {"<do/>", "needs \"call\""},
        {"<do call='say'>a</do>", "loose text"},
        {"<do call='is'><v>yes</v></do>", "\"yes\" is not true or false"},
        {"<do call='is'><p>text</p></do>", "gives a text where true or false belongs"},
        {"<do call='say'><c call='hook'/></do>", "gives no value"},
        {"<set property='gone'><v/></set>", "no property \"gone\""},
        {"<check op='=='><v/><v/></check>", "not one of: eq"},
        {"<loop times='2x'/>", "not an integer"},
        {"<not/>", "takes 1 node"},
        {"<while/>", "\"while\" is not one of"},
        {"<sequence>", "mismatch"},
        {deep, "nested deeper"},
        {in("do call='is'", deepCall), "nested deeper"},
    };
    for (const auto& [node, message] : cases) {
        const support::LogCapture log;
        EXPECT_FALSE(load("\n\n" + node));
        EXPECT_THAT(log.lines(), ElementsAre(AllOf(HasSubstr("t.xml:3: "), HasSubstr(message)))) << node;
        // A refused file leaves the agent without a tree, not with half of one.
        EXPECT_EQ(probe->btexec(), BT_INVALID);
    }
    const support::LogCapture log;
    EXPECT_FALSE(loadFile("<tree agent='Other'>" + wait + "</tree>"));
    EXPECT_FALSE(probe->btload("gone"));
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("\"Other\""), HasSubstr("gone.xml:1: the file is missing")));
}

TEST_F(TreeRuntime, DamagedFilesRunOrAreRefused) {
    const std::string good =
        in("tree agent='Probe'",
           in("all", in("loop times='3'", wait) + in("set property='number'", "<c call='next'/>") +
                         in("select", in("check op='lt'", "<p>number</p><v>2.5</v>") +
                                          in("do call='say'", in("c call='digits'", "<p>number</p><v>7</v>")))));
    // A fixed seed repeats the same damage in every run, so a failure can be looked into.
    Random random(1);
    int loaded = 0;
    for (int i = support::longRun(500, 50'000); i > 0; --i) {
        const support::LogCapture log;
        const bool runs = loadFile(i % 2 ? support::damaged(good, random) : support::withWildNumbers(good, random));
        loaded += runs;
        // A tree either loads and then gives a valid status in both ticks, or is refused with one
        // line in the log and runs nothing.
        ASSERT_EQ(trace(2).find('?') == std::string::npos, runs);
        ASSERT_EQ(log.lines().size(), runs ? 0 : 1);
    }
    // Makes sure that enough damaged files still load, or the loop would test refusals alone.
    EXPECT_GT(loaded, 10);
}

} // namespace
