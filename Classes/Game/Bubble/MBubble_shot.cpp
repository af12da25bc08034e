/*
 * Plays out the landing of a shot: neighbours are struck, the chain is measured and burst, and
 * what lies around a burst bubble reacts. The steps hand decisions on through `_comboState`,
 * `_waitExplodeDelay` and `_waitsToExplode`; the last is set in `striked` or `burstChain` and used
 * up by `checkWaitState`. Most steps return a time in seconds by which the caller can pace what
 * follows.
 */
#include "Classes/Game/Bubble/Blast/MStarBubble.h"
#include "Classes/Game/Bubble/Bonus/MCrossBubble.h"
#include "Classes/Game/Bubble/Hazard/MToxinBubble.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Swallow/MBogBubble2.h"
#include "Classes/Game/Bubble/Swallow/MStabBubble.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Tool/Sound.h"

using namespace engine;

namespace {

constexpr int kSmallestChain = 3;
constexpr float kStarBurstTime = 1;
/// A swallowed shot is hidden at once, and removed when the turn is surely done with it.
constexpr float kUnseenLifetime = 0.6f;
constexpr float kPollutionTime = 25.0f / 30;
constexpr float kCureDelay = 1.1f;

MBubbleMng& board() {
    return *MBubbleMng::getInstance();
}

/// The times at which the members of a chain burst: the gaps narrow from 0.09 s until they are all but gone.
class ChainRhythm {
public:
    // The first three calls give 0.09, 0.175 and 0.255 when `quicken` is called after each;
    // without it the gap stays the same.
    float nextTime() { return _time += _haste > kFullHaste ? 0.03f : 0.1f - _haste; }
    void quicken() { _haste = _haste > kFullHaste ? kFullHaste : _haste + 0.005f; }

private:
    static constexpr float kFullHaste = 0.097f;

    float _time = 0;
    float _haste = 0.01f;
};

bool hasId(const BubbleList& bubbles, int id) {
    return std::ranges::find(bubbles, id, &MBubble::getID) != bubbles.end();
}

} // namespace

BubbleList MBubble::getReactingNeighbors() {
    clearAllSelected();
    BubbleList neighbors = getRelatedMBubbles(true, true);
    std::erase_if(neighbors, [](const MBubble* neighbor) { return !neighbor->canReact(); });
    return neighbors;
}

float MBubble::striked() {
    setIsValid(true);
    setVisible(true);
    const BubbleList neighbors = getReactingNeighbors();
    // A pass of its own, so that both flags rest on the ids the shot met, before any neighbour
    // reacts.
    for (const MBubble* neighbor : neighbors) {
        if (isToShooterWaitExplodeBubble(neighbor->getID()))
            _waitsToExplode = true;
        if (isContinueCombo(neighbor->getID()))
            _comboState = BubbleComboState::Keep;
    }

    float wait = 0;
    // Waits add up instead of overlapping: neighbours that ask for 0.5 and 0.3 s make 0.8 s. Both
    // overloads are called, one with the shot's id and one with the shot itself.
    for (MBubble* neighbor : neighbors)
        wait += neighbor->onStriked(_id) + neighbor->onStriked(this);
    return wait;
}

// The cell is freed at once, while the node lives on for a while. A bubble that is already
// exploding is left alone, so a second call does no harm.
float MBubble::shrink(float time, Vec2) {
    if (_exploding)
        return time;
    _exploding = true;
    setVisible(false);
    leaveGrid();
    showLater(time + kUnseenLifetime, [this] { removeFromParent(); });
    return time;
}

