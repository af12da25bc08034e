/*
 * Flies a likeness of a new bubble to its cell. start hangs the likeness under an Arrival node on
 * the rotation layer and puts finish at the end of its flight; finishAll reaches the same finish
 * early for flights still under way.
 */
#include "Classes/Game/Bubble/Spawn/Arrival.h"

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

constexpr const char* kName = "arrival";

} // namespace

void Arrival::start(MBubble* bubble, Vec2 from, float startScale, Action* flight, std::function<void()> arrive) {
    MBubble* likeness = MBubble::create(bubble->getID());
    if (!likeness)
        return;
    auto* arrival = engine::create<Arrival>();
    arrival->setName(kName);
    arrival->_arrive = whileAlive(bubble, std::move(arrive));
    stage::gameLayer()->getRotationLayer()->addChild(arrival);

    likeness->toOtherLayer(arrival);
    likeness->setPosition(from);
    likeness->setScale(startScale);
    likeness->runAction(act::sequence({flight, act::call([arrival] { arrival->finish(); })}));
}

void Arrival::finishAll() {
    const Node* board = stage::gameLayer() ? stage::gameLayer()->getRotationLayer() : nullptr;
    // finish takes the node off the layer, so each lookup finds another flight until none is left.
    while (auto* arrival = dynamic_cast<Arrival*>(board ? board->getChildByName(kName) : nullptr))
        arrival->finish();
}

void Arrival::finish() {
    // The callback is moved out first, since removing the node may destroy it together with its
    // members.
    const auto arrive = std::move(_arrive);
    removeFromParent();
    arrive();
}
