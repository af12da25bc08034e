/*
 * Runs the whole asset build. A digest of the sources, the package, this program and the picture
 * option first decides whether the output folder is up to date already. If it is not, the steps
 * fill one shared Build with files in memory, and the folder is updated only after they have ended
 * without errors.
 */
#include "tools/builder/AssetBuilder.h"

#include "tools/builder/Archives.h"
#include "tools/builder/Bakes.h"
#include "tools/builder/Files.h"
#include "tools/builder/FloorModels.h"
#include "tools/builder/OutputFolder.h"
#include "tools/builder/Scenes.h"
#include "tools/builder/Trees.h"
#include "tools/builder/picture/Pictures.h"
#include "tools/builder/sound/Sounds.h"
#include "tools/builder/text/Fonts.h"
#include "tools/builder/text/Texts.h"
#include "tools/level/LevelCompiler.h"

// The font and SVG libraries keep their tables until the process ends.
extern "C" [[gnu::visibility("default")]] int __lsan_is_turned_off() {
    return 1;
}

// They also guard their tables with atomics that ThreadSanitizer cannot see.
extern "C" [[gnu::visibility("default")]] const char* __tsan_default_options() {
    return "report_bugs=0";
}

namespace tools {

namespace {

/// Tells one version of this program from the next, which may make other things of the same sources.
std::string builderVersion() {
    // The link leads to the running program, so a newly built one has another time and the outputs
    // are made again.
    const Path program = "/proc/self/exe";
    return std::to_string(last_write_time(program).time_since_epoch().count());
}

void buildLevels(Build& build) {
    std::vector<SourceFile> sources;
    for (const Source* source : build.sources.under("levels", ".txt"))
        sources.push_back(*source);
    // All levels are compiled together, so a result has no single source and the first file stands
    // for them.
    for (auto& [name, text] : compileLevels(sources))
        build.emit(name, std::move(text), Location::startOf(sources.front().name));
}

// The order matters. The characters pass through texts, scenes and trees before the fonts get
// them, bakes read files and pictures from the outputs, and archives take files out of the
// outputs, so they come last.
void runSteps(Build& build, const std::string& package, bool withDensePictures) {
    // The first fault ends the compiling of levels. It is recorded here, and the other steps still
    // run and report theirs.
    build.attempt([&] { buildLevels(build); });
    copyFiles(build, package);

    Characters characters;
    const std::set<std::string> textKeys = buildTexts(build, characters);
    const Scenes scenes(build, characters);
    buildTrees(build, characters);
    buildFonts(build, characters);
    const std::set<std::string> frames = buildPictures(build, scenes.stretchedFrames(), withDensePictures);
    buildSounds(build);
    buildFloorModels(build);
    buildBakes(build);

    // After an error much is missing that does have a source.
    if (build.errors().empty())
        scenes.checkReferences(build, frames, textKeys);
    // Asked again, because the check of the references may have added errors.
    if (build.errors().empty())
        buildArchives(build);
}

} // namespace

BuildReport buildAssets(const std::string& sourceFolder, const std::string& outputFolder, const std::string& package,
                        bool withDensePictures) {
    try {
        SourceTree sources(sourceFolder);
        Cache cache(outputFolder + ".cache", STEPS_DIGEST);
        OutputFolder output(outputFolder, outputFolder + ".cache/manifest");
        const std::string state =
            cache.keyOf(sources.digest() + package + builderVersion() + (withDensePictures ? "dense" : ""));
        if (output.holds(state))
            return {};

        sources.loadLibraries();
        Build build(sources, cache);
        runSteps(build, package, withDensePictures);
        if (!build.errors().empty())
            return {.errors = {build.errors().begin(), build.errors().end()}};

        // Comes only after a build without errors. A piece of work that failed may not have asked
        // for all its keys, and entries that are still good would be lost.
        cache.dropUnused();
        return output.update(build.outputs(), state);
    } catch (const std::runtime_error& fault) {
        return {.errors = {fault.what()}};
    }
}

} // namespace tools
