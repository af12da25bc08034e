/*
 * Chooses a meteor's targets and shoots them. Candidates are gathered from the square of cells
 * round the meteor, cut down to three at most, marked invalid as far as the claim asks, and then
 * given a laser and an explosion each. The marking has to come before the explosions:
 * findCandidates takes only valid bubbles, so a meteor set off by one of these can't pick a
 * claimed target again.
 */
#include "Classes/Game/Bubble/Meteor/MeteorLasers.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"

namespace {

constexpr int kReach = 5;
constexpr size_t kLasers = 3;
constexpr float kHitDelay = kLaserFlightTime + 0.05f;

BubbleList findCandidates(const MBubble* meteor) {
    const int column = static_cast<int>(meteor->gridLocation().x);
    const int row = static_cast<int>(meteor->gridLocation().y);
    BubbleList candidates;
    for (int x = column - kReach; x <= column + kReach; ++x) {
        // Row 0 is left out: for a meteor in row 3 the scan covers rows 1 to 8, not -2 to 8.
        for (int y = std::max(row - kReach, 1); y <= row + kReach; ++y) {
            MBubble* bubble = MBubbleMng::getInstance()->getBubbleWithGrid({x, y});
            if (bubble && bubble != meteor && bubble->isValid() && !bubble->isSleep() &&
                MBubble::isMeteorBubbleTarget(bubble->getID()))
                candidates.push_back(bubble);
        }
    }
    return candidates;
}

struct Targets {
    BubbleList bubbles;
    /// Those before it are hit whatever the lot.
    size_t firstDrawn = 0;
};

Targets chooseTargets(BubbleList candidates) {
    if (candidates.size() <= kLasers)
        return {candidates, candidates.size()};
    BubbleList switches;
    std::ranges::copy_if(candidates, std::back_inserter(switches), MBubble::isLightSwitchBubble, &MBubble::getID);
    BubbleList targets;
    while (targets.size() < kLasers) {
        // Only the first pick is limited to switches; erasing each pick from the candidates keeps
        // the targets distinct.
        targets.push_back(chance::oneOf(targets.empty() && !switches.empty() ? switches : candidates));
        std::erase(candidates, targets.back());
    }
    return {targets, switches.empty() ? 0u : 1u};
}

} // namespace

void playMeteorAnim(const MBubble* meteor, float time, Claim claim) {
    const auto [targets, firstDrawn] = chooseTargets(findCandidates(meteor));
    // Under Claim::Drawn, three or fewer candidates put firstDrawn at the end, so none is claimed;
    // with a switch picked it is 1, so just the other two are.
    for (size_t i = claim == Claim::All ? 0 : firstDrawn; i < targets.size(); ++i)
        targets[i]->setIsValid(false);
    for (MBubble* target : targets) {
        AnimationController::getInstance()->playAnimationLaser(meteor->getPosition(), target->getPosition(), time,
                                                               kLaserFlightTime);
        target->explode(time + kHitDelay);
    }
}

void meteorMoveFinished() {
    MBubbleMng::getInstance()->validateDelay();
}
