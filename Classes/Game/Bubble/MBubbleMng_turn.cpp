/*
 * Carries a turn from the start of a shot to the check for the end of the game.
 * shootStartBubblesLogic resets what the last turn left on the bubbles; then validateBubble
 * resolves the landed shot held in _shot, or missShot handles a shot that came to nothing. Both
 * drop what hangs free and go through endTurn, which lets hazards, spawners and buddies act in a
 * fixed order and then renews the launcher. The steps share the selected flag, so those that use
 * it clear it first.
 */
#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"
#include "Classes/Game/Bubble/Hazard/MPlasterBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Obstacle/MIronBubble.h"
#include "Classes/Game/Bubble/Obstacle/MWallBubble.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/VqPlantformController.h"

#include <set>

using namespace engine;

namespace {

constexpr float kBalloonPause = 0.2f;

GameModelController& gameControl() {
    return *GameModelController::getInstance();
}

/// The id spares the many plain bubbles the cast; the cast rules out a plain bubble that only carries the id.
MWallBubble* asWall(MBubble* bubble) {
    return bubble && MBubble::isWallBubble(bubble->getID()) ? dynamic_cast<MWallBubble*>(bubble) : nullptr;
}

// Expects a bubble, not null. A plaster that is already dead counts as no plaster.
MPlasterBubble* asLivePlaster(MBubble* bubble) {
    auto* plaster = bubble->getID() == BubbleId::Plaster ? dynamic_cast<MPlasterBubble*>(bubble) : nullptr;
    return plaster && !plaster->getDead() ? plaster : nullptr;
}

// An awake spider threatens a buddy from any side, an awake live plaster only from a row above,
// where y is smaller.
bool isInDanger(MBubble* buddy) {
    return std::ranges::any_of(buddy->getRelatedMBubbles(true, false), [=](MBubble* neighbor) {
        const bool plasterAbove = asLivePlaster(neighbor) && neighbor->gridLocation().y < buddy->gridLocation().y;
        return !neighbor->isSleep() && (neighbor->isSpdr() || plasterAbove);
    });
}

/// Strike, match and after-strike of a landed shot; answers how long their effects last.
float resolve(MBubble* shot) {
    float time = shot->striked();
    // The state is read again after each step, because a strike or a match can burst the shot and
    // make the rest pointless. The times add up, as the effects play one after another.
    if (!shot->isExplode())
        time += shot->validate();
    // A shot that has burst a chain only waits to go; what reacts to a shot that stays is left alone.
    if (!shot->isExplode() && shot->getShootComboState() != BubbleComboState::Burst)
        time += shot->afterExplodeStrike();
    return time;
}

} // namespace

void MBubbleMng::runPhase(TurnPhase phase) {
    for (auto [index, bubble] : _board) {
        // Sleeping bubbles sit out every phase but the change of colour.
        if (phase == TurnPhase::ChangeColor || !bubble->isSleep())
            bubble->takeTurn(phase);
    }
}

void MBubbleMng::applyItem(int itemType) {
    for (auto [index, bubble] : _board)
        bubble->onItemUsed(itemType);
}

void MBubbleMng::shootStartBubblesLogic() {
    gameControl().beginTurn();
    runPhase(TurnPhase::ShotStart);
    clearSelected();
    for (auto [index, bubble] : _board) {
        bubble->setIsStriked(false);
        // A bubble that was to fall in an earlier turn but stayed must not keep that turn's time.
        bubble->setExplodeDelayTime(0);
    }
}

void MBubbleMng::validateBubble() {
    // The extra reference keeps the shot alive to the end of this method, even if its burst takes
    // it off the board or _shot is changed on the way.
    const RefPtr<MBubble> shot = _shot;
    if (!shot)
        return;
    BubbleList shoved;
    // Collected before resolve, which can take the bubbles around the shot off the board.
    shot->getShootAnimArray(shoved);
    // Both counts belong to one shot, so they are zeroed before anything can burst or fall.
    // handleComboEffect reads them later.
    gameControl().setEliminateNumStatistics(0);
    gameControl().setDropNumStatistics(0);

    const float time = resolve(shot);
    if (shot->getID() != BubbleId::Fire)
        shot->shootAnim(shoved);
    // The fall starts once the shot's effects and its wait are over, and `end` is when the last
    // bubble is done. It has to come before endTurn, so that the hazards act on what is left
    // hanging.
    const float end = dropBubbles_validate(time + shot->checkWaitState());
    endTurn(end, shot->getWaitExplodeSec());
}

void MBubbleMng::missShot() {
    // A side shot may have left itself there.
    _shot = nullptr;
    // With _shot empty, updateShootBubbleCombeLogic does nothing at the end of the turn, so the
    // miss is counted here.
    gameControl().missCombo();
    endTurn(dropBubbles(0), 0);
}

// The launcher is renewed after the board has spawned and changed colours, so its bubbles are
// matched against the final board. _shot is let go only after the combo step has read it.
void MBubbleMng::endTurn(float end, float wait) {
    shootEndBubblesLogic(end, wait);
    renewShootBubbles();
    _shot = nullptr;
    GameCenterController::getInstance()->checkGameOver(end);
}

