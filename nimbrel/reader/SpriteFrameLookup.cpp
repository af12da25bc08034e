/*
 * Tries the sources of a frame in turn and touches files only after the frame cache has missed.
 * The struct holds references, so sheets recorded here are seen by whoever else shares the set,
 * and const methods can still add to it.
 */
#include "nimbrel/reader/SpriteFrameLookup.h"

#include "engine/base/EngineConfig.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

using namespace engine;

namespace nimbrel {
namespace {

SpriteFrame* frameOfWholePicture(const std::string& file) {
    Texture* texture = file.empty() ? nullptr : TextureCache::getInstance()->addImage(file);
    if (!texture)
        return nullptr;
    auto* frame = create<SpriteFrame>(texture);
    frame->setName(file);
    return frame;
}

} // namespace

SpriteFrame* SpriteFrameLookup::find(const std::string& frameName, const std::string& sheetName,
                                     bool useDefault) const {
    if (frameName.empty())
        return nullptr;
    const SpriteFrameCache* cache = SpriteFrameCache::getInstance();
    SpriteFrame* frame = cache->getSpriteFrameByName(frameName, preferredSheets);
    if (!frame) {
        // With root "ui/" and no sheet, the frame "a.png" is read from "ui/a.png".
        frame = EngineConfig::getIgnoreSBXPath() || sheetName.empty()
                    ? frameOfWholePicture(rootPath + frameName)
                    : cache->getSpriteFrameByName(frameName, {loadSheet(sheetName)});
    }
    return frame || !useDefault ? frame : frameOfWholePicture(EngineConfig::getDefaultEmptyPic());
}

std::string SpriteFrameLookup::loadSheet(const std::string& sheetName) const {
    const std::string sheet = rootPath + sheetName;
    // True only for a path that is new to the set, so a sheet is not loaded twice.
    if (loadedSheets.insert(sheet).second)
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet);
    return sheet;
}

} // namespace nimbrel
