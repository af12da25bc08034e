#include "desktop/Wheel.h"

#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ScrollView.h"
#include "java/standin/AdNetwork.h"
#include "nimbrel/nodes/BlockTouchLayer.h"

#include <algorithm>
#include <ranges>

using namespace engine;

namespace desktop {
namespace {

constexpr float kPointsPerNotch = 160;
constexpr float kGlideSeconds = 0.08f;
/// The share of the way that is made at once, for a new glide stands still for a frame.
constexpr float kLeap = 0.2f;

/// That of a dialog, or the bare layer with which the game locks the whole scene.
bool isBarrier(const Node& node) {
    return dynamic_cast<const BlockTouchLayer*>(&node) ||
           (typeid(node) == typeid(Layer) && node.getChildrenCount() == 0 && dynamic_cast<Scene*>(node.getParent()));
}

/// The topmost scroll view at the point, or the barrier that comes before it.
Node* findTaker(Node& node, Vec2 point) {
    if (!node.isVisible())
        return nullptr;
    if (isBarrier(node) || (dynamic_cast<ScrollView*>(&node) && node.containsWorldPoint(point)))
        return &node;
    auto children = node.getChildren();
    std::ranges::stable_sort(children, {}, [](const Node* child) { return child->getLocalZOrder(); });
    for (Node* child : children | std::views::reverse) {
        if (Node* taker = findTaker(*child, point))
            return taker;
    }
    return nullptr;
}

} // namespace

void turnWheel(Vec2 worldPoint, float notches) {
    if (const auto* ads = java::AdNetwork::getInstance(); ads->showsConsentDialog() || ads->fullScreenAd())
        return;
    Scene* scene = Director::getInstance()->getRunningScene();
    auto* view = scene ? dynamic_cast<ScrollView*>(findTaker(*scene, worldPoint)) : nullptr;
    if (!view || view->getDirection() == ScrollView::Direction::Horizontal || !view->getTouches().empty())
        return;
    Vec2 goal = view->getGlideGoal();
    goal.y = std::max(std::min(goal.y - notches * kPointsPerNotch, 0.0f), view->minContainerOffset().y);
    view->setContentOffset(lerp(view->getContentOffset(), goal, kLeap));
    view->setContentOffsetInDuration(goal, kGlideSeconds);
}

} // namespace desktop
