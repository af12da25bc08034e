/*
 * Loads the layer from its scene file and answers the names onLevelShowCallback1 to
 * onLevelShowCallback10 on itself with handlers that do nothing; other names get an empty handler.
 */
#include "Classes/Game/Home/Map/SpiderMoveLayer.h"

#include "engine/base/Strings.h"

namespace {

constexpr int kCallbacks = 10;

} // namespace

SpiderMoveLayer* SpiderMoveLayer::LoadFromSBXI() {
    return SceneFile("zhizhujuntuan").read<SpiderMoveLayer>();
}

nimbrel::CallFuncHandler SpiderMoveLayer::onResolveKIVCallFuncSelector(engine::Ref* target, const std::string& name) {
    for (int i = 1; i <= kCallbacks; ++i) {
        if (target == this && name == engine::format("onLevelShowCallback%d", i))
            return [](engine::Node*) {};
    }
    return {};
}
