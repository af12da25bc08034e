/*
 * Brings the output folder in line with a set of outputs and remembers in a manifest which files
 * it owns and for which state. The constructor loads that manifest, holds compares against it, and
 * update rewrites it before and after touching files.
 */
#include "tools/builder/OutputFolder.h"

#include <algorithm>
#include <fstream>

namespace tools {

OutputFolder::OutputFolder(Path folder, Path manifest) : _folder(std::move(folder)), _manifest(std::move(manifest)) {
    // Without a manifest the reads fail quietly, and both the state and the file list stay empty.
    std::ifstream lines(_manifest);
    std::getline(lines, _state);
    for (std::string name; std::getline(lines, name);)
        _files.insert(name);
}

bool OutputFolder::holds(const std::string& state) const {
    return state == _state && std::ranges::all_of(_files, [&](auto& name) { return exists(_folder / name); });
}

BuildReport OutputFolder::update(const Outputs& outputs, const std::string& state) {
    BuildReport report;
    // An update that is cut short must not pass for the old state, nor forget a file that it wrote.
    for (const auto& [name, output] : outputs)
        _files.insert(name);
    writeManifest("unfinished");

    report.removed = static_cast<int>(std::erase_if(_files, [&](const std::string& name) {
        if (outputs.contains(name))
            return false;
        remove(_folder / name);
        return true;
    }));
    for (const auto& [name, output] : outputs) {
        // A missing file reads as no value, which differs from any bytes, while an equal file is
        // left untouched.
        if (readFile(_folder / name) != output.bytes) {
            writeFile(_folder / name, output.bytes);
            ++report.written;
        }
    }
    writeManifest(state);
    return report;
}

// The constructor reads this back line by line, so a name must not hold a line break.
void OutputFolder::writeManifest(const std::string& state) {
    _state = state;
    std::string text = state + "\n";
    for (const std::string& name : _files)
        text += name + "\n";
    writeFile(_manifest, text);
}

} // namespace tools