float MBubble::validate() {
    if (_exploding)
        return 0;
    setIsValid(true);
    setVisible(true);
    const BubbleList chain = board().getChainedBubbles(gridLocation());
    // Bubbles of the round-explode kind belong to the chain but do not count towards its length:
    // two plain ones and one of these make 2, which is too short.
    const int size = std::ranges::count_if(chain, [](MBubble* member) { return !isRoundExplodeBubble(member->_id); });
    // Stars go off whether or not the chain is long enough. A shot that only sets off a star still
    // takes the short branch below, but returns the star's burst time.
    const bool starred = triggerStars();
    float end = starred ? kStarBurstTime : 0;

    MPlayerData* player = MPlayerData::getInstance();
    if (size < kSmallestChain) {
        Sound::Shared()->playSoundEffect("_fantan.mp3");
        if (player->getIsCanShoot())
            player->addLostShootTime();
    } else {
        // Has to come before the sound is scheduled, because it may set `_waitExplodeDelay` to
        // zero.
        end = burstChain(chain, starred);
        _comboState = BubbleComboState::Burst;
        showLater(_waitExplodeDelay, [size] { playPopSound(size); });
        player->setLostShootTime(0);
    }

    // `burstChain` has read the first-strike marks by now; cleared any earlier, they could not cut
    // its delay.
    clearAllSelected();
    for (MBubble* neighbor : getRelatedMBubbles(true, true))
        neighbor->setIsFirstStriked(false);
    playToxinBubbleAnim();
    return end;
}

// Asks about snow without melting it, and a star under snow stays quiet. The combo state set here
// is overwritten by `validate` if the chain bursts too.
bool MBubble::triggerStars() {
    bool triggered = false;
    for (MBubble* neighbor : getRelatedMBubbles(true, true)) {
        auto* star = dynamic_cast<MStarBubble*>(neighbor);
        if (!star || star->isSnow(false))
            continue;
        star->explodeForBubbleId(_id);
        _comboState = BubbleComboState::Keep;
        triggered = true;
    }
    return triggered;
}

// Walks the chain in order and gives each member its own beat. The result is the latest end and
// not a sum, since the bursts overlap.
float MBubble::burstChain(const BubbleList& chain, bool starBurstsIt) {
    if (!_validateBubble)
        _waitsToExplode = true;
    if (std::ranges::any_of(chain, [](MBubble* m) { return isNormalBubble(m->_id) && m->getIsFirstStriked(); }))
        _waitExplodeDelay = 0;

    ChainRhythm rhythm;
    float end = starBurstsIt ? kStarBurstTime : 0;
    int count = 0;
    bool anyChanges = false;
    for (MBubble* member : chain) {
        const float time = rhythm.nextTime();
        if (isRoundExplodeBubble(member->_id)) {
            if (member->scheduleChange(_id, time)) {
                anyChanges = true;
                end = std::max(end, time);
            }
        } else if (member->_waitsToExplode) {
            // Left for `checkWaitState` to explode. Such a member uses up a beat, but is not
            // counted and does not quicken the rhythm.
            continue;
        } else if (!starBurstsIt) {
            // When a star bursts the chain, the members are not exploded here, though they still
            // count in the statistics.
            end = std::max(end, member->explode(time));
        }
        ++count;
        rhythm.quicken();
    }

    GameModelController* game = GameModelController::getInstance();
    game->setEliminateNumStatistics(game->getEliminateNumStatistics() + static_cast<float>(count));
    // Changed bubbles may form new chains, so the board is validated again once the last change is
    // due.
    if (anyChanges)
        after(end, [] { board().validateDelay(); });
    return end;
}

// False means that the bubble stays as it is, which happens when an `IceBuddy` is hit by anything
// but a normal bubble.
bool MBubble::scheduleChange(int shotId, float time) {
    using namespace BubbleId;
    if (_id == IceBuddy && !isNormalBubble(shotId))
        return false;
    switch (_id) {
    case Ice: _nextId = shotId; break;
    // The kinds that carry a colour are numbered from a base in the order of the normal ids, so
    // shot 3 gives `Buddy + 3`.
    case IceBuddy: _nextId = Buddy + shotId; break;
    case IceToxin: _nextId = Poison3 + shotId; break;
    case Cloud: _nextId = GameCenterController::getInstance()->getBubbleLoader()->getBubbleIDForRandom(); break;
    default: break;
    }
    // Set before the calls below, which take no arguments and so depend on the fields.
    _nextIdDelay = time;
    if (_id == Cloud || isGoldBubble(_id))
        setBubbleForNextIdDelay();
    else
        putBubbleForNextIdDelay();
    return true;
}