// Resolves the bubble in a cell and drops what it frees, but leaves combo, hazards and launcher
// alone, so it does not count as a turn. An empty cell is ignored.
void MBubbleMng::validateBubble(Vec2 cell) {
    if (MBubble* shot = getBubbleWithGrid(cell)) {
        const float time = resolve(shot);
        dropBubbles(time + shot->checkWaitState());
    }
}

void MBubbleMng::validateDelay(float dropTime, float checkDelay) {
    // After a win the whole board comes down, and neither the buddy count nor the end of the game
    // is looked at again.
    if (gameControl().isGameWin()) {
        dropAllBubbles(0);
        return;
    }
    dropBubbles(dropTime);
    updateNoBuddyFirstRow();
    GameCenterController::getInstance()->checkGameOver(checkDelay);
}

// The order matters: plasters and spiders move before the buddies are checked, so an alarm
// reflects where the threats are now. The first row is counted last, after plasters and spawners
// have had their chance to change it.
void MBubbleMng::shootEndBubblesLogic(float end, float wait) {
    updateShootBubbleCombeLogic(wait);
    runPhase(TurnPhase::CountDown);
    MBubble::playToxinBubbleAnim();
    updatePlasterBubbleNum();
    updateCreateBubbleLogic();
    updateBubbleSpdrLogic();
    updateBuddyBubbleState();
    updateColorBubbleLogic();
    updateWallBubbleLogic();
    updateSkyBubble2Logic(end);
    updateNoBuddyFirstRow();
}

void MBubbleMng::updateShootBubbleCombeLogic(float wait) {
    if (!_shot)
        return;
    const BubbleComboState state = _shot->getShootComboState();
    if (state == BubbleComboState::Break)
        gameControl().missCombo();
    else
        gameControl().gainCombo(_shot->getScreenPosition(), state == BubbleComboState::Burst ? 1 : 0, wait);
}

void MBubbleMng::updatePlasterBubbleNum() {
    // Victims are noted first and overgrown after the loop, so the board is not changed while it
    // is walked. The set keeps a cell that two plasters chose from being overgrown twice.
    std::set<int> overgrown;
    for (auto [index, bubble] : _board) {
        MPlasterBubble* plaster = asLivePlaster(bubble);
        if (!plaster || plaster->isSleep() || !plaster->hasScrolledIn())
            continue;
        MBubble* victim = plaster->countDown();
        if (!victim)
            continue;
        if (!MBubble::holdsBuddy(victim->getID()))
            overgrown.insert(victim->getCellIndex());
        else if (!gameControl().isUsedPower(power::kAngel))
            return MPlasterBubble::smother(victim);
    }
    for (const int index : overgrown) {
        // A large bubble that loses its own cell takes the others along.
        if (MBubble* victim = _board.at(index))
            MPlasterBubble::overgrow(victim);
    }
}

void MBubbleMng::updateCreateBubbleLogic() {
    if (!gameControl().isUsedPower(power::kCreatorGuard))
        runPhase(TurnPhase::Spawn);
}

void MBubbleMng::updateColorBubbleLogic() {
    runPhase(TurnPhase::ChangeColor);
}

void MBubbleMng::updateBubbleSpdrLogic() {
    // The mark stands for a spider that has arrived this turn. Without it, one that moved to a
    // later cell would be met again by the same loop and move twice.
    clearSelected();
    for (auto [index, bubble] : _board) {
        if (!bubble->isSpdr() || bubble->isSelected() || bubble->isSleep())
            continue;
        BubbleList free = bubble->getRelatedMBubbles(true, false);
        // Two spiders do not share a bubble, and one with no free, awake neighbour stays where it
        // is.
        std::erase_if(free, [](const MBubble* neighbor) { return neighbor->isSpdr() || neighbor->isSleep(); });
        if (free.empty())
            continue;
        MBubble* next = chance::oneOf(free);
        next->addSpdrFormPosition(bubble->getPosition());
        next->setSelected(true);
        bubble->removeSpdr();
    }
}

void MBubbleMng::updateBuddyBubbleState() {
    clearSelected();
    const bool guarded = gameControl().isUsedPower(power::kAngel);
    // The scene has one alarm for all buddies, so it is switched once after the loop: one buddy in
    // danger is enough to keep it on.
    bool anyInDanger = false;
    for (auto [index, bubble] : _board) {
        auto* buddy = MBubble::holdsBuddy(bubble->getID()) ? dynamic_cast<MBuddyBubble*>(bubble) : nullptr;
        if (!buddy || buddy->isSleep())
            continue;
        if (!guarded && isInDanger(buddy)) {
            buddy->alert();
            anyInDanger = true;
        } else {
            buddy->safety();
        }
    }
    if (MNorGameScene* scene = stage::scene())
        anyInDanger ? scene->openAlertEffect() : scene->closeAlertEffect();
}

void MBubbleMng::updateWallBubbleLogic() {
    for (auto [index, bubble] : _board) {
        if (MWallBubble* wall = asWall(bubble); wall && wall->isValid() && !wall->isSleep())
            wall->setIsWaitAnim(false);
    }
}

