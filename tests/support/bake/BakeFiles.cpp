/*
 * Makes small bakes with predictable numbers, writes them in the real file format and puts nodes
 * on stage that play them. A bake has to be added before a node can name it. What the renderer
 * drew can then be compared with the numbers that went in, as the u coordinate tells the slot and
 * x the frame.
 */
#include "tests/support/bake/BakeFiles.h"

#include "bake/file/KivSpineBakeManage.h"
#include "engine/files/FileUtils.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace support {

AnimationChannels slidingTriangles(const std::string& name, int frames, const DrawOrder& slots, int y) {
    AnimationChannels animation{.aimationName = name,
                                .drawOrderArr = {slots},
                                .drawOrderArrIndex = {{1, 0}},
                                .totalBakeFrame = frames,
                                .currentFrameRate = 15};
    for (const int index : slots) {
        SlotChannels slot{.slotName = "slot" + std::to_string(index),
                          .slotIndex = index,
                          .blendFuncArray = {{}},
                          .colorArray = {Color3B::white()},
                          .alphaArray = {255},
                          .uvArray = {UVSet(3, Vec2(index, 0))},
                          .indicesArray = {{0, 1, 2}}};
        // Frames count from 1, so in frame 3 the first corner has x = 30. Only positions get an
        // entry for each frame; colour, alpha, blending, texture coordinates and indices have a
        // single one, and the change flags name nothing but positions from frame 2 on.
        for (int frame = 1; frame <= frames; ++frame) {
            slot.posArray.push_back({BAKE_POS_INT::of(10 * frame, y), {0, 5}, {5, 5}});
            slot.frameChangeArr.push_back(frame > 1 ? SlotChannels::kPositions : 0);
        }
        animation.slotArr.emplace(index, std::move(slot));
    }
    for (int frame = 1; frame <= frames; ++frame)
        animation.boneAttachs["hand"].emplace_back(0, frame);
    return animation;
}

BakeFiles::BakeFiles() {
    // Each test starts with a new manager, apart from what an earlier one has loaded.
    KivSpineBakeManage::destoryInstance();
}

std::string BakeFiles::addBake(const std::string& name, const std::vector<AnimationChannels>& animations) {
    BakeModels models;
    for (const AnimationChannels& animation : animations)
        models[animation.aimationName] = makeRef<KivAnimationBakeModel>(animation);
    const std::string file = name + KivSpineBakeManage::kExtension;
    // The empty file comes first, so that fullPath has a file to find and the writer a place to
    // fill.
    addFile(file, "");
    spine::KivBakeSpineIO::write(FileUtils::getInstance()->fullPath(file), models);
    return FileUtils::getInstance()->readText(file);
}

KivBakeNode* BakeFiles::addNode(const std::string& bakeName) {
    KivBakeNode* node = KivBakeNode::create();
    node->setTexture(create<Texture>(1, 1));
    node->setBakeDataFile(bakeName + KivSpineBakeManage::kExtension);
    stage->addChild(node);
    return node;
}

std::span<const Vertex> drawnVertices() {
    // This is a view, not a copy: read it before another frame is drawn.
    return Director::getInstance()->getRenderer().getLastFrame().vertices;
}

} // namespace support
