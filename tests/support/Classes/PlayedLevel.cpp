/*
 * Plays a level from source text through the real launcher: the level is written and entered, a
 * shot is a tap on the stage, and waiting means ticking until the game's own state says so. A shot
 * goes through release, land and settle in that order, and each wait fails the test on a timeout
 * instead of hanging. The readers look at the live singletons, so they need a level that has been
 * entered.
 */
#include "tests/support/Classes/PlayedLevel.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Tool/CoreFunc.h"
#include "tools/level/LevelCompiler.h"

using namespace engine;

namespace support {

MNorGameScene* PlayedLevel::play(const std::string& source, const Entry& entry) {
    constexpr int kLevels = 60;
    // The start-up chooses the level set, so it must come first.
    launch();
    // Level 2 gets the usual 60 levels, level 75 gets 76, so there is one after the level played.
    _levels.repeat(tools::compileLevel(source), std::max(kLevels, entry.number + 1));
    // Before the map is built, so that it opens at this level.
    if (MPlayerData::getInstance()->getLastLevel() < entry.number - 1)
        MPlayerData::getInstance()->unLockLevel(entry.number);
    MNorGameScene* scene = enterLevel(entry.number);

    // The items come after enterLevel, since that makes a new game model. The restart then begins
    // the session anew with the items in place.
    if (!entry.items.empty()) {
        for (const auto& [type, count] : entry.items) {
            game()->setIsUsedPower(type, true);
            GamePowerController::getInstance()->setPowerNumForType(type, count);
        }
        GameCenterController::getInstance()->restart();
    }
    EXPECT_TRUE(runUntil([] { return launcher()->isTouchEnabled() && !launcher()->areListenersPaused(); }, 120))
        << "the level does not begin";
    return scene;
}

MShooterLayer* PlayedLevel::launcher() {
    return stage::launcher();
}

GameModel* PlayedLevel::game() {
    return screen::game();
}

int PlayedLevel::idAt(Vec2 cell) {
    const MBubble* bubble = MBubbleMng::getInstance()->getBubbleWithGrid(cell);
    return bubble ? bubble->getID() : BubbleId::None;
}

std::map<int, int> PlayedLevel::boardIds() {
    std::map<int, int> ids;
    // The first kColumns indices are row 0, the ceiling, and are left out.
    for (const auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap()) {
        if (index >= MMap::kColumns)
            ids[index] = bubble->getID();
    }
    return ids;
}

std::vector<int> PlayedLevel::queueIds() {
    std::vector<int> ids;
    for (const MBubble* bubble : launcher()->getAllShootBubble()) {
        // Empty places are skipped, so the list can be shorter than the launcher's and positions
        // may shift.
        if (bubble)
            ids.push_back(bubble->getID());
    }
    return ids;
}

// Searches outwards from straight up, 0.1 degrees at a time and to both sides in turn: steps 2 and
// 3 try 0.1 and -0.1, the last two 78.9 and -78.9. The point is rounded before the path is traced,
// so the target returned is the very one that was checked.
Vec2 PlayedLevel::targetFor(Vec2 cell) {
    const PathTracer tracer(AimField::current());
    const Vec2 origin = tracer.field().origin;
    for (int step = 0; step < 1580; ++step) {
        const float degrees = (step / 2) * (step % 2 == 0 ? 0.1f : -0.1f);
        const Vec2 exact = origin + Vec2(0, 300).rotated(toRadians(degrees));
        const Vec2 target(std::round(exact.x), std::round(exact.y));
        if (tracer.landingCell(tracer.traceTo(target)) == cell)
            return target;
    }
    ADD_FAILURE() << "no shot reaches column " << cell.x << " of row " << cell.y;
    return origin;
}

void PlayedLevel::release(Vec2 target) {
    tap(CoreFunc::ConvertToSmartScaleWolrdSpace(target));
}

void PlayedLevel::land() {
    EXPECT_TRUE(runUntil([] { return launcher()->isReady(); })) << "the shot does not land";
}

void PlayedLevel::settle(float effectSeconds) {
    // The effects run first, as the board may seem at rest before they have begun. An ended level
    // counts as settled too, because its launcher need not become ready again.
    runFor(effectSeconds);
    EXPECT_TRUE(runUntil([] {
        const bool over =
            GameCenterController::getInstance()->getGameStatus() == GameCenterController::GameStatus::Ended;
        return over || (launcher()->canShoot() && MBubbleMng::getInstance()->isMoveFinish());
    })) << "the level does not go on: ready "
        << launcher()->isReady() << ", loaded " << queueIds().size() << ", shots " << game()->getStepNum()
        << ", board at rest " << MBubbleMng::getInstance()->isMoveFinish();
}

void PlayedLevel::shootAt(Vec2 target) {
    release(target);
    land();
    settle();
}

} // namespace support
