#pragma once

#include "desktop/Words.h"
#include "desktop/script/Script.h"
#include "engine/base/Geometry.h"

#include <functional>
#include <iosfwd>

namespace desktop {

class App;

/// Plays scripts on a launched app, in fixed steps as fast as the machine goes. Places are world points, y up.
class ScriptRunner {
public:
    /// Trees and the paths of pictures go to `out`; pictures with a relative name into `shotFolder`.
    ScriptRunner(App& app, std::ostream& out, std::string shotFolder = {});

    /// Throws std::runtime_error at the first unknown command or wrong number of words.
    static void check(const Script& script);
    /// Checks, then plays. Throws std::runtime_error at the first line that does not hold.
    void run(const Script& script);

    /// One line a command.
    static std::string help();

private:
    struct Command;

    static std::span<const Command> commands();
    static const Command& commandOf(const Script& script, const Script::Line& line);

    void wait(Words words);
    void until(Words words);
    void expect(Words words);
    void tap(Words words);
    void drag(Words words);
    void release(Words words);
    void wheel(Words words);
    void back(Words words);
    void key(Words words);
    void type(Words words);
    void shot(Words words);
    void tree(Words words);
    void mount(Words words);
    void show(Words words);
    void level(Words words);
    void play(Words words);
    void land(Words words);
    void cover(Words words);
    void save(Words words);
    void answerJava(Words words);
    void callNative(Words words);
    void background(Words words);
    void foreground(Words words);
    void shiftClock(Words words);
    void seed(Words words);
    void quit(Words words);

    void tick(int frames = 1);
    /// One frame for whoever waits in a loop; it throws once the game has ended.
    std::function<void()> ticker();
    void putFinger(engine::Vec2 point);

    App& _app;
    std::ostream& _out;
    std::string _shotFolder;
    std::string _scriptPath;
    std::optional<engine::Vec2> _finger;
    bool _hasQuit = false;
};

} // namespace desktop
