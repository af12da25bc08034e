/*
 * Maps class names to the loaders that make their nodes. A library starts with the built-in
 * loaders and then gets one from each added factory; the shared library is built on first use, and
 * the factories outlive it, so a rebuilt one has them again.
 */
#include "nimbrel/reader/NodeLoaderLibrary.h"

#include "nimbrel/loaders/DefaultLoaders.h"

#include <utility>

using namespace engine;

namespace nimbrel {
namespace {

NodeLoaderLibrary* sharedLibrary = nullptr;

std::map<std::string, NodeLoaderLibrary::LoaderFactory>& addedDefaults() {
    static auto* factories = new std::map<std::string, NodeLoaderLibrary::LoaderFactory>;
    return *factories;
}

} // namespace

NodeLoaderLibrary* NodeLoaderLibrary::getInstance() {
    if (!sharedLibrary) {
        sharedLibrary = newDefaultNodeLoaderLibrary();
        // The library is autoreleased, so without this reference it would go with the pool.
        sharedLibrary->retain();
    }
    return sharedLibrary;
}

void NodeLoaderLibrary::destroyInstance() {
    if (sharedLibrary)
        std::exchange(sharedLibrary, nullptr)->release();
}

NodeLoaderLibrary* NodeLoaderLibrary::newDefaultNodeLoaderLibrary() {
    auto* library = autoreleased<NodeLoaderLibrary>();
    library->registerDefaultNodeLoaders();
    return library;
}

// A shared library that already exists has read the factories, so it is given a loader directly.
// The call must come before the factory is moved away.
void NodeLoaderLibrary::addDefaultNodeLoader(const std::string& className, LoaderFactory factory) {
    if (sharedLibrary)
        sharedLibrary->registerNodeLoader(className, factory());
    addedDefaults().try_emplace(className, std::move(factory));
}

void NodeLoaderLibrary::registerDefaultNodeLoaders() {
    registerBuiltInLoaders(*this);
    for (const auto& [className, factory] : addedDefaults())
        registerNodeLoader(className, factory());
}

// The first loader of a name stays; to replace it, unregister the name first.
void NodeLoaderLibrary::registerNodeLoader(const std::string& className, NodeLoader* loader) {
    if (loader)
        _loaders.try_emplace(className, loader);
}

void NodeLoaderLibrary::unregisterNodeLoader(const std::string& className) {
    _loaders.erase(className);
}

NodeLoader* NodeLoaderLibrary::getNodeLoader(const std::string& className) const {
    const auto found = _loaders.find(className);
    return found == _loaders.end() ? nullptr : found->second.get();
}

void NodeLoaderLibrary::purge(bool releaseLoaders) {
    if (!releaseLoaders) {
        // The extra reference keeps the loaders alive when the map drops its own.
        for (const auto& [className, loader] : _loaders)
            loader->retain();
    }
    _loaders.clear();
}

} // namespace nimbrel
