#include "desktop/LiveSession.h"
#include "desktop/script/ScriptRunner.h"

#include <unistd.h>

#include <filesystem>
#include <iostream>

using namespace desktop;
namespace fs = std::filesystem;

namespace {

void playScript(const Options& options) {
    const auto script = Script::load(options.script);
    ScriptRunner::check(script);

    App app(options, App::Mode::Scripted);
    std::optional<Window> surface;
    if (script.uses("shot"))
        surface.emplace(Window::Kind::OffScreen, options.displaySize, app.surfaceWishes());
    app.launch();
    ScriptRunner(app, std::cout, options.shotFolder).run(script);
    app.shutDown();
}

/// The game ends its process at once when it needs a fresh start. On a phone the player opens it again; here it comes
/// back by itself.
void playInWindow(const Options& options, char** arguments) {
    static const auto program = fs::read_symlink("/proc/self/exe");
    static char** const sameArguments = arguments;
    std::at_quick_exit([] { execv(program.c_str(), sameArguments); });
    LiveSession(options).run();
}

/// From the first launch on, whatever the player's saves hold.
void playByItself(Options options, const std::string& reason) {
    const auto programFolder = fs::read_symlink("/proc/self/exe").parent_path();
    // A script presses everything, so it gets saves of its own.
    options.dataFolder.clear();
    options.cloudFolder.clear();
    options.script = programFolder / (options.hasServices ? "tour.play" : "opening.play");
    if (options.shotFolder.empty())
        options.shotFolder = programFolder / (options.hasServices ? "pictures/tour" : "pictures");
    std::cout << reason << ", so the game plays by itself, on saves that it throws away." << std::endl;
    playScript(options);
    std::cout << "The pictures are in " << options.shotFolder << std::endl;
}

} // namespace

int main(int count, char** arguments) try {
    auto options = Options::parse(std::vector<std::string>(arguments + 1, arguments + count));
    if (options.wantsHelp)
        std::cout << "Options:\n" << Options::help() << "\nScript commands:\n" << ScriptRunner::help();
    else if (!options.script.empty())
        playScript(options);
    else if (const std::string reason = Window::whyUnseen(); reason.empty())
        playInWindow(options, arguments);
    else
        playByItself(std::move(options), reason);
    return EXIT_SUCCESS;
} catch (const std::exception& failure) {
    std::cerr << "bubble: " << failure.what() << std::endl;
    return EXIT_FAILURE;
}
