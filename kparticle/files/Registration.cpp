// Puts the module particles among the default loaders when the program starts.

#include "kparticle/files/KParticleSystemLoader.h"
#include "nimbrel/reader/NodeLoaderLibrary.h"

namespace nimbrel {
namespace {

const bool registered =
    (NodeLoaderLibrary::addDefaultNodeLoader("KParticleSystem", engine::create<KParticleSystemLoader>), true);

} // namespace
} // namespace nimbrel
