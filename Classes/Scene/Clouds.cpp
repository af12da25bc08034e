/*
 * Hides a change of stage behind an animation of clouds. close() plays "in" over the old scene,
 * detaches the layer and hands it to the callback, which passes the same node to open() to play
 * "out" over the new scene. Between the two the node has no parent, so whoever holds it must keep
 * a reference until open() has added it again.
 */
#include "Classes/Scene/Clouds.h"

#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/QCoreLayer.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;

namespace {

constexpr const char* kFile = "OpenDance";

// Null when the node is no QCoreLayer or has no "quad" particles, so callers test the result.
ParticleSystem* sparklesOf(Node* clouds) {
    auto* layer = dynamic_cast<QCoreLayer*>(clouds);
    return layer ? layer->getSbxVarByName<ParticleSystem>("quad") : nullptr;
}

/// A scene that is being replaced is drawn, and takes touches, until the next frame begins, while the clouds have
/// already moved on. A still of them stands in.
void coverOutgoingScene(int z) {
    // Without a next scene nothing is being replaced, and no still is needed.
    const Director* director = Director::getInstance();
    if (!director->getRunningScene() || !director->getNextScene())
        return;
    const RefPtr<Node> still = screen::effect(kFile);
    // Sets the still to the start of "out", the sequence that open() plays on the real clouds.
    if (nimbrel::KIVAnimationManager* player = screen::playerOf(still))
        player->refreshStatusOnFirstFream(player->getSequenceId("out"), 0);
    CoreFunc::swallowTouches(still);
    director->getRunningScene()->addChild(still, z);
    // The timer belongs to the scene manager and not to the outgoing scene, and the captured
    // RefPtr keeps the still valid until it fires.
    CoreFunc::DelaySchedule([still](float) { still->removeFromParent(); }, TzSceneMng::getInstance(), 0);
}

} // namespace

void clouds::close(Node* scene, int z, std::function<void(Node*)> covered) {
    QCoreLayer* layer = screen::trailEffect(kFile);
    // With no scene to cover, the callback runs before close() returns, and no animation is
    // played.
    if (!scene)
        return covered(layer);
    CoreFunc::swallowTouches(layer);
    if (ParticleSystem* sparkles = sparklesOf(layer))
        layer->setCallFuncCallback(whileAlive(sparkles, [sparkles](Node*, int) { sparkles->stopSystem(); }));
    scene->addChild(layer, z);
    screen::play(layer, "in", [layer, covered = std::move(covered)] {
        // Leaving the parent could release the last reference, so this one keeps the layer alive
        // while `covered` runs. Passing false leaves its actions and timers in place.
        const RefPtr<Node> held = layer;
        held->removeFromParentAndCleanup(false);
        covered(held);
    });
}

void clouds::open(Node* closed, int z, std::function<void()> gone) {
    coverOutgoingScene(z);
    if (Scene* scene = screen::comingScene())
        scene->addChild(closed, z);
    if (ParticleSystem* sparkles = sparklesOf(closed))
        sparkles->setPositionType(ParticleSystem::PositionType::Grouped);
    screen::playAndRemove(closed, "out", std::move(gone));
}
