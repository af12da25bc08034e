#pragma once

namespace nimbrel {

class NodeLoaderLibrary;

/// Registers a new loader for each node kind of the engine and of this layer, under the key that scene files use.
void registerBuiltInLoaders(NodeLoaderLibrary& library);

} // namespace nimbrel
