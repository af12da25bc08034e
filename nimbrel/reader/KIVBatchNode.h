#pragma once

#include "engine/base/Ref.h"
#include "nimbrel/reader/KIVBatchNodeManager.h"

#include <vector>

namespace engine {
class Node;
}

namespace nimbrel {

class KIVAnimationManager;

/// Hangs on the root of a batch scene file and makes its tree look all frames up again when the sheets were replaced.
class KIVBatchNode : public engine::Ref, public KIVBatchNodeListener {
public:
    using SpriteNames = std::map<std::string, std::vector<std::string>>;

    static KIVBatchNode* create() { return engine::autoreleased<KIVBatchNode>(); }
    ~KIVBatchNode() override;

    /// Registers under the player's file name. Only the first call counts.
    void setRootNode(engine::Node* root, KIVAnimationManager* player);
    void setBatchPlistSpriteNames(SpriteNames names) { _batchPlistSpriteNames = std::move(names); }
    const SpriteNames& getBatchPlistSpriteNames() const { return _batchPlistSpriteNames; }

    void onListener() override { mergeFinish(); }
    void mergeFinish();

private:
    void resetNode(engine::Node* node);

    engine::WeakPtr<engine::Node> _rootNode;
    engine::WeakPtr<KIVAnimationManager> _animationManager;
    SpriteNames _batchPlistSpriteNames;
    std::string _fileName;
};

} // namespace nimbrel
