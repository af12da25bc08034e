/*
 * Reads a scene file into a node tree, checks the root's class and connects the screens in it to
 * their timeline players. Missing members are reported only after the whole graph is read, when
 * the names have been assigned.
 */
#include "Classes/Tool/SceneFile.h"

#include "Classes/Tool/QCoreLayer.h"
#include "engine/base/Log.h"
#include "nimbrel/reader/KIVReader.h"

using namespace engine;

SceneFile::SceneFile(std::string name) : SceneFile(std::move(name), QCoreLayer::getQCoreLayerLibrary()) {}

SceneFile::SceneFile(std::string name, nimbrel::NodeLoaderLibrary* library)
    : _name(std::move(name)), _library(library) {}

Node* SceneFile::readRoot(bool (*isWanted)(Node*)) {
    nimbrel::KIVReader reader(_library);
    Node* root = reader.readNodeGraphFromFile(_name);
    if (!root)
        return nullptr;
    // `read` casts the result to `T` with `static_cast`, which is valid only because a root of
    // another class ends here as null.
    if (!isWanted(root)) {
        log::assertion("the root of the scene file \"" + _name + "\" is of another class than its screen");
        return nullptr;
    }
    for (const auto& [fileRoot, player] : *reader.getAnimationManagers())
        if (const auto* owner = dynamic_cast<SceneOwner*>(fileRoot))
            owner->reportUnboundMembers();
    if (auto* owner = dynamic_cast<SceneOwner*>(root))
        owner->setAnimManager(reader.getAnimationManagers());
    return root;
}
