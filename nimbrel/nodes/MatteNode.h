#pragma once

#include "engine/render/BlendFunc.h"
#include "engine/scene/Node.h"

#include <string>

class MatteRenderNode;

/// Shows a background through a mask, as a track matte does. Its only children are two MatteRenderNodes: the first
/// holds the background, the second the mask.
class MatteNode : public engine::Node, public engine::BlendProtocol {
public:
    /// What of the mask lets the background show. With any other number nothing shows.
    enum class AlgorithmType { Alpha = 0, InvertedAlpha = 1, Luma = 2, InvertedLuma = 3 };

    using Node::addChild;

    /// With its two render nodes.
    static MatteNode* create();
    /// Without them: the scene file brings its own.
    static MatteNode* createFromNimbrel() { return engine::create<MatteNode>(); }
    bool init() override;

    void addChild(engine::Node* child) override;
    /// Gives the node the matte's size, but takes it only if it is one of the first two render nodes.
    void addChild(engine::Node* child, int localZ, int tag) override;

    void setAlgorithmType(AlgorithmType type);
    void setBlendFunc(const engine::BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    const engine::BlendFunc& getBlendFunc() const override { return _blendFunc; }

    void setContentSize(const engine::Size& size) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform, uint32_t flags) override;

    // For callers outside this repository.
    void addBackgroundNode(engine::Node* node);
    void addMaskNode(engine::Node* node);
    /// Gives a render node the role "Background" or "Mask".
    void updateSubNode(MatteRenderNode* renderNode, const std::string& name);
    AlgorithmType getAlgorithmType() const { return _algorithmType; }

private:
    engine::WeakPtr<MatteRenderNode> _backgroundNode;
    engine::WeakPtr<MatteRenderNode> _maskNode;
    AlgorithmType _algorithmType = AlgorithmType::Alpha;
    engine::BlendFunc _blendFunc = engine::BlendFunc::kPlain;
    engine::RefPtr<engine::ProgramState> _matteState;
};
