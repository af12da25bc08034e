/*
 * Turns recipes into baked animation files. For each bake the skeleton, its atlas and its picture
 * are written from the outputs to a temporary folder, then loaded and baked, and the file that the
 * bake manager saves there is read back and emitted. Recipes are read in parallel but baked one
 * after another, since they share the one instance of the manager.
 */
#include "tools/builder/Bakes.h"

#include "bake/file/KivSpineBakeManage.h"
#include "bake/file/SkeletonBaker.h"
#include "engine/files/FileUtils.h"
#include "runtimes/skeleton/Atlas.h"
#include "runtimes/skeleton/Skeleton.h"

namespace tools {

namespace {

BakeRecipe recipeOf(const Element& source) {
    source.allowOnly("name skeleton atlas skin scale rate points");
    BakeRecipe recipe{source.value("name"), source.read("rate", toInteger, KivAnimationBakeModel::kNormalRate),
                      words(source.value("points"))};
    if (recipe.frameRate < 1)
        throw SourceError(source.where, "a bake needs at least one frame a second");
    for (const Element& event : source.children) {
        event.requireTag("event");
        event.allowOnly("in at name");
        recipe.events.push_back({event.required("in"), float(event.number("at", 0)), event.required("name")});
    }
    return recipe;
}

/// The engine reads from files, and the outputs are not written yet.
std::string layOut(const Build& build, const std::string& name, const Path& folder) {
    // Finds only what earlier steps have emitted and nobody has withdrawn, so bakes must run
    // before the archives are packed.
    const auto output = build.outputs().find(name);
    if (output == build.outputs().end())
        throw BadValue("no source makes the file " + inQuotes(name));
    writeFile(folder / name, output->second.bytes);
    return folder / name;
}

skeleton::Skeleton loadSkeleton(const Build& build, const Element& source, const Path& folder) {
    const std::string& name = source.required("skeleton");
    // Without an atlas attribute, a skeleton hero/run.json goes with hero/run.atlas.
    const std::string atlasName = source.value("atlas", Path(name).replace_extension(".atlas").string());
    const auto atlas = skeleton::Atlas::load(layOut(build, atlasName, folder));
    // The picture goes beside the atlas under the same name. Its path is not used here, but a
    // missing picture ends the bake at this point.
    layOut(build, Path(atlasName).replace_extension(".png"), folder);
    // When the atlas cannot be read, the skeleton is not tried at all, and the null data leads to
    // the same error as a broken skeleton.
    const auto data =
        atlas ? skeleton::SkeletonData::load(layOut(build, name, folder), *atlas, float(source.number("scale", 1)))
              : nullptr;
    if (!data || data->animations.empty())
        throw BadValue("the skeleton " + inQuotes(name) + " cannot be read or has no animation");
    skeleton::Skeleton skeleton(data);
    if (!skeleton.setSkin(source.value("skin")))
        throw BadValue("there is no skin " + inQuotes(source.value("skin")));
    return skeleton;
}

void buildBake(Build& build, const Element& source) {
    const BakeRecipe recipe = recipeOf(source);
    const Path folder = engine::FileUtils::getInstance()->makeTemporaryFolder();
    skeleton::Skeleton skeleton = loadSkeleton(build, source, folder);
    // An invalid_argument is no runtime_error, so Build::attempt would let it through, and it
    // would end the whole run and not just this bake.
    try {
        bakeSkeleton(skeleton, recipe);
    } catch (const std::invalid_argument& fault) {
        throw BadValue(fault.what());
    }
    KivSpineBakeManage::getInstance()->endBakeSaveToFile(folder);
    // The manager outlives this bake, so the data is released by name, after it has been saved and
    // before the next bake starts.
    KivSpineBakeManage::getInstance()->releaseAimationFile(recipe.bakeName);

    const std::string file = recipe.bakeName + KivSpineBakeManage::kExtension;
    // The result is empty if the manager has written no such file.
    std::optional<std::string> bytes = readFile(folder / file);
    if (!bytes)
        throw BadValue("cannot write " + inQuotes(file));
    build.emit(file, std::move(*bytes), source.where);
}

} // namespace

void buildBakes(Build& build) {
    const auto sources = build.gather(build.sources.under("bakes", ".xml"), [&](const Source* source) {
        return namedItems(build.sources.expanded(*source), "bake", "bakes", source->path.stem());
    });
    // A fault ends one bake and the loop goes on. BadValue carries no place of its own, so the
    // work runs with that of its source.
    for (const Element& source : sources)
        build.attempt([&] { located(source.where, [&] { buildBake(build, source); }); });
}

} // namespace tools
