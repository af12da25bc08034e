/*
 * Turns the words of the command line into Options by way of one table, whose entries carry a
 * name, the name of their value, a help text and the function that stores the value. parse applies
 * the entries in the order of the words, so a later option overrides an earlier one. help prints
 * the same table, so a new entry needs no other change to be both understood and listed.
 */
#include "desktop/Options.h"

#include "desktop/Words.h"
#include "engine/base/Strings.h"
#include "engine/render/Image.h"

using namespace engine;

namespace desktop {
namespace {

// Splits at the first "x". A missing "x" or an unreadable number becomes 0, so the one range check
// below refuses these along with sides that are too small or too large.
Size toSize(const std::string& word) {
    const auto cross = word.find('x');
    const int width = tryNumber<int>(word.substr(0, cross)).value_or(0);
    const int height = cross == word.npos ? 0 : tryNumber<int>(word.substr(cross + 1)).value_or(0);
    if (std::min(width, height) < 1 || std::max(width, height) > Image::kMaxSide)
        throw std::invalid_argument('"' + word + "\" is not a size like 640x1136");
    return {width, height};
}

/// The game is laid out for displays from a tablet's 3:4 to a long phone's. Of a wider one it takes the middle.
Size withoutWings(Size display) {
    // 1920x1080 becomes 810x1080, while 640x1136 stays, being narrower than the 852 allowed for
    // its height.
    return {std::min(display.width, std::round(display.height * 0.75f)), display.height};
}

// An empty value marks a switch that takes no further word; its apply is then handed the option's
// own name and ignores it.
struct Option {
    const char* name;
    const char* value;
    const char* meaning;
    void (*apply)(Options&, const std::string& value);
};

constexpr Option kOptions[] = {
    {"--script", "FILE", "play a script on fixed time, without window, sound or network",
     [](Options& options, const std::string& value) { options.script = value; }},
    {"--services", "", "switch on ads, reports and updates, with stand-ins for their peers and saves of their own",
     [](Options& options, const std::string&) { options.hasServices = true; }},
    {"--seed", "N", "fix all chance (a script's default is 1)",
     [](Options& options, const std::string& value) { options.seed = toNumber<std::uint64_t>(value); }},
    {"--data", "DIR", "keep the saves there (a script's are thrown away by default)",
     [](Options& options, const std::string& value) { options.dataFolder = value; }},
    {"--cloud", "DIR", "keep the cloud save there, to share it between data folders",
     [](Options& options, const std::string& value) { options.cloudFolder = value; }},
    {"--shots", "DIR", "put a script's pictures there",
     [](Options& options, const std::string& value) { options.shotFolder = value; }},
    {"--size", "WxH", "the display in pixels (640x1136)",
     [](Options& options, const std::string& value) {
         // Naming a size also gives up filling the screen, so the window opens at that size if
         // there is room.
         options.displaySize = withoutWings(toSize(value));
         options.fillsScreen = false;
     }},
    {"--language", "CODE", "the device's language: de, zh-cn, ...",
     [](Options& options, const std::string& value) { options.language = value; }},
    {"--no-game", "", "start the engine alone, for a script that shows scene files",
     [](Options& options, const std::string&) { options.startsGame = false; }},
    {"--help", "", "list the options and the script commands",
     [](Options& options, const std::string&) { options.wantsHelp = true; }},
};

} // namespace

Options Options::parse(Words words) {
    Options options;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const auto* option = std::ranges::find(kOptions, *word, &Option::name);
        if (option == std::end(kOptions))
            throw std::invalid_argument("unknown option " + *word + "; the options are:\n" + help());
        // Looks at the first character of the value's name: for a switch it is the terminator, and
        // the iterator stays. Otherwise the next word is taken whatever it looks like, so in
        // "--seed --help" the second word is read as the seed and refused as no number.
        if (*option->value && ++word == words.end())
            throw std::invalid_argument(format("%s needs its %s", option->name, option->value));
        option->apply(options, *word);
    }
    return options;
}

std::string Options::help() {
    std::string text;
    for (const auto& option : kOptions)
        text += format("  %-18s%s\n", format("%s %s", option.name, option.value).c_str(), option.meaning);
    return text;
}

} // namespace desktop
