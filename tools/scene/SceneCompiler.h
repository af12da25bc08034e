#pragma once

#include "tools/source/Element.h"

#include <functional>

namespace tools {

/// The bytes of the scene file for the XML of one `<scene>`, or of its root node alone (see assets/README.md).
/// Throws SourceError.
std::string compileScene(std::string_view xml);

/// Something that a scene needs from the other assets.
struct Reference {
    enum class Kind { Frame, StretchedFrame, Scene, File, TextKey, Tree };

    Kind kind;
    std::string name;
    Location where;
};

struct CompiledScene {
    std::string bytes;
    std::vector<Reference> references;
};

struct SceneOptions {
    /// Also refuses what the reader takes but no screen can want: an animated root, keys after a timeline's end,
    /// two members of one name, a missing required property.
    bool strict = false;

    /// The timeline names of another scene, in the order of their ids.
    std::function<Words(const std::string& scene)> timelinesOf;
};

/// Compiles an expanded `<scene>`.
CompiledScene compileScene(const Element& scene, const SceneOptions& options);

/// The timeline names of an expanded `<scene>`, in the order of their ids.
Words timelineNames(const Element& scene);

} // namespace tools
