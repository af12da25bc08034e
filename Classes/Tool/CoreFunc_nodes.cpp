/*
 * Fits nodes to the screen, converts points into and out of the game camera's layer, and recolours
 * sprites through shaders. The layout helpers scale by the visible height measured against the
 * design size in CoreFunc. The point conversions ask for the current game scene at each call and
 * return the point unchanged while there is none. The gray and overlay helpers treat one sprite or
 * a whole subtree and share their programs through ProgramCache; handleColorOverlayWithName builds
 * its own.
 */
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Program.h"
#include "engine/render/ProgramCache.h"
#include "engine/render/ProgramState.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Director.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace {

constexpr float kDesignAspect = CoreFunc::kDesignHeight / CoreFunc::kDesignWidth;
constexpr const char* kOverlayShader = "overlay.fsh";

Size visibleSize() {
    return Director::getInstance()->getVisibleSize();
}

/// The visible height as a share of the design's.
float heightShare() {
    return visibleSize().height / CoreFunc::kDesignHeight;
}

Node* cameraLayer() {
    auto* scene = TzSceneMng::getInstance()->getGameScene();
    return scene ? scene->getCameraWrapperLayer() : nullptr;
}

Program* buildProgram(const std::string& fragmentFile) {
    return create<Program>(Program::kStandardVertexSource, Program::readShader(fragmentFile));
}

// The file is read only when the key is not cached, so each key must stand for one fragment file.
// A null program is not stored, so the next call tries to build it again.
Program* cachedProgram(const std::string& key, const std::string& fragmentFile) {
    auto* cache = ProgramCache::getInstance();
    Program* program = cache->getProgram(key);
    if (!program && (program = buildProgram(fragmentFile)))
        cache->addProgram(program, key);
    return program;
}

void forEachSprite(Node* node, const std::function<void(Sprite*)>& change) {
    if (!node)
        return;
    if (auto* sprite = dynamic_cast<Sprite*>(node))
        change(sprite);
    for (Node* child : node->getChildren())
        forEachSprite(child, change);
}

} // namespace

// Tests in the node's own space, so extra is in the node's units and grows with its scale. Half of
// it goes to each side: a 100 by 50 node with an extra of 20 by 10 accepts x from -10 to 110 and y
// from -5 to 55.
bool CoreFunc::IsTouch(const Touch* touch, const Node* node, Size extra) {
    const Size size = node->getContentSize();
    const Rect area(-extra.center(), {size.width + extra.width, size.height + extra.height});
    return area.contains(node->convertTouchToNodeSpace(touch));
}

bool CoreFunc::isWideScreen() {
    constexpr float kWideBelow = 1.5f;
    return visibleSize().height / visibleSize().width < kWideBelow;
}

void CoreFunc::SmartScaleHeight(Node* layer) {
    if (!isWideScreen())
        return;
    // Dividing the height by the share makes up for the scale: at a share of 0.8, a height of 1000
    // becomes 1250 and is drawn as 1000. The height is read back from the layer, so a second call
    // would enlarge it again.
    const Size size = layer->getContentSize();
    layer->setScale(heightShare());
    layer->setContentSize({size.width, size.height / heightShare()});
}

void CoreFunc::SmartScaleHeightNoContentSize(Node* node) {
    GorvanTool::smartScaleHeightNoContentSize(node);
}

void CoreFunc::adaptBackGroudByWinSize(Node* node) {
    if (node && visibleSize().height / visibleSize().width > kDesignAspect)
        node->setScale(heightShare());
}

Size CoreFunc::getScaleContentSize() {
    return {visibleSize().height / kDesignAspect, visibleSize().height};
}

Vec2 CoreFunc::ConvertToSmartScaleSpace(Vec2 worldPoint) {
    const Node* camera = cameraLayer();
    return camera ? camera->convertToNodeSpace(worldPoint) : worldPoint;
}

Vec2 CoreFunc::ConvertToSmartScaleWolrdSpace(Vec2 point) {
    const Node* camera = cameraLayer();
    return camera ? camera->convertToWorldSpace(point) : point;
}

// Moves the position along with the anchor so that the picture stays in place. A 100 by 40 node at
// scale 2 going from anchor (0, 0) to (0.5, 0.5) is moved by (100, 40). Rotation does not enter
// the sum.
void CoreFunc::setSafeAnchor(Node* node, float anchorX, float anchorY) {
    const Vec2 before = node->getAnchorPointInPoints();
    node->setAnchorPoint({anchorX, anchorY});
    const Vec2 shift = node->getAnchorPointInPoints() - before;
    node->setPosition(node->getPosition() + Vec2(shift.x * node->getScaleX(), shift.y * node->getScaleY()));
}

Color3B CoreFunc::GetColorValue(int bubbleId) {
    static constexpr Color3B kColors[] = {{0, 0, 255},   {255, 0, 0},   {255, 255, 0},  {0, 255, 0},
                                          {225, 0, 255}, {94, 17, 187}, {45, 230, 220}, {120, 15, 15}};
    constexpr Color3B kColorless{255, 255, 156};
    // The last digit picks the colour: id 12 takes entry 2, yellow. Ids from 100 to 999, the
    // digits 8 and 9, and negative remainders get kColorless.
    const bool isSpecialKind = bubbleId >= 100 && bubbleId <= 999;
    const int digit = bubbleId % 10;
    return isSpecialKind || digit < 0 || digit >= std::ssize(kColors) ? kColorless : kColors[digit];
}

void CoreFunc::AddColorGray(Sprite* sprite) {
    if (sprite)
        sprite->setProgram(cachedProgram("gray", "gray.txt"));
}

void CoreFunc::AddAllColorGray(Node* node) {
    forEachSprite(node, AddColorGray);
}

// A positive tag keeps a sprite out of the overlay; addColorOverlay still goes on to its children.
void CoreFunc::handleColorOverlay(Sprite* sprite, Color3B color) {
    if (!sprite || sprite->getTag() > 0)
        return;
    sprite->setColor(color);
    sprite->setProgram(cachedProgram("overlay", kOverlayShader));
}

void CoreFunc::addColorOverlay(Node* node, Color3B color) {
    forEachSprite(node, [color](Sprite* sprite) { handleColorOverlay(sprite, color); });
}

void CoreFunc::handleColorOverlayWithName(Sprite* sprite, Color3B color, const std::string& textureFile) {
    if (!sprite)
        return;
    sprite->setColor(color);
    if (Program* program = buildProgram(kOverlayShader)) {
        auto* state = create<ProgramState>(program);
        state->setUniform("u_texture", RefPtr<Texture>(TextureCache::getInstance()->addImage(textureFile)));
        sprite->setProgramState(state);
    }
}

void CoreFunc::setCascadeOpacityEnabledAll(Node* node) {
    if (!node)
        return;
    node->setCascadeOpacityEnabled(true);
    for (Node* child : node->getChildren())
        if (!child->isCascadeColorEnabled())
            child->setCascadeOpacityEnabled(true);
}
