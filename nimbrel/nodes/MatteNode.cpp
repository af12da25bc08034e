/*
 * Combines two render nodes into one picture, using the second as a mask for the first. Roles
 * follow the order in which addChild accepts the nodes, unless updateSubNode assigns them. On each
 * draw both nodes render their children to textures, and a shader then mixes these on one quad as
 * large as the matte. The algorithm type reaches the shader as four weights.
 */
#include "nimbrel/nodes/MatteNode.h"

#include "engine/render/ProgramCache.h"
#include "engine/render/ProgramState.h"
#include "engine/render/Renderer.h"
#include "nimbrel/nodes/MatteRenderNode.h"

using namespace engine;

namespace {

constexpr Size kInitialSize(100, 100);
// Serves both as the number of nodes that create adds and as the limit that addChild enforces.
constexpr int kRenderNodeCount = 2;

/// By algorithm type.
constexpr std::array kWeightUniforms{"u_alpha", "u_invert_alpha", "u_luma", "u_invert_luma"};

// With one weight at 1 and the rest at 0, `shown` picks a single measure of the mask. For a mask
// alpha of 0.25, u_alpha gives 0.25 and u_invert_alpha gives 0.75, and the background's alpha is
// multiplied by that. If all weights are 0, colour and alpha both become 0.
constexpr const char* matte_frag = R"(
uniform sampler2D u_background;
uniform sampler2D u_mask;
uniform float u_alpha;
uniform float u_invert_alpha;
uniform float u_luma;
uniform float u_invert_luma;
varying vec2 v_texCoord;

void main() {
    vec4 background = texture2D(u_background, v_texCoord);
    vec4 mask = texture2D(u_mask, v_texCoord);
    float luma = dot(mask.rgb, vec3(0.299, 0.587, 0.114));
    vec4 weights = vec4(u_alpha, u_invert_alpha, u_luma, u_invert_luma);
    float shown = dot(weights, vec4(mask.a, 1.0 - mask.a, luma, 1.0 - luma));
    gl_FragColor = vec4(background.rgb * dot(weights, vec4(1.0)), background.a * shown);
}
)";

} // namespace

MatteNode* MatteNode::create() {
    MatteNode* matte = createFromNimbrel();
    for (int i = 0; i < kRenderNodeCount; ++i)
        matte->addChild(MatteRenderNode::create());
    return matte;
}

bool MatteNode::init() {
    // Has to exist before setAlgorithmType, which writes the weights into it.
    _matteState = engine::create<ProgramState>(
        ProgramCache::getInstance()->getOrAdd("matteshader", Program::kStandardVertexSource, matte_frag));
    setAlgorithmType(_algorithmType);
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(kInitialSize);
    return Node::init();
}

void MatteNode::addChild(Node* child) {
    // The number of children serves as the z order, so the first gets 0 and the second 1.
    addChild(child, getChildrenCount());
}

void MatteNode::addChild(Node* child, int localZ, int tag) {
    // Happens before the checks below, so a node that is then refused has been resized all the
    // same.
    if (child)
        child->setContentSize(getContentSize());
    auto* renderNode = dynamic_cast<MatteRenderNode*>(child);
    if (!renderNode || getChildrenCount() >= kRenderNodeCount)
        return;
    Node::addChild(child, localZ, tag);
    // The parent shows whether the base class took the child. The count already includes it: 1
    // means background, 2 means mask.
    if (child->getParent() == this)
        (getChildrenCount() == 1 ? _backgroundNode : _maskNode) = renderNode;
}

void MatteNode::addBackgroundNode(Node* node) {
    if (_backgroundNode)
        _backgroundNode->addChild(node);
}

void MatteNode::addMaskNode(Node* node) {
    if (_maskNode)
        _maskNode->addChild(node);
}

void MatteNode::updateSubNode(MatteRenderNode* renderNode, const std::string& name) {
    if (name == "Background")
        _backgroundNode = renderNode;
    else if (name == "Mask")
        _maskNode = renderNode;
}

void MatteNode::setAlgorithmType(AlgorithmType type) {
    _algorithmType = type;
    // Luma, number 2, sets the weights to 0, 0, 1, 0. Writing all four clears the one set by the
    // previous type.
    for (size_t i = 0; i < kWeightUniforms.size(); ++i)
        _matteState->setUniform(kWeightUniforms[i], AlgorithmType(i) == type ? 1.0f : 0.0f);
}

void MatteNode::setContentSize(const Size& size) {
    Node::setContentSize(size);
    // Keeps both textures the same size as the quad, so that background and mask stay aligned.
    for (Node* renderNode : getChildren())
        renderNode->setContentSize(size);
}

void MatteNode::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    // The roles are weak pointers and may be empty, if a node was never added or has since gone.
    if (!_backgroundNode || !_maskNode)
        return;
    const RefPtr<Texture> backgroundTexture = _backgroundNode->renderTexture();
    const RefPtr<Texture> maskTexture = _maskNode->renderTexture();
    if (!backgroundTexture || !maskTexture)
        return;
    _matteState->setUniform("u_background", backgroundTexture);
    _matteState->setUniform("u_mask", maskTexture);

    Quad quad;
    quad.setRect({{}, getContentSize()});
    quad.setTexCorners(TexCorners().flipped(false, true));
    renderer.addQuad({backgroundTexture, _matteState, _blendFunc, getGlobalZOrder()}, quad, transform);
}
