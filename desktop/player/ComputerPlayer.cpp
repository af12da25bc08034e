/*
 * Plays a level through touches: it waits until the launcher listens, thinks, picks an aim,
 * perhaps swaps the bubble, and taps. The game moves on through the tick given at construction,
 * and the choices draw on one seeded generator, so adding or reordering draws changes the shots
 * that follow. The careful and the hasty style trace the aims degree by degree, join them into
 * landings and have ShotJudge rate these, while the random style takes any angle. Since the level
 * can end during any wait, and the launcher with it, shoot asks again after each step that takes
 * time.
 */
#include "desktop/player/ComputerPlayer.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Tool/CoreFunc.h"
#include "desktop/player/ShotJudge.h"
#include "desktop/script/NodeQuery.h"
#include "engine/base/Clock.h"
#include "engine/input/EventDispatcher.h"

#include <numeric>
#include <stdexcept>

using namespace engine;

namespace desktop {
namespace {

// To either side of straight up.
constexpr int kWidestDegrees = 70;
constexpr float kFingerDistance = 320;
/// The launch point, two bounces and the landing.
constexpr size_t kMostPathPoints = 4;
constexpr double kThinkingSeconds = 2;
constexpr double kSecondsBetweenImpatientTaps = 3;
constexpr double kSecondsPerCard = 0.4;
/// Of shots that are about equally good the simpler one is taken, or the seed picks.
constexpr float kWhim = 0.5f;
constexpr int kMostUnansweredTaps = 20;

/// How much of the board a player takes in before a shot, and how far the finger may stray.
struct Attention {
    // The first three are chances from 0 to 1 that such a possibility is considered at all; the
    // last is the largest error to either side.
    float directLandings = 1;
    float bounces = 1;
    float swapping = 1;
    float strayDegrees = 0;
};
// With chances of 1 and no straying, nothing is overlooked and no random numbers are spent on
// attention.
constexpr Attention kFull;
constexpr Attention kHasty{.directLandings = 0.6f, .bounces = 0.25f, .swapping = 0.5f, .strayDegrees = 1.5f};

/// A cell that a shot can reach, and the aims that lead there.
struct Landing {
    int cell;
    std::vector<int> passed;
    bool bounces;
    // Both ends belong to the landing, in whole degrees.
    int firstDegrees;
    int lastDegrees;
};

// Zero degrees is straight up from the launcher's origin.
Vec2 targetAt(float degrees) {
    const Vec2 exact = GameCenterController::Origin + Vec2(0, kFingerDistance).rotated(toRadians(degrees));
    return {std::round(exact.x), std::round(exact.y)};
}

// Sweeps from -70 to 70 degrees and joins neighbouring aims that end in the same cell by way of
// the same air cells. The cells passed matter too, because the judge is given them along with the
// landing.
std::vector<Landing> findLandings() {
    const PathTracer tracer(AimField::current());
    std::vector<Landing> landings;
    for (int degrees = -kWidestDegrees; degrees <= kWidestDegrees; ++degrees) {
        const AimPath path = tracer.traceTo(targetAt(degrees));
        const auto cell = tracer.landingCell(path);
        // Leaves out aims that find no cell, strike no bubble, bounce more than twice or end above
        // the playing area.
        if (!cell || !path.struckCell || path.points.size() > kMostPathPoints ||
            path.points.back().y > stage::playTop())
            continue;
        std::vector<int> passed(path.airCells.size());
        std::ranges::transform(path.airCells, passed.begin(), MMap::Grid2Index);
        Landing* last = landings.empty() ? nullptr : &landings.back();
        // The last condition keeps landings free of holes: if 10 to 12 and 14 lead to one cell but
        // 13 was left out, 14 starts a landing of its own, and the middle of a landing is never an
        // aim that was refused.
        if (last && last->cell == MMap::Grid2Index(*cell) && last->passed == passed && last->lastDegrees == degrees - 1)
            last->lastDegrees = degrees;
        else
            landings.push_back({MMap::Grid2Index(*cell), std::move(passed), path.points.size() > 2, degrees, degrees});
    }
    // No finger finds a gap of less than a degree.
    std::erase_if(landings, [](const Landing& landing) { return landing.firstDegrees == landing.lastDegrees; });
    return landings;
}

// A missing launcher counts as the end, so after a false answer the launcher may be used.
bool isLevelOver() {
    return !stage::launcher() ||
           GameCenterController::getInstance()->getGameStatus() == GameCenterController::GameStatus::Ended;
}

// Needs a launcher, so it may only be asked while there is one.
bool hearsTouches() {
    return stage::launcher()->isTouchEnabled() && !stage::launcher()->areListenersPaused();
}

} // namespace

ComputerPlayer::ComputerPlayer(Tick tick, Style style, uint64_t seed)
    : _tick(std::move(tick)), _style(style), _chance(seed) {}

// Returns true when the launcher can shoot and no tutorial is in the way, false when the level is
// over.
bool ComputerPlayer::waitForTurn() {
    // The lambda keeps its own time of the last tap. While touches go unheard it taps the middle
    // of the screen every 3 s of real time; tap ticks once itself, so a call moves the game on by
    // one tick either way.
    const auto tickImpatiently = [this, since = Clock::wallSeconds()]() mutable {
        if (hearsTouches() || Clock::wallSeconds() < since + kSecondsBetweenImpatientTaps)
            return _tick();
        tap(screen::windowSize().center());
        since = Clock::wallSeconds();
    };
    tickUntil(
        tickImpatiently, [] { return isLevelOver() || (hearsTouches() && stage::launcher()->canShoot()); },
        "the launcher stays locked");
    const auto tapCard = [this] {
        tap(screen::windowSize().center());
        tickFor(_tick, kSecondsPerCard);
    };
    tickUntil(
        tapCard, [] { return findShown("GuideLevelLayer02").empty(); }, "a tutorial does not end");
    return !isLevelOver();
}

bool ComputerPlayer::shoot() {
    // An effect may take a tap for itself.
    for (int taps = 0; taps < kMostUnansweredTaps; ++taps) {
        if (!waitForTurn())
            return false;
        think();
        // Thinking lets the game run on, so the level may have ended or the launcher locked in the
        // meantime. The same holds after a swap.
        if (!waitForTurn())
            return false;
        const Aim aim = _style == Style::Random ? chooseAny() : chooseBest();
        if (aim.swaps)
            swap();
        if (!waitForTurn())
            return false;
        tap(CoreFunc::ConvertToSmartScaleWolrdSpace(aim.target));
        // A launcher that is no longer ready has taken the shot. Otherwise the tap went elsewhere,
        // and the next round waits and chooses anew.
        if (stage::launcher() && !stage::launcher()->isReady())
            return true;
    }
    throw std::runtime_error("no tap reaches the launcher");
}

bool ComputerPlayer::playToEnd() {
    while (shoot()) {
    }
    // Read after the level has ended, so the game screen must still be there.
    return screen::game()->getGameWinFlag();
}

void ComputerPlayer::waitForDialog() {
    const auto isOpen = [] {
        return std::ranges::any_of(std::array{"MGameOverLayer", "MGameOverFailLayer", "Add5BubbleLayer"},
                                   [](const char* dialog) { return !findShown(dialog).empty(); });
    };
    tickUntil(_tick, isOpen, "the level is decided, but no dialog comes");
}

void ComputerPlayer::think() {
    if (_style == Style::Random)
        return tickFor(_tick, _chance.range(-0.5f, 1));
    tickFor(_tick, kThinkingSeconds);
    // The landings are worked out from where the bubbles are now, so the board has to come to rest
    // first.
    tickUntil(
        _tick, [] { return isLevelOver() || MBubbleMng::getInstance()->isMoveFinish(); }, "the board keeps moving");
}

bool ComputerPlayer::happens(float probability) {
    // A certainty draws no number, which keeps the careful style's sequence independent of this
    // question.
    return probability >= 1 || _chance.unit() < probability;
}

ComputerPlayer::Aim ComputerPlayer::chooseBest() {
    const Attention& attention = _style == Style::Careful ? kFull : kHasty;
    const MShooterLayer* launcher = stage::launcher();
    const MBubble* loaded = launcher->getShootBubble();
    // A swap needs a second bubble to shoot and a loaded one that is not special. Chance is asked
    // last, so it draws only when a swap is possible.
    const bool canSwap = screen::game()->getStepNum() > 1 && !loaded->isSpecial() && happens(attention.swapping);
    const MBubble* waiting = canSwap ? launcher->getPre1() : nullptr;
    // Drawn once for the shot, so all candidates share the same error, for the hasty style up to
    // 1.5 degrees either way.
    const float stray = attention.strayDegrees > 0 ? _chance.range(-1, 1) * attention.strayDegrees : 0;
    const ShotJudge judge;

    // Stands if no landing is found or all are overlooked. Only the target is taken over, so this
    // fallback does not swap.
    Aim best = {chooseAny().target};
    float bestWorth = std::numeric_limits<float>::lowest();
    for (const Landing& landing : findLandings()) {
        if (!happens(landing.bounces ? attention.bounces : attention.directLandings))
            continue;
        for (const MBubble* bubble : {loaded, waiting}) {
            if (!bubble)
                continue;
            const bool swaps = bubble != loaded;
            // A straight shot with the loaded bubble gains 0 to 0.5, while a bounce with the
            // swapped one loses 0.5 to 1, so the harder way must be clearly worth more to win.
            const float worth = judge.worthOf(bubble->getID(), landing.cell, landing.passed) +
                                kWhim * (_chance.unit() - swaps - landing.bounces);
            if (worth > bestWorth) {
                bestWorth = worth;
                // The middle leaves the most room for error on both sides: 10 to 13 degrees gives
                // 11, before the finger strays.
                best = {targetAt(std::midpoint(landing.firstDegrees, landing.lastDegrees) + stray), swaps};
            }
        }
    }
    return best;
}

ComputerPlayer::Aim ComputerPlayer::chooseAny() {
    constexpr int kShotsPerSwap = 8;
    // Braces evaluate from left to right, so the angle is drawn before the swap and a seed gives
    // the same shots. One shot in eight swaps.
    return {targetAt(_chance.range(-kWidestDegrees, kWidestDegrees)), _chance.below(kShotsPerSwap) == 0};
}

void ComputerPlayer::swap() {
    if (const auto buttons = findShown("btnChange"); !buttons.empty())
        tap(middleOf(*buttons.front()));
}

void ComputerPlayer::tap(Vec2 worldPoint) {
    EventDispatcher::getInstance()->touchBegan(worldPoint);
    // One tick between the two lets the game run a frame with the finger down.
    _tick();
    EventDispatcher::getInstance()->touchEnded(worldPoint);
}

} // namespace desktop
