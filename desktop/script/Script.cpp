/*
 * Reads a script into lines of words and leaves their meaning to the caller. Blank lines and
 * comments are dropped, but the remaining lines keep their number and text, from which errors are
 * built.
 */
#include "desktop/script/Script.h"

#include "engine/base/Strings.h"

#include <fstream>
#include <iomanip>
#include <sstream>

namespace desktop {

Script Script::parse(std::string name, const std::string& text) {
    Script script{std::move(name)};
    std::istringstream lines(text);
    Line line;
    // The number goes up before each read, skipped lines included, so it matches what an editor
    // shows.
    while (++line.number, std::getline(lines, line.text)) {
        line.words.clear();
        std::istringstream words(line.text);
        // A "#" opens a comment only where a word would begin; inside a word or in quotes it is
        // plain text.
        while (!(words >> std::ws).eof() && words.peek() != '#') {
            if (!(words >> std::quoted(line.words.emplace_back())))
                throw script.errorAt(line, "a quote is not closed");
        }
        if (!line.words.empty())
            script.lines.push_back(line);
    }
    return script;
}

Script Script::load(const std::string& path) {
    std::ifstream file(path);
    std::ostringstream text;
    // Inserting a stream buffer that yields no characters sets the fail bit, so an empty file ends
    // up here like a missing one.
    if (!(text << file.rdbuf()))
        throw std::runtime_error("the script " + path + " is missing or empty");
    return parse(path, text.str());
}

bool Script::uses(std::string_view command) const {
    return std::ranges::any_of(lines, [&](const Line& line) { return line.words.front() == command; });
}

std::runtime_error Script::errorAt(const Line& line, const std::string& reason) const {
    return std::runtime_error(
        engine::format("%s:%d: %s: %s", name.c_str(), line.number, line.text.c_str(), reason.c_str()));
}

} // namespace desktop