// The order matters: swallowers may take the bubble first, then light switches react, then chains,
// then all neighbours. The last pass includes the light switches and chains again, so their
// handlers must bear a second call. The times returned in the chain pass are not added to the
// wait.
float MBubble::afterExplodeStrike() {
    const BubbleList neighbors = getReactingNeighbors();
    offerToSwallowers(neighbors);

    float wait = 0;
    for (MBubble* neighbor : neighbors) {
        if (isLightSwitchBubble(neighbor->_id))
            wait += neighbor->onAfterExplodeStrike(_id);
    }
    for (MBubble* neighbor : neighbors) {
        if (isChainBubble(neighbor->_id))
            neighbor->onAfterExplodeStrike(_id);
    }
    for (MBubble* neighbor : neighbors)
        wait += neighbor->onAfterExplodeStrike(_id);

    catchPollution(neighbors);
    return wait;
}

void MBubble::offerToSwallowers(const BubbleList& neighbors) {
    for (MBubble* neighbor : neighbors) {
        // Checked anew for each neighbour, so that a bubble swallowed by one is not offered to the
        // next.
        if (!isStillInPlay())
            return;
        if (auto* bog = dynamic_cast<MBogBubble2*>(neighbor); bog && bog->isSwallow(_id)) {
            shrink(0, getPosition());
            bog->playAnim(getPosition(), _id);
        } else if (auto* spikes = dynamic_cast<MStabBubble*>(neighbor); spikes && spikes->isSwallow(_id)) {
            shrink(0, getPosition());
            spikes->playAnim(getScreenPosition(), _id);
        }
    }
}

// Takes one neighbour of kind `Pollute` and none of kind `Artist`. Clearing the valid flag also
// stops a second call from starting the change again while the animation runs.
void MBubble::catchPollution(const BubbleList& neighbors) {
    if (!_valid || !isStillInPlay() || _id == BubbleId::Pollute || !hasId(neighbors, BubbleId::Pollute) ||
        hasId(neighbors, BubbleId::Artist))
        return;
    setIsValid(false);
    AnimationController::getInstance()->playAnimationForNode(this, "IceEffect2", "open", {});
    after(kPollutionTime, [this] { changePolluteBubble(); });
}

float MBubble::checkWaitState() {
    float end = 0;
    // The flag is cleared before the explosion starts, so it is used only once. The time is cut to
    // whole seconds: 1.4 becomes 1 and 0.9 becomes 0.
    if (std::exchange(_waitsToExplode, false))
        end = std::trunc(explode(_waitExplodeDelay));
    removeRelatedBubbleSnow();
    return end;
}

void MBubble::playPopSound(int chainSize) {
    const char* sound = BubbleId::isBetween(chainSize, 3, 5)   ? "_BubblePong-03.mp3"
                        : BubbleId::isBetween(chainSize, 6, 9) ? "_BubblePong-05.mp3"
                                                               : "_BubblePong-09.mp3";
    Sound::Shared()->playSoundEffect(sound);
}

void MBubble::playToxinBubbleAnim() {
    // Both counters are reset even when there is no role to animate, so nothing carries over to a
    // later shot.
    const int gained = std::exchange(MCrossBubble::CrossAllNum, 0);
    const int lost = std::exchange(MToxinBubble::ToxinAllNum, 0);
    MEFXShootingRole* role = stage::role();
    if (!role || (gained == 0 && lost == 0))
        return;
    // Only the difference is shown: 5 gained and 2 lost play a cure of 3, while 2 and 5 pass -3 to
    // the poisoning. Equal counts above zero play a cure of 0.
    if (gained >= lost)
        role->playCure(gained - lost, kCureDelay);
    else
        role->playPoisoning(gained - lost);
}