// Looks at the cells around the point and not at the cell under it. Empty neighbours are fine,
// since asWall accepts null.
void MBubbleMng::setWallBubbleAnim(Vec2 screenPoint) {
    const Vec2 cell = MMap::ScreenLocation2Grid(screenPoint);
    for (const Vec2 step : MMapDirection::kAll) {
        if (MWallBubble* wall = asWall(getBubbleWithGrid(MMap::GridWithDirection(cell, step)));
            wall && wall->isWaitAnim())
            wall->playCollisionAnim();
    }
}

void MBubbleMng::update_ID_102BubbleLogic() {
    // By the direction from the shot to the iron.
    constexpr std::array<const char*, MMapDirection::Count> facingBack{"you_xia", "zuo_xia",   "you",
                                                                       "zuo",     "you_shang", "zuo_shang"};
    if (!_shot)
        return;
    const auto around = MMap::NeighborIndexes(_shot->getCellIndex());
    for (int direction = 0; direction < MMapDirection::Count; ++direction) {
        if (auto* iron = dynamic_cast<MIronBubble*>(_board.at(around[direction])))
            iron->playAnim(facingBack[direction]);
    }
}

// Gathers touching balloons into groups and bursts a group when none of its members touches
// anything but balloons. A balloon with no neighbours at all is a group of one and bursts too.
void MBubbleMng::updateSkyBubble2Logic(float end) {
    clearSelected();
    BubbleList idle;
    for (auto [index, first] : _board) {
        if (first->getID() != BubbleId::Balloon || !first->isValid() || first->isSleep() || first->isSelected())
            continue;
        first->setSelected(true);
        BubbleList group{first};
        bool holdsSomething = false;
        for (size_t next = 0; next < group.size(); ++next) {
            // Relies on getRelatedMBubbles leaving out selected bubbles. Otherwise two touching
            // balloons would keep adding each other and the loop would not end.
            for (MBubble* neighbor : group[next]->getRelatedMBubbles(true, false)) {
                if (neighbor->getID() == BubbleId::Balloon) {
                    neighbor->setSelected(true);
                    group.push_back(neighbor);
                } else {
                    holdsSomething = true;
                }
            }
        }
        if (!holdsSomething)
            idle.insert(idle.end(), group.begin(), group.end());
    }
    // Bursting waits until the walk over the board is finished, since it takes bubbles off the
    // grid.
    for (MBubble* balloon : idle)
        balloon->explode(end + kBalloonPause);
}

void MBubbleMng::updateNoBuddyFirstRow() {
    if (MMapData::getInstance()->getIsHaveBuddyLevel())
        return;
    // In levels without buddies, each free cell in row 1, the one below the ceiling row, counts as
    // a buddy. Falling from 3 to 2 updates the bar at once, while rising from 3 to 4 does not.
    int free = 0;
    for (int column = 0; column < MMap::kColumns; ++column)
        free += !getBubbleWithGrid({column, 1});
    const int before = MMapData::getInstance()->getBuddyNum();
    MMapData::getInstance()->setBuddyNum(free);
    // A gain is shown when its marker arrives at the bar.
    if (MGameTopBar* topBar = stage::topBar(); topBar && free < before)
        topBar->setTargetFriendString(false);
}

void MBubbleMng::renewShootBubbles() {
    MShooterLayer* launcher = stage::launcher();
    if (!launcher)
        return;
    const auto loaded = launcher->getAllShootBubble();
    // An empty slot or a special bubble needs no target. A single plain bubble whose colour is no
    // longer on offer renews the whole launcher.
    const auto hasTarget = [this](const MBubble* queued) {
        return !queued || MBubble::isSpecialBubble(queued->getNextId()) || offersColor(queued->getNextId());
    };
    if (GameCenterController::getInstance()->getGameplayModelRing() || !std::ranges::all_of(loaded, hasTarget))
        launcher->renewBubbles();
}

bool MBubbleMng::offersColor(int color) const {
    for (auto [index, bubble] : _board.descending()) {
        const int id = bubble->getNextId();
        // Change ids are one higher than colours, so colour 2 is looked up as 3.
        const bool matches = MBubble::isChangeBubble(id)
                                 ? std::ranges::count(bubble->getChangeIds(), color + 1) > 0
                                 : MBubble::isNotSpecialBubble(id) && BubbleId::colorOf(id) == color;
        if (matches && isWithinReach(bubble))
            return true;
    }
    return false;
}

float MBubbleMng::handleComboEffect(float time) {
    if (VqPlantformController::getInstance()->getShootFeedBack() != VqPlantformController::kShootFeedBackCombo)
        return time;
    using enum GameCenterController::ComboType;
    const float dropped = gameControl().getDropNumStatistics();
    const float total = dropped + gameControl().getEliminateNumStatistics();
    // Either count is enough. With 8 dropped and 7 eliminated the total of 15 earns the small
    // effect; 12 and 13 make 25 and earn the big one.
    if (dropped < 10 && total < 15)
        return time;
    return time +
           GameCenterController::getInstance()->playComboEffect(dropped >= 20 || total >= 25 ? Big : Small, time);
}
