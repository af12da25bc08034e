/*
 * Plays a script against the app, one command after another, in frames of fixed length. A table
 * ties each command's name to its form, its permitted number of words and the method that runs it;
 * help, checking and running all use that table. The methods report failure by throwing, and the
 * main loop adds the file and line. They share one finger, which stays down between commands until
 * it is released or the app is left. Time passes only where a command ticks, so some take effect
 * without a frame.
 */
#include "desktop/script/ScriptRunner.h"

#include "desktop/App.h"
#include "desktop/Wheel.h"
#include "desktop/script/NodeQuery.h"
#include "desktop/script/SceneViewer.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "java/standin/MethodTable.h"
#include "java/standin/Natives.h"

#include <filesystem>
#include <ostream>

using namespace engine;

namespace desktop {
namespace {

constexpr int kFramesPerSecond = 60;
constexpr int kPatienceSeconds = 30;
// A day is 5184000 frames, which fits an int.
constexpr int kLongestWaitSeconds = 24 * 60 * 60;
constexpr int kTapFrames = 3;
constexpr int kDragFrames = 15;

[[noreturn]] void fail(const std::string& reason) {
    throw std::invalid_argument(reason);
}

Vec2 toPoint(Words words) {
    return {toNumber<float>(words[0]), toNumber<float>(words[1])};
}

// Rounds to the nearest frame: 0.5 seconds are 30 frames, and 0.005 seconds are none.
int toFrames(const std::string& seconds) {
    const auto number = toNumber<double>(seconds);
    if (number < 0 || number > kLongestWaitSeconds)
        fail("a time lies between 0 seconds and a day");
    return static_cast<int>(std::lround(number * kFramesPerSecond));
}

std::string notShown(const std::string& query) {
    return "no node " + query + " is shown; `tree` lists them";
}

Vec2 placeToTap(const std::string& query) {
    const auto nodes = findShown(query);
    const Rect screen({}, Director::getInstance()->getWinSize());
    // The nodes come topmost first, so this takes the uppermost one whose middle is on the screen
    // and passes over those scrolled out of it.
    for (const Node* node : nodes) {
        if (screen.contains(middleOf(*node)))
            return middleOf(*node);
    }
    fail(nodes.empty() ? notShown(query) : query + " lies outside the screen");
}

/// Why `NAME`, `NAME shown`, `NAME gone` or `NAME text TEXT` does not hold now; nothing when it does.
std::optional<std::string> objectionTo(Words condition) {
    const auto& query = condition[0];
    const std::string test = condition.size() > 1 ? condition[1] : "shown";
    // Three words need `text` in the middle, fewer allow only `shown` or `gone`. So `NAME text`
    // without a text is refused here, and condition[2] exists wherever it is read below.
    if (condition.size() == 3 ? test != "text" : test != "shown" && test != "gone")
        fail("after the name comes nothing, `shown`, `gone` or `text TEXT`");
    const auto nodes = findShown(query);
    if (test == "gone")
        return nodes.empty() ? std::nullopt : std::optional(query + " is shown");
    if (nodes.empty())
        return notShown(query);
    // Only the topmost node is asked for its text. A node without one differs from whatever text
    // is expected, the empty one included.
    if (const auto text = textOf(*nodes.front()); test == "text" && text != condition[2])
        return query + (text ? " says \"" + *text + '"' : " has no text");
    return std::nullopt;
}

// The declared type decides how a word is read, so "1" is a number for Int but an error for
// Boolean.
java::JavaValue toJava(java::Type type, const std::string& word) {
    switch (type) {
    case java::Type::Boolean:
        if (word != "true" && word != "false")
            fail('"' + word + "\" is neither true nor false");
        return word == "true";
    case java::Type::Int: return toNumber<int>(word);
    case java::Type::Long: return toNumber<std::int64_t>(word);
    case java::Type::Float:
    case java::Type::Double: return toNumber<double>(word);
    case java::Type::String: return word;
    case java::Type::ByteArray: return toBytes(word);
    default: fail("the method has no result that a script could give");
    }
}

} // namespace

struct ScriptRunner::Command {
    const char* name;
    const char* form;
    const char* meaning;
    // Both limits count the words after the command's name. The methods index their words without
    // checking, so these limits must fit what they read.
    std::size_t fewestWords;
    std::size_t mostWords;
    void (ScriptRunner::*run)(Words);
};

std::span<const ScriptRunner::Command> ScriptRunner::commands() {
    using R = ScriptRunner;
    // The table is static because the span returned below, and the references taken from it,
    // outlive the call.
    static constexpr Command kCommands[] = {
        {"wait", "SECONDS", "let game time pass", 1, 1, &R::wait},
        {"until", "NAME [gone | text TEXT]", "wait for that; fails after 30 seconds", 1, 3, &R::until},
        {"expect", "NAME [gone | text TEXT]", "fail unless that holds now", 1, 3, &R::expect},
        {"tap", "NAME | X Y", "touch the middle of a node, or a place (y up)", 1, 2, &R::tap},
        {"drag", "X Y X Y [SECONDS]", "move the finger and leave it down", 4, 5, &R::drag},
        {"release", "", "lift the finger", 0, 0, &R::release},
        {"wheel", "NOTCHES", "turn the mouse wheel over the middle of the screen (up is positive)", 1, 1, &R::wheel},
        {"back", "", "press the back key", 0, 0, &R::back},
        {"key", "enter | backspace | menu | up", "press another key", 1, 1, &R::key},
        {"type", "TEXT", "type into the open edit box", 1, 1, &R::type},
        {"shot", "FILE.png", "photograph the screen", 1, 1, &R::shot},
        {"tree", "[NAME]", "print the nodes with names, classes, texts and places", 0, 1, &R::tree},
        {"mount", "FOLDER", "look for files first in a folder beside the game's assets", 1, 1, &R::mount},
        {"show", "FILE [TIMELINE] [X Y]", "put one scene file alone on a backdrop", 1, 4, &R::show},
        {"level", "NUMBER | FILE [NUMBER]", "go straight into a level, or a grid beside the script", 1, 2, &R::level},
        {"play", "SHOTS | end [random]", "let the computer shoot; 0 waits for the first turn", 1, 2, &R::play},
        {"land", "ID COLUMN ROW", "resolve a shot in that cell, without a flight or a frame", 3, 3, &R::land},
        {"cover", "WHAT COLUMN ROW", "put snow, spider, chain, smog or marker on a bubble", 3, 3, &R::cover},
        {"save", "WHAT VALUE [STARS]", "prepare the save: levels (won), lives, or a stored key", 2, 3, &R::save},
        {"java", "METHOD VALUE", "replace an answer of the Java side", 2, 2, &R::answerJava},
        {"native", "NAME [ARGUMENT...]", "call an exported native", 1, SIZE_MAX, &R::callNative},
        {"background", "", "leave the app", 0, 0, &R::background},
        {"foreground", "", "return to it", 0, 0, &R::foreground},
        {"clock", "+SECONDS | -SECONDS", "set the device's clock forward or back", 1, 1, &R::shiftClock},
        {"seed", "N", "start all chance anew, to choose what the next draw brings", 1, 1, &R::seed},
        {"quit", "", "end the script here", 0, 0, &R::quit},
    };
    return kCommands;
}

std::string ScriptRunner::help() {
    std::string text;
    // The name and form are joined first, so that the meanings line up in one column.
    for (const auto& command : commands())
        text += format("  %-36s%s\n", format("%s %s", command.name, command.form).c_str(), command.meaning);
    return text + "A NAME is a node's name, class or text; Dialog/btnClose looks below a node, Cell[2] counts.\n";
}

ScriptRunner::ScriptRunner(App& app, std::ostream& out, std::string shotFolder)
    : _app(app), _out(out), _shotFolder(std::move(shotFolder)) {}

const ScriptRunner::Command& ScriptRunner::commandOf(const Script& script, const Script::Line& line) {
    const auto all = commands();
    const auto command = std::ranges::find(all, line.words.front(), &Command::name);
    if (command == all.end())
        throw script.errorAt(line, "unknown command; the commands are:\n" + help());
    // A parsed line has at least one word, so the subtraction cannot wrap round.
    if (const auto count = line.words.size() - 1; count < command->fewestWords || count > command->mostWords)
        throw script.errorAt(line, format("the form is: %s %s", command->name, command->form));
    return *command;
}

void ScriptRunner::check(const Script& script) {
    for (const auto& line : script.lines)
        commandOf(script, line);
}

void ScriptRunner::run(const Script& script) {
    // The whole script is checked before the first command runs, so a misspelt name at the end
    // does not surface after minutes of play. Values and node names are still judged only when
    // their line is reached.
    check(script);
    _hasQuit = false;
    _scriptPath = script.name;
    for (const auto& line : script.lines) {
        const auto& command = commandOf(script, line);
        // Once the game has ended itself, `quit` is the one command still accepted, so a script
        // can expect that end.
        if (_app.hasEnded() && command.run != &ScriptRunner::quit)
            throw script.errorAt(line, "the game has ended itself");
        // The methods do not know their line; whatever they throw is given file, line and text
        // here.
        try {
            (this->*command.run)(Words(line.words).subspan(1));
        } catch (const std::exception& failure) {
            throw script.errorAt(line, failure.what());
        }
        if (_hasQuit)
            return;
    }
}

// Stops early when the game ends, without an error of its own; the next command then reports it.
void ScriptRunner::tick(int frames) {
    for (int i = 0; i < frames && !_app.hasEnded(); ++i)
        _app.tick(1.0f / kFramesPerSecond);
}

void ScriptRunner::wait(Words words) {
    tick(toFrames(words[0]));
}

void ScriptRunner::until(Words words) {
    // The condition is tested before the first tick, and again after each one. The limit is 30 *
    // 60 = 1800 frames of game time, however long they take to compute.
    for (int frame = 0; const auto objection = objectionTo(words); ++frame) {
        if (frame == kPatienceSeconds * kFramesPerSecond)
            fail(format("after %d seconds, %s", kPatienceSeconds, objection->c_str()));
        tick();
    }
}

void ScriptRunner::expect(Words words) {
    if (const auto objection = objectionTo(words))
        fail(*objection);
}

void ScriptRunner::putFinger(Vec2 point) {
    if (_app.isInBackground())
        fail("the app is in the background");
    // The finger's former state tells a move from a new touch. The point is stored in the same
    // step, so that a later `release` lifts it where it was last.
    if (std::exchange(_finger, point))
        EventDispatcher::getInstance()->touchMoved(point);
    else
        EventDispatcher::getInstance()->touchBegan(point);
    tick();
}

void ScriptRunner::tap(Words words) {
    // A second touch would turn into a move of the finger that is down, and no tap would come of
    // it.
    if (_finger)
        fail("the finger is still down; `release` it first");
    putFinger(words.size() == 1 ? placeToTap(words[0]) : toPoint(words));
    // Placing the finger has taken one frame already, so two more make three before it is lifted.
    tick(kTapFrames - 1);
    release({});
}

void ScriptRunner::drag(Words words) {
    const Vec2 from = toPoint(words);
    const Vec2 to = toPoint(words.subspan(2));
    // At least one frame, so that a time of 0 does not divide by zero below.
    const int frames = words.size() > 4 ? std::max(toFrames(words[4]), 1) : kDragFrames;
    // Both ends are included: 15 frames give 16 positions, and frame 5 lies a third of the way
    // along. If the finger is already down, the first position moves it to the start instead of
    // touching anew.
    for (int frame = 0; frame <= frames; ++frame)
        putFinger(lerp(from, to, static_cast<float>(frame) / frames));
}

void ScriptRunner::release(Words) {
    if (!_finger)
        fail("no finger is down");
    // The finger is cleared before the event is sent, and the touch ends at its last point.
    EventDispatcher::getInstance()->touchEnded(*std::exchange(_finger, std::nullopt));
    tick();
}

void ScriptRunner::wheel(Words words) {
    turnWheel(Director::getInstance()->getWinSize().center(), toNumber<float>(words[0]));
}

void ScriptRunner::back(Words) {
    // The temporary vector lives until the call returns, which is as long as its words are read.
    key(std::vector<std::string>{"back"});
}

void ScriptRunner::key(Words words) {
    const std::map<std::string, KeyCode> keys = {{"back", KeyCode::Back},
                                                 {"enter", KeyCode::Enter},
                                                 {"backspace", KeyCode::Backspace},
                                                 {"menu", KeyCode::Menu},
                                                 {"up", KeyCode::UpArrow}};
    const auto found = keys.find(words[0]);
    if (found == keys.end())
        fail("there is no such key");
    // The key goes down and up between two frames; the tick then lets the game react.
    _app.pressKey(found->second);
    _app.releaseKey(found->second);
    tick();
}

void ScriptRunner::type(Words words) {
    EventDispatcher::getInstance()->textTyped(words[0]);
    tick();
}

void ScriptRunner::shot(Words words) {
    // Before the first frame nothing has been drawn, so one is made to have something to read.
    if (Director::getInstance()->getTotalFrames() == 0)
        tick();
    const Image picture = Director::getInstance()->getRenderer().readPixels();
    if (picture.empty())
        fail("there is no surface to photograph");
    // The name may contain folders, which are created if needed. An absolute name ignores the
    // folder for pictures.
    const auto path = std::filesystem::absolute(std::filesystem::path(_shotFolder) / words[0]);
    FileUtils::getInstance()->createFolder(path.parent_path());
    if (!picture.savePng(path))
        fail("cannot write " + path.string());
    _out << "Picture: " << path.string() << std::endl;
}

void ScriptRunner::tree(Words words) {
    if (!words.empty()) {
        // Fails with a message if nothing matches, where the loop alone would print nothing.
        expect(words);
        for (const Node* node : findShown(words[0]))
            printTree(_out, *node);
    } else if (const Scene* scene = Director::getInstance()->getRunningScene()) {
        printTree(_out, *scene);
    }
    _out.flush();
}

void ScriptRunner::mount(Words words) {
    mountAssets(words[0]);
}

void ScriptRunner::show(Words words) {
    // A place takes two words, so an even count means a timeline: 2 words are FILE TIMELINE, 3 are
    // FILE X Y, and 4 are FILE TIMELINE X Y.
    const bool hasTimeline = words.size() % 2 == 0;
    const auto place = words.size() > 2 ? std::optional(toPoint(words.last(2))) : std::nullopt;
    showSceneFile(words[0], hasTimeline ? words[1] : "", place);
    tick();
}

void ScriptRunner::answerJava(Words words) {
    auto* table = java::MethodTable::getInstance();
    const auto* method = table->findFirst(words[0]);
    if (!method)
        fail("the Java side has no such method");
    // The value is converted once, by the result type of the first method with that name, and is
    // then given on every call.
    table->replace(words[0], java::always(toJava(method->signature.result, words[1])));
}

void ScriptRunner::callNative(Words words) {
    const auto* signature = java::nativeSignature(words[0]);
    if (!signature)
        fail("the Java side declares no such native");
    // The table allows any number of arguments; the exact count comes from the native's signature.
    if (words.size() - 1 != signature->parameters.size())
        fail(format("it takes %zu arguments", signature->parameters.size()));
    java::Arguments arguments;
    // The arguments gathered so far tell the next word to read; the 1 skips the native's name.
    for (const java::Type type : signature->parameters)
        arguments.push_back(toJava(type, words[arguments.size() + 1]));
    const auto result = java::callNative(words[0], arguments);
    // A native can be declared on the Java side and still not be exported by the library, so this
    // is a separate failure.
    if (!result)
        fail("the library does not export it");
    if (!result->isNull())
        _out << words[0] << " answers " << result->describe() << std::endl;
    tick();
}

void ScriptRunner::background(Words) {
    // The finger is forgotten without an end of touch being sent from here. The next touch starts
    // afresh, and a `release` before it fails.
    _finger.reset();
    _app.enterBackground();
}

void ScriptRunner::foreground(Words) {
    _app.enterForeground();
    // One frame passes, so that the next command sees the game after its return.
    tick();
}

void ScriptRunner::shiftClock(Words words) {
    Clock::shiftWall(toNumber<int>(words[0]));
}

void ScriptRunner::seed(Words words) {
    Random::fixSeed(toNumber<std::uint64_t>(words[0]));
}

void ScriptRunner::quit(Words) {
    // Only sets a flag. The main loop reads it after the command has returned and skips the
    // remaining lines.
    _hasQuit = true;
}

} // namespace desktop
