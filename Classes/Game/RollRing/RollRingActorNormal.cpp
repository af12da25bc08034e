/*
 * Builds picture and burst from the id: 3 shows bubbles_ball_3.png and plays timeline 3 of
 * NormalEffect3.
 */
#include "Classes/Game/RollRing/RollRingActorNormal.h"

#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

void RollRingActorNormal::onAfterCreated() {
    addChild(Sprite::createWithSpriteFrameName(format("bubbles_ball_%d.png", getID())));
}

void RollRingActorNormal::playExplodeFx() {
    playFx(format("NormalEffect%d", getID()), format("%d", getID()));
}
