// What this layer hands in to those below it when the program starts.

#include "material/CustomMaterial.h"
#include "material/QuorvPlistParticleSystemQuad.h"
#include "nimbrel/loaders/QuorvPlistParticleSystemQuadLoader.h"
#include "nimbrel/reader/LayerLoader.h"
#include "nimbrel/reader/NodeLoaderLibrary.h"

using namespace engine;
using namespace nimbrel;

namespace {

Material* loadCustomMaterial(const std::string& path) {
    CustomMaterial* material = CustomMaterial::createWithFilename(path);
    // A failed load is passed on to the caller as null.
    if (material)
        material->setMaterialPath(path);
    return material;
}

// The initializer does the work during static initialization, so nothing has to call it, and the
// bool only gives it something to initialize. It must not rely on globals of other files, which
// may not be constructed yet.
const bool registered = [] {
    Material::setLoader(loadCustomMaterial);
    NodeLoaderLibrary::addDefaultNodeLoader(
        "QuorvParticleSystem", LoaderOf<QuorvPlistParticleSystemQuad, QuorvPlistParticleSystemQuadLoader>::create);
    return true;
}();

} // namespace
