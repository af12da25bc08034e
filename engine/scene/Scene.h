#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// The root of what is on screen, as large as the window.
class Scene : public Node {
public:
    static Scene* create() { return engine::create<Scene>(); }

    Scene();
    bool init() override;
};

} // namespace engine
