#include "Classes/Game/Bubble/Meteor/MeteorLasers.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"

namespace {

constexpr int Reach = 5;
constexpr size_t Lasers = 3;
constexpr float HitDelay = LaserFlightTime + 0.05f;

BubbleList findCandidates(const MBubble* meteor) {
    const int column = static_cast<int>(meteor->gridLocation().x);
    const int row = static_cast<int>(meteor->gridLocation().y);
    BubbleList candidates;
    for (int x = column - Reach; x <= column + Reach; ++x) {
        for (int y = std::max(row - Reach, 1); y <= row + Reach; ++y) {
            MBubble* bubble = MBubbleMng::getInstance()->getBubbleWithGrid({x, y});
            if (bubble && bubble != meteor && bubble->isValid() && !bubble->isSleep() &&
                MBubble::isMeteorBubbleTarget(bubble->getID()))
                candidates.push_back(bubble);
        }
    }
    return candidates;
}

BubbleList chooseTargets(BubbleList candidates) {
    if (candidates.size() <= Lasers)
        return candidates;
    BubbleList switches;
    std::ranges::copy_if(candidates, std::back_inserter(switches), MBubble::isLightSwitchBubble, &MBubble::getID);
    BubbleList targets;
    while (targets.size() < Lasers) {
        targets.push_back(chance::oneOf(targets.empty() && !switches.empty() ? switches : candidates));
        std::erase(candidates, targets.back());
    }
    return targets;
}

} // namespace

void fireMeteorLasers(const MBubble* meteor, float time) {
    const BubbleList targets = chooseTargets(findCandidates(meteor));
    // A meteor among the targets fires at once, and must not pick the others again.
    for (MBubble* target : targets)
        target->setIsValid(false);
    for (MBubble* target : targets) {
        AnimationController::getInstance()->playAnimationLaser(meteor->getPosition(), target->getPosition(), time,
                                                               LaserFlightTime);
        target->explode(time + HitDelay);
    }
}
