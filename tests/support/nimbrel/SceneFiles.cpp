/*
 * Compiles scenes from XML into a temporary asset folder and reads them back through the real
 * reader, on a fresh stage. Scenes and other bytes go through addFile, which also drops the cached
 * parse of that name. The last scene read is kept in root, and show puts it on the stage as well.
 */
#include "tests/support/nimbrel/SceneFiles.h"

#include "engine/base/EngineConfig.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Scene.h"
#include "nimbrel/reader/NimbrelProtobufCache.h"
#include "tests/support/engine/Stage.h"
#include "tools/scene/SceneCompiler.h"

#include <algorithm>

using namespace engine;

namespace support {
namespace {

Image plainImage(int width, int height, Color4B color) {
    Image image(width, height);
    std::ranges::fill(image.pixels(), color);
    return image;
}

} // namespace

SceneFiles::SceneFiles() : stage(freshStage()), library(nimbrel::NodeLoaderLibrary::newDefaultNodeLoaderLibrary()) {
    EngineConfig::setIgnoreSBXPath(true);
    EngineConfig::setSBXParticleUseEmitrate(true);
    EngineConfig::setDefaultEmptyPic("_NoImage.png");
    folder.addSystemFont();
    // The placeholder picture named above has to exist; its magenta stands out where a picture is
    // missing.
    addPicture("_NoImage.png", 2, 2, {255, 0, 255, 255});
}

void SceneFiles::addScene(const std::string& name, std::string_view xml) {
    // A name without a dot gets the ending: Test becomes Test.nimbrel, while Test.bin stays as it
    // is.
    addFile(name.find('.') == std::string::npos ? name + ".nimbrel" : name, tools::compileScene(xml));
}

void SceneFiles::addFile(const std::string& name, std::string_view bytes) {
    folder.write(name, bytes);
    // Without this, a scene written again under the same name could still be read from its earlier
    // parse.
    nimbrel::NimbrelProtobufCache::getInstance()->removeNimbrelInfoForKey(name);
}

void SceneFiles::addPicture(const std::string& name, int width, int height, Color4B color) {
    folder.write(name, plainImage(width, height, color));
}

SpriteFrame* SceneFiles::addFrame(const std::string& name, int width, int height) {
    // Lives in the frame cache alone; no picture file is written, unlike with addPicture.
    auto* frame = create<SpriteFrame>(create<Texture>(plainImage(width, height, {255, 255, 255, 255})));
    SpriteFrameCache::getInstance()->addSpriteFrame(frame, name);
    return frame;
}

Node* SceneFiles::read(std::string_view xml, Ref* owner) {
    // Each call overwrites the same file, so a scene that has to last, or that others embed, needs
    // addScene with a name of its own.
    addScene("Test", xml);
    return root = nimbrel::KIVReader(library).readNodeGraphFromFile("Test", owner);
}

Node* SceneFiles::show(std::string_view xml, Ref* owner) {
    // After a refusal root is null and nothing is added to the stage.
    if (!read(xml, owner))
        throw std::invalid_argument("The reader refuses the scene");
    stage->addChild(root);
    return root;
}

} // namespace support
