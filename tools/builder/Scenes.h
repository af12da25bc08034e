#pragma once

#include "tools/builder/Build.h"
#include "tools/builder/text/Characters.h"
#include "tools/scene/SceneCompiler.h"

namespace tools {

/// Builds all scenes, and keeps what they need of each other and of the other assets.
class Scenes {
public:
    Scenes(Build& build, Characters& characters);

    std::set<std::string> stretchedFrames() const;

    /// Reports what a scene names but no source makes, and scenes that embed themselves.
    void checkReferences(Build& build, const std::set<std::string>& frames,
                         const std::set<std::string>& textKeys) const;

private:
    struct Scene {
        std::string file;
        bool usesSheets;
        std::vector<Reference> references;
    };

    const Scene* find(const std::string& name) const;
    bool embeds(const std::string& name, const Scene& wanted, std::set<const Scene*>& seen) const;

    std::vector<Scene> _scenes;
};

} // namespace tools
