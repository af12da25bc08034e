/*
 * Keeps the idling going: each finished timeline calls `playAnimWithID` again, which draws the
 * next at random, possibly the same one.
 */
#include "Classes/Game/Bubble/Buddy/BuddyRole.h"

#include "Classes/Tool/SceneFile.h"
#include "engine/base/Random.h"

BuddyRole* BuddyRole::Layer(const std::string& file) {
    return SceneFile(file).with<BuddyRole>("BuddyRole").read<BuddyRole>();
}

void BuddyRole::playAnimWithID(int id) {
    _buddyId = id;
    playAnim(std::to_string(engine::Random::effects().between(1, 3)));
}
