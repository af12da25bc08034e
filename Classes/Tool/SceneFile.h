#pragma once

#include "engine/scene/Layer.h"
#include "nimbrel/loaders/ControlButtonLoader.h"
#include "nimbrel/reader/LayerLoader.h"
#include "nimbrel/reader/NodeLoaderLibrary.h"

#include <string>
#include <type_traits>

namespace engine {
class ControlButton;
}

/// The loader of a class of the game: it knows the properties of the engine class that `T` is built on.
template <class T>
using LoaderOf =
    nimbrel::LoaderOf<T, std::conditional_t<std::is_base_of_v<engine::ControlButton, T>, nimbrel::ControlButtonLoader,
                                            std::conditional_t<std::is_base_of_v<engine::Layer, T>,
                                                               nimbrel::LayerLoader, nimbrel::NodeLoader>>>;

/// Reads one scene file into a screen:
///
///     SceneFile("SettingLayer").with<MSettingView>("MSettingView").read<MSettingView>()
class SceneFile {
public:
    /// The file may hold the engine's classes and those of `QCoreLayer::getQCoreLayerLibrary`.
    explicit SceneFile(std::string name);
    SceneFile(std::string name, nimbrel::NodeLoaderLibrary* library);

    /// Nodes of that class name become a `T`. The first registration of a name wins.
    template <class T>
    SceneFile& with(const std::string& className) {
        return withLoader<LoaderOf<T>>(className);
    }
    template <class Loader>
    SceneFile& withLoader(const std::string& className) {
        _library->registerNodeLoader<Loader>(className);
        return *this;
    }

    /// The autoreleased root, with its timeline player; null when the file is unreadable or its root no `T`. A root
    /// whose class name is the file's name needs no registration.
    template <class T>
    T* read() {
        with<T>(_name);
        const auto isT = [](engine::Node* root) { return dynamic_cast<T*>(root) != nullptr; };
        return static_cast<T*>(readRoot(isT));
    }

private:
    engine::Node* readRoot(bool (*isWanted)(engine::Node*));

    std::string _name;
    engine::RefPtr<nimbrel::NodeLoaderLibrary> _library;
};
