#pragma once

#include "engine/base/Ref.h"
#include "nimbrel/reader/NodeLoader.h"

#include <functional>
#include <map>
#include <string>

namespace nimbrel {

/// Maps the class names of scene files to the loaders that create their nodes.
class NodeLoaderLibrary : public engine::Ref {
public:
    using LoaderFactory = std::function<NodeLoader*()>;

    /// The shared library, for code that registers nothing of its own.
    static NodeLoaderLibrary* getInstance();
    static void destroyInstance();
    /// A new autoreleased library with the default registrations.
    static NodeLoaderLibrary* newDefaultNodeLoaderLibrary();
    /// Lets a layer above this one add a node kind to the defaults of the shared library and of all made from now on.
    static void addDefaultNodeLoader(const std::string& className, LoaderFactory factory);

    virtual void registerDefaultNodeLoaders();
    /// The first registration of a name wins.
    void registerNodeLoader(const std::string& className, NodeLoader* loader);
    template <class Loader>
    void registerNodeLoader(const std::string& className) {
        registerNodeLoader(className, engine::create<Loader>());
    }
    void unregisterNodeLoader(const std::string& className);
    NodeLoader* getNodeLoader(const std::string& className) const;
    /// Empties the library. Without `releaseLoaders` its references pass to the caller.
    void purge(bool releaseLoaders);

private:
    std::map<std::string, engine::RefPtr<NodeLoader>> _loaders;
};

} // namespace nimbrel
