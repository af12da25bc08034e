/*
 * Compiles the scenes in two passes and later checks what they refer to. The constructor first
 * gathers and indexes all scene elements, because compiling one scene can ask for the timelines of
 * another. Each compiled scene is emitted, and its file name, sheet flag and references stay in
 * _scenes. stretchedFrames and checkReferences read only that list, and the check also needs the
 * outputs of the other builders.
 */
#include "tools/builder/Scenes.h"

#include "tools/script/TreeCompiler.h"

#include <algorithm>

namespace tools {

namespace {

std::string fileOf(const std::string& name) {
    // "menu" becomes menu.nimbrel, while menu.batchnimbrel keeps its name.
    return Path(name).has_extension() ? name : name + ".nimbrel";
}

/// The reader ignores the extension of an embedded scene's name.
Words candidatesFor(const std::string& name) {
    // The order is the order of preference: menu.batchnimbrel finds menu.nimbrel first if both
    // exist.
    return {Path(name).replace_extension(".nimbrel"), Path(name).replace_extension(".batchnimbrel"), name};
}

void noteCharacters(const Element& element, Characters& characters) {
    for (const Attribute& attribute : element.attributes)
        characters.note(attribute.value, attribute.where);
    for (const Element& child : element.children)
        noteCharacters(child, characters);
}

} // namespace

Scenes::Scenes(Build& build, Characters& characters) {
    const auto sources = build.gather(build.sources.under("scenes", ".xml"), [&](const Source* source) {
        return namedItems(build.sources.expanded(*source), "scene", "scenes", source->path.stem());
    });
    // The pointers lead into sources, which stays unchanged until the constructor ends. For two
    // scenes with the same file name, the later one wins here.
    std::map<std::string, const Element*> byFile;
    for (const Element& source : sources) {
        byFile[fileOf(source.value("name"))] = &source;
        build.attempt([&] { noteCharacters(source, characters); });
    }

    // Looks in the source elements and not in _scenes, which is not filled until all scenes are
    // compiled.
    const auto timelinesOf = [&](const std::string& name) {
        for (const std::string& file : candidatesFor(name)) {
            if (const auto found = byFile.find(file); found != byFile.end())
                return timelineNames(*found->second);
        }
        throw BadValue("there is no scene " + inQuotes(name));
    };
    _scenes = build.gather(sources, [&](const Element& source) {
        CompiledScene compiled = compileScene(source, {.strict = true, .timelinesOf = timelinesOf});
        const std::string file = fileOf(source.value("name"));
        build.emit(file, std::move(compiled.bytes), source.where);
        // A scene counts as using sheets unless its "sheets" flag says otherwise.
        return std::vector<Scene>{{file, source.flag("sheets", true), std::move(compiled.references)}};
    });
}

std::set<std::string> Scenes::stretchedFrames() const {
    std::set<std::string> frames;
    for (const Scene& scene : _scenes) {
        for (const Reference& reference : scene.references) {
            if (reference.kind == Reference::Kind::StretchedFrame)
                frames.insert(reference.name);
        }
    }
    return frames;
}

// The pointer leads into _scenes, which does not change after construction; null means that no
// candidate name matches.
const Scenes::Scene* Scenes::find(const std::string& name) const {
    for (const std::string& file : candidatesFor(name)) {
        if (const auto found = std::ranges::find(_scenes, file, &Scene::file); found != _scenes.end())
            return &*found;
    }
    return nullptr;
}

// Searches depth first from the named scene for the wanted one. The set of seen scenes ends the
// search on loops that do not contain the wanted scene. If A embeds B and B embeds A, both get the
// fault, but a scene C that embeds A does not, since the loop never leads back to C.
bool Scenes::embeds(const std::string& name, const Scene& wanted, std::set<const Scene*>& seen) const {
    const Scene* scene = find(name);
    if (!scene || !seen.insert(scene).second)
        return false;
    return scene == &wanted || std::ranges::any_of(scene->references, [&](const Reference& reference) {
               return reference.kind == Reference::Kind::Scene && embeds(reference.name, wanted, seen);
           });
}

// Call this after every builder whose files a scene may name has emitted them, since files and
// trees are looked up in the outputs. An empty fault means that the reference is good.
void Scenes::checkReferences(Build& build, const std::set<std::string>& frames,
                             const std::set<std::string>& textKeys) const {
    const auto faultOf = [&](const Scene& scene, const Reference& reference) -> std::string {
        const std::string& name = reference.name;
        const bool isFile = build.outputs().contains(name);
        // Starts empty for each reference, or scenes seen from an earlier one would be skipped.
        std::set<const Scene*> seen;
        switch (reference.kind) {
        case Reference::Kind::File: return isFile ? "" : "no source makes the file ";
        case Reference::Kind::TextKey: return textKeys.contains(name) ? "" : "there is no text ";
        case Reference::Kind::Tree:
            return build.outputs().contains(treeFileOf(name)) || build.outputs().contains(name + ".xml")
                       ? ""
                       : "there is no tree ";
        case Reference::Kind::Scene:
            return !find(name)                 ? "there is no scene "
                   : embeds(name, scene, seen) ? "the scene embeds itself through "
                                               : "";
        // The remaining kinds name pictures. One that is in no sheet may still be a file of its
        // own, and one in a sheet needs a scene that is shown with sheets.
        default:
            if (!frames.contains(name))
                return isFile ? "" : "there is no picture ";
            return scene.usesSheets ? "" : "the scene is shown without sheets, but a sheet holds ";
        }
    };
    for (const Scene& scene : _scenes) {
        for (const Reference& reference : scene.references) {
            // Thrown inside attempt, one reference at a time, so that each fault has its own
            // place.
            if (const std::string fault = faultOf(scene, reference); !fault.empty())
                build.attempt([&] { throw SourceError(reference.where, fault + inQuotes(reference.name)); });
        }
    }
}

} // namespace tools
