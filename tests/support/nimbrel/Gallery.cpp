/*
 * Adds the gallery folder to the search paths first, since samples.plist is then loaded by its
 * bare name, and registers the plain node loader for the class Cell.
 */
#include "tests/support/nimbrel/Gallery.h"

#include "engine/files/FileUtils.h"
#include "engine/render/SpriteFrameCache.h"

using namespace engine;

namespace support {

void addGallery(SceneFiles& files) {
    FileUtils::getInstance()->addSearchPath(GALLERY_FOLDER);
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile("samples.plist");
    files.library->registerNodeLoader<nimbrel::NodeLoader>("Cell");
}

} // namespace support
