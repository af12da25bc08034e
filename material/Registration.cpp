// What this layer hands in to those below it when the program starts.

#include "engine/files/FileUtils.h"
#include "material/CustomMaterial.h"

using namespace engine;

namespace {

Material* loadCustomMaterial(const std::string& path) {
    // Shaders and pictures come from beside the file that was found, whatever other search paths hold.
    const std::string fullPath = FileUtils::getInstance()->fullPath(path);
    CustomMaterial* material = CustomMaterial::createWithFilename(fullPath.empty() ? path : fullPath);
    if (material)
        material->setMaterialPath(path);
    return material;
}

const bool registered = [] {
    Material::setLoader(loadCustomMaterial);
    return true;
}();

} // namespace
