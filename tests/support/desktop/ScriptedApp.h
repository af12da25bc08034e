#pragma once

#include "desktop/App.h"
#include "desktop/player/Shortcuts.h"
#include "desktop/script/ScriptRunner.h"

#include <sstream>

namespace support {

/// The launched app without a surface, on empty saves and fixed time. A test plays some lines, looks inside, plays on:
///
///     support::ScriptedApp game;
///     ASSERT_EQ(game.play("until btnStart\n tap btnStart"), "");
class ScriptedApp {
public:
    explicit ScriptedApp(const desktop::Options& options = {}) : _app(options, desktop::App::Mode::Scripted) {
        _app.launch();
    }

    /// Why the script did not hold; empty when it did.
    std::string play(const std::string& script) try {
        _runner.run(desktop::Script::parse("script", script));
        return {};
    } catch (const std::runtime_error& failure) {
        return failure.what();
    }

    /// For the shortcuts and the computer player. Long frames get through more of a game in the same time.
    desktop::Tick ticker(int framesPerSecond = 60) {
        return [=, this] { _app.tick(1.0f / framesPerSecond); };
    }

    std::string output() const { return _output.str(); }

private:
    desktop::App _app;
    std::ostringstream _output;
    desktop::ScriptRunner _runner{_app, _output};
};

} // namespace support
