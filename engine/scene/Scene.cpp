/*
 * Makes a scene the size of the window, placed by its origin but turned about its centre.
 */
#include "engine/scene/Scene.h"

#include "engine/scene/Director.h"

namespace engine {

Scene::Scene() {
    setIgnoreAnchorPointForPosition(true);
    setAnchorPoint({0.5, 0.5});
}

bool Scene::init() {
    setContentSize(Director::getInstance()->getWinSize());
    return true;
}

} // namespace engine
