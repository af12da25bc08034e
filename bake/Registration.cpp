// What this layer hands in to those below it when the program starts.

#include "bake/node/KivBakeNode.h"
#include "nimbrel/loaders/KivBakeNodeLoader.h"
#include "nimbrel/reader/NodeLoaderLibrary.h"

using namespace nimbrel;

namespace {

const bool registered = [] {
    NodeLoaderLibrary::addDefaultNodeLoader("KivBakeNode", engine::create<KivBakeNodeLoaderOf<KivBakeNode>>);
    return true;
}();

} // namespace
