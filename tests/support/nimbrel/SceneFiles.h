#pragma once

#include "engine/scene/Node.h"
#include "nimbrel/reader/KIVReader.h"
#include "tests/support/engine/AssetFolder.h"

#include <stdexcept>

namespace support {

/// A folder at the front of the search paths, into which a test writes its scenes (in the XML form of the assets) and
/// pictures, and a fresh stage to show them on. The engine's switches are those of the running game.
class SceneFiles {
public:
    SceneFiles();

    /// A name without an extension gets ".nimbrel".
    void addScene(const std::string& name, std::string_view xml);
    void addFile(const std::string& name, std::string_view bytes);
    void addPicture(const std::string& name, int width, int height, engine::Color4B color = {255, 255, 255, 255});
    /// Puts a white frame into the sprite-frame cache, as a preloaded sheet would.
    static engine::SpriteFrame* addFrame(const std::string& name, int width = 10, int height = 10);

    /// Reads the XML as the file "Test.nimbrel" with `library`; null when the reader refuses it.
    engine::Node* read(std::string_view xml, engine::Ref* owner = nullptr);
    /// The same, put on stage. Throws when the reader refuses it.
    engine::Node* show(std::string_view xml, engine::Ref* owner = nullptr);

    /// The node of that name in the scene shown last. Throws when there is none of that kind.
    template <class T = engine::Node>
    T& get(std::string_view name) const {
        auto* node = dynamic_cast<T*>(root->findDescendant(name));
        if (!node)
            throw std::invalid_argument("The scene has no such node: " + std::string(name));
        return *node;
    }
    nimbrel::KIVAnimationManager& player() const { return *nimbrel::KIVAnimationManager::fromNode(root); }

    AssetFolder folder;
    engine::Node* const stage;
    engine::RefPtr<nimbrel::NodeLoaderLibrary> library;
    engine::WeakPtr<engine::Node> root;
};

} // namespace support
